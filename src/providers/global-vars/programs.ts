import type { Proof } from './fields/sign-off';
import type { Right } from './rights';

/** What forms can ask, by the form. Most questions stand for one row, some for a few that belong together. */
export interface Questions {
  job: readonly (
    | 'whether to tune up'
    | 'installation'
    | 'program type'
    | 'income'
    | 'install date'
    | 'service type'
    | 'kind of system'
    /** The system may be a furnace, which is then tested in place of an air conditioner. */
    | 'furnace'
    | 'maintenance'
    | 'visit'
  )[];
  customer: readonly (
    'company' | 'person' | 'owner' | 'billing address' | 'country' | 'property' | 'primary contact'
  )[];
  building: readonly (
    | 'building type'
    | 'business'
    | 'size and age'
    | 'exact year'
    | 'basement'
    | 'dwelling'
    | 'single family'
    | 'tenancy'
    | 'vintage'
    | 'residence'
    | 'household'
    | 'highest bill'
    | 'line of business'
  )[];
  utility: readonly ('account' | 'account of 12 characters' | 'meter' | 'photo of the meter')[];
  system: readonly (
    | 'condition'
    | 'photos'
    | 'thermostat photos'
    | 'equipment age'
    | 'all electric'
    | 'energy source'
    | 'heating system'
    | 'rated capacity'
    | 'fuels'
    | 'few ways to heat'
    | 'fuels and central air'
    | 'indoor and outdoor type'
    | 'gas figures'
  )[];
  work: readonly (
    | 'duct sealing'
    | 'installation completed'
    | 'filter and fins'
    | 'line repair'
    | 'blower'
    | 'fan speed'
    /** Otherwise only that of a motor that does not keep its airflow by itself. */
    | 'fan speed of any motor'
  )[];
}
export type Question = Questions[keyof Questions][number];

/** What somebody besides the cloud gets of a finished project, and accepts. */
export interface Office {
  /** What it calls the program. */
  type: number;
  /** How the numbers of its submissions begin; null: they need none. */
  reference: string | null;
  /** Whether the system is tuned up, or the project's answer. */
  tuneUp: true | 'as answered';
  /** The saved tests that it gets: before and after the work, the only one, or the newest of all. */
  tests: 'in and out' | 'system tests in and out' | 'out' | 'newest';
  /** What is worked out from them for it. */
  figures: 'gain' | 'per ton' | null;
  /** Whether it gets the times of tests as readable text, not as numbers. */
  writtenTimes: boolean;
  /** Whether the project's own number goes with it. */
  projectNumber: boolean;
  photosAndSignatures: boolean;
}

/** Everything that the app knows of a utility's program. Each line needs an answer, so that a new one forgets nothing. */
export interface UtilityProgram {
  group: 'utility';
  /** The five programs of one utility share the rules for old systems: which refrigerants and devices there are. */
  isArkansas: boolean;
  /** The right that a user needs to start it. */
  right: Right;
  /** What the project needs filled in, below assets/project_templates/. */
  template: string;
  /** The number under which the cloud files the project. */
  cloudCode: number;
  /** The number under which the program's office opens a project; null where it opens none. */
  openCode: number | null;
  /** What the technician knows the program as, and the hub's title, where they are not the type itself. */
  title?: string;
  header?: string;

  office: Office;
  asks: Questions;
  /** Papers that a photo is taken of. */
  proofs: readonly Proof[];
  /** What the customer signs, below assets/pdf/; null where it lies with the office. */
  terms: string | null;

  /** What a project begins with. */
  begins: { performTuneUp?: 'Yes'; performDuctTest?: 'Yes' };
  /** What all its systems are. */
  systems: { types: readonly string[] | null; voltage: number | null };

  /** How many tests must be saved before a project can be submitted, and whether that of the return duct is one. */
  testsNeeded: number;
  countsDuctTest: boolean;
  /** Its saved tests can't be deleted from the project's page. */
  keepsTests: boolean;
  /** Minutes that the system must run between its two tests. */
  runningTime: number | null;
  /** Refuses readings that no system can have, and one that does not run evenly. */
  isStrict: boolean;
  /** The part of its target that the sensible capacity must reach. */
  leastCapacity: 0.9 | 0.85;

  /** What the hub says of the tasks before the work, and of those that belong to it. */
  tasks: { before?: string; during: string };
  /** What the last page asks for. */
  review: 'results' | 'invoice' | 'signatures';
  submitText: string;
  /** What another project at the same site begins with; null where none can be made from here. */
  next: 'same kind' | 'same answers' | 'same site' | null;
  /** The head of its reports and their colour; null: as the user chooses. */
  letterhead: { header: string; colour: string } | null;
}

const COMMISSIONING = 'System Installation & Commissioning';
const DUCTS_AND_COOLING = { before: 'Test Duct Leakage and A/C', during: 'Measure leakage and seal ducts' };
const ALL_PROOFS: readonly Proof[] = ['invoice', 'proof_low_income', 'terms_and_conditions'];

