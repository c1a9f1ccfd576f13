import { beforeAll, describe, expect, it } from 'vitest';
import type { Mark, Page } from '../paper/drawing';
import type { Typeface } from '../paper/typeface';
import { writerForTests } from '../paper/writer.fixture';
import type { SavedTest, TestRecords } from '../report-records';
import { createEngine } from '../../engine/create-engine';
import { writeAt } from '../../global-vars/answer-paths';
import { filledIn } from '../../global-vars/own-names.fixture';
import { isRecord } from '../../global-vars/records';
import { energyStarForm } from './energy-star/energy-star-form';
import { liveTitle24Form, title24Form } from './title24/title24-form';

let face: Typeface;
beforeAll(async () => void ({ face } = await writerForTests()));

/** A text with its place, or "✓" with the place of a check. */
const seen = (mark: Mark): string =>
  `${mark.what === 'text' ? mark.text : mark.what === 'picture' && mark.picture.startsWith('check') ? '✓' : '?'} ${mark.x},${mark.y}`;
const answers = ({ marks }: Page): string[] => marks.slice(1).map(seen);

/** Where an answer stands on its sheet, and the answer: a text says where it comes from; a number is given with it. */
type Line = readonly [sheet: number, at: string, answer: string, number?: number];
type Tick = readonly [sheet: number, at: string, question: string, answer: unknown];

const PLACE = /\b(?:project|site|equipment|test|title24|data|targets)\.[\w.]+|\b(?:ah|condenser|evaporator)_\w+/g;
/** Records with an answer for each line. */
const answered = <T extends object>(lines: readonly Line[], others: Record<string, unknown>): T =>
  filledIn<T>(
    lines.flatMap(([, , answer]) => answer.match(PLACE) ?? answer),
    {
      ...Object.fromEntries(lines.flatMap(([, , place, number]) => (number === undefined ? [] : [[place, number]]))),
      ...others,
    },
  );
const printed = (lines: readonly Line[]): string[] =>
  lines.map(([sheet, at, answer, number]) => `${sheet} ${number ?? answer} ${at}`);
const onSheets = (pages: Page[], isTick: boolean): string[] =>
  pages.flatMap((page, sheet) =>
    answers(page).flatMap((answer) => (answer.startsWith('✓') === isTick ? `${sheet} ${answer}` : [])),
  );

const HOUSE = 'site.energystar.project_information';
const JOB = 'project.energystar.project_information';
const ENERGY_STAR: Line[] = [
  [0, '1.625,2.75', `${JOB}.contractor_name`],
  [0, '4.625,2.75', `${JOB}.contractor_company`],
  [0, '1.81,3.118', 'site.customer.name'],
  [0, '1.52,3.32', 'site.location.address site.location.address2'],
  [0, '4.17,3.32', 'site.location.city'],
  [0, '6.41,3.32', 'site.location.state'],
  [0, '7.44,3.32', 'site.location.zip'],
  [0, '7.05,3.7', `${HOUSE}.area_served_other`],
  [0, '3.35,3.89', `${HOUSE}.house_plan`],
  [0, '7.43,3.89', `${HOUSE}.house_plan_group_design_number`],
  [0, '5.1,4.568', 'test.data.temperature_outdoor_dry_bulb', 81.1],
  [0, '5.1,4.758', 'test.data.temperature_entering_wet_bulb', 62.2],
  [0, '5.1,4.947', 'test.data.pressure_condenser', 313.3],
  [0, '5.1,5.147', 'test.data.temperature_liquid_line', 94.4],
  [0, '5.1,5.337', 'test.data.pressure_evaporator', 125.5],
  [0, '5.1,5.527', 'test.data.temperature_suction_line_condenser', 56.6],
  [0, '5.88,8.658', 'test.data.pressure_static_return_external_location_other'],
  [0, '5.88,8.838', 'test.data.pressure_static_supply_external_location_other'],
  [0, '5.1,9.023', 'test.data.pressure_static_return_external', 0.211],
  [0, '5.1,9.214', 'test.data.pressure_static_supply_external', 0.322],
  [0, '6.005,9.394', 'test.data.pressure_static_total_external', 0.533],
  [0, '4.552,9.753', 'test.data.airflow', 1201],
];
/** What a TXV is judged by, and what the others are. */
const CHARGE: Record<string, Line[]> = {
  TXV: [
    [0, '2.92,5.9', 'test.data.temperature_saturation_condenser', 107.7],
    [0, '2.92,6.1', 'test.data.subcooling', 11.2],
    [0, '2.92,6.29', 'test.targets.subcooling', 9.1],
  ],
  Piston: [
    [0, '2.931,6.855', 'test.data.temperature_saturation_evaporator', 41.7],
    [0, '2.931,7.045', 'test.data.superheat', 17.4],
    [0, '2.931,7.235', 'test.targets.superheat', 14.3],
  ],
};
const DEVIATION: Record<string, string> = { TXV: '0 2.1 2.92,6.48', Piston: '0 3.1 2.931,7.425' };

