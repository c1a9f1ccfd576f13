import { ONE_LEG, TWO_LEGS } from './electrical';
import { isEntered } from './presence';

type Text = string | null | undefined;

/** How one side of a system is wired, and how its voltages are taken. */
export interface ElectricalSelection {
  phase: Text;
  voltage_nominal: number | Text;
  electrical_capture_type: Text;
}

const BLOWER_POWER_FACTORS = new Map<Text, number>([
  ['ECM', 0.65],
  ['PSC', 0.95],
  ['X13', 0.65],
  ['Three Phase', 0.82],
]);

/** The power factor of an air handler by its blower motor; none for an unknown motor. */
export const blowerPowerFactor = (motor: Text): number | undefined => BLOWER_POWER_FACTORS.get(motor);

/** The blower motor that comes with a phase; without a known phase the current one stays. */
export function blowerMotorForPhase(phase: Text, current: Text): Text {
  if (phase === 'Three') return 'Three Phase';
  return phase === 'Single' ? 'PSC' : current;
}

/** The selection with its voltage fitted to the phase, then its capture type to both. */
export function fittingSelection({
  phase,
  voltage_nominal: chosen,
  electrical_capture_type: captureType,
}: ElectricalSelection): ElectricalSelection {
  const lacksThreePhases = phase === 'Three' && (ONE_LEG.includes(Number(chosen)) || !isEntered(chosen));
  const needsThreePhases = phase === 'Single' && Number(chosen) === 575;
  const voltage_nominal = lacksThreePhases || needsThreePhases ? '240' : chosen;
  const volts = Number(voltage_nominal);

  let electrical_capture_type = captureType;
  if (captureType === 'Phase to Ground' && phase === 'Three' && TWO_LEGS.includes(volts))
    electrical_capture_type = 'Phase to Phase';
  if (captureType === 'Phase to Phase' && ONE_LEG.includes(volts)) electrical_capture_type = 'Phase to Ground';
  return { phase, voltage_nominal, electrical_capture_type };
}
