import { type Office, type Question, type Questions, UTILITY_PROGRAMS, type UtilityProgram } from './programs';

/** What the app knows of a kind of project that is no utility's program. */
interface OtherKind {
  /** Whose rules it follows, if not only the app's own. */
  group: 'title24' | 'energystar' | 'vendor' | 'partner' | 'brandvik' | null;
  /** What the project needs filled in, below assets/project_templates/. */
  template: string;
  /** The number under which the cloud files the project. */
  cloudCode: number;
  /** Who accepts the finished project besides the cloud. */
  office: Office | null;
  asks: Questions;
  /** What the technician knows it as, where that is not the type itself. */
  title?: string;
  /** The hub's title, where that is not the type itself. */
  header?: string;
  /** How jobs and sites name the part of the energy code. */
  title24?: 'aor' | 'rnc';
  /** A contractor's unit, which is tested cooling and heating. */
  unit?: { heats: 'gas' | 'heat pump'; isPackage: boolean };
}

/** A program of a utility answers more; see there before you add one. */
export type ProjectKind = OtherKind | UtilityProgram;
export type ProjectGroup = NonNullable<ProjectKind['group']>;

/** What everybody is asked who is in no program. */
const USUAL: Questions = {
  job: [],
  customer: ['company', 'person'],
  building: ['building type', 'size and age'],
  utility: ['meter', 'photo of the meter'],
  system: ['gas figures'],
  work: ['filter and fins', 'blower', 'fan speed'],
};
const OWN = { group: null, office: null, asks: USUAL };
const BILLED: Questions = { ...USUAL, customer: ['company', 'person', 'billing address'] };
/** An air conditioner may serve a business. */
const COOLING = {
  ...OWN,
  header: 'System Test',
  asks: { ...BILLED, building: [...USUAL.building, 'business'] },
} as const;
const TITLE_24 = { ...OWN, group: 'title24', asks: { ...USUAL, building: ['building type'] } } as const;

/** What the thermostat vendor and the partner firm get of a project. */
const REPORT = {
  reference: null,
  tuneUp: true,
  figures: null,
  writtenTimes: false,
  projectNumber: false,
  photosAndSignatures: true,
} as const;

/** Every type that a project record may name, by the text that is stored. */
export const PROJECT_KINDS = {
  efficiency: { ...COOLING, template: 'zv/CoolingTestTemplate.json', cloudCode: 101 },
  'nist-efficiency': { ...COOLING, template: 'zv/NonInvasiveSystemTestTemplate.json', cloudCode: 104 },
  'nist-efficiency-hp': { ...COOLING, template: 'zv/NonInvasiveHeatingTestTemplate.json', cloudCode: 105 },
  'Gas Furnace Test': {
    ...OWN,
    template: 'zv/GasFurnaceTestTemplate.json',
    cloudCode: 103,
    asks: { ...USUAL, customer: ['person', 'billing address'] },
  },
  Refrigeration: { ...OWN, template: 'zv/RefrigerationTestTemplate.json', cloudCode: 106 },
  'Title 24 - AOR': {
    ...TITLE_24,
    template: 'compliance/Title24AORProjectTemplate.json',
    cloudCode: 301,
    title24: 'aor',
  },
  'Title 24 - RNC': {
    ...TITLE_24,
    template: 'compliance/Title24RNCProjectTemplate.json',
    cloudCode: 302,
    title24: 'rnc',
  },
  'Energy Star': {
    ...OWN,
    group: 'energystar',
    template: 'compliance/EnergyStarProjectTemplate.json',
    cloudCode: 501,
  },
  DozidadUzede: {
    group: 'vendor',
    template: 'zevar/ZevarSmartHvacProjectTemplate.json',
    cloudCode: 401,
    header: 'Zevar Predict',
    office: { ...REPORT, type: 101, tests: 'newest' },
    asks: {
      ...USUAL,
      customer: ['person', 'billing address', 'country'],
      system: ['thermostat photos', 'indoor and outdoor type', 'gas figures'],
    },
  },
  ...UTILITY_PROGRAMS,
  Sarnell: {
    ...OWN,
    group: 'partner',
    template: 'sarnell/SarnellProjectTemplate.json',
    cloudCode: 701,
    office: { ...REPORT, type: 12, tests: 'system tests in and out' },
    asks: { ...USUAL, work: [] },
  },
  'Brandvik - Gas Package Unit': unit('GasPackageUnit', 'gas', true),
  'Brandvik - Horizontal Split Gas': unit('HorizontalSplitGas', 'gas', false),
  'Brandvik - Upflow Gas Split': unit('UpflowGasSplit', 'gas', false),
  'Brandvik - Package Heat Pump': unit('PackageHeatPump', 'heat pump', true),
  'Brandvik - Heat Pump Horizontal': unit('HeatPumpHorizontal', 'heat pump', true),
  'Brandvik - Upflow Split': unit('UpflowSplit', 'heat pump', false),
} satisfies Record<string, ProjectKind>;

