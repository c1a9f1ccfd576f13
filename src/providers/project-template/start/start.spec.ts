/*
 * Checks what a start leaves behind: the records of a new or duplicated project, the mode, the
 * readings in the engine and what counts as known to the cloud. The start helper loads a template,
 * runs openTest or specialTest and reads the active records back. A test that needs a phone with a
 * past prepares the services itself and passes them in, so that several starts share the same
 * vars, engine and store. Duplicates are made on the services of an earlier start, while modeOf is
 * checked on plain objects alone.
 */
import { describe, expect, it } from 'vitest';
import { readAt } from '../../global-vars/answer-paths';
import { filledIn } from '../../global-vars/own-names.fixture';
import { PROJECT_TYPES, type ProjectType } from '../../global-vars/project-types';
import { STAGING, type ProjectRecord } from '../../global-vars/records';
import { marksOf } from '../../global-vars/storing/marks';
import type { CloudSelection } from './cloud-selection';
import { createDuplicateProject } from './duplicate-project';
import { isOwnTest, modeOf, openTest, type OwnTest } from './open-test';
import { specialTest, type ProgramData } from './special-test';
import { startForTests } from './start.fixture';

/**
 * Starts one project and returns the records that are active afterwards. Passing services in
 * continues on the same phone; place then has no effect, since it is only used to make new ones. A
 * program reaches specialTest only, so it is ignored for the types that openTest handles. The
 * returned project, site and equipment stay those of this start, even when a later start makes
 * another project active.
 */
async function start(
  type: OwnTest,
  {
    selection,
    program,
    place,
  }: { selection?: CloudSelection; program?: ProgramData; place?: { latitude: number; longitude: number } } = {},
  all = startForTests(place),
) {
  const { services, template, vars } = all;
  // The heat pump variant has no template name of its own here and loads that of 'efficiency'. The
  // template is loaded before the records exist because openTest takes it as an argument, and it
  // is put to use only once they do.
  const loaded = await template.loadTemplate(type === 'efficiency-hp' ? 'efficiency' : type);
  if (isOwnTest(type)) openTest(services, type, loaded, selection);
  else specialTest(services, type as ProjectType, program, selection);
  template.useTemplate(loaded);
  return {
    ...all,
    key: vars.activeProject!,
    project: vars.projectOf()!,
    site: vars.siteOf()!,
    equipment: vars.equipmentOf()!,
  };
}

/** Each place in the new records, with the column of the job that fills it. */
const FROM_JOB = {
  'project.cloud_id': 'id',
  'project.name': 's_desc',
  'project.notes': 's_notes',
  'project.job_number': 's_job_number',
  'project.service_titan_job_id': 'service_titan_job_id',
  'site.cloud_id': 'zv_site_id',
  'site.service_titan_location_id': 'zv_site.service_titan_location_id',
  'site.location.address': 'zv_site.address.line1',
  'site.location.address2': 'zv_site.address.line2',
  'site.location.city': 'zv_site.address.city',
  'site.location.state': 'zv_site.address.state',
  'site.location.zip': 'zv_site.address.postal_code',
  'site.location.country': 'zv_site.address.country_code',
  'site.customer.cloud_id': 'zv_site.zv_customer.id',
  'site.customer.first_name': 'zv_site.zv_customer.s_first_name',
  'site.customer.last_name': 'zv_site.zv_customer.s_last_name',
  'site.customer.email': 'zv_site.zv_customer.email',
  'site.customer.phone': 'zv_site.zv_customer.s_phone_number',
  'site.customer.billing_address': 'zv_site.zv_customer.billing_address.line1',
  'site.customer.billing_address2': 'zv_site.zv_customer.billing_address.line2',
  'site.customer.billing_city': 'zv_site.zv_customer.billing_address.city',
  'site.customer.billing_state': 'zv_site.zv_customer.billing_address.state',
  'site.customer.billing_zip': 'zv_site.zv_customer.billing_address.postal_code',
  'site.customer.billing_country': 'zv_site.zv_customer.billing_address.country_code',
};

