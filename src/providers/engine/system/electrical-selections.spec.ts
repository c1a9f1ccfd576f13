/*
 * Checks that fitting one side's phase, voltage and capture type leaves the other sides alone, and
 * that the air handler's power factor follows its blower motor. Plain objects from `engine()`
 * stand in for a whole engine, and fake timers hold back the reset of the reload flag.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { updateElectricalSelections, updatePowerFactorAHU } from './electrical-selections';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const engine = () => ({
  phase: 'Single',
  phase_strip: 'Single',
  phase_ahu: 'Three',
  voltage_nominal: 575,
  voltage_nominal_strip: 575,
  voltage_nominal_ahu: 240,
  electrical_capture_type: 'Phase to Phase',
  electrical_capture_type_strip: 'Phase to Phase',
  electrical_capture_type_ahu: 'Phase to Ground',
  blower_motor_type: 'PSC',
  reloadElectricalCondenser: false,
  reloadElectricalStrip: false,
  reloadElectricalEvaporator: false,
  data: { power_factor_ahu: 0.95 },
});

it('fits one side and has its form built anew', () => {
  const state = engine();
  updateElectricalSelections(state, 'evaporator');
  // Spreading a fresh `engine()` shows that no other field moved.
  expect(state).toEqual({
    ...engine(),
    electrical_capture_type_ahu: 'Phase to Phase',
    blower_motor_type: 'Three Phase',
    reloadElectricalEvaporator: true,
  });
  vi.runAllTimers();
  expect(state.reloadElectricalEvaporator).toBe(false);

  // 575 V does not stay beside a single phase. The condenser's 575 is just as unfit, but stays
  // because only the strip was named.
  updateElectricalSelections(state, 'strip');
  expect([state.voltage_nominal_strip, state.voltage_nominal]).toEqual(['240', 575]);
});

it('takes the blower motor from a new phase, and the power factor from the motor', () => {
  const state = engine();
  updatePowerFactorAHU(state, 'Single');
  expect([state.blower_motor_type, state.data.power_factor_ahu]).toEqual(['Three Phase', 0.82]);

  // An unchanged phase leaves the motor alone.
  state.blower_motor_type = 'X13';
  updatePowerFactorAHU(state, 'Three');
  expect([state.blower_motor_type, state.data.power_factor_ahu]).toEqual(['X13', 0.65]);

  // A motor without a known factor keeps the last one, 0.65.
  state.blower_motor_type = 'Unknown';
  updatePowerFactorAHU(state, 'Three');
  expect(state.data.power_factor_ahu).toBe(0.65);
});