export type ProjectType = keyof typeof PROJECT_KINDS;
export const PROJECT_TYPES = Object.keys(PROJECT_KINDS) as ProjectType[];

function unit(file: string, heats: 'gas' | 'heat pump', isPackage: boolean): OtherKind {
  const template = `brandvik/Brandvik${file}ProjectTemplate.json`;
  const header = `Brandvik - ${heats === 'gas' ? 'Gas Furnace' : 'Heat Pump'}`;
  return { ...OWN, template, cloudCode: 601, group: 'brandvik', header, unit: { heats, isPackage } };
}

/** Undefined for an ordinary project, and for a type that this app does not know. Case counts. */
export const projectKind = (type: string | undefined): ProjectKind | undefined =>
  type !== undefined && Object.hasOwn(PROJECT_KINDS, type) ? PROJECT_KINDS[type as ProjectType] : undefined;

/** The name by which the technician knows a kind of project. */
export const projectTitle = (type: string): string => projectKind(type)?.title ?? type;

/** Names under which tests have been filed before. */
const OLDER_CLOUD_CODES = new Map([
  ['efficiency-hp', 102],
  ['Heat Pump', 102],
  ['Heat Pump System Test', 102],
  ['Gas Furnace', 103],
]);
const ORDINARY = 101;

export const cloudCodeOf = (type: string | undefined): number =>
  projectKind(type)?.cloudCode ?? OLDER_CLOUD_CODES.get(type ?? '') ?? ORDINARY;

const ofGroup = (group: ProjectGroup) => (type: string | undefined) => projectKind(type)?.group === group;

export const isTitle24Type = ofGroup('title24');
export const isEnergyStarType = ofGroup('energystar');
export const isZuzType = ofGroup('utility');
export const isBrandvikType = ofGroup('brandvik');
/** The partner firm's retrofit. */
export const isPartnerType = ofGroup('partner');
/** The thermostat vendor's program. */
export const isVendorType = ofGroup('vendor');

/** A project with a test before the work and one after it, each in its place. */
export const hasTwoTests = ({ specialProjectType: type }: { specialProjectType?: string }): boolean =>
  isZuzType(type) || isPartnerType(type);

/** How jobs and sites name a project's part of the energy code, and the other way round. */
export function title24Code(type: string | undefined): 'aor' | 'rnc' | undefined {
  const kind: ProjectKind | undefined = projectKind(type);
  return kind?.group === 'title24' ? kind.title24 : undefined;
}
export const title24Type = (code: unknown): ProjectType => (code === 'rnc' ? 'Title 24 - RNC' : 'Title 24 - AOR');

/**
 * Whether somebody besides the cloud must accept the finished project: a program's office, the partner or the vendor.
 */
export const hasOffice = (type: string | undefined): boolean => !!projectKind(type)?.office;

/** What the table says of a utility's program; undefined for every other project. */
export function utilityProgram(type: string | undefined): UtilityProgram | undefined {
  const kind = projectKind(type);
  return kind?.group === 'utility' ? kind : undefined;
}

/** The contractor's unit that a project is about. */
export function unitOf(type: string | undefined): OtherKind['unit'] {
  const kind = projectKind(type);
  return kind?.group === 'utility' ? undefined : kind?.unit;
}

export const isArkansasType = (type: string | undefined): boolean => utilityProgram(type)?.isArkansas === true;

const allOf = (questions: Questions) => new Set<Question>(Object.values(questions).flat());
const ASKED = new Map<string, Set<Question>>(PROJECT_TYPES.map((type) => [type, allOf(PROJECT_KINDS[type].asks)]));
const ASKED_USUALLY = allOf(USUAL);

/** Whether the forms of such a project ask this. */
export const asks = (type: string | undefined, question: Question): boolean =>
  (ASKED.get(type ?? '') ?? ASKED_USUALLY).has(question);

/** The program's own answer says that a furnace is tested, whatever mode the measuring screen is in. */
export const isFurnaceTested = (project: { specialProjectType?: string; test_type?: string } = {}): boolean =>
  project.test_type === 'Gas Furnace' && asks(project.specialProjectType, 'furnace');

/** Whether the project's forms ask any of these: a condition for a row or a block of a form. */
export const asked =
  (...questions: Question[]) =>
  ({ type }: { type: string }): boolean =>
    questions.some((question) => asks(type, question));
