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

/** The selection with its capture type fitted to the voltage, then its voltage fitted to the phase. */
export function fittingSelection({
  phase,
  voltage_nominal,
  electrical_capture_type,
}: ElectricalSelection): ElectricalSelection {
  const volts = Number(voltage_nominal);
  const low = ONE_LEG.includes(volts);
  const fitted: ElectricalSelection = { phase, voltage_nominal, electrical_capture_type };

  if (electrical_capture_type === 'Phase to Ground' && phase === 'Three' && TWO_LEGS.includes(volts))
    fitted.electrical_capture_type = 'Phase to Phase';
  if (electrical_capture_type === 'Phase to Phase' && low) fitted.electrical_capture_type = 'Phase to Ground';

  const lacksThreePhases = phase === 'Three' && (low || !isEntered(voltage_nominal));
  const needsThreePhases = phase === 'Single' && volts === 575;
  if (lacksThreePhases || needsThreePhases) fitted.voltage_nominal = '240';
  return fitted;
}
