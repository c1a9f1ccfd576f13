/*
 * Runs setPower on a fresh engine and checks the watts that it leaves in the engine's data. The
 * readings must be in place before the call, as setPower takes nothing but the engine and returns
 * nothing.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../create-engine';
import type { Data } from '../../state/families';
import { setPower } from './power';

/**
 * 235 × 10 × 0.95 is 2232.5, which Math.round lifts to 2233.
 */
const BETWEEN: Data = { voltage_l1: 235, amperage_l1: 10 };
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
  // The form is empty, whatever stood in the other one.
  ['Phase to Ground', BETWEEN, {}, null],
  // Sensors supply one voltage and one current, and the form shows them.
  ['Phase to Ground', BETWEEN, { voltage_l1: 'DozidadUzede', amperage_l1: 'DozidadUzede' }, 2233],
] as const)('a unit measured %s: %o, supplied by %o', (captureType, readings, source, watts) => {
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
  // The air handler has readings against ground only, so measuredPower falls back on those: 120 ×
  // 5 × 0.65 is 390. A side whose capture type were still 'Power' after the clearing would be
  // skipped by setPower.
  Object.assign(engine.data, { ...BETWEEN, voltage_l1_ahu_ph_to_gnd: 120, amperage_l1_ahu_ph_to_gnd: 5 });
  setPower(engine);
  expect(engine.data).toMatchObject({ power_condenser: 2233, power_ahu: 390 });
});
