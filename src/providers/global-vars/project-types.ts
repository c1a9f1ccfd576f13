/** What kind of program a project belongs to; most rules ask for this. */
export type ProjectGroup = 'utility' | 'title24' | 'brandvik';

export interface ProjectKind {
  /** What the project needs filled in, below assets/project_templates/. */
  template: string;
  /** Under which the cloud files the project. */
  cloudCode: number;
  /** Under which the program's office opens one; most need no such number. */
  openCode?: number;
  group?: ProjectGroup;
  /** What the technician knows the program as, where that is not the type itself. */
  title?: string;
  /** The hub's title, where that is not the type itself. */
  header?: string;
  /** Of a contractor's unit. */
  heats?: 'gas' | 'heat pump';
  isPackageUnit?: boolean;
}

/** Every type that a project record may name, by the text that is stored. */
export const PROJECT_KINDS = {
  efficiency: { template: 'zv/CoolingTestTemplate.json', cloudCode: 101, header: 'System Test' },
  'nist-efficiency': { template: 'zv/NonInvasiveSystemTestTemplate.json', cloudCode: 104, header: 'System Test' },
  'nist-efficiency-hp': { template: 'zv/NonInvasiveHeatingTestTemplate.json', cloudCode: 105, header: 'System Test' },
  'Gas Furnace Test': { template: 'zv/GasFurnaceTestTemplate.json', cloudCode: 103 },
  Refrigeration: { template: 'zv/RefrigerationTestTemplate.json', cloudCode: 106 },
  'Title 24 - AOR': { template: 'compliance/Title24AORProjectTemplate.json', cloudCode: 301, group: 'title24' },
  'Title 24 - RNC': { template: 'compliance/Title24RNCProjectTemplate.json', cloudCode: 302, group: 'title24' },
  'Energy Star': { template: 'compliance/EnergyStarProjectTemplate.json', cloudCode: 501 },
  DozidadUzede: { template: 'zevar/ZevarSmartHvacProjectTemplate.json', cloudCode: 401, header: 'Zevar Predict' },
  'REDozezu - Midstream': {
    template: 'zuz/REDozezuMidstreamProjectTemplate.json',
    cloudCode: 201,
    group: 'utility',
  },
  'REDozezu - Low Income': {
    template: 'zuz/REDozezuLowIncomeProjectTemplate.json',
    cloudCode: 202,
    openCode: 1,
    group: 'utility',
  },
  RAZ: {
    template: 'zuz/RAZProjectTemplate.json',
    cloudCode: 203,
    group: 'utility',
    title: 'PG&E',
    header: 'PG&E',
  },
  'Vuvaziz Azuvozuv - Mfg': {
    template: 'zuz/EntergyArkansasMfgProjectTemplate.json',
    cloudCode: 204,
    openCode: 4,
    group: 'utility',
  },
  'Vuvaziz Azuvozuv - Multi': {
    template: 'zuz/EntergyArkansasMultiProjectTemplate.json',
    cloudCode: 205,
    openCode: 5,
    group: 'utility',
  },
  'Vuvaziz Azuvozuv - Low Income': {
    template: 'zuz/EntergyArkansasLowIncomeProjectTemplate.json',
    cloudCode: 209,
    openCode: 9,
    group: 'utility',
  },
  'Vuvaziz Azuvozuv - HES': {
    template: 'zuz/EntergyArkansasHESProjectTemplate.json',
    cloudCode: 210,
    openCode: 10,
    group: 'utility',
  },
  'Vuvaziz Azuvozuv - Commercial': {
    template: 'zuz/EntergyArkansasCommercialProjectTemplate.json',
    cloudCode: 211,
    openCode: 11,
    group: 'utility',
  },
  'Dozevuz Arezozizave': {
    template: 'zuz/EntergyMississippiProjectTemplate.json',
    cloudCode: 206,
    openCode: 6,
    group: 'utility',
  },
  'VUZO Whole House': {
    template: 'zuz/VUZOWholeHouseProjectTemplate.json',
    cloudCode: 207,
    openCode: 7,
    group: 'utility',
    title: 'Evergy Whole House',
  },
  'VUZO IEMF': {
    template: 'zuz/VUZOIncomeEligibleProjectTemplate.json',
    cloudCode: 208,
    openCode: 8,
    group: 'utility',
    title: 'Evergy IEMF',
    header: 'Evergy IEMF',
  },
  Sarnell: { template: 'sarnell/SarnellProjectTemplate.json', cloudCode: 701 },
  'Brandvik - Gas Package Unit': unit('GasPackageUnit', 'gas', true),
  'Brandvik - Horizontal Split Gas': unit('HorizontalSplitGas', 'gas', false),
  'Brandvik - Upflow Gas Split': unit('UpflowGasSplit', 'gas', false),
  'Brandvik - Package Heat Pump': unit('PackageHeatPump', 'heat pump', true),
  'Brandvik - Heat Pump Horizontal': unit('HeatPumpHorizontal', 'heat pump', true),
  'Brandvik - Upflow Split': unit('UpflowSplit', 'heat pump', false),
} satisfies Record<string, ProjectKind>;

export type ProjectType = keyof typeof PROJECT_KINDS;
export const PROJECT_TYPES = Object.keys(PROJECT_KINDS) as ProjectType[];

function unit(file: string, heats: 'gas' | 'heat pump', isPackageUnit: boolean): ProjectKind {
  const template = `brandvik/Brandvik${file}ProjectTemplate.json`;
  const header = `Brandvik - ${heats === 'gas' ? 'Gas Furnace' : 'Heat Pump'}`;
  return { template, cloudCode: 601, group: 'brandvik', header, heats, isPackageUnit };
}

/** Undefined for an ordinary project, and for a type that this app does not know. Case counts. */
export const projectKind = (type: string | undefined): ProjectKind | undefined =>
  type !== undefined && Object.hasOwn(PROJECT_KINDS, type) ? PROJECT_KINDS[type as ProjectType] : undefined;

/** What the technician reads. */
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
export const isZuzType = ofGroup('utility');
export const isBrandvikType = ofGroup('brandvik');
/** Somebody besides the cloud must accept the finished project: a program's office, the partner or the vendor. */
export const hasOffice = (type: string | undefined): boolean =>
  isZuzType(type) || type === 'Sarnell' || type === 'DozidadUzede';
export const isArkansasType = (type: string | undefined): boolean =>
  isZuzType(type) && type?.startsWith('Vuvaziz Azuvozuv') === true;
