/*
 * Runs demo projects through gatherProjectData and compares what comes out with tables of expected
 * values. The path tables serve twice: withProject fills the records at those paths, and the first
 * test expects the same paths back as values, so a mixed-up field shows at once. OFFICES says how
 * project types differ, and a type without a row is held to NOBODY. The later cases change the
 * live records that withProject returns and then gather, so any change has to come before the call
 * to gather. They cover tests of other units, missing readings, repeated submissions, photos, and
 * the copy that leaves out account and meter.
 */
import { describe, expect, it } from 'vitest';
import { writeDate } from '../../global-vars/dates';
import { filledIn } from '../../global-vars/own-names.fixture';
import { PROJECT_TYPES, type ProjectType } from '../../global-vars/project-types';
import type { EquipmentRecord, ProjectRecord, SiteRecord } from '../../global-vars/records';
import { demoEngine } from '../fixtures/demo.fixture';
import { stripZuzPii } from './submission';

/** Each field that an administrator reads, with the answer that fills it. */
const CUSTOMER = {
  first_name: 'site.customer.first_name',
  last_name: 'site.customer.last_name',
  phone: 'site.customer.phone',
  email: 'site.customer.email',
  address: 'site.location.address',
  address2: 'site.location.address2',
  city: 'site.location.city',
  state: 'site.location.state',
  zip: 'site.location.zip',
  account_number: 'site.customer.account_number',
  meter_number: 'site.zuz.customer_meter_id',
};
/**
 * The address comes from the same site.location paths as in CUSTOMER, because both blocks are
 * built from the one site record.
 */
const SITE = {
  address: 'site.location.address',
  address2: 'site.location.address2',
  city: 'site.location.city',
  state: 'site.location.state',
  zip: 'site.location.zip',
  approx_sq_ft: 'site.house_square_feet',
  year_built: 'site.house_age',
  building_type: 'site.building_type',
  gps_address: 'site.googleAddress',
  geo_latitude: 'site.latitude',
  geo_longitude: 'site.longitude',
};
/**
 * The left side is the name in the submission, the right side the place in the record. They differ
 * in places: heating_cooling_fuel_type is read from zuz_system_type, refrigerant from the name
 * inside an object, and the targets are flattened. Tonnage, rated capacity and seer are not
 * listed, since they need real figures, which withProject supplies.
 */
const EQUIPMENT = {
  name: 'equipment.name',
  heating_cooling_system: 'equipment.zuz_heating_system',
  heating_cooling_fuel_type: 'equipment.zuz_system_type',
  central_ac: 'equipment.zuz_cooling_system',
  condenser_make: 'equipment.condenser_make',
  condenser_model: 'equipment.condenser_model',
  condenser_serial: 'equipment.condenser_serial',
  ah_make: 'equipment.ah_make',
  ah_model: 'equipment.ah_model',
  ah_serial: 'equipment.ah_serial',
  evaporator_make: 'equipment.evaporator_make',
  evaporator_model: 'equipment.evaporator_model',
  evaporator_serial: 'equipment.evaporator_serial',
  airflow_nominal: 'equipment.airflow_nominal',
  airflow_rated: 'equipment.airflow_rated',
  blower_motor_type: 'equipment.blower_motor_type',
  capacity_latent_rated: 'equipment.capacity_latent_rated',
  capacity_sensible_rated: 'equipment.capacity_sensible_rated',
  efficiency_seasonal: 'equipment.efficiency_seasonal',
  evaporator_high_efficiency: 'equipment.evaporator_high_efficiency',
  extended_performance_conditions: 'equipment.extended_performance_conditions',
  line_set_length: 'equipment.line_set_length',
  metering_device: 'equipment.metering_device',
  phase: 'equipment.phase',
  phase_ahu: 'equipment.phase_ahu',
  refrigerant: 'equipment.refrigerant.name',
  sensible_heat_ratio_rated: 'equipment.sensible_heat_ratio_rated',
  system_type: 'equipment.system_type',
  voltage_nominal: 'equipment.voltage_nominal',
  voltage_nominal_ahu: 'equipment.voltage_nominal_ahu',
  latitude: 'equipment.latitude',
  longitude: 'equipment.longitude',
  targets_subcooling_fixed: 'equipment.targets.subcooling_fixed',
  targets_subcooling_non_fixed: 'equipment.targets.subcooling_non_fixed',
  targets_superheat_non_fixed: 'equipment.targets.superheat_non_fixed',
};
const PROJECT = { distributor: 'project.zuz_distributor', notes: 'project.notes' };
/**
 * Expected among the images only where an office takes pictures; gatherProjectData adds them after
 * its early return for the others.
 */
