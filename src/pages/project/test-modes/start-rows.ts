import { UTILITY_PROGRAMS, type UtilityType } from '../../../providers/global-vars/programs';
import { projectTitle } from '../../../providers/global-vars/project-types';
import type { PermissionFlags } from '../../../providers/global-vars/rights';
import type { OwnTest } from '../../../providers/project-template/start/open-test';

/** What a row starts; the last two are tests with something set beforehand. */
export type StartType = OwnTest | 'Refrigeration Test' | 'Multi-Circuit A/C';

/** A question for the kind of project, where a row stands for several. */
export interface TypePicker {
  title: string;
  choices: readonly (readonly [text: string, type: StartType])[];
}

export interface StartRow {
  title: string;
  line: string;
  /** A picture of its own, or an icon; programs have a clipboard. */
  picture?: string;
  icon?: string;
  colour?: string;
  /** What a tap starts, asks first, or "zevar": that program begins in its vendor's portal. */
  start: StartType | TypePicker | 'zevar';
  shown?(rights: PermissionFlags): boolean | undefined;
}

export interface StartSection {
  title: string;
  rows: readonly StartRow[];
  shown?(rights: PermissionFlags, forContractor: boolean): boolean | undefined;
}

const BRANDVIK: TypePicker = {
  title: 'Brandvik Unit Type',
  choices: [
    ['Gas Package Unit', 'Brandvik - Gas Package Unit'],
    ['Horizontal Split Gas', 'Brandvik - Horizontal Split Gas'],
    ['Upflow Gas Split', 'Brandvik - Upflow Gas Split'],
    ['Package Heat Pump', 'Brandvik - Package Heat Pump'],
    ['Heat Pump Horizontal', 'Brandvik - Heat Pump Horizontal'],
    ['Upflow Split Heat Pump', 'Brandvik - Upflow Split'],
  ],
};

const TUNE_UP = 'HVAC System Test & Tune-up';

/**
 * The row that starts each utility's program, in the order in which they stand; null for one that starts elsewhere. Where
 * several share a row, it asks for one of them by the last text.
 */
const PROGRAM_ROWS: Record<UtilityType, readonly [title: string, line: string, choice?: string] | null> = {
  'VUZO IEMF': ['Evergy', TUNE_UP, 'Income Eligible Multi Family'],
  'VUZO Whole House': ['Evergy', TUNE_UP, 'Whole House'],
  'Vuvaziz Azuvozuv - Mfg': ['Vuvaziz Azuvozuv', TUNE_UP, 'Manufactured Homes'],
  'Vuvaziz Azuvozuv - Multi': ['Vuvaziz Azuvozuv', TUNE_UP, 'Multifamily Homes'],
  'Vuvaziz Azuvozuv - Low Income': ['Vuvaziz Azuvozuv', TUNE_UP, 'Low Income Homes'],
  'Vuvaziz Azuvozuv - HES': ['Vuvaziz Azuvozuv', TUNE_UP, 'Home Energy Solutions'],
  'Vuvaziz Azuvozuv - Commercial': ['Vuvaziz Azuvozuv', TUNE_UP, 'Multifamily Commercial'],
  'Dozevuz Arezozizave': ['Dozevuz Arezozizave', TUNE_UP],
  'REDozezu - Low Income': ['REDozezu Low Income', 'Duct Test & HVAC Tune-up'],
  RAZ: ['PG&E', 'Duct Test & A/C Check'],
  'REDozezu - Midstream': null,
};

const mayStart = (rights: PermissionFlags, type: UtilityType): boolean => !!rights[UTILITY_PROGRAMS[type].right];

function programRows(): StartRow[] {
  const programs = (Object.keys(PROGRAM_ROWS) as UtilityType[]).flatMap((type) => {
    const [title, line, choice = projectTitle(type)] = PROGRAM_ROWS[type] ?? [];
    return title && line ? [{ type, title, line, choice }] : [];
  });
  return programs
    .filter(({ title }, index) => programs.findIndex((program) => program.title === title) === index)
    .map(({ type, title, line }) => {
      const own = programs.filter((program) => program.title === title);
      const choices = own.map(({ choice, type }) => [choice, type] as const);
      return {
        title,
        line,
        start: own.length > 1 ? { title, choices } : type,
        shown: (rights) => own.some(({ type }) => mayStart(rights, type)),
      };
    });
}

