/*
 * Checks `GlobalVars` through its public fields and methods, on the quiet device of
 * `globalVarsForTests`. The record tests fill the maps directly, call a method and compare the
 * records or the store afterwards. All but the screen test start from `openGlobals`, which
 * releases the record keeper first.
 */
import { describe, expect, it } from 'vitest';
import type { KeyValueStore } from '../../platform/key-value-store';
import { MemoryStore } from '../../platform/storage/memory-store';
import { globalVarsForTests } from './for-tests';
import type { ProjectRecord } from './records';

/**
 * Each call makes a new service and, without an argument, a new empty store, so no test sees the
 * records of another.
 */
function openGlobals(store: KeyValueStore = new MemoryStore()) {
  const all = globalVarsForTests({ store });
  all.globals.recordKeeper.release();
  return all;
}

describe('GlobalVars', () => {
  it('answers the small questions that pages ask', () => {
    const { globals } = openGlobals();
    // What counts is whether the value is truthy: the number 0 becomes '--', while the text '0'
    // stays.
    expect([0, '0', '', false, 'x'].map((value) => globals.showValue(value))).toEqual(['--', '0', '--', '--', 'x']);
    const reply = { zv_site: { zv_customer: { id: 7 }, gone: null } };
    expect(globals.checkForValue(reply, 'zv_site.zv_customer.id')).toBe(7);
    // The walk ends at the first null or undefined step and returns just that: `gone` is null, so
    // its `id` is null too, not undefined.
    expect(globals.checkForValue(reply, 'zv_site.gone.id')).toBeNull();
    expect(globals.checkForValue(undefined, 'zv_site.gone')).toBeUndefined();
    // A name that isn't listed yet counts as not true, so the first call sets true and the second
    // false.
    globals.collapseExpand('new');
    expect(globals.collapsibles['new']).toBe(true);
    globals.collapseExpand('new');
    expect(globals.collapsibles['new']).toBe(false);
  });

  it('knows program projects by their exact type', () => {
    const { globals } = openGlobals();
    globals.projects = {
      hes: { specialProjectType: 'Vuvaziz Azuvozuv - HES' },
      aor: { specialProjectType: 'Title 24 - AOR' },
      ordinary: {},
    };
    globals.activeProject = 'aor';
    expect(globals.projectIsT24()).toBe(true);
    // 'missing' has no record at all and has to give false instead of throwing.
    expect(['hes', 'aor', 'ordinary', 'missing'].map((key) => globals.projectIsZUZ(key))).toEqual([
      true,
      false,
      false,
      false,
    ]);
    expect(globals.projectIsArkansas()).toBe(false);
  });

  it('switches touch indicators on for true alone', async () => {
    const { globals, store } = openGlobals();
    globals.setTouchIndicators(1);
    // 1 is truthy but not `true`, so it is stored as false.
    expect(await store.get('touch_indicators')).toBe(false);
    globals.setTouchIndicators(true);
    expect(await store.get('touch_indicators')).toBe(true);
  });

  it('keeps the screen on for as long as the user wants it', () => {
    const asked: boolean[] = [];
    // The default `power` drops the request; this one notes what was asked, in order.
    const { globals } = globalVarsForTests({
      device: { onDevice: true, system: 'ios' },
      power: { keepScreenOn: async (on) => void asked.push(on) },
    });
    for (const on of [true, false]) globals.setScreenAwake(on);
    expect(asked).toEqual([true, false]);
  });

  it('hands a request to the newest listener only', () => {
    const { globals } = openGlobals();
    const heard: string[] = [];
    globals.popSpecialTestsObservable.subscribe(() => heard.push('older'));
    // The second subscription displaces the first for good. Once it has left, the older listener
    // doesn't come back, so the request with true reaches nobody.
    const newest = globals.popSpecialTestsObservable.subscribe((flag) => heard.push(`newest ${flag}`));
    globals.popSpecialTestsFunction();
    newest.unsubscribe();
    globals.popSpecialTestsFunction(true);
    expect(heard).toEqual(['newest false']);
  });
});