const TEST_HOLE = 'test.data.pressure_static_';
const ENERGY_STAR_TICKS: Tick[] = [
  [0, '4.02,2.75', `${JOB}.credentialed_acca`, true],
  [0, '4.9,2.75', `${JOB}.credentialed_advanced_energy`, true],
  [0, '6.38,2.75', `${JOB}.credentialed_nyserda`, true],
  [0, '6.52,3.325', `${HOUSE}.hvac_design_report_verified`, true],
  [0, '4,3.53', `${HOUSE}.area_served`, 'whole-house'],
  [0, '4.89,3.53', `${HOUSE}.area_served`, 'upper-level'],
  [0, '5.7,3.53', `${HOUSE}.area_served`, 'lower-level'],
  [0, '6.51,3.53', `${HOUSE}.area_served`, 'other'],
  [0, '5.19,3.71', `${HOUSE}.house_plan_design_type`, 'site-specific'],
  [0, '6.41,3.71', `${HOUSE}.house_plan_design_type`, 'group-design'],
  [0, '7.33,4.42', 'test.source.temperature_outdoor_dry_bulb', 'Testo'],
  [0, '7.33,4.61', 'test.source.temperature_entering_wet_bulb', 'Testo'],
  [0, '7.33,4.8', 'test.source.pressure_condenser', 'Testo'],
  [0, '7.33,4.99', 'test.source.temperature_liquid_line', 'Testo'],
  [0, '7.33,5.18', 'test.source.pressure_evaporator', 'Testo'],
  [0, '7.33,5.37', 'test.source.temperature_suction_line_condenser', 'Testo'],
  [0, '7.33,7.705', 'test.data.oem_test_procedure_used', true],
  [0, '3.51,8.49', `${TEST_HOLE}return_external_location`, 'plenum'],
  [0, '4.09,8.49', `${TEST_HOLE}return_external_location`, 'cabinet'],
  [0, '4.67,8.49', `${TEST_HOLE}return_external_location`, 'transition'],
  [0, '5.352,8.49', `${TEST_HOLE}return_external_location`, 'other'],
  [0, '3.512,8.67', `${TEST_HOLE}supply_external_location`, 'plenum'],
  [0, '4.087,8.67', `${TEST_HOLE}supply_external_location`, 'cabinet'],
  [0, '4.662,8.67', `${TEST_HOLE}supply_external_location`, 'transition'],
  [0, '5.352,8.67', `${TEST_HOLE}supply_external_location`, 'other'],
  [0, '7.33,8.871', 'test.source.pressure_static_return_external', 'Testo'],
  [0, '7.33,9.052', 'test.source.pressure_static_supply_external', 'Testo'],
  [0, '7.33,9.223', 'test.source.pressure_static_total_external', 'Testo'],
  [0, '7.33,10.18', 'test.data.balancing_report_attached', true],
  [0, '7.33,10.42', 'test.data.room_by_room_airflows_verified', true],
];