/** What most programs have in common. */
const PLAIN = {
  group: 'utility',
  isArkansas: false,
  begins: {},
  systems: { types: null, voltage: null },
  terms: null,
  countsDuctTest: false,
  keepsTests: false,
  runningTime: null,
  isStrict: false,
  leastCapacity: 0.9,
  tasks: { during: COMMISSIONING },
  letterhead: null,
} as const satisfies Partial<UtilityProgram>;

const PLAIN_OFFICE = {
  reference: null,
  figures: null,
  writtenTimes: true,
  projectNumber: false,
  photosAndSignatures: true,
} as const satisfies Partial<Office>;

// Arkansas

interface ArkansasProgram {
  file: string;
  cloudCode: number;
  /** The number by which the office knows it in both directions. */
  type: number;
  building: Questions['building'];
  proofs?: readonly Proof[];
  /** Apartments and businesses are heated in fewer ways than houses. */
  isLarge?: boolean;
  systemTypes?: readonly string[];
}

/** One of the utility's five programs; they differ in what they ask about the dwelling. */
const arkansas = ({
  file,
  cloudCode,
  type,
  building,
  proofs,
  isLarge,
  systemTypes,
}: ArkansasProgram): UtilityProgram => ({
  ...PLAIN,
  isArkansas: true,
  right: 'entergy_arkansas',
  template: `zuz/EntergyArkansas${file}ProjectTemplate.json`,
  cloudCode,
  openCode: type,
  office: { ...PLAIN_OFFICE, type, tuneUp: 'as answered', tests: 'in and out', figures: 'gain' },
  asks: {
    job: ['program type', 'install date', 'maintenance', 'visit'],
    customer: ['person', 'property'],
    building: ['tenancy', ...building],
    utility: ['account', 'account of 12 characters', 'meter'],
    system: [
      'all electric',
      'rated capacity',
      'fuels',
      ...(isLarge ? ['few ways to heat' as const] : []),
      'gas figures',
    ],
    work: ['filter and fins', 'blower', 'fan speed'],
  },
  proofs: proofs ?? ['invoice', 'terms_and_conditions'],
  begins: { performTuneUp: 'Yes' },
  systems: { types: systemTypes ?? null, voltage: null },
  testsNeeded: 2,
  review: 'signatures',
  submitText: 'Complete',
  next: 'same answers',
});

// Evergy

const EVERGY = {
  ...PLAIN,
  testsNeeded: 2,
  review: 'invoice',
  submitText: 'Submit to Evergy',
  letterhead: { header: 'vuzo-header.jpg', colour: '#003353' },
} as const satisfies Partial<UtilityProgram>;

