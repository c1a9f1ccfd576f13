/*
 * Follows a system whose size nobody has chosen from measurement to paper, and checks which
 * targets and shares of capacity can still be shown. `measure` runs the engine on a service call,
 * `startSnapshot` saves the test, and `shown` collects the same figures from the live page, the
 * saved test's page, the report and the receipt. The figures have to agree wherever they appear,
 * or be dashes in each place.
 */
import { expect, it } from 'vitest';
import layout from '../../../assets/pdf_templates/main.json' with { type: 'json' };
import { resultGroups } from '../../../components/saved-test/result-groups';
import { takeEntries } from '../../../providers/engine/equipment/active-system';
import { answerCall, type ServiceCall } from '../../../providers/engine/fixtures/service-call.fixture';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { Typeface } from '../../../providers/reports/paper/typeface';
import { receiptReport } from '../../../providers/reports/receipt/receipt-report';
import type { SavedTest } from '../../../providers/reports/report-records';
import { defaultTemplate } from '../../../providers/reports/report-template';
import { usersUnits } from '../../../providers/reports/saved-tests.fixture';
import { systemReport } from '../../../providers/reports/system-test/system-report';
import { performanceGroups } from '../../measure/overview/performance/performance-rows';

/**
 * No airflow is given here, so the cases work with an estimate unless they add a measured one.
 */
const COOLING: ServiceCall = { outdoor: 95, supplyAir: 57, gauges: [118, 378], suctionLine: 52, liquidLine: 103 };
const HEATING: ServiceCall = {
  mode: 'Heat Pump',
  outdoor: 47,
  returnAir: 70,
  supplyAir: 97,
  gauges: [110, 340],
  suctionLine: 45,
  liquidLine: 90,
};
const FACE = { widthOf: (text: string) => text.length / 2 } as Typeface;

/** Opens the quick tests at a system whose size nobody has chosen. */
function measure(call: ServiceCall, ratings: Partial<RAVAzedavo> = {}): RAVAzedavo {
  const engine = answerCall(call);
  engine.globalVars.setDefaultProject();
  // The ratings enter the equipment record before `takeEntries` and the calculations, so that the
  // results can take them into account.
  Object.assign(engine.globalVars.equipmentOf()!, ratings);
  takeEntries(engine);
  for (let pass = 0; pass < 3; pass++) engine.runCalculations();
  return engine;
}

/**
 * The newest test is the last in the list, so `startSnapshot` must have run before.
 */
const savedTest = (engine: RAVAzedavo) => engine.globalVars.projectOf()!.tests!.at(-1)!.testInfo as SavedTest;