const OF_JOB = 'project.title24.project_information';
const OF_SITE = 'site.title24.project_information';
const OF_SYSTEM = 'equipment.title24.system_information';
const TITLE24: Line[] = [
  [0, '0.25,1.15', 'project.name'],
  [0, '1.05,1.5', `${OF_JOB}.job_number`],
  [0, '1.55,1.86', `${OF_JOB}.rater`],
  [0, '1,2.5', 'site.location.address'],
  [0, '1,2.9', 'site.location.city'],
  [0, '4.35,2.9', 'site.location.zip'],
  [0, '3.6,3.28', `${OF_SITE}.feet_served_by_system`],
  [0, '1.5,3.95', `${OF_JOB}.permit_number`],
  [0, '2.25,4.3', `${OF_SITE}.jurisdiction`],
  [0, '2.9,4.65', `${OF_JOB}.incentive_program`],
  [0, '1.55,5.35', `${OF_SITE}.client_name`],
  [0, '1.55,5.7', `${OF_SITE}.client_phone`],
  [0, '1.55,6.4', `${OF_SITE}.owner`],
  [0, '1.55,6.75', `${OF_SITE}.owner_phone`],
  [1, '0.3,1.25', 'project.notes'],
  [3, '1.6,2.9', 'equipment.ah_make'],
  [3, '1.6,3.25', 'equipment.ah_model / SN: equipment.ah_serial'],
  [3, '1.6,3.6', `${OF_SYSTEM}.furnace_efficiency`, 91],
  [3, '1.9,3.95', `${OF_SYSTEM}.furnace_input`, 80001],
  [3, '4.4,3.95', `${OF_SYSTEM}.furnace_output`, 72002],
  [3, '1.6,4.65', 'equipment.condenser_make'],
  [3, '1.6,5', 'equipment.condenser_model / SN: equipment.condenser_serial'],
  [3, '1.7,5.35', 'test.targets.efficiency_seasonal'],
  [3, '4.4,5.35', 'test.efficiency', 11.4],
  [3, '1.7,5.7', 'equipment.tonnage_nominal', 3.5],
  [3, '1.8,6.4', 'equipment.evaporator_model / SN: equipment.evaporator_serial'],
  [3, '1.7,7.45', 'test.title24.duct_test.location'],
  [3, '1.7,7.8', 'test.title24.duct_test.r_value'],
  [4, '1,2.28', 'test.data.airflow', 1203],
  [4, '3.5,2.1', 'project.title24_duct_test.target_airflow', 61],
  [4, '1.44,2.98', 'project.title24_duct_test.leakage_rate', 5],
  [4, '2.4,3.95', 'project.title24_duct_test.tested_cfm', 44.4],
  [5, '1.55,1.5', 'equipment.condenser_serial'],
  [5, '2.85,1.9', 'test.refrigerant.name'],
  [5, '2.3,3.32', 'test.data.temperature_outdoor_dry_bulb', 81.1],
  [5, '2.3,3.69', 'test.data.temperature_entering_dry_bulb', 75.2],
  [5, '2.3,4.05', 'test.data.temperature_entering_wet_bulb', 62.3],
  [5, '2.3,4.4', 'test.data.temperature_saturation_evaporator', 41.4],
  [5, '2.3,4.76', 'test.data.temperature_saturation_condenser', 107.5],
  [5, '2.3,5.11', 'test.data.temperature_suction_line_condenser', 56.6],
  [5, '2.3,5.47', 'test.data.temperature_liquid_line', 94.7],
  [5, '2.3,5.84', 'test.data.temperature_leaving_dry_bulb', 55.8],
  [5, '2.3,6.55', 'test.targets.temperature_split', 18.9],
  [5, '2.3,6.92', 'test.data.temperature_split', 19.4],
  [5, '2.3,7.99', 'test.targets.airflow', 1150],
  [5, '2.3,8.35', 'test.data.airflow', 1203],
  [7, '3.6,2.6', 'test.targets.airflow', 1150],
  [7, '2.4,4.5', 'test.data.airflow', 1203],
  [8, '2.75,1.35', 'test.data.airflow', 1203],
  [8, '2.4,4.5', 'test.data.power_ahu', 455],
];
const IN_ENGINE = 'title24.project_information';
const LIVE: Line[] = [
  [0, '0.25,1.15', `${IN_ENGINE}.project_name`],
  [0, '1.55,1.5', `${IN_ENGINE}.job_number`],
  [0, '1.55,1.86', `${IN_ENGINE}.rater`],
  [0, '1,2.5', `${IN_ENGINE}.address`],
  [0, '1,2.9', `${IN_ENGINE}.city`],
  [0, '4.35,2.9', `${IN_ENGINE}.zip`],
  [0, '3.6,3.28', `${IN_ENGINE}.feet_served_by_system`],
  [0, '1.55,3.95', `${IN_ENGINE}.permit_number`],
  [0, '2.25,4.3', `${IN_ENGINE}.jurisdiction`],
  [0, '2.9,4.65', `${IN_ENGINE}.incentive_program`],
  [0, '1.55,5.35', `${IN_ENGINE}.client_name`],
  [0, '1.55,5.7', `${IN_ENGINE}.client_phone`],
  [0, '1.55,6.45', `${IN_ENGINE}.owner`],
  [0, '1.55,6.8', `${IN_ENGINE}.owner_phone`],
  [1, '0.3,1.1', `${IN_ENGINE}.notes`],
  [3, '1.6,2.9', 'ah_make'],
  [3, '1.6,3.25', 'ah_model'],
  [3, '1.6,3.6', 'title24.system_information.furnace_efficiency', 91],
  [3, '1.9,3.95', 'title24.duct_test.btu_per_hour', 80001],
  [3, '1.7,4.65', 'condenser_make'],
  [3, '1.7,5', 'condenser_model'],
  [3, '1.7,5.35', 'efficiency_seasonal', 14],
  [3, '4.4,5.35', 'data.efficiency', 11.4],
  [3, '1.7,5.7', 'tonnage_nominal', 3.5],
  [3, '1.9,6.4', 'evaporator_model'],
  [3, '1.7,7.45', 'title24.duct_test.location'],
  [3, '1.7,7.8', 'title24.duct_test.r_value'],
  [4, '1,2.28', 'data.airflow', 1203],
  [4, '3.5,2.1', 'title24.duct_test.target_airflow', 61],
  [4, '1.44,2.98', 'title24.duct_test.leakage_rate', 5],
  [4, '2.4,3.95', 'title24.duct_test.tested_cfm', 44.4],
  [5, '1.55,1.5', 'condenser_serial'],
  [5, '2.85,1.9', 'refrigerant.name'],
  [5, '2.3,3.32', 'outdoor_dry_bulb_rated', 95.1],
  [5, '2.3,3.69', 'temperature_entering_dry_bulb_rated', 80.2],
  [5, '2.3,4.05', 'temperature_entering_wet_bulb_rated', 67.3],
  [5, '2.3,4.4', 'data.temperature_saturation_evaporator', 41.4],
  [5, '2.3,4.76', 'data.temperature_saturation_condenser', 107.5],
  [5, '2.3,5.11', 'data.temperature_suction_line_condenser', 56.6],
  [5, '2.3,5.47', 'data.temperature_liquid_line', 94.7],
  [5, '2.3,5.84', 'data.temperature_leaving_dry_bulb', 55.8],
  [5, '2.3,6.55', 'targets.temperature_split', 18.9],
  [5, '2.3,6.92', 'data.temperature_split', 19.4],
  [5, '2.3,7.99', 'targets.airflow', 1150],
  [5, '2.3,8.35', 'data.airflow', 1203],
  [7, '3.6,2.6', 'title24.duct_test.target_airflow', 61],
  [7, '2.4,4.5', 'title24.duct_test.tested_cfm', 44.4],
  [8, '2.75,1.35', 'data.airflow', 1203],
  [8, '2.4,4.5', 'data.power_ahu', 455],
];
const DIFFERENCES = (record: string): Record<string, Line[]> => ({
  TXV: [
    [6, '2.9,2.15', `${record}targets.subcooling`, 9.1],
    [6, '2.9,2.85', `${record}data.subcooling`, 11.2],
    [6, '2.9,3.9', `${record}targets.superheat_lower_bounds`, 5.3],
    [6, '4.45,3.9', `${record}targets.superheat_upper_bounds`, 25.4],
    [6, '2.9,4.6', `${record}data.superheat`, 17.5],
  ],
  Piston: [
    [6, '2.9,6.35', `${record}targets.superheat`, 14.6],
    [6, '2.9,7.05', `${record}data.superheat`, 17.5],
  ],
});
/** Below the record of the system, or below that in the engine. */
const SYSTEM_TICKS: Tick[] = [
  [2, '3.05,1.3', 'furnace_new_or_existing', 'new'],
  [2, '4.35,1.3', 'furnace_new_or_existing', 'existing'],
  [2, '3.05,2', 'condenser_new_or_existing', 'new'],
  [2, '4.35,2', 'condenser_new_or_existing', 'existing'],
  [2, '3.05,2.7', 'coil_new_or_existing', 'new'],
  [2, '4.35,2.7', 'coil_new_or_existing', 'existing'],
  [2, '3.05,3.4', 'ducts_new_or_existing', 'new'],
  [2, '4.35,3.4', 'ducts_new_or_existing', 'existing'],
  [2, '4.35,4.8', 'no_cooling_system_present', true],
  [2, '4.35,5.5', 'asbestos', true],
  [2, '4.35,6.2', 'less_than_40_feet_unconditioned', true],
  [2, '4.35,6.9', 'new_but_non_accessible', true],
  [3, '2.4,1.3', 'furnace_or_heat_pump', 'furnace'],
  [3, '5,1.3', 'furnace_or_heat_pump', 'heat_pump'],
];
const DUCT_TICKS: Tick[] = [
  [4, '1.75,1.15', 'duct_test_type', 'cooling'],
  [4, '1.75,1.48', 'duct_test_type', 'heating'],
  [4, '1.75,1.81', 'duct_test_type', 'airflow'],
  [4, '0.1228,3.04', 'manual_override', true],
  [4, '1.75,4.6', 'pass_non_compliant', 'Pass'],
  [4, '3.62,4.6', 'pass_non_compliant', 'Fail'],
  [4, '3.62,4.6 2.72,5.62', 'pass_non_compliant', 'Pass by Smoke'],
];
const PLACEMENT_TICKS: Tick[] = [
  [7, '1.75,1.15', 'pspp_hspp', 'hspp'],
  [7, '4.25,1.15', 'pspp_hspp', 'pspp'],
  [7, '1.75,1.8', 'airflow_type', 'flow grid'],
  [7, '1.75,2.1', 'airflow_type', 'flow hood'],
  [7, '1.75,2.4', 'airflow_type', 'plen press'],
];
const TEST_TICKS: Tick[] = [
  [0, '1.75,7.6', 'duct_test', true],
  [0, '1.75,7.95', 'refrigerant_charge', true],
  [0, '4.35,7.6', 'airflow', true],
  [0, '4.35,7.95', 'fan_watt', true],
];
const below = (record: string, ticks: readonly Tick[]): Tick[] =>
  ticks.map(([sheet, at, question, answer]) => [sheet, at, `${record}.${question}`, answer]);