const UTILITIES = 'ZUZ';

/** The rows that need no right, and those that need one; a utility program also needs the right to all of them. */
export const START_SECTIONS: readonly StartSection[] = [
  {
    title: 'Brandvik',
    shown: (_rights, forContractor) => forContractor,
    rows: [
      {
        title: 'Brandvik',
        line: 'Heating & cooling installations',
        picture: 'assets/img/brandvik.svg',
        start: BRANDVIK,
      },
    ],
  },
  { title: 'Sarnell', rows: [{ title: 'Retrofit', line: 'Baseline, recovery, retrofit & charge', start: 'Sarnell' }] },
  { title: 'Zevar', rows: [{ title: 'Zevar Predict', line: 'Smart HVAC maintenance', start: 'zevar' }] },
  {
    title: UTILITIES,
    // A lead technician finds the head alone.
    shown: (rights) =>
      rights.zuz && (rights.raz_lead_technician || Object.values(UTILITY_PROGRAMS).some(({ right }) => rights[right])),
    rows: programRows(),
  },
  {
    title: 'System Tests',
    rows: [
      { title: 'A/C System Test', line: 'Pressures, temperatures & airflow', icon: 'zv-ac', start: 'efficiency' },
      {
        title: 'Heat Pump System Test',
        line: 'Pressures, temperatures & airflow',
        icon: 'zv-heat-pump',
        start: 'efficiency-hp',
      },
      {
        title: 'Gas Furnace Test',
        line: 'Combustion & airflow',
        icon: 'flame',
        colour: 'var(--zv-ink-2)',
        start: 'Gas Furnace Test',
      },
      {
        title: 'Non-Invasive A/C Test',
        line: 'No hoses, no pressure probes',
        icon: 'leaf',
        colour: 'var(--ion-color-electric)',
        start: 'nist-efficiency',
      },
      {
        title: 'Non-Invasive Heat Pump Test',
        line: 'No hoses, no pressure probes',
        icon: 'leaf',
        colour: 'var(--zv-ink-2)',
        start: 'nist-efficiency-hp',
      },
      {
        title: 'Refrigeration Test',
        line: 'Coolers, freezers & cases',
        icon: 'snow',
        colour: 'var(--ion-color-dark-blue)',
        start: 'Refrigeration Test',
      },
    ],
  },
  {
    title: 'Compliance & Commercial',
    rows: [
      {
        title: 'Title 24 - AOR',
        line: 'HVAC Testing for California',
        start: 'Title 24 - AOR',
        shown: (rights) => rights.title24,
      },
      {
        title: 'Title 24 - RNC',
        line: 'HVAC Testing for California',
        start: 'Title 24 - RNC',
        shown: (rights) => rights.title24,
      },
      { title: 'Energy Star', line: 'Installation checklist', start: 'Energy Star' },
      { title: 'Multi-Circuit A/C', line: 'One test for each circuit', start: 'Multi-Circuit A/C' },
    ],
  },
];

/** The programs of utilities that the signed-in user may work for. */
export const programChoices = (rights: PermissionFlags): (readonly [text: string, type: StartType])[] =>
  startSections(rights, false)
    .filter(({ title }) => title === UTILITIES)
    .flatMap(({ rows }) => rows)
    .flatMap(({ title, start }) => {
      if (start === 'zevar') return [];
      return typeof start === 'string' ? [[title, start] as const] : start.choices;
    });

/** What the signed-in user may start. The head of the utilities also shows above programs that start elsewhere. */
export const startSections = (rights: PermissionFlags, forContractor: boolean): StartSection[] =>
  START_SECTIONS.filter(({ shown }) => !shown || shown(rights, forContractor)).map((section) => ({
    ...section,
    rows: section.rows.filter(({ shown }) => !shown || shown(rights)),
  }));

/** The title of the row that starts projects of this type. */
export const rowTitle = (type: StartType): string =>
  START_SECTIONS.flatMap(({ rows }) => rows).find(({ start }) => start === type)?.title ?? projectTitle(type);
