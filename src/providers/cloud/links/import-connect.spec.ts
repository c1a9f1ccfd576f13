import { Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { toUrlSafeBase64 } from '../../../platform/links/url-safe-base64';
import { createEngine } from '../../engine/create-engine';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import type { GlobalVars } from '../../global-vars/global-vars';
import { ImportConnect } from './import-connect';
import type { ImportNeeds } from './import-needs';

let vars: GlobalVars;
let engine: RAVAzedavo;
let heard: unknown[];
let links: Subject<string>;
let roots: Subject<string>;
const readText = vi.fn(async (_address: string): Promise<string> => '{}');
const cloud = {
  equipmentSearch: vi.fn(async (): Promise<object> => ({ data: [] })),
  saveCustomerSiteEquipment: vi.fn(async () => true),
  files: { sendEvacuationReport: vi.fn(async () => undefined) },
};
const thermostat = { takeAnswer: vi.fn(), activateZevarPredict: vi.fn() };
const ask = vi.fn(async () => null);
const tell = vi.fn(async () => undefined);

const base64 = (document: unknown) => toUrlSafeBase64(btoa(JSON.stringify(document)));
const link = (host: string, { json, ...others }: Record<string, unknown> = {}) =>
  `zv://${host}?${new URLSearchParams({ ...others, ...(json !== undefined && { json: base64(json) }) } as Record<string, string>)}`;
async function open(address: string) {
  links.next(address);
  await vi.advanceTimersByTimeAsync(600);
}
const active = () => vars.projectOf() ?? {};

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  ({ engine, globals: vars } = createEngine());
  vi.spyOn(vars, 'storeProjectStructure').mockResolvedValue(true);
  links = new Subject();
  roots = new Subject();
  heard = [];
  const connect = new ImportConnect({
    links: { opened: links },
    navigation: { appRootChanged: roots, closeModals: async () => undefined, selectTab: async () => undefined },
    files: { readText },
    dialogs: { ask, tell },
    vars,
    engine,
    cloud,
    thermostat,
    pageQuery: '',
  } as unknown as ImportNeeds);
  connect.import.subscribe((document) => heard.push(document));
});
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
  vi.restoreAllMocks();
});

it.each([
  ['UTF-8', (text: string) => String.fromCharCode(...new TextEncoder().encode(text))],
  ['bytes that are characters', (text: string) => text],
])('reads names in %s', async (_, write) => {
  const json = toUrlSafeBase64(btoa(write(JSON.stringify({ name: 'Zoë, Lange Straße' }))));
  await open(`zv://measurements?json=${json}`);
  expect(heard).toEqual([{ name: 'Zoë, Lange Straße' }]);
});

describe('a link from outside', () => {
  const document = { channels: [], properties: [] };

  it.each([
    ['an export in a link', link('data', { json: document }), [document]],
    ['a link that names a file', 'zv://data/../../etc/passwd', []],
    ['a link that names a file in its argument', 'zv://data?path=file:///data/secret.json', []],
    ['a text that is no Base64', 'zv://data?json=%25%25', []],
    ['a list', link('data', { json: [1] }), []],
    ['a text', link('data', { json: 'text' }), []],
    ['another scheme', 'https://example.com/?json=e30,', []],
  ])('%s', async (_, address, documents) => {
    const before = JSON.stringify([vars.projects, vars.sites, vars.equipment]);
    await open(address);
    expect(heard).toEqual(documents);
    expect(readText).not.toHaveBeenCalled();
    expect(JSON.stringify([vars.projects, vars.sites, vars.equipment])).toBe(before);
  });

  it('reads a file that was opened with the app, also behind a mark', async () => {
    readText.mockResolvedValueOnce('\uFEFF{"channels":[]}');
    await open('content://downloads/7');
    expect(readText).toHaveBeenCalledWith('content://downloads/7');
    expect(heard).toEqual([{ channels: [] }]);
  });

  it('waits while nobody is signed in', async () => {
    roots.next('LoginPage');
    await open(link('data', { json: document }));
    expect(heard).toEqual([]);
    roots.next('TabsPage');
    await vi.advanceTimersByTimeAsync(1);
    expect(heard).toEqual([document]);
  });

  it('cannot reach the prototype of a record', async () => {
    const json = toUrlSafeBase64(btoa('{"__proto__":{"a":1},"callback":{"__proto__":{"token":"x"}},"project":"x"}'));
    await open(`zv://project?json=${json}&source=javascript:alert(1)`);
    expect(({} as Record<string, unknown>)['a']).toBeUndefined();
    expect(active().callback?.token).toBeUndefined();
    expect(active().source).toBeUndefined();
  });
});

