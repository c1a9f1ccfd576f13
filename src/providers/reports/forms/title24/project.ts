/*
 * Holds three tables of fields: project details, notes, and system components with exemptions.
 * Each table starts its own y positions from the top. For a saved test the answers are gathered
 * from the project, site, test and equipment records, while the live answers come from two groups
 * in the engine's title24. The small readers at the top hide where an answer is kept. Helpers such
 * as testBox and partFields run while the tables are built, so they must be declared above them.
 */
import type { Title24System } from '../../../global-vars/fields/program-forms';
import { isSet } from '../../../engine/formulas/presence';
import { clientOf, notesOf } from '../../report-records';
import { day, isOn, stored, type Live, type Saved, type Title24Field } from './answers';

const MARGIN = 0.25;
/**
 * Project and site records both have a project_information group, with different answers in each:
 * job, rater, permit number and incentive program here, jurisdiction, owner and served area in
 * ofSite. The empty object lets callers read a field without checking first.
 */
const ofProject = ({ project }: Saved) => project.title24?.project_information ?? {};
/**
 * Unlike the project, the site itself may be missing.
 */
const ofSite = ({ site }: Saved) => site?.title24?.project_information ?? {};
const location = ({ site }: Saved) => site?.location ?? {};
/**
 * Has no fallback: the engine must already hold project_information when a live answer is asked
 * for.
 */
const inEngine = ({ title24 }: Live) => title24.project_information;

/**
 * Unset parts are dropped before joining, so a lone first line gets no trailing comma.
 */
const streetOf = ({ address, address2 }: ReturnType<typeof location>): string =>
  [address, address2].filter(isSet).join(', ');

/**
 * These names are keys in both the saved and the live project_information, so one name serves both
 * sides.
 */
type Test = 'duct_test' | 'refrigerant_charge' | 'airflow' | 'fan_watt';
const testBox = (caption: string, x: number, y: number, test: Test): Title24Field => ({
  caption,
  x,
  y,
  // The flags come from the test's own title24, not from the project's or the site's. Only true
  // and 1 tick the box.
  saved: ({ test: { title24 } }) => isOn((title24 || {}).project_information?.[test]),
  live: (engine) => isOn(inEngine(engine)[test]),
});

/**
 * Where liveAt gives no size, the live text is 18 points even if the field has a size of its own.
 * A liveAt replaces just the values it names; the rest stay as in the field.
 */
export const PROJECT: Title24Field[] = [
  { label: 'Title 24 verification', x: MARGIN, y: 0.45, as: 'title' },
  { label: 'Project', x: MARGIN, y: 0.82, as: 'heading' },
  {
    x: MARGIN,
    y: 1.15,
    length: 5,
    bold: true,
    saved: ({ project }) => stored(project.name),
    live: (engine) => inEngine(engine).project_name,
  },
  {
    caption: 'Job no.',
    x: 1.05,
    y: 1.5,
    length: 2.5,
    saved: (records) => stored(ofProject(records).job_number),
    live: (engine) => inEngine(engine).job_number,
    liveAt: { x: 1.55 },
  },
  {
    caption: 'Job date',
    x: 4.25,
    y: 1.5,
    size: 13,
    length: 1,
    // Keeps the first ten characters of the stored moment, which in ISO form are year, month and
    // day.
    saved: (records) => day(ofProject(records).job_date),
    // Moved to 4.35, the live date has 5.3 - 4.35 = 0.95 of room instead of 1.
    live: (engine) => day(inEngine(engine).job_date),
    liveAt: { x: 4.35 },
  },
  {
    caption: 'Rater',
    x: 1.55,
    y: 1.86,
    length: 3.7,
    saved: (records) => stored(ofProject(records).rater),
    live: (engine) => inEngine(engine).rater,
  },
  { label: 'Site', x: MARGIN, y: 2.2, as: 'heading' },
  {
    caption: 'Address',
    x: 1,
    y: 2.5,
    length: 4.25,
    // The saved address is joined from two parts, while the engine keeps it as one text.
    saved: (records) => streetOf(location(records)),
    live: (engine) => inEngine(engine).address,
  },
  {
    caption: 'City',
    x: 1,
    y: 2.9,
    length: 2.8,
    saved: (records) => stored(location(records).city),
    live: (engine) => inEngine(engine).city,
  },
  {
    caption: 'Zip',
    x: 4.35,
    y: 2.9,
    length: 0.9,
    saved: (records) => stored(location(records).zip),
    live: (engine) => inEngine(engine).zip,
  },
  {
    caption: 'Square feet that the system serves',
    x: 3.6,
    y: 3.28,
    length: 1.65,
    saved: (records) => stored(ofSite(records).feet_served_by_system),
    live: (engine) => inEngine(engine).feet_served_by_system,
  },
  { label: 'Permit', x: MARGIN, y: 3.62, as: 'heading' },
  {
    caption: 'Permit no.',
    x: 1.5,
    y: 3.95,
    size: 13,
    length: 2,
    saved: (records) => stored(ofProject(records).permit_number),
    live: (engine) => inEngine(engine).permit_number,
    liveAt: { x: 1.55 },
  },
  {
    caption: 'Date',
    x: 4.25,
    y: 3.95,
    size: 13,
    length: 1,
    saved: (records) => day(ofProject(records).permit_date),
    live: (engine) => day(inEngine(engine).permit_date),
    liveAt: { x: 4.35 },
  },
  {
    caption: 'Jurisdiction',
    x: 2.25,
    y: 4.3,
    length: 3,
    saved: (records) => stored(ofSite(records).jurisdiction),
    live: (engine) => inEngine(engine).jurisdiction,
  },
  {
    caption: 'Incentive program',
    x: 2.9,
    y: 4.65,
    length: 2.35,
    saved: (records) => stored(ofProject(records).incentive_program),
    live: (engine) => inEngine(engine).incentive_program,
  },
  { label: 'Client', x: MARGIN, y: 5, as: 'heading' },
  {
    caption: 'Name',
    x: 1.55,
    y: 5.35,
    length: 3.7,
    // The client is reached through the site record, not the project.
    saved: (records) => stored(clientOf(records.site).name),
    live: (engine) => inEngine(engine).client_name,
  },
  {
    caption: 'Phone',
    x: 1.55,
    y: 5.7,
    length: 3.7,
    saved: (records) => stored(clientOf(records.site).phone),
    live: (engine) => inEngine(engine).client_phone,
  },
  { label: 'Owner', x: MARGIN, y: 6.05, as: 'heading' },
  {
    caption: 'Name',
    x: 1.55,
    y: 6.4,
    length: 3.7,
    saved: (records) => stored(ofSite(records).owner),
    live: (engine) => inEngine(engine).owner,
    liveAt: { y: 6.45 },
  },
  {
    caption: 'Phone',
    x: 1.55,
    y: 6.75,
    length: 3.7,
    saved: (records) => stored(ofSite(records).owner_phone),
    live: (engine) => inEngine(engine).owner_phone,
    liveAt: { y: 6.8 },
  },
  { label: 'Tests performed', x: MARGIN, y: 7.35, as: 'heading' },
  testBox('Duct leakage', 1.75, 7.6, 'duct_test'),
  testBox('Refrigerant charge', 1.75, 7.95, 'refrigerant_charge'),
  testBox('Airflow', 4.35, 7.6, 'airflow'),
  testBox('Fan watts', 4.35, 7.95, 'fan_watt'),
];