const DEVICE_TICKS: Tick[] = [
  [5, '1.68,2.125', 'metering_device', 'TMAH'],
  [5, '3.72,2.125', 'metering_device', 'TXV'],
];
const BUILT: Tick[] = [
  [3, '2.4,1.65', 'system_type', 'Package'],
  [3, '5,1.65', 'system_type', 'Split'],
];
const TITLE24_TICKS = [
  ...below('test.title24.project_information', TEST_TICKS),
  ...below(OF_SYSTEM, SYSTEM_TICKS),
  ...below('equipment', BUILT),
  ...below('project.title24_duct_test', DUCT_TICKS),
  ...below('test', DEVICE_TICKS),
  ...below('project.title24_system_information', PLACEMENT_TICKS),
];
const LIVE_TICKS = [
  ...below(IN_ENGINE, TEST_TICKS),
  ...below('title24.system_information', [...SYSTEM_TICKS, ...PLACEMENT_TICKS]),
  ...BUILT,
  ...DEVICE_TICKS,
  ...below('title24.duct_test', DUCT_TICKS),
];

const DAYS = { job_date: '2020-03-07T12:00:00.000Z', permit_date: '2021-04-08T12:00:00.000Z' };
const days = (record: string) => Object.fromEntries(Object.entries(DAYS).map(([day, at]) => [`${record}.${day}`, at]));

