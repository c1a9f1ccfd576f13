/*
 * Keeps the figures in the explanatory texts equal to those the app works with. Where a constant
 * is exported, the text has to contain it; where a limit sits inside the engine, the test reads
 * the number from the text and tries values on both sides of it. A change on one side alone
 * therefore fails here.
 */
import { expect, it } from 'vitest';
import { STANDARD_DENSITY } from '../../../providers/engine/formulas/airflow';
import { inCapacityRange } from '../../../providers/engine/formulas/sensible-capacity';
import { AIRFLOW_PER_TON, CAPACITY_PER_TON } from '../../../providers/engine/formulas/target-tables';
import { runDiagnostics } from '../../../providers/engine/diagnostics/run-diagnostics';
import { engineWith } from '../../../providers/engine/fixtures/engine.fixture';
import { NON_INVASIVE } from '../help/texts/non-invasive';
import { getTermsAndDefinitions } from './terms';

const definition = (term: string): string | undefined =>
  getTermsAndDefinitions().find((entry) => entry.term === term)?.hvac;

it('terms name the figures that the app calculates with', () => {
  const engine = engineWith({});
  // The discharge line target is read from the engine below, so the targets have to be calculated
  // first.
  engine.runTargetCalculations();
  expect(definition('Ton')).toContain(`${CAPACITY_PER_TON.toLocaleString('en-US')} Btu/h`);
  expect(definition('CFM')).toContain(`${AIRFLOW_PER_TON} CFM per ton`);
  expect(definition('Air Density')).toContain(`${STANDARD_DENSITY} lb/ft³`);
  expect(definition('Discharge Line')).toContain(`${engine.targets.temperature_discharge_line} °F`);
});

it('the voltage imbalance of which the app warns is the one in its term', () => {
  // Depends on the wording of the term: without 'more than … percent of the mean' there is no
  // match, and the test stops with an error.
  const percent = Number(/more than (\d+) percent of the mean/.exec(definition('Voltage Imbalance')!)![1]);
  const warns = (difference: number): boolean => {
    const engine = engineWith({ system: { phase: 'Three' } });
    // The outer phases move apart evenly around 230, so the mean stays at 230 whatever the
    // difference is. At a difference of 4 they are 232, 230 and 228.
    Object.assign(engine.data, { voltage_l1: 230 + difference / 2, voltage_l2: 230, voltage_l3: 230 - difference / 2 });
    runDiagnostics(engine);
    // A diagnostic that is not set becomes NaN or 0, and neither is above 0, so it counts as no
    // warning.
    return Number(engine.diagnostics.system_wide.voltage_imbalance_condenser) > 0;
  };
  // One percent of 230 V is 2.3 V. If the term said 2 percent, the limit would be 4.6 V: 4.5 must
  // stay quiet and 4.7 must warn.
  expect([warns(2.3 * percent - 0.1), warns(2.3 * percent + 0.1)]).toEqual([false, true]);
});

it('the return air of the non-invasive test is the air for which the app knows the capacity', () => {
  // Blocks that are objects turn into '[object Object]' here and cannot match, so the result is a
  // string.
  const text = NON_INVASIVE.blocks.find((block) => String(block).includes('Required Conditions')) as string;
  // Takes the first four numbers by position: lowest and highest dry bulb, then lowest and highest
  // wet bulb. Another number placed ahead of them in the text would shift all four.
  const [driest, warmest, coldest, wettest] = text.match(/\d+/g)!.map(Number);
  const inside = [inCapacityRange(driest, coldest), inCapacityRange(warmest, wettest)];
  // Each line steps 0.1 beyond one limit and keeps the other temperature at a middling 65 or 75,
  // so that each limit is tested by itself.
  const outside = [
    inCapacityRange(driest - 0.1, 65),
    inCapacityRange(warmest + 0.1, 65),
    inCapacityRange(75, coldest - 0.1),
    inCapacityRange(75, wettest + 0.1),
  ];
  expect([inside, outside]).toEqual([
    [true, true],
    [false, false, false, false],
  ]);
});