describe('the quick-tests project', () => {
  it('is made with its site and system, and starts with R410A again', () => {
    const { globals } = openGlobals();
    globals.setDefaultProject();
    expect(globals.activeProject).toBe('staging');
    expect(globals.siteOf()?.location).toEqual({});
    globals.equipmentOf()!.refrigerant = { name: 'R22' };
    globals.projects['staging'].notes = 'kept';
    // The second call finds the records already there: it sets the refrigerant back from R22 but
    // keeps the project's notes.
    globals.setDefaultProject();
    expect(globals.equipmentOf()?.refrigerant?.name).toBe('R410A');
    expect(globals.projects['staging'].notes).toBe('kept');
  });

  it('never resets a customer, whatever it was pointed at', () => {
    const { globals } = openGlobals();
    globals.setDefaultProject();
    globals.equipment['system'] = { name: 'Roof unit', refrigerant: { name: 'R22' } };
    globals.sites['site'] = { site_name: 'Mill Street' };
    // Points the project at a customer's system and site. A reset that followed these keys would
    // overwrite his R22.
    Object.assign(globals.projects['staging'], { equipmentKey: 'system', siteKey: 'site' });
    globals.setDefaultProject();
    expect(globals.equipment['system']).toEqual({ name: 'Roof unit', refrigerant: { name: 'R22' } });
    expect(globals.sites['site']).toEqual({ site_name: 'Mill Street' });
    // `toBe` asks for the same object: the project has to lead to its own system again, not to a
    // copy.
    expect(globals.equipmentOf()).toBe(globals.equipment['staging']);
  });
});

describe('records', () => {
  // Without a workflow both defaults hold. A mode alone keeps the default list, though 'Heat Pump'
  // isn't in it, and a list of the workflow's own replaces the default without the mode being
  // added.
  it.each([
    [undefined, 'efficiency', ['efficiency', 'evacuation']],
    [{ mode: 'Heat Pump' }, 'Heat Pump', ['efficiency', 'evacuation']],
    [{ mode: 'Heat Pump', modeList: ['Refrigeration'] }, 'Heat Pump', ['Refrigeration']],
  ] as const)('with the workflow %j are tested as %s, among %j', (workflow, mode, modeList) => {
    const { globals } = openGlobals();
    globals.projects = { a: { workflow: workflow as ProjectRecord['workflow'] } };
    globals.activeProject = 'a';
    globals.setWorkflowMode();
    expect([globals.mode, globals.modeList]).toEqual([mode, modeList]);
  });

  it('undo a benchmark only where there is one', () => {
    const { globals } = openGlobals();
    globals.projects = { a: { equipmentKey: 'a' } };
    globals.equipment = { a: { benchmarks: [], airflow_nominal: '350', targets: { approach: 4 } } };
    globals.activeProject = 'a';
    globals.clearBenchmark();
    // An empty list counts as no benchmark, so the 350 stays.
    expect(globals.equipment['a'].airflow_nominal).toBe('350');
    globals.equipment['a'].benchmarks = [{ timestamp: 0, mode: 'efficiency', benchmark: {} }];
    globals.clearBenchmark();
    // With one entry the airflow goes to '400' and the fixed subcooling to 10, while the approach
    // of 4 survives. `toMatchObject` ignores the fields that aren't named here.
    expect(globals.equipment['a']).toMatchObject({
      airflow_nominal: '400',
      targets: { approach: 4, subcooling_fixed: 10 },
    });
  });

  it('take a missing site position from the older links, and never lose a site', async () => {
    const { globals } = openGlobals();
    globals.sites = {
      linked: {},
      lone: {},
      temp: { latitude: 1, longitude: 1 },
      placed: { latitude: 3, longitude: 4 },
    };
    globals.equipment = { x: { siteKey: 'linked', latitude: 42, longitude: -71 } };
    // `linked` takes 42, -71 from the system whose `siteKey` names it. `lone` has no such system
    // and stays, still without a position; `placed` keeps its own, and `temp` is dropped.
    await globals.setSiteLatLng();
    expect(globals.sites).toEqual({
      linked: { latitude: 42, longitude: -71 },
      lone: {},
      placed: { latitude: 3, longitude: 4 },
    });
  });

  it('are stored with the sites enciphered, when asked and when the app is paused', async () => {
    const { globals, paused, store } = openGlobals();
    globals.sites = { a: { site_name: 'Mill Street' } };
    // Deliberately not awaited yet: the name changes while the storing is under way, and the store
    // must still get the text as it was at the call.
    const stored = globals.storeProjectStructure();
    globals.sites['a'].site_name = 'half typ';
    await stored;
    // The store holds enciphered text, so the comparison goes through `lookingglass`, which gives
    // the records back.
    const read = async () => globals.lookingglass(await store.get('site_list_secure'));
    expect(await read()).toEqual({ a: { site_name: 'Mill Street' } });

    globals.sites['a'].site_name = 'Mill Street 7';
    // Nothing else asks for storing here, so the new name can reach the store only through the
    // pause signal.
    paused.next();
    expect(await read()).toEqual({ a: { site_name: 'Mill Street 7' } });
  });
});