/** The forms, each as it is made of records or of the engine, with all its sheets. */
const FORMS = {
  'energy star': (records: TestRecords) =>
    energyStarForm(face, { ...records, project: records.project ?? {}, test: records.test ?? {} }),
  'title 24': (records: TestRecords) => {
    writeAt(records, OF_JOB, { ...records.project?.title24?.project_information, ...ALL_TESTS });
    return title24Form(face, { ...records, test: records.test ?? {} }, []);
  },
  'live title 24': (answers: object) => {
    const { engine } = createEngine();
    // The table's own record belongs to every engine.
    engine.refrigerant = { ...engine.refrigerant };
    for (const [place, answer] of leaves(answers)) writeAt(engine, place, answer);
    return liveTitle24Form(face, engine);
  },
};
const ALL_TESTS = { duct_test: true, refrigerant_charge: true, airflow: true, fan_watt: true };
const leaves = (record: object, path = ''): [string, unknown][] =>
  Object.entries(record).flatMap(([field, value]: [string, unknown]): [string, unknown][] =>
    isRecord(value) ? leaves(value, `${path}${field}.`) : [[path + field, value]],
  );

/** The form, the device, its lines, other answers, and what stands there besides. */
type FormCase = [keyof typeof FORMS, string, Line[], Record<string, unknown>, string[]];