describe("the vacuum gauge's results", () => {
  const results = { et: '0:31:10', dt: '0:10:00', uv: '212', fv: '390', pdf: toUrlSafeBase64(btoa('%PDF>>>?')) };
  const kept = { evacuation_pdf: btoa('%PDF>>>?'), ultimate_vacuum: '212', zephlon_evacuation_completed: true };

  it('go to the active project', async () => {
    await open(link('evacuate', results));
    expect(active()).toMatchObject(kept);
    expect(cloud.files.sendEvacuationReport).toHaveBeenCalledWith('staging');
  });

  it("go to the partner firm's own record of its project", async () => {
    active().specialProjectType = 'Sarnell';
    await open(link('evacuate', results));
    expect(active().sarnell).toMatchObject(kept);
    expect(active().evacuation_pdf).toBeUndefined();
  });

  it.each([
    { ...results, pdf: '' },
    { ...results, pdf: '<script>' },
    { ...results, pdf: results.pdf.slice(0, -3) },
    { pdf: results.pdf, et: '0:31:10' },
    { ...results, fv: '' },
  ])('change nothing when the link was cut short', async (bad) => {
    active().ultimate_vacuum = '250';
    await open(link('evacuate', bad));
    expect(active()).toMatchObject({ ultimate_vacuum: '250' });
    expect(active().zephlon_evacuation_completed).toBeUndefined();
    expect(tell).toHaveBeenCalled();
  });
});

describe('a job for the energy code', () => {
  const job = (project: object, more = {}) => ({
    job_information: { project, location: { address: '1 Main', address2: 'B' }, ...more },
  });

  it('becomes the active project', async () => {
    const returned = vi.spyOn(vars, 'returnToTestListFunction');
    await open(
      link('title24', { source: 'tol_vane', testing: 'ducts,airflow', id: '7', json: job({ title_24_type: 'aor' }) }),
    );
    expect(active()).toMatchObject({
      specialProjectType: 'Title 24 - AOR',
      source: 'tol_vane',
      project_reference_id: '7',
      title24: { project_information: { duct_test: true, airflow: true, refrigerant_charge: false, fan_watt: false } },
    });
    expect(vars.siteOf()).toMatchObject({ site_name: 'Site 2', location: { address: '1 Main, B' } });
    expect(vars.equipmentOf()).toMatchObject({ name: 'System 2', refrigerant: { name: 'R410A' } });
    expect(returned).toHaveBeenCalledOnce();
  });

  it('is found again by its link', async () => {
    const again = link('title24', { source: 'caller', id: '7', json: job({}) });
    await open(again);
    const first = vars.activeProject;
    await open(again);
    expect(vars.activeProject).toBe(first);
    vars.activeProject = 'staging';
    await open(again);
    expect(vars.activeProject).toBe(first);
    await open(link('title24', { source: 'caller', id: '8', json: job({}) }));
    expect(vars.activeProject).not.toBe(first);
  });

  it('that names an unknown refrigerant says so', async () => {
    const told = vi.spyOn(engine.collaborators.dialogs, 'tell');
    engine.refrigerants = [
      { name: 'R12', hex: '#fff' },
      { name: 'R454B', hex: '#000' },
    ];
    await open(link('title24', { json: job({}, { equipment: { refrigerant: 'r-454b' } }) }));
    expect(vars.equipmentOf()?.refrigerant).toEqual({ name: 'R454B', hex: '#000' });
    await open(link('title24', { json: job({}, { equipment: { refrigerant: 'R-999' } }) }));
    expect(vars.equipmentOf()?.refrigerant?.name).toBe('R410A');
    expect(told).toHaveBeenCalledWith('Check the Refrigerant', expect.stringContaining('"R-999"'), 'OK');
  });

  it.each([
    ['AOR', 'Title 24 - RNC', 'AOR'],
    [undefined, 'Title 24 - RNC', 'rnc'],
  ])('of type %j is a %s', async (title_24_type, type, kept) => {
    await open(link('title24', { json: job({ title_24_type }) }));
    expect(active().specialProjectType).toBe(type);
    expect(vars.siteOf()?.title24?.project_information?.project_type).toBe(kept);
  });

  it('takes its place once the open hub has closed', async () => {
    Object.assign(vars.projects, { hub: { specialProjectType: 'RAZ', equipmentKey: 'staging', siteKey: 'staging' } });
    vars.activeProject = 'hub';
    vars.popSpecialTestsObservable.subscribe(() => setTimeout(() => (vars.activeProject = 'staging')));
    await open(link('title24', { json: job({}) }));
    expect(active().specialProjectType).toBe('Title 24 - RNC');
    expect(vars.projects['hub']).toEqual({ specialProjectType: 'RAZ', equipmentKey: 'staging', siteKey: 'staging' });
  });
});