const SIGNED = {
  signature: 'project.signature',
  pm_signature: 'project.pm_signature',
  ta_signature: 'project.ta_signature',
};
/**
 * The map is set before that early return, so it is expected for every type.
 */
const MAP = { map: 'project.mapImg' };
/**
 * Answers that only some programs send on: the number becomes ref_id, and the heating type goes
 * out with the airflows per ton. The keys here are used by this spec alone and are not names in
 * the submission.
 */
const OTHERS = { number: 'project.project_reference_id', heats: 'equipment.pri_heat_equip_type' };

/** Figures of three saved tests, with the time of each. */
const MEASURED = [
  { efficiency: '9.5', airflow: 1200, airflow_estimated: 1170, capacity_total: 27_000 },
  { efficiency: '11', airflow: 1140, airflow_estimated: 1050, capacity_total: 30_000 },
  { efficiency: 12, airflow: 1110, airflow_estimated: 1080, capacity_total: 33_000 },
];
/**
 * Noon UTC on 17, 18 and 19 March 2020, as months count from 0. An index here belongs to the same
 * index in MEASURED.
 */
const SAVED = MEASURED.map((_, at) => Date.UTC(2020, 2, 17 + at, 12));
/**
 * The first two tests divided by the 3 tons from withProject: 1200 / 3 = 400, 1170 / 3 = 390, 1140
 * / 3 = 380 and 1050 / 3 = 350. Efficiency and capacity stay as measured.
 */
const PER_TON = [
  { ...MEASURED[0], airflow: 400, airflow_estimated: 390 },
  { ...MEASURED[1], airflow: 380, airflow_estimated: 350 },
];

/**
 * What one office is expected to get. Optional members that are left out mean that the matching
 * value must be undefined in the submission, not that it goes unchecked, except for tuneUp in the
 * test with the answer No.
 */
interface Sent {
  /** What the office calls the program. */
  type: number;
  /** Whether the system was tuned up: it was, as the project says, or nothing. */
  tuneUp?: true | 'as answered';
  /** Which of the saved tests it gets as that before the work, and as that after it. */
  tests: readonly [before: number | null, after: number];
  /**
   * The time of a test goes out as text from writeDate; without this it stays a number of
   * milliseconds.
   */
  times?: 'written';
  /**
   * With 'map' neither the signatures nor the key imagesObj may be there.
   */
  pictures: 'all' | 'map';
  /** How the numbers of its submissions begin. */
  reference?: string;
  /** What else it gets. */
  more?: 'project number' | 'gain' | 'per ton' | 'no account';
}

/**
 * The common case, spread into many rows below. A row that differs must put its own value after
 * the spread.
 */
const TWO = { tuneUp: 'as answered', tests: [0, 1], times: 'written', pictures: 'all' } as const;
/**
 * Expected without an office: only the newest test, index 2, goes out, and it counts as the one
 * after the work.
 */
const NOBODY: Sent = { type: 600, tests: [null, 2], pictures: 'all' };
/** A contractor's unit, whose photos are in the cloud already. */
const UNIT: Sent = { ...NOBODY, pictures: 'map' };

/**
 * The table is partial, so a project type that gets no row here is expected to behave like NOBODY.
 * The first row sets times back to undefined because TWO would otherwise bring 'written' along.
 */
const OFFICES: Partial<Record<ProjectType, Sent>> = {
  'REDozezu - Low Income': { ...TWO, type: 1, times: undefined },
  'REDozezu - Midstream': { type: 2, tuneUp: 'as answered', tests: [null, 0], pictures: 'all' },
  RAZ: { ...TWO, type: 3, pictures: 'map', more: 'project number' },
  'Vuvaziz Azuvozuv - Mfg': { ...TWO, type: 4, more: 'gain' },
  'Vuvaziz Azuvozuv - Multi': { ...TWO, type: 5, more: 'gain' },
  'Dozevuz Arezozizave': { ...TWO, type: 6, more: 'per ton' },
  'VUZO Whole House': { ...TWO, type: 7, tuneUp: true, reference: 'ZVKCPL_2100_' },
  'VUZO IEMF': { ...TWO, type: 8, tuneUp: true, reference: 'ZVKCPL_2101_' },
  'Vuvaziz Azuvozuv - Low Income': { ...TWO, type: 9, more: 'gain' },
  'Vuvaziz Azuvozuv - HES': { ...TWO, type: 10, more: 'gain' },
  'Vuvaziz Azuvozuv - Commercial': { ...TWO, type: 11, more: 'gain' },
  Sarnell: { type: 12, tuneUp: true, tests: [0, 1], pictures: 'all' },
  DozidadUzede: { type: 101, tuneUp: true, tests: [null, 2], pictures: 'all', more: 'no account' },
  'Brandvik - Gas Package Unit': UNIT,
  'Brandvik - Horizontal Split Gas': UNIT,
  'Brandvik - Upflow Gas Split': UNIT,
  'Brandvik - Package Heat Pump': UNIT,
  'Brandvik - Heat Pump Horizontal': UNIT,
  'Brandvik - Upflow Split': UNIT,
};

