import { isEntered } from '../calculations/presence';
import { readingOrNaN } from '../calculations/loose-numbers';
import { isFixedDevice } from '../targets/system-under-test';
import type { EngineState } from '../state/engine-state';
import type { DataKey } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { chargeAmount } from './charge-amount';
import type { ChargeReadings, Verdict } from './instructions';

const KEY_TEMPERATURES: readonly DataKey[] = [
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_leaving_dry_bulb',
  'temperature_entering_dry_bulb',
];

/** The equipment of the project, else what the engine itself knows of the system's size. */
export const chargedEquipment = (engine: EngineState) =>
  engine.globalVars.equipmentOf() ?? { tonnage_nominal: engine.tonnage_nominal ?? undefined };

export function chargeReadings(engine: EngineState): ChargeReadings {
  const { data, targets, diagnostics, stable, charge_airflow_procedure: procedure } = engine;
  const verdict: ChargeReadings['verdict'] = (quantity) => {
    const judged = diagnostics[quantity];
    if (!judged) throw new Error(`No diagnosis of ${quantity}`);
    return judged.target_ref;
  };
  return {
    step: engine.charge_airflow_current_step,
    fixedDevice: isFixedDevice(engine.metering_device),
    complete: KEY_TEMPERATURES.every((key) => isEntered(data[key])),
    superheat: readingOrNaN(knownReading(engine, 'superheat')),
    superheatTarget: readingOrNaN(targets.superheat),
    superheatIdealLow: readingOrNaN(targets.superheat_ideal_low),
    superheatIdealHigh: readingOrNaN(targets.superheat_ideal_high),
    subcooling: readingOrNaN(knownReading(engine, 'subcooling')),
    subcoolingTarget: readingOrNaN(targets.subcooling),
    split: readingOrNaN(data.temperature_split),
    splitTarget: readingOrNaN(targets.temperature_split),
    verdict,
    // A measured airflow outweighs the estimate.
    airflow: (asked: Verdict) =>
      isEntered(data.airflow)
        ? diagnostics.airflow?.target_ref === asked
        : isEntered(data.airflow_estimated) && verdict('airflow_estimated') === asked,
    adjustable: procedure[3].result,
    blowerSpeed: procedure[9].speed,
    canRunStability: engine.canRunStability,
    unsteadiness: Number(diagnostics.system_wide.stability),
    keyReadingsStable: stable.temperature_leaving_dry_bulb && stable.temperature_liquid_line,
    checkOn: engine.charge_airflow_timer_in_range_on,
    checkPassed: engine.charge_airflow_timer_in_range_complete,
    amount: (percent) => chargeAmount(chargedEquipment(engine), percent),
  };
}