describe('a job of a program', () => {
  const json = {
    customer: { billing_address_same: true, address: '9 Elm', city: '' },
    location: { city: 'Little Rock', latitude: '34.7', longitude: 'x' },
    equipment: { refrigerant: 'R-22', nominal_tonnage: 0, filter_height: 20, dozidaduzede_id: 'T&1' },
    sensor_data: [{ outdoor_current: 0, supply_air_temperature: 55.5 }],
    callback: { token: 't', onShare: 'https://partner.example' },
  };

  it('fills the records, the readings that no instrument has, and asks for live data', async () => {
    engine.source.temperature_leaving_dry_bulb = 'Testo';
    await open(link('project', { type: 'zevar_predict_hp_install', id: '7', json }));
    expect(active()).toMatchObject({ specialProjectType: 'DozidadUzede', newInstall: true, project_reference_id: '7' });
    expect(vars.siteOf()?.location).toMatchObject({
      address: '9 Elm',
      city: 'Little Rock',
      latitude: 34.7,
      longitude: null,
    });
    expect(vars.equipmentOf()).toMatchObject({
      refrigerant: { name: 'R22' },
      tonnage_nominal: null,
      filters: [{ filterSize1: '20' }],
    });
    expect(vars.mode).toBe('Heat Pump');
    expect(engine.data.amperage_l1).toBe(0);
    expect(engine.data.temperature_leaving_dry_bulb).not.toBe(55.5);
    expect(ask).toHaveBeenCalledWith('Live Stream Data?', '', ['No', 'Yes']);
    expect(cloud.saveCustomerSiteEquipment).toHaveBeenCalledWith(undefined, false, vars.activeProject);
  });

  it("takes over the cloud's newest record of the system", async () => {
    const row = (name: string) => ({
      id: 5,
      zv_site_id: 6,
      zv_company_id: 7,
      o_json: JSON.stringify({ name, benchmarks: [{ benchmark: { targets: { superheat: 12 } } }] }),
      zv_site: { o_json: '{"site_name":"Mill"}', zv_customer: { o_json: '{"first_name":"Ann"}' } },
    });
    cloud.equipmentSearch.mockResolvedValueOnce({ data: [row('old'), row('new')] });
    await open(link('project', { type: 'zevar_predict_ac_install', json }));
    expect(vars.equipmentOf()).toMatchObject({ name: 'new', cloud_id: 5, company_id: 7, targets: { superheat: 12 } });
    expect(vars.siteOf()).toMatchObject({ site_name: 'Mill', cloud_id: 6, customer: { first_name: 'Ann' } });
  });

  it('keeps what has been entered while the cloud was silent', async () => {
    let answer: (reply: object) => void = () => undefined;
    cloud.equipmentSearch.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
    await open(link('project', { json: { ...json, customer: { phone: '1' } } }));
    await vi.advanceTimersByTimeAsync(5000);
    const photos = { equipment: { name: 'Equipment Photos', hasNotes: false, notes: null, photos: [] } };
    Object.assign(vars.equipmentOf()!, { condenser_serial: 'S9', photos });
    vars.siteOf()!.customer!.phone = '216';
    const system = { condenser_serial: 'S1', condenser_make: 'Halvex', photo_condenser: 'a.jpg', photos: { roof: {} } };
    const customer = { first_name: 'Ann', phone: '330' };
    const zv_site = { o_json: '{}', zv_customer: { id: 8, o_json: JSON.stringify(customer) } };
    answer({ data: [{ id: 5, o_json: JSON.stringify(system), zv_site }] });
    await vi.advanceTimersByTimeAsync(0);
    const { photo_condenser: _photo, ...others } = system;
    expect(vars.equipmentOf()).toEqual({ ...others, condenser_serial: 'S9', photos, cloud_id: 5 });
    expect(vars.siteOf()?.customer).toEqual({ first_name: 'Ann', phone: '216', cloud_id: 8 });
  });

  it('leaves the project alone that it repeats', async () => {
    const address = link('project', { type: 'zevar_predict_ac_install', id: '7', json });
    await open(address);
    const projects = Object.keys(vars.projects);
    const system = { ...vars.equipmentOf() };
    cloud.equipmentSearch.mockResolvedValueOnce({ data: [{ id: 5, o_json: '{"name":"other"}' }] });
    await open(address);
    expect(Object.keys(vars.projects)).toEqual(projects);
    expect(vars.equipmentOf()).toEqual(system);
  });

  it.each([
    ['takes over what was just measured in the quick tests', undefined, 7],
    ['begins without the readings of another project', 'RAZ', null],
  ])('%s', async (_, specialProjectType, reading) => {
    active().specialProjectType = specialProjectType;
    engine.data.pressure_static_return_external = 7;
    await open(link('project', { json }));
    expect(engine.data.pressure_static_return_external ?? null).toBe(reading);
  });

  it('builds each of two quick links from its own document', async () => {
    links.next(link('project', { id: '1', json: { project: { name: 'first' } } }));
    await vi.advanceTimersByTimeAsync(100);
    await open(link('project', { id: '2', json: { project: { name: 'second' } } }));
    expect(Object.values(vars.projects).map(({ name }) => name)).toEqual(['Quick Tests', 'first', 'second']);
  });

  it('without a document only switches the test mode', async () => {
    await open(link('project', { type: 'zevar_predict_furnace_maintenance' }));
    expect([vars.mode, engine.mode]).toEqual(['Gas Furnace', 'Gas Furnace']);
    expect(Object.keys(vars.projects)).toEqual(['staging']);
  });

  it('opens although the cloud does not answer', async () => {
    const returned = vi.spyOn(vars, 'returnToTestListFunction');
    cloud.equipmentSearch.mockReturnValueOnce(new Promise(() => undefined));
    await open(link('project', { json }));
    await vi.advanceTimersByTimeAsync(5000);
    expect(returned).toHaveBeenCalledOnce();
  });
});