it.each(
  ['TXV', 'Piston'].flatMap((device): FormCase[] => [
    [
      'energy star',
      device,
      [...ENERGY_STAR, ...CHARGE[device]],
      {
        'test.metering_device': device,
        [`${JOB}.job_date`]: new Date(2020, 2, 7, 12).toISOString(),
        [`${HOUSE}.area_served`]: 'other',
        [`${HOUSE}.house_plan_design_type`]: 'group-design',
        [`${TEST_HOLE}return_external_location`]: 'other',
        [`${TEST_HOLE}supply_external_location`]: 'other',
        'test.targets.pressure_static_total_external': 0.5,
      },
      [DEVIATION[device], '0 0.033 5.9,9.568', '0 3/7/2020 7.26,2.75'],
    ],
    [
      'title 24',
      device,
      [...TITLE24, ...DIFFERENCES('test.')[device]],
      { 'test.metering_device': device, 'project.title24_duct_test.duct_test_type': 'airflow', ...days(OF_JOB) },
      ['0 2020-03-07 4.25,1.5', '0 2021-04-08 4.25,3.95', '8 0.58 2.75,1.95', '8 698 2.75,2.6'],
    ],
    [
      'live title 24',
      device,
      [...LIVE, ...DIFFERENCES('')[device]],
      { metering_device: device, 'title24.duct_test.duct_test_type': 'airflow', ...days(IN_ENGINE) },
      ['0 2020-03-07 4.35,1.5', '0 2021-04-08 4.35,3.95', '8 0.58 2.75,1.95', '8 698 2.75,2.6'],
    ],
  ]),
)('each answer stands on its line of the form "%s", for a %s', (form, _device, lines, others, also) => {
  const pages = FORMS[form](answered<TestRecords>(lines, others));
  expect(onSheets(pages, false).toSorted()).toEqual([...printed(lines), ...also].toSorted());
});

it.each<[keyof typeof FORMS, Tick[]]>([
  ['energy star', ENERGY_STAR_TICKS],
  ['title 24', TITLE24_TICKS],
  ['live title 24', LIVE_TICKS],
])('each choice has its box on the form "%s"', (form, ticks) => {
  const ticked = (answers: Record<string, unknown>) => onSheets(FORMS[form](filledIn<TestRecords>([], answers)), true);
  for (const [sheet, at, question, answer] of ticks) {
    const without = ticked({ [question]: null });
    const more = ticked({ [question]: answer }).filter((tick) => !without.includes(tick));
    expect(more, `${question}: ${String(answer)}`).toEqual(at.split(' ').map((place) => `${sheet} ✓ ${place}`));
  }
});

/** Tops of the boxes: what was measured, what is missing, and what such a device does not need. */
it.each([
  ['TXV', [5.75, 5.94], [5.74, 5.93, 6.12, 6.31], [6.7, 6.89, 7.08, 7.25]],
  ['Piston', [6.7, 6.9], [6.71, 6.9, 7.09, 7.26], [5.74, 5.93, 6.12, 6.31]],
  ['Cap. Tube', [6.7, 6.9], [6.71, 6.9, 7.09, 7.26], [5.74, 5.93, 6.12, 6.31]],
  ['EXV', [], [], []],
])('the checklist says what a %s has, lacks and does not need', (metering_device, measured, missing, notNeeded) => {
  const source = {
    temperature_saturation_condenser: 'Testo',
    temperature_saturation_evaporator: 'Testo',
    pressure_condenser: 'Testo',
    temperature_liquid_line: 'Testo',
    pressure_evaporator: 'Testo',
    temperature_suction_line_condenser: 'Testo',
  };
  const ticks = onSheets(FORMS['energy star']({ test: { metering_device, source }, project: {} }), true);
  const column = (x: number) =>
    ticks.flatMap((tick) => (tick.startsWith(`0 ✓ ${x},`) ? Number(tick.split(',')[1]) : []));
  const inOrder = (tops: number[]) => tops.toSorted((a, b) => a - b);
  expect(inOrder(column(7.33))).toEqual(inOrder([4.8, 4.99, 5.18, 5.37, ...measured]));
  const always = [4.6, 4.79, 4.98, 5.17, 5.36, 7.71, 10.175, 10.415];
  expect(inOrder(column(7.832))).toEqual(inOrder([...always, ...missing, ...notNeeded]));
});