/** A project of that type with an answer to everything. It need not be the active one. */
function withProject(specialProjectType: string | undefined, answers: ProjectRecord = {}) {
  const { engine, globals } = demoEngine();
  const places = [CUSTOMER, SITE, EQUIPMENT, PROJECT, SIGNED, MAP, OTHERS].flatMap((fields) => Object.values(fields));
  // These three are calculated with or turned into numbers, so a path as text would not do. They
  // are texts on purpose: seer must come out as the number 16, while tonnage and rated capacity go
  // out as the same text.
  const records = filledIn<{ project: ProjectRecord; site: SiteRecord; equipment: EquipmentRecord }>(places, {
    'equipment.tonnage_nominal': '3',
    'equipment.capacity_rated': '36000',
    'project.installationSeer': '16',
  });
  // Order matters: some offices take tests by place, with index 0 before the work and 1 after it,
  // and others look for the newest from the end. None names a unit here, and such tests count as
  // the project's own.
  const tests = MEASURED.map((data, at) => ({ testInfo: { timestamp_created: SAVED[at], data } }));
  // The answers come last, so a case can replace anything, even the tests. The two keys lead to
  // the site and equipment stored below.
  const project = { ...records.project, specialProjectType, tests, siteKey: 'a', equipmentKey: 'b', ...answers };
  globals.projects['job'] = project;
  globals.sites['a'] = records.site;
  globals.equipment['b'] = records.equipment;
  // Handed out as a function so that a case can still change the records first, and can gather
  // more than once.
  return { engine, globals, project, gather: () => engine.gatherProjectData('job') };
}

