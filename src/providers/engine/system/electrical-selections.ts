import { blowerMotorForPhase, blowerPowerFactor, fittingSelection } from '../formulas/electrical-rules';
import type { EngineState } from '../state/engine-state';

type ElectricalFields =
  | `${'phase' | 'voltage_nominal' | 'electrical_capture_type'}${'' | '_strip' | '_ahu'}`
  | `reloadElectrical${'Condenser' | 'Strip' | 'Evaporator'}`
  | 'blower_motor_type';

/** Follows a choice of the blower motor, or of the air handler's phase: `previousPhase` is the one before. */
export function updatePowerFactorAHU(
  engine: Pick<EngineState, 'phase_ahu' | 'blower_motor_type'> & {
    data: Pick<EngineState['data'], 'power_factor_ahu'>;
  },
  previousPhase: string | null | undefined,
): void {
  if (engine.phase_ahu !== previousPhase)
    engine.blower_motor_type = blowerMotorForPhase(engine.phase_ahu, engine.blower_motor_type);
  const powerFactor = blowerPowerFactor(engine.blower_motor_type);
  if (powerFactor !== undefined) engine.data.power_factor_ahu = powerFactor;
}

function fieldsOf(side: string) {
  if (side === 'condenser') return { suffix: '', reload: 'reloadElectricalCondenser' } as const;
  if (side === 'strip') return { suffix: '_strip', reload: 'reloadElectricalStrip' } as const;
  return { suffix: '_ahu', reload: 'reloadElectricalEvaporator' } as const;
}

/** Makes phase, voltage and capture type of a side agree: "condenser", "strip", or else the air handler. */
export function updateElectricalSelections(engine: Pick<EngineState, ElectricalFields>, side: string): void {
  const { suffix, reload } = fieldsOf(side);
  const [phase, voltage, captureType] = [
    `phase${suffix}`,
    `voltage_nominal${suffix}`,
    `electrical_capture_type${suffix}`,
  ] as const;

  engine[reload] = true;
  if (suffix === '_ahu') engine.blower_motor_type = blowerMotorForPhase(engine.phase_ahu, engine.blower_motor_type);
  const fitted = fittingSelection({
    phase: engine[phase],
    voltage_nominal: engine[voltage],
    electrical_capture_type: engine[captureType],
  });
  engine[voltage] = fitted.voltage_nominal;
  engine[captureType] = fitted.electrical_capture_type;
  // The form hides the side's inputs while the flag is up, and builds them anew with the new values.
  setTimeout(() => (engine[reload] = false));
}