describe('the Energy Star checklist', () => {
  const filled = (test: SavedTest, others: Partial<TestRecords> = {}): string[] =>
    answers(energyStarForm(face, { test, project: {}, ...others })[0]);

  it.each<{ of: string; test: SavedTest; has: string[]; lacks?: string[] }>([
    {
      of: 'a TXV at its target, where 0 is a value',
      test: { metering_device: 'TXV', data: { subcooling: 0 }, targets: { subcooling: 0 } },
      has: ['0.0 2.92,6.1', '0.0 2.92,6.29', '0.0 2.92,6.48', '✓ 7.33,7.45', '✓ 7.832,6.7', '✓ 7.832,5.74'],
      lacks: ['✓ 7.832,5.93', '✓ 7.832,7.46'],
    },
    {
      of: 'a piston just outside its band',
      test: {
        metering_device: 'Piston',
        data: { superheat: 15.05, airflow: 928 },
        targets: { superheat: 10, airflow: 800 },
      },
      has: ['5.1 2.931,7.425', '✓ 7.832,7.46', '✓ 7.832,6.31'],
      lacks: ['✓ 7.33,7.45', '✓ 7.33,9.76'],
    },
    {
      of: 'a piston just inside its band',
      test: { metering_device: 'Piston', data: { superheat: 5 }, targets: { superheat: 10 } },
      has: ['-5.0 2.931,7.425', '✓ 7.33,7.45'],
      lacks: ['✓ 7.832,7.46'],
    },
    {
      of: 'another device, which is not judged',
      test: {
        metering_device: 'EXV',
        data: { superheat: 10, airflow: 672 },
        targets: { superheat: 10, airflow: 800 },
      },
      has: ['-- 5.1,4.568', '✓ 7.832,4.6'],
      lacks: ['✓ 7.33,9.76', '✓ 7.33,7.45', '✓ 7.832,7.46', '✓ 7.832,6.7', '✓ 7.832,5.74'],
    },
    {
      of: 'pressures that were calculated',
      test: {
        data: { pressure_static_return_external: 0.3, pressure_static_total_external: 0.4999, airflow: 920 },
        source: { pressure_static_return_external: 'Calculated', pressure_static_total_external: 'Calculated' },
        targets: { pressure_static_total_external: 0.5, airflow: 800 },
      },
      has: ['0.300 5.1,9.023', '✓ 7.33,9.223', '0.000 5.9,9.568', '✓ 7.33,9.76'],
      lacks: ['✓ 7.33,8.871'],
    },
  ])('of $of', ({ test, has, lacks = [] }) => {
    const found = filled(test);
    expect(found).toEqual(expect.arrayContaining(has));
    for (const answer of lacks) expect(found).not.toContain(answer);
  });

  it('prints the day of the job as it is here', () => {
    const job_date = new Date(2021, 0, 5, 23, 30).toISOString();
    const project = { energystar: { project_information: { job_date } } };
    expect(filled({}, { project })).toContain('1/5/2021 7.26,2.75');
  });

  it('names the person where the customer is no company', () => {
    const customer = { name: '', first_name: 'Frida', last_name: 'Flores' };
    expect(filled({}, { site: { customer } })).toContain('Frida Flores 1.81,3.118');
  });
});