describe('A finished project', () => {
  // The last two have no row in OFFICES: a project without a type, and a type text that no office
  // goes by.
  it.each([...PROJECT_TYPES, undefined, 'efficiency-hp'])('of type %s reaches its office whole', async (type) => {
    const { tuneUp, tests, times, pictures, reference, more, ...office } = OFFICES[type as ProjectType] ?? NOBODY;
    // HPIQ is not the plain HP that gets flat figures, so the gain is still calculated from the
    // readings. It is also what makes income_qualified true for the program with airflows per ton.
    const { gather, project, globals } = withProject(type, { performTuneUp: 'Yes', program_type: 'HPIQ' });
    // Taken before gathering, since project is the live record. The comparison at the end shows
    // that rewritten times and divided airflows touch only copies.
    const saved = structuredClone(project.tests);
    const { Object: content, ref_id } = await gather();
    const measured = more === 'per ton' ? PER_TON : MEASURED;
    const test = (at: number | null) =>
      at === null
        ? undefined
        : { timestamp_created: times ? writeDate(new Date(SAVED[at])) : SAVED[at], data: measured[at] };

    // toEqual treats an undefined member like a missing one, so fields that a program doesn't want
    // can be written here as undefined.
    expect(content.project).toEqual({
      ...PROJECT,
      type: office.type,
      perform_duct_test: false,
      perform_hvac_tuneup: tuneUp && true,
      income_qualified: more === 'per ton' ? true : undefined,
    });
    expect(content.customer).toEqual({
      ...CUSTOMER,
      ...(more === 'no account' && { account_number: null, meter_number: null }),
    });
    expect(content.site).toEqual({ ...SITE, new_construction: false });
    expect(content.equipment).toEqual({
      ...EQUIPMENT,
      tonnage_nominal: '3',
      capacity_rated: '36000',
      seer: 16,
      pri_heat_equip_type: more === 'per ton' ? OTHERS.heats : undefined,
    });
    expect(content.tests).toEqual({ hvac_tuneup_test_in: test(tests[0]), hvac_tuneup_test_out: test(tests[1]) });
    expect(content.images).toEqual({ ...MAP, ...(pictures === 'all' && SIGNED) });
    // The key itself is checked rather than its value, because imagesObj may also be null when
    // photos can't be read.
    expect('imagesObj' in content).toBe(pictures === 'all');
    expect(ref_id).toBe(more === 'project number' ? OTHERS.number : undefined);
    // The random part is a whole number below 1e10, so it has one to ten digits. The digits within
    // the prefix stay because an underscore ends it.
    expect(content.projectObj['ref_id']?.replace(/\d{1,10}$/, '')).toBe(reference);
    // 30000 of 36000 is 83.33 percent, sent with the project as text with one decimal.
    expect(content.projectObj['efficiency']).toBe(more === 'per ton' ? '83.3' : undefined);
    // 11 - 9.5 = 1.5, although both readings were saved as text.
    expect(content.equipmentObj['efficiency_loss']).toBe(more === 'gain' ? 1.5 : undefined);
    expect(content.equipmentObj['percent']?.toFixed(2)).toBe(more === 'gain' ? '83.33' : undefined);
    // The gain is also written to the stored equipment, so both sides carry it. Were it only in
    // the copy, this would fail for the programs with a gain.
    expect(content.equipmentObj).toEqual(globals.equipment['b']);
    expect(content.siteObj).toEqual(globals.sites['a']);
    expect(project.tests).toEqual(saved);
  });

  it.each(PROJECT_TYPES)('of type %s says whether there was work', async (type) => {
    const answers = { performTuneUp: 'No', performDuctTest: 'Yes', installationType: 'New Construction' };
    const { project, site } = (await withProject(type, { ...answers, program_type: 'AC' }).gather()).Object;
    const { tuneUp, more } = OFFICES[type] ?? NOBODY;
    // With the answer No, a program marked true still reports a tune-up, while one marked 'as
    // answered' says false. Programs without the mark are not checked for it here.
    expect(project).toMatchObject({ perform_duct_test: true, ...(tuneUp && { perform_hvac_tuneup: tuneUp === true }) });
    expect(project['income_qualified']).toBe(more === 'per ton' ? false : undefined);
    expect(site['new_construction']).toBe(true);
  });

  // Some programs ask for it with the project, others with the building.
  it.each([
    [{ installationType: 'New Construction' }, { new_construction: 'No' }, true],
    [{ installationType: 'Existing Building' }, { new_construction: 'Yes' }, true],
    [{ installationType: 'Existing Building' }, { new_construction: 'No' }, false],
  ])('of %o in a building of %o is new: %s', async (answers, building, isNew) => {
    // Either answer is enough to make the building new; only when both deny it is the result
    // false.
    const { gather, globals } = withProject('RAZ', answers);
    Object.assign(globals.sites['a'], building);
    expect((await gather()).Object.site['new_construction']).toBe(isNew);
  });

  // The second value gives the expected role and the index of the test in it.
  it.each([
    ['RAZ', { hvac_tuneup_test_out: 1 }],
    ['Sarnell', { hvac_tuneup_test_in: 1 }],
    ['REDozezu - Midstream', {}],
    ['DozidadUzede', { hvac_tuneup_test_out: 1 }],
  ])('of type %s has no tests of other units', async (type, places) => {
    const { gather, project } = withProject(type);
    // Only the middle test is left to this unit. RAZ goes by place, so index 1 stays the test
    // after the work and nothing fills the other role. Sarnell takes it as the test before the
    // work, Midstream looks only at index 0 and gets none, and DozidadUzede gets the newest that
    // remains.
    for (const at of [0, 2]) Object.assign(project.tests![at].testInfo!, { equipmentKey: 'before' });
    const sent = Object.entries(places).map(([role, at]) => [role, { data: MEASURED[at] }]);
    expect((await gather()).Object.tests).toMatchObject(Object.fromEntries(sent));
    // toMatchObject lets extra roles pass, so the keys are compared as well.
    expect(Object.keys((await gather()).Object.tests)).toEqual(Object.keys(places));
  });

  it('has only the tests that there are, or the one that was chosen', async () => {
    const { engine, gather, project } = withProject('RAZ');
    // splice cuts off the second and third test and returns them; the project keeps the first, and
    // last is the third.
    const [, last] = project.tests!.splice(1);
    expect(Object.keys((await gather()).Object.tests)).toEqual(['hvac_tuneup_test_in']);
    project.notes = 'Ring twice';
    // A given test replaces the choice by roles: it goes out alone as system_test, with the notes
    // of the project on a line below its own.
    const chosen = await engine.gatherProjectData('job', { ...last.testInfo, notes: 'Coil washed' });
    expect(chosen.Object.tests).toEqual({ system_test: { ...last.testInfo, notes: 'Coil washed\nRing twice' } });
    expect(chosen).not.toHaveProperty('ref_id');
  });

  it('has airflows per ton only where both tests have one, so that they can be compared', async () => {
    const { gather, project } = withProject('Dozevuz Arezozizave');
    // Without an airflow in the second test, the first keeps its 1200 instead of 400. The
    // estimated airflow is divided for each test by itself, so 390 and 350 still appear.
    Object.assign(project.tests![1].testInfo!, { data: { ...MEASURED[1], airflow: null } });
    expect((await gather()).Object.tests).toMatchObject({
      hvac_tuneup_test_in: { data: { airflow: 1200, airflow_estimated: 390 } },
      hvac_tuneup_test_out: { data: { airflow: null, airflow_estimated: 350 } },
    });
  });

  it('of a heat pump has the flat figures of its program', async () => {
    const { equipmentObj, tests } = (await withProject('Vuvaziz Azuvozuv - HES', { program_type: 'HP' }).gather())
      .Object;
    // The flat 5 and 7 replace the measured 9.5 and 11 in the copies, and the gain is their
    // difference.
    expect(equipmentObj['efficiency_loss']).toBe(2);
    expect(tests).toMatchObject({
      hvac_tuneup_test_in: { data: { efficiency: 5 } },
      hvac_tuneup_test_out: { data: { efficiency: 7 } },
    });
  });

  // A reading of 0 counts, so the gain is 11 - 0 = 11. A missing reading gives no gain at all.
  it.each([
    [0, 11],
    [null, undefined],
  ])('of a unit with an efficiency of %s before the work has gained %s', async (efficiency, gain) => {
    const { gather, project } = withProject('Vuvaziz Azuvozuv - HES');
    Object.assign(project.tests![0].testInfo!, { data: { ...MEASURED[0], efficiency } });
    expect((await gather()).Object.equipmentObj['efficiency_loss']).toBe(gain);
  });

  it.each(PROJECT_TYPES)('of type %s has no savings of an earlier visit', async (type) => {
    // Neither visit has tests. The second shows that even the flat gain of a heat pump needs both
    // of them.
    const visits = [{ installation_detail: 'No Entry - Dogs' }, { program_type: 'HP' }];
    for (const answers of visits) {
      const { gather, globals } = withProject(type, { ...answers, tests: [] });
      // Left on the equipment by the earlier visit; they must be dropped before new figures are
      // added, or this visit would report them as its own.
      Object.assign(globals.equipment['b'], { efficiency_loss: 1.47, percent: 68.67 });
      const { equipmentObj } = (await gather()).Object;
      expect([equipmentObj.efficiency_loss, equipmentObj.percent]).toEqual([undefined, undefined]);
    }
  });

  it('has a new number each time, unless the app repeats a submission', async () => {
    const { engine, gather, project } = withProject('VUZO IEMF');
    const first = (await gather()).Object.projectObj['ref_id'];
    const second = (await gather()).Object.projectObj['ref_id'];
    expect(second).not.toBe(first);
    // The number is kept on the stored project, which is where a repeat finds it.
    expect(project['ref_id']).toBe(second);
    const repeated = await engine.gatherProjectData('job', undefined, true);
    expect(repeated.Object.projectObj['ref_id']).toBe(second);
  });

  // A plain date and a time in UTC are read by their UTC day, so the result is the same in any
  // time zone. The text from writeDate holds local time and is read as such, and a text that is no
  // date passes through.
  it.each([
    ['2020-03-07', '03/07/2020'],
    ['2020-03-07T23:30:00.000Z', '03/07/2020'],
    [writeDate(new Date(2020, 2, 7, 20, 5)), '03/07/2020'],
    ['last spring', 'last spring'],
  ])('writes the installation date %s as %s', async (install_date, written) => {
    expect((await withProject('Sarnell', { install_date }).gather()).Object.projectObj['install_date']).toBe(written);
  });

  it('says what its photos show, and goes without them when they cannot be read', async () => {
    const { engine, globals, gather } = withProject('Sarnell');
    // One unit has make and model, one only a serial number, one nothing, which gives the three
    // forms of caption below. The empty texts are needed, as withProject has filled these fields
    // with their paths.
    Object.assign(globals.equipment['b'], {
      condenser_make: 'Acme',
      condenser_model: 'X1',
      condenser_serial: '',
      ah_make: '',
      ah_model: '',
      ah_serial: '77',
      evaporator_make: '',
      evaporator_model: '',
      evaporator_serial: '',
    });
    // Answers for whatever tag it is asked, so the comparison below also fails if a tag is added
    // or left out.
    engine.photo.reduceSizeAndGetBase64 = async (tag) => ({ tag, aspect_ratio: 1.5, base64: `${tag}.jpg` });
    const captions = {
      meter: 'Meter',
      thermostat: 'Thermostat',
      invoice: 'Invoice',
      proof_low_income: 'Proof of Low Income',
      terms_and_conditions: 'Signed Terms and Conditions',
      dozidaduzede_id: 'Zevar Predict ID',
      condenser: 'Condenser',
      air_handler: 'Air Handler',
      evaporator: 'Evaporator',
      pre_condenser: 'Condenser (Current Condition)',
      pre_evaporator: 'Evaporator (Current Condition)',
      pre_filter: 'Filter (Current Condition)',
      pre_blower: 'Blower (Current Condition)',
      condenser_model_serial: 'Condenser: Acme X1 ',
      air_handler_model_serial: 'AHU/Furnace: S/N: 77',
      evaporator_model_serial: 'Evaporator',
      dryer: 'Driers & Seals',
      evacuation: 'Evacuation',
      label: 'Label',
    };
    const photos = Object.entries(captions).map(([tag, description]) => [
      tag,
      { tag, description, aspect_ratio: 1.5, base64: `${tag}.jpg` },
    ]);
    expect((await gather()).Object.imagesObj).toEqual(Object.fromEntries(photos));

    // The report on a unit that was replaced shows that one; its papers are the visit's.
    globals.equipment['before'] = { photo_condenser: 'first.jpg' };
    Object.assign(globals.equipment['b'], { photo_condenser: 'next.jpg', photo_evaporator: 'next.jpg' });
    // Returns a picture only if the unit handed over has one for that tag. This shows which unit
    // was used: next.jpg would betray the current one.
    engine.photo.reduceSizeAndGetBase64 = async (tag, _key, _file, tested) => {
      const base64 = tested?.equipment?.[`photo_${tag}`];
      return typeof base64 === 'string' ? { tag, aspect_ratio: 1, base64 } : undefined;
    };
    const { Object: report } = await engine.gatherProjectData('job', { equipmentKey: 'before' });
    expect(Object.values(report.imagesObj ?? {})).toMatchObject([{ tag: 'condenser', base64: 'first.jpg' }]);

    // The failure must not reach the caller: the rest of the submission still comes, with null for
    // the photos.
    engine.photo.reduceSizeAndGetBase64 = () => Promise.reject(new Error('No memory'));
    expect((await gather()).Object.imagesObj).toBeNull();
  });

  it('keeps account and meter from its own record in the cloud', async () => {
    // Gives the project a meter number of its own, so that the copy has to clear it in two
    // records, the site and the project.
    const foreign: object = { zuz: { customer_meter_id: 'M-2' } };
    const { gather, globals } = withProject('RAZ', foreign);
    const submission = await gather();
    const kept = stripZuzPii(submission).Object;
    expect(kept.siteObj).toMatchObject({ customer: { account_number: null }, zuz: { customer_meter_id: null } });
    expect(kept.projectObj).toMatchObject({ zuz: { customer_meter_id: null } });
    // Clearing works on a copy, so the submission for the office keeps account and meter, and so
    // does the stored site.
    expect(submission.Object.customer).toEqual(CUSTOMER);
    expect(submission.Object.siteObj).toEqual(globals.sites['a']);
  });

  it('may lack its site, its system and all tests', async () => {
    const { engine, globals } = demoEngine();
    // One type with airflows per ton, one with a gain and one without an office, so each way of
    // adding figures meets a project without tests or equipment.
    for (const specialProjectType of ['Dozevuz Arezozizave', 'Vuvaziz Azuvozuv - HES', undefined]) {
      globals.projects['bare'] = { specialProjectType, program_type: 'HP' };
      const { tests, equipmentObj, customer, equipment } = (await engine.gatherProjectData('bare')).Object;
      expect([tests, equipmentObj]).toEqual([{}, {}]);
      // A missing text comes out as an empty one, a missing refrigerant as null.
      expect([customer['city'], equipment['refrigerant']]).toEqual(['', null]);
    }
  });
});
