/** Lists of steps, and the steps that the page shows itself. */
export type Menu = 'baseline' | 'retrofit' | 'tests';
export type Section =
  'baseline_airflow' | 'recover' | 'controls' | 'driers_seals' | 'leak_check' | 'evacuate' | 'label';

interface Step {
  header: string;
  parent?: Menu;
  next?: Section;
  last?: Section;
  /** Left out on the way unless the system needs the retrofit. */
  ofRetrofit?: true;
}

/** The order of the work. The charge lies between the evacuation and the label, on the measuring screen. */
export const STEPS: Record<Menu | Section, Step> = {
  baseline: { header: 'Baseline' },
  retrofit: { header: 'Retrofit' },
  tests: { header: 'Tests' },
  baseline_airflow: { header: 'Baseline Airflow', parent: 'baseline', next: 'recover' },
  recover: { header: 'Recover', next: 'controls', last: 'baseline_airflow' },
  controls: { header: 'Controls', parent: 'retrofit', next: 'driers_seals', last: 'recover', ofRetrofit: true },
  driers_seals: {
    header: 'Driers & Seals',
    parent: 'retrofit',
    next: 'leak_check',
    last: 'controls',
    ofRetrofit: true,
  },
  leak_check: {
    header: 'Leak Check',
    parent: 'tests',
    next: 'evacuate',
    last: 'driers_seals',
  },
  evacuate: { header: 'Evacuate', parent: 'tests', next: 'label', last: 'leak_check' },
  label: { header: 'Label', last: 'evacuate' },
};

/** Where "Next" or "Last" leads; nowhere from the ends. */
export function stepFrom(from: Section, way: 'next' | 'last', needsRetrofit: boolean): Section | undefined {
  let to = STEPS[from][way];
  while (to && STEPS[to].ofRetrofit && !STEPS[from].ofRetrofit && !needsRetrofit) to = STEPS[to][way];
  return to;
}

interface MenuRow {
  key: Section | 'profile' | 'baseline_charge' | 'duct_leakage';
  label: string;
}

/** What each list leads to: steps, and pages that are used elsewhere too. */
export const MENUS: Record<Menu, readonly MenuRow[]> = {
  baseline: [
    { key: 'profile', label: 'System Profile' },
    { key: 'baseline_charge', label: 'Baseline Refrigerant Charge' },
    { key: 'baseline_airflow', label: 'Baseline Airflow' },
  ],
  retrofit: [
    { key: 'controls', label: 'Controls' },
    { key: 'driers_seals', label: 'Driers & Seals' },
  ],
  tests: [
    { key: 'leak_check', label: 'Leak Check' },
    { key: 'evacuate', label: 'Evacuate' },
    { key: 'duct_leakage', label: 'Duct Leakage Screening' },
  ],
};

export const isMenu = (key: Menu | Section): key is Menu => Object.hasOwn(MENUS, key);