/** The programs by the type that their projects store. */
export const UTILITY_PROGRAMS = {
  'REDozezu - Midstream': {
    ...PLAIN,
    right: 'redozezu_midstream',
    template: 'zuz/REDozezuMidstreamProjectTemplate.json',
    cloudCode: 201,
    openCode: null,
    office: { ...PLAIN_OFFICE, type: 2, tuneUp: 'as answered', tests: 'out', writtenTimes: false },
    asks: {
      job: ['installation'],
      customer: ['person'],
      building: ['building type', 'size and age'],
      utility: ['meter', 'photo of the meter'],
      system: ['photos', 'all electric', 'energy source', 'heating system', 'gas figures'],
      work: ['installation completed', 'filter and fins', 'blower', 'fan speed'],
    },
    proofs: ALL_PROOFS,
    testsNeeded: 1,
    keepsTests: true,
    tasks: { before: COMMISSIONING, during: COMMISSIONING },
    review: 'results',
    submitText: 'Complete',
    next: null,
  },
  'REDozezu - Low Income': {
    ...PLAIN,
    right: 'redozezu_low_income',
    template: 'zuz/REDozezuLowIncomeProjectTemplate.json',
    cloudCode: 202,
    openCode: 1,
    office: { ...PLAIN_OFFICE, type: 1, tuneUp: 'as answered', tests: 'in and out', writtenTimes: false },
    asks: {
      job: ['whether to tune up', 'service type'],
      customer: ['person'],
      building: ['building type', 'size and age', 'exact year', 'basement'],
      utility: ['meter', 'photo of the meter'],
      system: ['condition', 'all electric', 'energy source', 'heating system', 'gas figures'],
      work: ['filter and fins', 'blower', 'fan speed'],
    },
    proofs: ALL_PROOFS,
    testsNeeded: 1,
    countsDuctTest: true,
    keepsTests: true,
    tasks: DUCTS_AND_COOLING,
    review: 'results',
    submitText: 'Complete',
    next: 'same site',
  },
  RAZ: {
    ...PLAIN,
    right: 'raz_technician',
    template: 'zuz/RAZProjectTemplate.json',
    cloudCode: 203,
    openCode: null,
    title: 'PG&E',
    header: 'PG&E',
    office: {
      ...PLAIN_OFFICE,
      type: 3,
      tuneUp: 'as answered',
      tests: 'in and out',
      projectNumber: true,
      photosAndSignatures: false,
    },
    asks: {
      job: [],
      customer: ['person'],
      building: ['building type', 'size and age'],
      utility: ['meter'],
      system: ['condition', 'heating system', 'gas figures'],
      work: ['filter and fins', 'blower', 'fan speed'],
    },
    proofs: ALL_PROOFS,
    begins: { performDuctTest: 'Yes', performTuneUp: 'Yes' },
    testsNeeded: 3,
    countsDuctTest: true,
    tasks: DUCTS_AND_COOLING,
    review: 'results',
    submitText: 'Complete',
    next: null,
  },
  'Vuvaziz Azuvozuv - Mfg': arkansas({ file: 'Mfg', cloudCode: 204, type: 4, building: ['vintage'] }),
  'Vuvaziz Azuvozuv - Multi': arkansas({
    file: 'Multi',
    cloudCode: 205,
    type: 5,
    building: ['residence'],
    isLarge: true,
  }),
  'Vuvaziz Azuvozuv - Low Income': arkansas({
    file: 'LowIncome',
    cloudCode: 209,
    type: 9,
    building: ['residence', 'household'],
    proofs: ALL_PROOFS,
  }),
  'Vuvaziz Azuvozuv - HES': arkansas({
    file: 'HES',
    cloudCode: 210,
    type: 10,
    building: ['residence', 'highest bill'],
  }),
  'Vuvaziz Azuvozuv - Commercial': arkansas({
    file: 'Commercial',
    cloudCode: 211,
    type: 11,
    building: ['residence', 'line of business'],
    isLarge: true,
    systemTypes: ['Split System', 'Single Package'],
  }),
  'Dozevuz Arezozizave': {
    ...PLAIN,
    right: 'entergy_mississippi',
    template: 'zuz/EntergyMississippiProjectTemplate.json',
    cloudCode: 206,
    openCode: 6,
    office: { ...PLAIN_OFFICE, type: 6, tuneUp: 'as answered', tests: 'in and out', figures: 'per ton' },
    asks: {
      job: ['program type', 'income', 'install date'],
      customer: ['person', 'primary contact'],
      building: ['basement', 'dwelling', 'single family'],
      utility: ['account', 'account of 12 characters'],
      system: ['rated capacity', 'fuels and central air', 'gas figures'],
      work: ['filter and fins', 'blower', 'fan speed'],
    },
    proofs: ALL_PROOFS,
    terms: 'Entergy_MS_Terms.pdf',
    begins: { performTuneUp: 'Yes' },
    systems: { types: null, voltage: 240 },
    testsNeeded: 2,
    runningTime: 20,
    isStrict: true,
    leastCapacity: 0.85,
    review: 'results',
    submitText: 'Complete',
    next: 'same site',
  },
  'VUZO Whole House': {
    ...EVERGY,
    right: 'vuzo_whole_house',
    template: 'zuz/VUZOWholeHouseProjectTemplate.json',
    cloudCode: 207,
    openCode: 7,
    title: 'Evergy Whole House',
    office: { ...PLAIN_OFFICE, type: 7, reference: 'ZVKCPL_2100_', tuneUp: true, tests: 'in and out' },
    asks: {
      job: ['install date', 'kind of system', 'maintenance'],
      customer: ['person', 'country'],
      building: ['size and age', 'basement', 'dwelling', 'single family'],
      utility: ['account', 'meter'],
      system: ['equipment age'],
      work: [],
    },
    proofs: ['invoice'],
    runningTime: 10,
    next: 'same site',
  },
  'VUZO IEMF': {
    ...EVERGY,
    right: 'vuzo_iemf',
    template: 'zuz/VUZOIncomeEligibleProjectTemplate.json',
    cloudCode: 208,
    openCode: 8,
    title: 'Evergy IEMF',
    header: 'Evergy IEMF',
    office: { ...PLAIN_OFFICE, type: 8, reference: 'ZVKCPL_2101_', tuneUp: true, tests: 'in and out' },
    asks: {
      job: ['install date', 'kind of system', 'furnace'],
      customer: ['owner', 'billing address', 'country'],
      building: ['size and age', 'basement', 'dwelling'],
      utility: ['account', 'meter'],
      system: ['equipment age', 'gas figures'],
      work: ['duct sealing', 'filter and fins', 'line repair', 'fan speed', 'fan speed of any motor'],
    },
    proofs: ['invoice', 'proof_low_income'],
    next: 'same kind',
  },
} satisfies Record<string, UtilityProgram>;

export type UtilityType = keyof typeof UTILITY_PROGRAMS;
