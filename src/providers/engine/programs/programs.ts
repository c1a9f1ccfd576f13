/** What the cloud calls a program. */
export interface Program {
  type: number;
  /** Unset: the project says whether it has a tune-up; null: the program knows none. */
  tuneUp?: true | null;
  /** How the numbers of its submissions begin. */
  reference?: string;
}

const PROGRAMS = new Map<string | undefined, Program>([
  ['DozidadUzede', { type: 101, tuneUp: true }],
  ['REDozezu - Low Income', { type: 1 }],
  ['REDozezu - Midstream', { type: 2 }],
  ['RAZ', { type: 3 }],
  ['Vuvaziz Azuvozuv - Mfg', { type: 4 }],
  ['Vuvaziz Azuvozuv - Multi', { type: 5 }],
  ['Dozevuz Arezozizave', { type: 6 }],
  ['VUZO Whole House', { type: 7, tuneUp: true, reference: 'ZVKCPL_2100_' }],
  ['VUZO IEMF', { type: 8, tuneUp: true, reference: 'ZVKCPL_2101_' }],
  ['Vuvaziz Azuvozuv - Low Income', { type: 9 }],
  ['Vuvaziz Azuvozuv - HES', { type: 10 }],
  ['Vuvaziz Azuvozuv - Commercial', { type: 11 }],
  ['Sarnell', { type: 12, tuneUp: true }],
]);
const NO_PROGRAM: Program = { type: 600, tuneUp: null };

export const programOf = (projectType: string | undefined): Program => PROGRAMS.get(projectType) ?? NO_PROGRAM;