describe('the Title 24 form', () => {
  const pictures = (pages: Page[]): string[] =>
    pages.map(({ marks: [first] }) => (first.what === 'picture' ? first.picture.replace(/\D+24-|\.jpg/g, '') : ''));

  it('has the sheets of the tests that the job asks for, then the photos', () => {
    const photo = { tag: '', aspect_ratio: 2, base64: 'data:1', description: 'Condenser' };
    const project = { title24: { project_information: { refrigerant_charge: true, duct_test: false } } };
    const test: SavedTest = { title24: { project_information: { duct_test: true } as never } };
    const pages = title24Form(face, { test, project }, [photo, photo, photo]);
    expect(pictures(pages)).toEqual(['1', '2', '3', '4', '6', '7', 'data:1', 'data:1']);
    expect(answers(pages[0])).toContain('✓ 1.75,7.6');
    expect(pages[6].marks).toMatchObject([{ width: 7, height: 3.5 }, {}, { y: 5.5 }, {}]);
  });

  it.each([
    ['--', []],
    ['Fail', ['✓ 3.6,5.25']],
    ['Pass', ['✓ 1.75,5.25']],
  ] as const)('with an airflow judged as "%s" ticks %j', (airflow_pass_non_compliant, ticks) => {
    const project = { title24: { project_information: { airflow: true } } };
    const test = { title24: { test_results: { airflow_pass_non_compliant } } };
    const pages = title24Form(face, { test, project }, []);
    expect(answers(pages[4]).filter((answer) => answer.startsWith('✓'))).toEqual(ticks);
  });

  it('takes a zero for a bound, and rounds the efficiency', () => {
    const project = { title24: { project_information: { refrigerant_charge: true } } };
    const targets = { superheat_lower_bounds: 0, superheat_upper_bounds: 30 };
    const pages = title24Form(face, { test: { metering_device: 'TXV', targets, efficiency: 10.286_549 }, project }, []);
    expect(answers(pages[3])).toContain('10.29 4.4,5.35');
    expect(answers(pages[5])).toEqual(['0.0 2.9,3.9', '30.0 4.45,3.9']);
  });

  it('prints the subcooling by which an EXV is judged, and ticks nothing that nobody was asked', () => {
    const project = { title24: { project_information: { refrigerant_charge: true } } };
    const readings = { subcooling: 0, superheat: 12 };
    const test = { metering_device: 'EXV', data: readings, targets: { subcooling: 10, superheat: 11 } };
    const pages = title24Form(face, { test, project }, []);
    expect(answers(pages[4])).toEqual(['✓ 3.72,2.44']);
    expect(answers(pages[5])).toEqual(['10.0 2.9,2.15', '0.0 2.9,2.85', '11.0 2.9,6.35', '12.0 2.9,7.05']);
  });

  it.each([
    ['the customer of its site', {}, ['5 Elm St, Unit 4', 'Ann Miller', '0101']],
    ['her company', { customer: { name: 'Miller Inc', phone: '0102' } }, ['5 Elm St, Unit 4', 'Miller Inc', '0102']],
    ['her, once typed as the client', { client_name: 'Ann Miller' }, ['5 Elm St, Unit 4', 'Ann Miller', '0101']],
    ['another client', { client_name: 'Bob' }, ['5 Elm St, Unit 4', 'Bob']],
    ['another phone', { client_phone: '0103' }, ['5 Elm St, Unit 4', 'Ann Miller', '0103']],
    ['nobody, in a house without flats', { customer: {}, address2: '' }, ['5 Elm St']],
  ])('names %s', (_whom, given, printed) => {
    const ann = { name: '', first_name: 'Ann', last_name: 'Miller', phone: '0101' };
    const { customer, address2, ...client } = { customer: ann, address2: 'Unit 4', ...given };
    const site = { customer, location: { address: '5 Elm St', address2 }, title24: { project_information: client } };
    const texts = answers(title24Form(face, { test: {}, project: {}, site }, [])[0]);
    expect(texts.map((text) => text.replace(/ [\d.,]+$/, ''))).toEqual(printed);
  });

  it('shrinks what is longer than its line, and says what it does not know', () => {
    const project = { title24: { project_information: { job_number: '7'.repeat(60) } } };
    const equipment = { condenser_serial: 'C1' };
    const pages = title24Form(face, { test: {}, project, equipment }, []);
    const [job] = pages[0].marks.slice(1);
    expect(job).toMatchObject({ what: 'text', x: 1.05 });
    expect(job.what === 'text' && (face.widthOf(job.text, 'normal') * job.size) / 72).toBeLessThanOrEqual(2.5);
    expect(answers(pages[3])).toEqual([' / SN: C1 1.6,5', 'N/A 4.4,5.35']);
  });

  it('of a running job has all sheets and no invented efficiency', () => {
    const { engine } = createEngine();
    engine.metering_device = 'Piston';
    Object.assign(engine.data, { superheat: 12.25, efficiency: null, airflow: 1000 });
    engine.targets.temperature_split = 18.810000000000002;
    const pages = liveTitle24Form(face, engine);
    expect(pictures(pages)).toHaveLength(9);
    expect(answers(pages[3])).toContain('N/A 4.4,5.35');
    expect(answers(pages[5])).toContain('18.81 2.3,6.55');
    expect(answers(pages[6])).toContain('12.25 2.9,7.05');
    expect(answers(pages[8])).toEqual(expect.arrayContaining(['0.58 2.75,1.95', '580 2.75,2.6']));
  });
});