/** What a second system in the same home has in common with the first. */
const SHARED = [
  'phase',
  'voltage_nominal',
  'phase_ahu',
  'blower_motor_type',
  'all_electric',
  'zuz_cooling_system',
  'primary_heating_system',
  'primary_heating_fuel_type',
  'supplemental_heating',
  'dhw_fuel_type',
  'tonnage_nominal',
  'capacity_rated',
];

describe('Starting a project', () => {
  it.each(PROJECT_TYPES)(
    '%s: gets records, a name and a template of its own, and the engine has its system',
    async (type) => {
      const { engine, project, site, equipment, vars, template, key } = await start(type);
      // The new project must stand under a key of its own. The system of the quick tests already
      // stands under STAGING, which is why the new one is number 2 and two are counted below.
      expect(key).not.toBe(STAGING);
      expect(project.specialProjectType).toBe(type);
      // Expects a title, then date and time, such as 'Some Title 3/7/2026 9:05:00'. The pattern is
      // open at its end, so something may follow the seconds.
      expect(project.name).toMatch(/^\S.* \d+\/\d+\/\d{4} \d+:\d\d:\d\d/);
      expect([site.site_name, equipment.name, project.notes, project.tests]).toEqual(['Site 2', 'System 2', '', []]);
      expect([Object.keys(vars.sites).length, Object.keys(vars.equipment).length]).toEqual([2, 2]);
      expect([template.data.complete, engine.metering_device]).toEqual([false, equipment.metering_device]);
      const group = vars.projectIsBrandvik() ? 'Brandvik' : '';
      // Only the Brandvik types may begin with more than one group of photos; for every other type
      // one group at most is allowed.
      expect(Object.keys(equipment.photos ?? {}).length > 1).toBe(group === 'Brandvik');
    },
  );

  it('keeps a heat pump test as an air conditioner test, in the mode that heats', async () => {
    const { project, vars, engine, store } = await start('efficiency-hp');
    // The type loses its '-hp' and the mode carries the difference instead, in vars, in the engine
    // and in the store, where it must be found under 'active_mode'.
    expect([project.specialProjectType, vars.mode, engine.mode]).toEqual(['efficiency', 'Heat Pump', 'Heat Pump']);
    expect(await store.get('active_mode')).toBe('Heat Pump');
  });

  it.each<OwnTest>(['efficiency', 'Energy Star', 'Title 24 - AOR', 'RAZ'])(
    '%s: goes on with the powers that the quick tests have read',
    async (type) => {
      const all = startForTests();
      const { engine } = all;
      // Set before the start and calculated after it, so 2400 and 400 have to survive both the
      // start and the next calculation.
      Object.assign(engine, { electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' });
      Object.assign(engine.data, { power_condenser: 2400, power_ahu: 400 });
      await start(type, {}, all);
      engine.runCalculations();
      expect([engine.data.power_condenser, engine.data.power_ahu]).toEqual([2400, 400]);
    },
  );

  it('takes over how the quick tests were set up, but neither their photos nor their place in the cloud', async () => {
    const all = startForTests();
    // The first field after the name is a setting that should be taken over; cloud_id, record_key
    // and the photo belong to the old record and must not come along, or the new system would pass
    // for that one.
    Object.assign(all.vars.equipment[STAGING], {
      name: 'Equipment 1',
      metering_device: 'Piston',
      cloud_id: 7,
      record_key: 'quick',
      photo_condenser: 'old.jpg',
    });
    const first = await start('nist-efficiency', {}, all);
    expect(first.equipment).toMatchObject({ metering_device: 'Piston', name: 'System 2' });
    expect(Object.keys(first.equipment)).not.toEqual(expect.arrayContaining(['cloud_id']));
    expect(first.equipment).not.toHaveProperty('record_key');
    expect(first.equipment).not.toHaveProperty('photo_condenser');
    // Only the quick tests are a start; another project's system is its own.
    const second = await start('nist-efficiency', {}, all);
    // The first project had taken over the Piston, but the second start on the same phone must not
    // inherit it from there, so its system has a TXV.
    expect(second.equipment).toMatchObject({ metering_device: 'TXV', name: 'System 3' });
  });

  it('works with the chosen records, and measures a benchmarked system by its own good run', async () => {
    // The equipment carries both a target of 10 and a benchmark of 14, so the superheat shows
    // which of the two the new project goes by: it must be 14.
    const selection: CloudSelection = {
      project: { notes: 'Started', system_profile_submitted: true },
      site: { site_name: 'Bakery', cloud_id: 5, latitude: 1, longitude: 2, location: { city: 'Reno' } },
      customer: { first_name: 'Ann', cloud_id: 4 },
      equipment: {
        name: 'Roof',
        cloud_id: 6,
        photo_invoice: 'earlier.jpg',
        photos: {},
        targets: { superheat: 10 },
        benchmarks: [{ timestamp: 1, mode: 'efficiency', benchmark: { targets: { superheat: 14 } } }],
      },
    };
    // The phone knows a place other than that of the chosen site. The site has to stay at 1, 2
    // although a position is available.
    const place = { latitude: 39.5, longitude: -119.8 };
    const { project, site, equipment, vars } = await start('Title 24 - RNC', { selection, place });
    await Promise.resolve();
    expect(project).toMatchObject({ notes: 'Started', system_profile_submitted: true, title24_duct_test: {} });
    expect(project.title24?.project_information).toMatchObject({ duct_test: true, airflow: true });
    expect(site).toMatchObject({ cloud_id: 5, latitude: 1, longitude: 2, customer: { first_name: 'Ann' } });
    expect(site.title24?.project_information?.project_type).toBe('rnc');
    expect(equipment).toMatchObject({ name: 'Roof', cloud_id: 6, targets: { superheat: 14 } });
    // The prefix covers single photos such as photo_invoice as well as the photos object, so
    // neither kind of an earlier visit may remain.
    expect(Object.keys(equipment).filter((field) => field.startsWith('photo'))).toEqual([]);
    // The records must be copies: editing the new site's city to Elko may not reach into the
    // selection, which still says Reno.
    site.location!.city = 'Elko';
    expect(selection.site!.location!.city).toBe('Reno');
    expect(vars.mode).toBe('efficiency');
  });

  it.each([
    ['as the cloud has it now', true, '330'],
    ['with what was changed on the phone and not sent yet', false, '216'],
  ])('goes to a site that the phone knows, %s', async (_, isSent, phone) => {
    const all = startForTests();
    const { vars } = all;
    // The same cloud_id as in the selection is what makes this the known site. The project must
    // point to 'mill', and no second site may be added.
    vars.sites['mill'] = { cloud_id: 5, site_name: 'Mill', customer: { phone: '216' } };
    await vars.storeProjectStructure();
    const { records } = vars.recordKeeper;
    // Holding the present version for the cloud makes the site count as sent. The phone number of
    // the selection, 330, may then replace 216; without this step the phone's own 216 is still to
    // be sent and has to win.
    if (isSent) records.hold('sites', 'mill', 'cloud', records.versionOf(vars, 'sites', 'mill'));
    const count = Object.keys(vars.sites).length;
    const selection = { site: { cloud_id: 5, site_name: 'Mill' }, customer: { phone: '330' } };
    const { project, site } = await start('efficiency', { selection }, all);
    expect([project.siteKey, site.customer?.phone, Object.keys(vars.sites).length]).toEqual(['mill', phone, count]);
  });

  it('lets a job fill in what the phone does not know, but not undo what is still to be sent', async () => {
    const all = startForTests();
    const { vars } = all;
    // Nothing here is noted as known to the cloud, so phone and address count as unsent and stay,
    // while the missing email and city are filled in from the job.
    vars.sites['mill'] = { cloud_id: 5, customer: { phone: '330' }, location: { address: '2 Elm' } };
    const zv_customer = { s_phone_number: '216', email: 'a@example.com' };
    const zv_site = { zv_customer, address: { line1: '1 Elm', city: 'Akron' } };
    // The job has both a description and a project name, and the project takes the latter, 'Attic
    // unit'.
    const third_party = { id: 1, s_desc: 'No cooling', s_project_name: 'Attic unit', zv_site };
    const { project, site } = await start('efficiency', { selection: { site: { cloud_id: 5 }, third_party } }, all);
    expect(project).toMatchObject({ siteKey: 'mill', name: 'Attic unit' });
    expect(site.customer).toMatchObject({ phone: '330', email: 'a@example.com' });
    expect(site.location).toMatchObject({ address: '2 Elm', city: 'Akron' });
  });

  it('goes to a site of which one thing is still to be sent, with all else as the cloud has it', async () => {
    const all = startForTests();
    const { vars } = all;
    vars.sites['mill'] = { cloud_id: 5, site_name: 'Mill', customer: { phone: '216', first_name: 'Ann' } };
    const { records } = vars.recordKeeper;
    // First the whole site is noted as known to the cloud, then one name is changed, so that
    // exactly one field is unsent. The order matters: marks taken after the change would make Anne
    // count as sent.
    records.noteInCloud(vars, 'sites', 'mill', marksOf(vars.sites['mill']));
    vars.sites['mill'].customer!.first_name = 'Anne';
    const selection = { site: { cloud_id: 5, site_name: 'New Mill' }, customer: { phone: '330', first_name: 'Ann' } };
    const { site } = await start('efficiency', { selection }, all);
    expect(site).toMatchObject({ site_name: 'New Mill', customer: { phone: '330', first_name: 'Anne' } });
    // Marks are JSON text, hence the inner quotes. The phone number is now noted as 330, but the
    // first name still as Ann; since the record says Anne, that difference remains to be sent.
    expect(records.inCloud(vars, 'sites', 'mill')).toMatchObject({ customer: { phone: '"330"', first_name: '"Ann"' } });
  });

  it.each(PROJECT_TYPES)('%s: takes a system from the cloud for unchanged until somebody works on it', async (type) => {
    const system = { name: 'Roof', cloud_id: 6, system_type: 'Split', refrigerant: { name: 'R410A' } };
    const { vars, project } = await start(type, { selection: { equipment: system } });
    const { equipmentKey = '' } = project;
    // Called before the comparison, so that setting up the photos must not make the system look
    // changed either. The same goes for the defaults that a program adds during its start.
    vars.initializeEquipmentPhotos(vars.activeProject!);
    const known = vars.recordKeeper.records.inCloud(vars, 'equipment', equipmentKey);
    expect(known).toEqual(marksOf(vars.equipment[equipmentKey]));
  });

  describe('of a job that has been begun', () => {
    const begun = { specialProjectType: 'efficiency', name: 'Attic', notes: 'Gate', tests: [{ test_id: 'a' }] };
    // The job carries the project begun earlier as JSON in o_json, next to columns of its own.
    // Name and notes agree in both, so taking them over leaves no difference to send.
    const third_party = {
      id: 7,
      o_json: JSON.stringify(begun),
      service_titan_job_id: 'J1',
      s_desc: 'No cooling',
      s_project_name: 'Attic',
      s_notes: 'Gate',
      s_job_number: '12',
    };

    it('goes on with its tests, and sends nothing back that nobody has touched', async () => {
      const { project, vars, key } = await start('efficiency', { selection: { third_party } });
      expect(project).toMatchObject({ ...begun, cloud_id: 7, job_number: '12' });
      // What came with the job is noted as known to the cloud. Tests are noted one by one under
      // their test_id, here 'a', so a test added later can be told from this one.
      expect(vars.recordKeeper.records.inCloud(vars, 'projects', key)).toMatchObject({
        name: '"Attic"',
        notes: '"Gate"',
        job_number: '"12"',
        tests: { a: expect.any(String) },
      });
    });

    it('has one of its own for another kind, without the tests of the first', async () => {
      const program = await start('RAZ', { selection: { third_party } });
      // The job was begun as 'efficiency', so a RAZ project may not take over its identity:
      // cloud_id stays undefined, the job's number 7 is kept in job_project_id, and the name comes
      // from the description instead of 'Attic'.
      expect(program.project).toMatchObject({ tests: [], name: 'No cooling', job_project_id: 7 });
      expect(program.project.cloud_id).toBeUndefined();
      // Also while the cloud has not heard of the first one.
      const all = await start('efficiency', { selection: { third_party: { ...third_party, o_json: null } } });
      // Without o_json the job does not tell that it was begun; only the first project on this
      // same phone, which already has cloud_id 7, can show that the number is taken. Both starts
      // therefore share their services.
      const { project } = await start('RAZ', { selection: { third_party: { ...third_party, o_json: null } } }, all);
      expect([all.project.cloud_id, project.cloud_id]).toEqual([7, undefined]);
    });
  });

  it('places the site where the phone is, unless the phone only guesses', async () => {
    const found = await start('efficiency', { place: { latitude: 39.5, longitude: -119.8 } });
    const lost = await start('efficiency');
    // The position is answered through a promise and the start does not wait for it, so the check
    // gives it a turn first. Without an answer the latitude must stay undefined rather than become
    // zero.
    await Promise.resolve();
    expect(found.site).toMatchObject({ latitude: 39.5, longitude: -119.8 });
    expect(lost.site.latitude).toBeUndefined();
  });

  it.each([
    [41.1, -81.2],
    [null, ''],
  ])('fills the records with the columns of a job that lies at %s, %s', async (lat, lng) => {
    const places = Object.values(FROM_JOB);
    // Every column is filled with its own path as its value, so reading site.customer.phone must
    // give 'zv_site.zv_customer.s_phone_number'. A column that lands in the wrong place shows up
    // at once by its name.
    const third_party = filledIn<object>(places, { 'zv_site.address.lat': lat, 'zv_site.address.lng': lng });
    const { project, site, equipment } = await start('RAZ', { selection: { equipment: { cloud_id: 8 }, third_party } });
    const records = { project, site, equipment };
    expect(Object.keys(FROM_JOB).map((place) => readAt(records, place))).toEqual(places);
    expect(equipment.cloud_id).toBe(8);
    // Project, site and system all get the job's coordinates. With null and an empty string none
    // of them may get any, not even a zero or the empty string itself.
    for (const { latitude, longitude } of [project, site, equipment])
      expect([latitude, longitude]).toEqual(lat ? [lat, lng] : [undefined, undefined]);
  });

  it('keeps what the company knows of a site where the job says nothing', async () => {
    const customer = { first_name: 'Ann', phone: '5550100', cloud_id: 4 };
    const location = { address: '1 Elm', city: 'Reno' };
    // These names and the number '0' are placeholders that count as no answer. If they were taken
    // for real ones, they would replace Ann and her phone number, which the company already knows.
    const nameless = { s_first_name: 'First Name', s_last_name: 'Last Name', s_phone_number: '0' };
    const third_party = { s_desc: 'No cooling', zv_site: { zv_customer: nameless } };
    const selection = { customer, site: { cloud_id: 5, location }, third_party };
    const { project, site } = await start('efficiency', { selection });
    expect([site.customer, site.location, site.cloud_id, project.name]).toEqual([customer, location, 5, 'No cooling']);
  });

  it('gives a program what its office knows, and the office its number', async () => {
    // Only an address and a zip are given, the latter as a string that has to keep its leading
    // zero. performTuneUp below is not among these values: it is something this program begins
    // with.
    const program = { program_id: 'P1', project_number: 3, address: '1 Elm', zip: '02139' };
    const { project, site, engine, equipment, asked } = await start('Vuvaziz Azuvozuv - HES', { program });
    expect(project).toMatchObject({ program_id: 'P1', project_number: 3, performTuneUp: 'Yes' });
    expect(project).not.toHaveProperty('performDuctTest');
    expect(site).toMatchObject({
      location: { address: '1 Elm', zip: '02139' },
      customer: { billing_address_same: true },
    });
    expect(asked).toEqual([['openProject', 10]]);
    // The refrigerant must agree between the engine, which calculates with it, and the stored
    // system. Nothing was chosen here, so both have the R22 that specialTest fills in for this
    // kind of program.
    expect([engine.refrigerant.name, equipment.refrigerant?.name]).toEqual(['R22', 'R22']);
    expect([equipment.metering_device, engine.data.power_factor]).toEqual(['Fixed Orifice', 0.95]);
  });

  it('shows the partner firm its colours, its refrigerant and the guided charge', async () => {
    const all = startForTests();
    const { vars, engine, equipment } = await start('Sarnell', {}, all);
    expect([vars.selectedTheme, engine.showChargeAirflow, engine.refrigerant.name]).toEqual([
      'sarnell-theme',
      true,
      'R22',
    ]);
    expect([equipment.refrigerant?.name, equipment.efficiency_seasonal]).toEqual(['R22', '10-12']);
    // A second start on the same phone shows that theme and guided charge are put back, and do not
    // linger from the partner's project.
    await start('RAZ', {}, all);
    expect([vars.selectedTheme, engine.showChargeAirflow]).toEqual(['zv-theme', false]);
  });

  it('duplicates a project at the same site, with nothing measured', async () => {
    const all = await start('Vuvaziz Azuvozuv - HES');
    const { services, vars, project, engine } = all;
    // Of these three only the install date may reach the copy: notes begin empty again, and
    // submitted is gone, since the copy has not been handed in.
    Object.assign(project, { install_date: '2026-03-07', notes: 'first', submitted: true });
    // Each shared field gets its own name as its value, so one that is lost or mixed up is seen in
    // the comparison. The serial number belongs to one unit and serves as the counterexample.
    Object.assign(all.equipment, filledIn(SHARED), { refrigerant: { name: 'R410A' }, condenser_serial: 'A1' });
    Object.assign(engine.data, { pressure_condenser: 300, power_ahu: 400, power_strip: 5000 });
    await createDuplicateProject(services, 'Vuvaziz Azuvozuv - HES');
    const copy = vars.projectOf()!;
    expect([copy.siteKey, copy.install_date, copy.notes, copy.tests]).toEqual([project.siteKey, '2026-03-07', '', []]);
    expect(copy.submitted).toBeUndefined();
    expect(copy.equipmentKey).not.toBe(project.equipmentKey);
    // The refrigerant comes along from the first system, but the metering device does not: this
    // program had set it to 'Fixed Orifice', and the copy has a TXV.
    expect(vars.equipmentOf()).toMatchObject({
      ...filledIn(SHARED),
      refrigerant: { name: 'R410A' },
      metering_device: 'TXV',
      name: 'System 3',
    });
    expect(vars.equipmentOf()).not.toHaveProperty('condenser_serial');
    const { pressure_condenser, power_ahu, power_strip } = engine.data;
    expect([pressure_condenser, power_ahu, power_strip]).toEqual([undefined, undefined, undefined]);
  });

  it('leaves the tests of the duplicated project as they are', async () => {
    const { services, project, engine } = await start('Vuvaziz Azuvozuv - HES');
    project.tests = [{ testInfo: { data: { pressure_condenser: 300 } } }];
    // Brings the stored reading of 300 into engine.data. The duplicate must then empty the engine
    // without emptying the test it was read from, which would happen if both were one object
    // cleared in place.
    engine.enterTestHalf('ac_system_test_in', 'electrical');
    expect(engine.data.pressure_condenser).toBe(300);
    await createDuplicateProject(services, 'Vuvaziz Azuvozuv - HES');
    expect(engine.data.pressure_condenser).toBeUndefined();
    expect(project.tests).toMatchObject([{ testInfo: { data: { pressure_condenser: 300 } } }]);
  });

  it('knows in which mode each kind of project goes on', () => {
    const tests = [{ type: 'Heat Pump: Heating Snapshot', timestamp_created: 7 }];
    const cooling = [{ type: 'A/C System Snapshot', timestamp_created: 7 }];
    // The time is weighed against timestamp_created of the tests, which is 7. With 7 the mode left
    // on this phone still holds; with 6 a later test exists, and for 'efficiency' that test
    // decides instead.
    const left = (mode: string, time: number) => ({ goes_on_in: { mode, time } });
    // A duct test tells nothing about the mode. With a heating test before it the answer stays
    // 'Heat Pump', and with a cooling test in between it becomes 'efficiency', so the last test
    // that does tell one decides.
    const ducts = { type: 'Return Duct Leakage Test' };
    // Kinds differ in what may move them. The furnace test moves 'DozidadUzede' to 'Gas Furnace'
    // but not 'VUZO IEMF', which needs its test_type for that; RAZ keeps the 'Heat Pump' it was
    // left in despite a later cooling test; and the Brandvik heat pump ignores that it was left in
    // 'efficiency'. A project without a type gives undefined.
    const cases = [
      [{ specialProjectType: 'Refrigeration' }, 'Refrigeration'],
      [{ specialProjectType: 'Gas Furnace Test' }, 'Gas Furnace'],
      [{ specialProjectType: 'RAZ' }, 'efficiency'],
      [{ specialProjectType: 'efficiency' }, 'efficiency'],
      [{ specialProjectType: 'efficiency', tests }, 'Heat Pump'],
      [{ specialProjectType: 'efficiency', tests: [...tests, ducts] }, 'Heat Pump'],
      [{ specialProjectType: 'efficiency', tests: [...tests, { type: 'A/C System Snapshot' }, ducts] }, 'efficiency'],
      [{ specialProjectType: 'DozidadUzede', tests: [{ type: 'Gas Furnace Data' }] }, 'Gas Furnace'],
      [{ specialProjectType: 'VUZO IEMF', tests: [{ type: 'Gas Furnace Data' }] }, 'efficiency'],
      [{ tests }, undefined],
      // As this phone has left it, unless a colleague has tested it since.
      [{ specialProjectType: 'efficiency', tests, ...left('nist-efficiency', 7) }, 'nist-efficiency'],
      [{ specialProjectType: 'efficiency', tests, ...left('nist-efficiency', 6) }, 'Heat Pump'],
      [{ specialProjectType: 'efficiency', tests: cooling, ...left('Heat Pump', 6) }, 'efficiency'],
      [{ specialProjectType: 'nist-efficiency-hp', tests: cooling }, 'nist-efficiency'],
      // Its own test has no row that leads out of a furnace's.
      [{ specialProjectType: 'Title 24 - AOR', ...left('Gas Furnace', 7) }, 'efficiency'],
      [{ specialProjectType: 'Title 24 - AOR', ...left('Heat Pump', 7) }, 'Heat Pump'],
      [{ specialProjectType: 'VUZO IEMF', test_type: 'Gas Furnace', ...left('Gas Furnace', 7) }, 'Gas Furnace'],
      [{ specialProjectType: 'Gas Furnace Test', tests: cooling }, 'efficiency'],
      [{ specialProjectType: 'RAZ', tests: cooling, ...left('Heat Pump', 6) }, 'Heat Pump'],
      [{ specialProjectType: 'Brandvik - Package Heat Pump', ...left('efficiency', 7) }, 'Heat Pump'],
    ] as const;
    for (const [project, mode] of cases) expect(modeOf(project as ProjectRecord)).toBe(mode);
  });

  it('duplicates a project with the photo of its meter, whose form counts as done', async () => {
    const { services, vars, equipment } = await start('REDozezu - Low Income');
    // A duplicate at the same site has the same meter, so its photo comes along and the utility
    // form counts as handed in. The neighbour's copy in the next test gets neither.
    equipment.photo_meter = 'meter.jpg';
    await createDuplicateProject(services, 'REDozezu - Low Income');
    expect([vars.equipmentOf()?.photo_meter, vars.projectOf()?.utility_information_submitted]).toEqual([
      'meter.jpg',
      true,
    ]);
  });

  it.each([
    ['Rent', 'Lou', { owner_phone: '5550177' }, { billing_address: '9 Oak', property_owner_first_name: 'Lou' }],
    ['Own', '', {}, { property_owner_first_name: '' }],
  ])('a neighbour has the building, a landlord (%s) and whoever pays ("%s")', async (own_or_rent, owner, his, pays) => {
    const { services, vars, site, equipment } = await start('REDozezu - Low Income');
    equipment.photo_meter = 'meter.jpg';
    // What belongs to the building goes along to the neighbour, while everything in the next
    // object belongs to one flat or its tenant and has to be left behind, cloud_id included, or
    // the new site would pass for the old one.
    const inBuilding = { building_type: 'Condo', latitude: 41.4 };
    const inFlat = { site_name: 'Upstairs', zuz: { customer_meter_id: 'M-1' }, cloud_id: 7, tenant_age_65: 'Yes' };
    const tenant = { first_name: 'Ann', phone: '5550100', account_number: '12', cloud_id: 8 };
    Object.assign(site, inBuilding, inFlat, {
      own_or_rent,
      owner_phone: '5550177',
      title24: { project_information: { client_name: 'Ann' } },
      location: { address: '1 Elm', address2: 'Apt 1', city: 'Jackson' },
      customer: { ...tenant, property_owner_first_name: owner, billing_address: '9 Oak' },
    });
    // A deep copy, because the nested customer, location and title24 objects could otherwise be
    // changed together with the original and the comparison at the end would not notice.
    const before = structuredClone(site);
    await createDuplicateProject(services, 'REDozezu - Low Income', true);
    // Compared as a whole, so any further field of the old tenant fails the test. The street stays
    // but 'Apt 1' is emptied. In the rented case the owner's phone, Lou and the billing address 9
    // Oak remain; in the other case they are gone.
    expect(vars.siteOf()).toEqual({
      ...inBuilding,
      ...his,
      site_name: 'Site 3',
      title24: { project_information: {} },
      title24_project_information: {},
      location: { address: '1 Elm', address2: '', city: 'Jackson' },
      customer: { name: '', phone: '', email: '', ...pays },
    });
    expect(site).toEqual(before);
    expect(vars.equipmentOf()).not.toHaveProperty('photo_meter');
    expect(vars.projectOf()?.utility_information_submitted).toBe(false);
  });

  it('duplicates a multifamily project for the next apartment, whose system has no nameplate yet', async () => {
    const { services, vars, project, key, template, equipment } = await start('VUZO IEMF');
    // Make, model, size and phase are expected to be alike in the next apartment. The serial
    // numbers, the barcode, the cloud_id and the photos in own identify a single unit and may not
    // be copied.
    const kind = { condenser_make: 'Halvex', condenser_model: 'H3', tonnage_nominal: '3', phase: 'Single' };
    const photos = { equipment: { name: 'Photos', hasNotes: false, notes: null, photos: [] } };
    const own = { condenser_serial: 'A-1', ah_serial: 'A-2', system_barcode: '123', cloud_id: 7, photos };
    Object.assign(equipment, kind, own, { photo_invoice: `${key}_invoice_1.jpg` });
    // Set here and again on the copy, so that the two checks of the invoice differ only in whether
    // the photo is there: present for the first project, missing for the second.
    project.review_submitted = true;
    expect(template.checkMissing(['data.review.photo_invoice'])).toBe(false);
    await createDuplicateProject(services, 'VUZO IEMF');
    // The papers of the first visit are none of the second.
    vars.projectOf()!.review_submitted = true;
    expect(template.checkMissing(['data.review.photo_invoice'])).toBe(true);
    const copy = vars.projectOf()!;
    expect([copy.siteKey, copy.system_profile_submitted]).toEqual([project.siteKey, true]);
    expect(copy.name).toMatch(/^VUZO IEMF /);
    expect(vars.equipmentOf()).toMatchObject({ ...kind, name: 'System 3' });
    // Checks that the fields are absent altogether, and not merely empty.
    for (const field of [...Object.keys(own), 'photo_invoice']) expect(vars.equipmentOf()).not.toHaveProperty(field);
    // The profile counts as done because the copy keeps the kind of system, whereas the form with
    // the unit's own data has to be filled in anew.
    const done = (form: string) => template.entry(`equipment_information.${form}`)?.complete;
    expect(['system_information', 'system_profile'].map(done)).toEqual([false, true]);
    // The first system is looked up by its key, since the copy is the active one now. It must
    // still have its serial numbers and photos, so leaving them out of the copy did not delete
    // them at the source.
    expect(vars.equipment[project.equipmentKey!]).toMatchObject({ ...own, name: 'System 2' });
  });
});
