import { withoutPictures } from '../../engine/records/copies';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import { withoutCallback } from '../../global-vars/fields/cloud';
import { ofCircuit } from '../../engine/state/circuit';
import type { GlobalVars } from '../../global-vars/global-vars';

/** What viewers see of the engine, in the order in which it travels. */
const SHOWN = [
  'mode',
  'metering_device',
  'airflow_rated',
  'airflow_nominal',
  'tonnage_nominal',
  'efficiency_seasonal',
  'efficiency_seasonal_benchmark',
  'efficiency_seasonal_ctoa',
  'capacity_nominal',
  'capacity_rated',
  'capacity_sensible_rated',
  'capacity_latent_rated',
  'temperature_entering_dry_bulb_rated',
  'temperature_entering_wet_bulb_rated',
  'outdoor_dry_bulb_rated',
  'electrical_capture_type',
  'electrical_capture_type_ahu',
  'voltage_nominal',
  'phase',
  'voltage_nominal_ahu',
  'phase_ahu',
  'evaporator_high_efficiency',
  'line_set_length',
  'line_set_location',
  'line_set_lift',
  'line_set_liquid_line_diameter',
  'line_set_suction_line_diameter',
  'sensible_heat_ratio',
  'sensible_heat_ratio_rated',
  'blower_motor_type',
  'extended_performance_conditions',
  'data',
  'targets',
  'source',
  'weather',
  'refrigerant',
  'data_heating',
  'targets_heating',
  'diagnostics_heating',
  'source_heating',
] as const satisfies readonly (keyof RAVAzedavo)[];

/** The measurement of this moment as JSON text. */
export function streamPayload(engine: RAVAzedavo, vars: GlobalVars): string {
  return ofCircuit(engine, () => {
    const payload = {
      active: Object.fromEntries(SHOWN.map((field) => [field, engine[field]])),
      diagnostics: engine.diagnostics,
      project: withoutCallback(vars.projectOf() ?? {}),
      equipment: vars.equipmentOf(),
      site: vars.siteOf(),
    };
    return JSON.stringify(payload, withoutPictures);
  });
}
