/*
 * Exercises ProbeActions against simulated instruments, together with the helpers for places,
 * names, batteries and signal. The manager function builds a bench, wires the actions to scripted
 * dialogs and powers a kit. A test queues its answers, runs an action, and then looks at the
 * mapping, the engine's data, the store or what the dialogs were asked. Time is faked, so scans
 * and readings progress only when a test advances the clock.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../../local/instruments/bench';
import { globalVarsForTests } from '../../../providers/global-vars/for-tests';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { familyOf, TOOL_FAMILIES, type FamilyDriver } from '../../../providers/instruments/toolbox/tool-families';
import { formatFloat, signalBars } from './panels';
import { ProbeActions } from './probe-actions';
import { getMappingText } from './slot-names';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** The family's probes on a running system; the user answers sheets and questions with `answers`. */
async function manager(family: FamilyDriver, kit: string, sarnellConfig?: string) {
  const bench = createBench();
  // Gives the bench's start-up work a moment of fake time before anything is wired to it.
  await vi.advanceTimersByTimeAsync(10);
  const answers: string[] = [];
  const asked: string[][] = [];
  // Stands in for both sheets and questions. It records the offered buttons and takes the next
  // queued answer; an answer that is not on offer, or an empty queue, counts as a dismissal and
  // returns null.
  const answer = async <B extends string>(buttons: readonly B[]): Promise<B | null> => {
    asked.push([...buttons]);
    const next = answers.shift();
    return buttons.find((button) => button === next) ?? null;
  };
  const told: string[] = [];
  // Reports success, so that a second step back follows the first one.
  const pop = vi.fn(async () => true);
  const { globals } = globalVarsForTests();
  const driver = bench[family];
  const actions = new ProbeActions(
    {
      bluetooth: bench.bluetooth,
      driver,
      dialogs: {
        tell: async (title) => void told.push(title),
        ask: (_title, _text, buttons) => answer(buttons),
        choose: (_title, buttons) => answer(buttons),
        askText: async () => null,
        busy: () => ({ say: () => undefined, close: async () => undefined }),
        brief: async () => undefined,
      },
      navigation: { pop },
      globalVars: globals,
      engine: bench.engine,
    },
    family,
    sarnellConfig,
  );
  bench.simulation.power(kit);
  // Looks the entry up anew at each call, so a test sees the present row and not one kept from
  // before.
  const probe = (serial: string) => actions.probes.find((entry) => entry.serial === serial)!;
  return { ...bench, driver, actions, answers, asked, told, pop, globals, probe };
}

it('moves a slot from one probe to another, with its value', async () => {
  const { actions, answers, stream, probe, driver, engine } = await manager('fp', 'Fieldpiece probes');
  stream('fp');
  await vi.advanceTimersByTimeAsync(3000);
  // Nobody has mapped anything yet: the probes took their places by themselves as their readings
  // came in.
  expect(probe('10000002').mapping).toBe('clamp_blue');
  answers.push('Map to Suction Line');
  await actions.remapProbe(probe('10000001'));
  // The slot has one holder at a time, so the probe that had the suction line is left without a
  // place, and the slot that the first probe came from is emptied.
  expect([probe('10000001').mapping, probe('10000002').mapping]).toEqual(['clamp_blue', null]);
  expect(driver.probes_mapped['clamp_red']).toBeNull();
  // The engine gets the value with the next readings, not with the mapping itself.
  await vi.advanceTimersByTimeAsync(3000);
  expect(engine.data.temperature_suction_line_condenser).toBeCloseTo(Number(probe('10000001').value));
});

it('clears a silent probe from its row at once, and resets all', async () => {
  const { actions, answers, stream, probe, driver, simulation, store } = await manager('fp', 'Fieldpiece probes');
  stream('fp');
  await vi.advanceTimersByTimeAsync(3000);
  // From here on no reading arrives that could refresh the row, so the cleared mapping must come
  // from the action itself.
  simulation.power('Fieldpiece probes', false);
  // The first answer goes to the sheet of remapProbe, the second to the question of resetMappings.
  answers.push('Clear Mapping', 'OK');
  await actions.remapProbe(probe('20000001'));
  expect(probe('20000001').mapping).toBeNull();
  // Advancing by nothing still lets pending promises settle, among them the write to the store.
  await vi.advanceTimersByTimeAsync(0);
  expect(await store.get(`${driver.family.prefix}_probes_mapped`)).toEqual(driver.probes_mapped);
  await actions.resetMappings();
  expect(actions.probes.map(({ mapping }) => mapping)).toEqual(actions.probes.map(() => null));
  expect(Object.values(driver.probes_mapped).filter(Boolean)).toEqual([]);
});

it('warns of hot air where a furnace is measured, and nowhere else', async () => {
  const { actions, answers, stream, probe, engine, told } = await manager('fp', 'Fieldpiece probes');
  stream('fp');
  await vi.advanceTimersByTimeAsync(3000);
  const hygrometer = actions.probes.find(({ type }) => type === 'Hygrometer')!;
  // The order matters because told keeps growing: it is still empty after "efficiency" and holds
  // one notice after "Gas Furnace".
  for (const mode of ['efficiency', 'Gas Furnace'] as const) {
    engine.mode = mode;
    answers.push('Map to Supply Air');
    await actions.remapProbe(probe(hygrometer.serial));
    expect(told).toEqual(mode === 'efficiency' ? [] : ['NOTICE:']);
  }
});

