/*
 * Checks how `setPower` chooses between typed watts and volts with amperes, which readings it
 * multiplies, and how it adds up the system. Each test has an engine of its own and sets the
 * capture type or the readings before the call, as both decide the way taken. The last test runs
 * whole passes to follow a missing power into efficiency and diagnostics.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../create-engine';
import type { Data } from '../state/families';
import { knownReading } from '../state/known-reading';
import { setPower } from './power';

const BETWEEN: Data = { voltage_l1: 235, amperage_l1: 10 };
/**
 * Both legs together give the same 235 V as `BETWEEN`, but 15 A instead of 10, so the watts tell
 * which set was used.
 */
const TO_GROUND: Data = {
  voltage_l1_ph_to_gnd: 118,
  amperage_l1_ph_to_gnd: 15,
  voltage_l2_ph_to_gnd: 117,
  amperage_l2_ph_to_gnd: 15,
};

it.each([
  // 235 × 10 × 0.95
  ['Phase to Phase', { ...BETWEEN, ...TO_GROUND }, {}, 2233],
  // (118 + 117) × 15 × 0.95
  ['Phase to Ground', { ...BETWEEN, ...TO_GROUND }, {}, 3349],
  // The only readings count, whichever form is open.
  ['Phase to Ground', BETWEEN, {}, 2233],
  // Sensors supply one voltage and one current, and the form shows them.
  ['Phase to Ground', BETWEEN, { voltage_l1: 'DozidadUzede', amperage_l1: 'DozidadUzede' }, 2233],
] as const)('the power of a unit measured %s: %o, supplied by %o', (captureType, readings, source, watts) => {
  const { engine } = createEngine();
  engine.electrical_capture_type = captureType;
  Object.assign(engine.data, readings);
  Object.assign(engine.source, source);
  setPower(engine);
  expect(engine.data.power_condenser).toBe(watts);
});

it('typed volts and amperes give a power again after a test has been saved', () => {
  const { engine } = createEngine();
  engine.blower_motor_type = 'ECM';
  engine.clearAllCapturedValues();
  // The blower has 120 × 5 × 0.65 = 390 W: its power factor goes by the ECM motor, while the
  // condenser keeps 0.95. A capture type still at 'Power' would leave both powers as they were.
  Object.assign(engine.data, { ...BETWEEN, voltage_l1_ahu_ph_to_gnd: 120, amperage_l1_ahu_ph_to_gnd: 5 });
  setPower(engine);
  expect(engine.data).toMatchObject({ power_condenser: 2233, power_ahu: 390 });
});

it.each([
  ['Split', 2500],
  ['Split System', 2500],
  // Its indoor unit is fed by the outdoor one.
  ['Mini-split', 2000],
])('the total power of a system of type "%s" is %i W', (system_type, total) => {
  const { engine } = createEngine();
  // With 'Power' on both sides the entered watts stay, and only the sum is tested.
  Object.assign(engine, { system_type, electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' });
  Object.assign(engine.data, { power_condenser: 2000, power_ahu: 500 });
  setPower(engine);
  expect(engine.data.power_total).toBe(total);
});

it('a packaged unit whose power nobody has measured has no efficiency, and no verdict on either', () => {
  const { engine } = createEngine();
  engine.system_type = 'Package';
  const air = { temperature_entering_dry_bulb: 75, relative_humidity_entering: 50, pressure_atmospheric: 14.7 };
  Object.assign(engine.data, air, { temperature_leaving_dry_bulb: 55, relative_humidity_leaving: 90 });
  const verdicts = () => {
    engine.runCalculations();
    // The second pass starts from the results and targets that the first one left.
    engine.runCalculations();
    const { power_total, efficiency } = engine.diagnostics;
    return [power_total?.target_ref, efficiency?.target_ref];
  };
  expect(verdicts()).toEqual([-10, -10]);
  // Without a measured power `power_total` in the data is `Number(null)`, that is 0. As a known
  // reading it must be undefined, not 0 W.
  expect([knownReading(engine, 'power_total'), knownReading(engine, 'efficiency')]).toEqual([undefined, undefined]);
  Object.assign(engine.data, BETWEEN);
  expect(verdicts()).not.toContain(-10);
  expect(knownReading(engine, 'power_total')).toBe(2233);
});