/**
 * The text runs from 0.3 over a length of 5, ending exactly at the right limit of 5.3 that
 * liveField enforces. A longer length would be cut on the live form only.
 */
export const NOTES: Title24Field[] = [
  { label: 'Notes', x: MARGIN, y: 0.7, as: 'heading' },
  {
    x: 0.3,
    y: 1.25,
    size: 14,
    length: 5,
    height: 6.8,
    saved: (records) => notesOf(records),
    live: (engine) => inEngine(engine).notes,
    liveAt: { y: 1.1, size: 12 },
  },
];

/**
 * Each name is the first half of a key, as in furnace_new_or_existing, so it must match the stored
 * keys.
 */
type Part = 'furnace' | 'condenser' | 'coil' | 'ducts';
type Exemption =
  'no_cooling_system_present' | 'asbestos' | 'less_than_40_feet_unconditioned' | 'new_but_non_accessible';

/**
 * Exported because the equipment table reads its furnace answers here too. Without equipment or
 * answers it gives an empty object, so boxes stay clear.
 */
export const systemAnswers = ({ equipment }: Saved): Title24System => equipment?.title24?.system_information ?? {};

/**
 * Makes a label and two boxes on one row; the label sits 0.19 further down than the boxes, so y
 * 1.3 puts it at 1.49. The "as const" keeps each entry a tuple, so that x is typed as a number and
 * not as a number or string.
 */
const partFields = (label: string, part: Part, y: number): Title24Field[] => [
  { label, x: MARGIN, y: y + 0.19 },
  ...(
    [
      ['New', 3.05, 'new'],
      ['Existing', 4.35, 'existing'],
    ] as const
  ).map(([caption, x, age]) => ({
    caption,
    x,
    y,
    // Compares with the word itself, so New and Existing can't both be ticked, and a missing
    // answer leaves both clear.
    saved: (records: Saved) => systemAnswers(records)[`${part}_new_or_existing`] === age,
    live: ({ title24 }: Live) => title24.system_information[`${part}_new_or_existing`] === age,
  })),
];

/**
 * The box has no caption, since the label on the left already names it.
 */
const exemptionFields = (label: string, exemption: Exemption, y: number): Title24Field[] => [
  { label, x: MARGIN, y: y + 0.19 },
  {
    x: 4.35,
    y,
    // Exemptions are flags, not words, hence isOn, which accepts both true and 1.
    saved: (records) => isOn(systemAnswers(records)[exemption]),
    live: ({ title24 }) => isOn(title24.system_information[exemption]),
  },
];

/**
 * Rows are 0.7 apart within each group; a new row must shift the y of those below it by hand.
 */
export const COMPONENTS: Title24Field[] = [
  { label: 'System components', x: MARGIN, y: 0.9, as: 'heading' },
  ...partFields('Furnace or air handler', 'furnace', 1.3),
  ...partFields('Condenser', 'condenser', 2),
  ...partFields('Coil', 'coil', 2.7),
  ...partFields('Ducts', 'ducts', 3.4),
  { label: 'Exemptions', x: MARGIN, y: 4.4, as: 'heading' },
  ...exemptionFields('No cooling system present', 'no_cooling_system_present', 4.8),
  ...exemptionFields('Ducts insulated or sealed with asbestos', 'asbestos', 5.5),
  ...exemptionFields('Less than 40 ft of duct in unconditioned space', 'less_than_40_feet_unconditioned', 6.2),
  ...exemptionFields('New, but not accessible', 'new_but_non_accessible', 6.9),
];