const HYGROMETER: SavedDevice = {
  id: 'TESTO-30000001',
  type: 'Testo Smart Probes',
  model: '605i',
  serial: 'SN:30000001',
};

it('looks for a lost probe, then maps it, and removes it for good', async () => {
  const { actions, answers, asked, bluetooth, probe, driver, store } = await manager('testo', 'Testo probes');
  // The second device is there to show that removing the probe leaves other tools in the toolbox.
  bluetooth.devices_saved_to_storage = [HYGROMETER, { id: 'other', type: 'DG-1000' }];
  // Lists the saved probe before it has been heard. Its serial in the list is 30000001, without
  // the "SN:" of the saved device.
  bluetooth.consolidateTesto();
  // Not awaited yet, since the search needs fake time to pass; awaiting it here would block the
  // test.
  const search = actions.remapProbe(probe('30000001'));
  await vi.advanceTimersByTimeAsync(8000);
  await search;
  // The probe was not connected, so the first tap searched for it and opened no sheet.
  expect(asked).toEqual([]);
  // One answer for each of the two following calls of remapProbe.
  answers.push('Map to Supply Air', 'Remove Probe');
  await actions.remapProbe(probe('30000001'));
  expect(driver.probes_mapped).toMatchObject({
    temperature_leaving_dry_bulb: '30000001',
    humidity_leaving: '30000001',
  });
  await actions.remapProbe(probe('30000001'));
  expect(actions.probes).toEqual([]);
  expect(driver.probes_mapped['temperature_leaving_dry_bulb']).toBeNull();
  expect(await store.get('devices')).toEqual([{ id: 'other', type: 'DG-1000' }]);
});

// The second row has no partner's record: nothing is written then, but the way back is the same.
it.each([[{ charge_submitted: false }], [undefined]])(
  'hands a chosen probe to the partner’s record %j',
  async (sarnell) => {
    const { actions, asked, bluetooth, globals, pop, probe } = await manager('testo', 'Testo probes', 'temperature');
    bluetooth.devices_saved_to_storage = [HYGROMETER];
    bluetooth.consolidateTesto();
    // Spreading undefined adds nothing, so in the second row the project lacks the key altogether.
    globals.projects = { p: { ...(sarnell && { sarnell }) } };
    globals.activeProject = 'p';
    await actions.remapProbe(probe('30000001'));
    expect(globals.projects['p']['sarnell']).toEqual(sarnell && { ...sarnell, temperature_probe: probe('30000001') });
    expect(pop).toHaveBeenCalledTimes(2);
    // With a partner's request the probe is handed over before the connection is checked or a
    // sheet is built.
    expect(asked).toEqual([]);
  },
);

it.each([
  [{}, 3],
  [{ hygrometer_red: 'a' }, 6],
  [{ hygrometer_red: 'a', hygrometer_blue: 'b' }, 9],
])('offers further air probes once a side is taken: %j', (mapped, count) => {
  const choices = familyOf('fp').places({ type: 'Hygrometer', switch_position: 0 }, mapped)!;
  // Names are counted instead of slots, so two places that share a name would lower the count and
  // fail.
  expect(new Set(choices.map(({ slot }) => getMappingText(slot))).size).toBe(count);
  expect(familyOf('fp').places({ type: 'Hygrometer', switch_position: 2 }, mapped)).toBeUndefined();
});

it.each(TOOL_FAMILIES)('$title have a name for each place of their probes', ({ driver }) => {
  const { slots } = createBench()[driver].family;
  // Without a name, the place is shown as it is written in the code.
  expect(slots.filter((slot) => !/^[A-Z]/.test(getMappingText(slot)))).toEqual([]);
});

it('draws batteries and signal by each family’s scale', () => {
  // A null from the battery function means that the level lies outside the family's scale.
  const quarters = (family: FamilyDriver, levels: number[]) =>
    levels.map((level) => familyOf(family).panel.battery!(level));
  expect(quarters('fp', [0, 1, 4, 5])).toEqual([0, 1, 4, null]);
  expect(quarters('uei', [0, 3, 4])).toEqual([1, 4, null]);
  // Percentages here: 1 and 25 give no quarter, 26 gives one, 86 and 100 give four, while 0 and
  // 101 are not drawn.
  expect(quarters('sporlan_pro', [0, 1, 25, 26, 45, 65, 85, 86, 100, 101])).toEqual([
    null,
    0,
    0,
    1,
    1,
    2,
    3,
    4,
    4,
    null,
  ]);
  // Each limit is tested on both sides where it matters, as with -57 for five bars and -58 for
  // four. A missing value counts as the strongest.
  expect([null, -57, -58, -69, -70, -93, -94, -105, -106].map(signalBars)).toEqual([5, 5, 4, 4, 3, 2, 1, 1, 0]);
  expect(['-0.0', '0.0', '-0.1'].map(formatFloat)).toEqual(['0.0', '0.0', '-0.1']);
});