/** The target of the capacity and the shares of total and sensible capacity, wherever they are read. */
function shown(engine: RAVAzedavo, test: SavedTest): Record<string, string[]> {
  const settings = usersUnits();
  // The default template is kept except for its layout, which is replaced by the one in the JSON
  // file.
  const template = { ...defaultTemplate(test.specialTestType), json: layout };
  const { marks } = systemReport({ test, project: {}, template, settings, face: FACE }).page;
  const texts = marks.flatMap((mark) => (mark.what === 'text' ? [mark.text] : []));
  // The value is the text right after its label. For a label that is not printed the index would
  // be -1 + 1 = 0, the first text of the page, so an optional label is checked with `includes`
  // before.
  const behind = (label: string) => texts[texts.indexOf(label) + 1]!;
  // Puts rows of all groups under their labels, with the share appended to the value; if a label
  // occurs twice, the last row wins.
  const rows = (groups: readonly { rows: readonly { label: string; value: string; share?: string }[] }[]) =>
    new Map(groups.flatMap((group) => group.rows.map(({ label, value, share = '' }) => [label, value + share])));
  const live = rows(performanceGroups(engine));
  const page = rows(resultGroups(test, settings.units, (value, kind) => engine.prettifyData(value, kind)));
  const receipt = receiptReport({ test, project: {} }, settings).find(({ label }) => label === 'Normalized:');
  // Takes "98" from "(98% Normalized" and "--" from "(-- Normalized". A text without such a share
  // makes the test fail with an error.
  const share = (text = ''): string => /\((\S+?)%? Normalized/.exec(text)![1]!;
  return {
    targets: [live.get('Target:')!, page.get('Normalized:')!, behind('Normalized:'), receipt!.value!],
    total: [live.get('Total:'), page.get('Actual:'), texts.filter((text) => text.includes('Normalized)'))[0]].map(
      share,
    ),
    sensible: [
      ...[live.get('Sensible:'), page.get('Sensible:')].map(share),
      ...(texts.includes('Sensible Efficiency:') ? [behind('Sensible Efficiency:').replace('%', '')] : []),
    ],
  };
}
/**
 * Accepts "--" and "-- / --". One real figure is enough to make the group count as shown.
 */
const isNone = (texts: string[]): boolean => texts.every((text) => /^--( \/ --)?$/.test(text));
/** Percent; the same in each place. */
function one(texts: string[]): number {
  expect(new Set(texts).size).toBe(1);
  return Number(texts[0]);
}

// The last column names the groups that show figures, in the order targets, total, sensible, or
// says "none" if all three are dashes.
it.each<[string, ServiceCall, Partial<RAVAzedavo>, string]>([
  ['a measured airflow has nothing to be compared with', { ...COOLING, airflow: 1200 }, {}, 'none'],
  ['a measured airflow of a heat pump has nothing, either', { ...HEATING, airflow: 1200 }, {}, 'none'],
  ['an estimate grows with the assumed ton, as its target does', COOLING, {}, 'targets total sensible'],
  ['the estimate of a heat pump grows with it, too', HEATING, {}, 'targets total sensible'],
  [
    'a rated capacity counts beside a measured airflow',
    { ...COOLING, airflow: 1200 },
    { capacity_rated: 36_000 },
    'targets total',
  ],
  ['a rated capacity does not count beside an estimate', COOLING, { capacity_rated: 36_000 }, 'targets sensible'],
  ['a rated airflow counts', { ...COOLING, airflow: 1200 }, { airflow_rated: 1200 }, 'sensible'],
  [
    'a rated airflow is all that a heat pump needs',
    { ...HEATING, airflow: 1200 },
    { airflow_rated: 1200 },
    'targets total sensible',
  ],
])('without a chosen size, %s', (_case, call, ratings, wanted) => {
  const engine = measure(call, ratings);
  // Saves the test that `savedTest` then picks up; `measure` alone only calculates.
  engine.startSnapshot();
  const { targets, total, sensible } = shown(engine, savedTest(engine));
  const found = Object.entries({ targets, total, sensible }).filter(([, texts]) => !isNone(texts!));
  expect(found.map(([name]) => name).join(' ') || 'none').toBe(wanted);
  // Targets are capacities with a unit and not percentages, so they are left out of the range
  // check.
  for (const [name, texts] of found)
    if (name !== 'targets') {
      // `one` also demands that all places show the same number. The bounds are wide on purpose of
      // plausibility: 95 passes, while a share that is off by a factor of two, such as 190, does
      // not.
      expect(one(texts!)).toBeGreaterThan(60);
      expect(one(texts!)).toBeLessThan(140);
    }
});

it('a size that is chosen after the test brings its shares back', () => {
  const engine = measure({ ...COOLING, airflow: 1200 });
  engine.startSnapshot();
  const test = savedTest(engine) as SavedTest & { system_efficiency_normalized?: number | null };
  // With a measured airflow and no size there is nothing to divide by, so null is saved and not a
  // number.
  expect(test.system_efficiency_normalized).toBeNull();
  // The size is entered after the snapshot. `test` still points to the saved object, so the share
  // read from it below is the one that `takeEntries` has brought about.
  engine.globalVars.equipmentOf()!.tonnage_nominal = '3';
  takeEntries(engine);
  const { targets, total, sensible } = shown(engine, test);
  // Three nominal tons lead to a target such as "2.9 Tons" under the conditions of the test, hence
  // a 2 or a 3 in front.
  expect(targets!.every((text) => /^[23]\.\d Tons/.test(text))).toBe(true);
  // The saved share is a fraction and the printed one a percentage: 0.954 may be printed as 95,
  // since the two may differ by less than 0.5.
  expect(one(total!)).toBeCloseTo(100 * test.system_efficiency_normalized!, 0);
  expect(one(sensible!)).toBeGreaterThan(60);
});
