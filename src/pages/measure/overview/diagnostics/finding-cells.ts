/*
 * Finds the position and the bottom view where the card of a finding stands. One common table
 * holds a place for each finding known here, and the smaller tables list only what moves during a
 * guided charge, in refrigeration, or when `hasPressuresOrValve` is false. The lookup goes from
 * the guided charge through those cases to the common table and takes the first hit, so an
 * exception needs just its own entry. A finding in none of the tables gives undefined, which
 * callers must handle.
 */
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { isHeatPumpHeating } from '../../../../providers/engine/state/mode-and-device';
import type { Cell } from '../cards/card-row';
import { hasPressuresOrValve } from '../cards/refrigerant-rows';

/**
 * Callers destructure the pair by order: first the cell, then the view it belongs to.
 */
type CellPlace = readonly [position: Cell, activeBottomView: string];

/**
 * The fallback for findings that no special table moves. Take a heating heat pump for which
 * `hasPressuresOrValve` is false: its liquid line is found earlier, at `bottom4` of `lines`, while
 * its superheat has no entry there and lands here, at `bottom2` of `outdoor`. Findings may share a
 * cell, as `efficiency` and `cop` do, so a cell does not identify its finding.
 */
const PLACES: Partial<Record<string, CellPlace>> = {
  pressure_evaporator: ['top1', 'outdoor'],
  pressure_condenser: ['top2', 'outdoor'],
  temperature_suction_line_condenser: ['bottom1', 'outdoor'],
  superheat: ['bottom2', 'outdoor'],
  superheat_target_fixed_md: ['bottom2', 'outdoor'],
  subcooling: ['bottom3', 'outdoor'],
  temperature_liquid_line: ['bottom4', 'outdoor'],
  temperature_entering_dry_bulb: ['bottom1', 'indoor'],
  temperature_entering_wet_bulb: ['bottom2', 'indoor'],
  temperature_leaving_wet_bulb: ['bottom3', 'indoor'],
  temperature_leaving_dry_bulb: ['bottom4', 'indoor'],
  enthalpy_delta: ['bottom1', 'indoor2'],
  airflow: ['bottom2', 'indoor2'],
  airflow_estimated: ['bottom2', 'indoor2'],
  temperature_difference_evaporator: ['bottom2', 'indoor2'],
  temperature_split: ['bottom3', 'indoor2'],
  temperature_difference_condenser: ['bottom3', 'indoor2'],
  dehumidification: ['bottom4', 'indoor2'],
  humidification: ['bottom4', 'indoor2'],
  temperature_outdoor_dry_bulb: ['bottom1', 'outdoor2'],
  approach: ['bottom2', 'outdoor2'],
  compression_ratio: ['bottom3', 'outdoor2'],
  temperature_discharge_line: ['bottom4', 'outdoor2'],
  temperature_vapor_line: ['bottom4', 'outdoor2'],
  capacity_total: ['bottom1', 'performance'],
  capacity_sensible: ['bottom2', 'performance'],
  capacity_latent: ['bottom3', 'performance'],
  sensible_heat_ratio: ['bottom4', 'performance'],
  efficiency: ['bottom1', 'performance2'],
  cop: ['bottom1', 'performance2'],
  efficiency_seasonal: ['bottom2', 'performance2'],
  power_total: ['bottom2', 'performance2'],
  pressure_static_total_external: ['bottom3', 'performance2'],
  power_fan_draw_ahu: ['bottom4', 'performance2'],
};

/** The guided charge takes the large dials for itself and moves the pressures to the cells below. */
const GUIDED_PLACES: Partial<Record<string, CellPlace>> = {
  pressure_evaporator: ['bottom1', 'charge_airflow'],
  pressure_condenser: ['bottom4', 'charge_airflow'],
};

/** With a fixed device and no gauges the approach takes the place of the liquid line. */
const WITHOUT_GAUGES: Partial<Record<string, CellPlace>> = {
  approach: ['bottom4', 'outdoor'],
  temperature_liquid_line: ['bottom2', 'outdoor2'],
};

/** A heat pump shows the approach in both of its places. */
const HEATING_WITHOUT_GAUGES: typeof WITHOUT_GAUGES = {
  ...WITHOUT_GAUGES,
  temperature_liquid_line: ['bottom4', 'lines'],
};

/** The cells of a refrigerated case show other quantities. */
const CASE_PLACES: Partial<Record<string, CellPlace>> = {
  cop: ['bottom1', 'case'],
  airflow: ['bottom2', 'case'],
  airflow_estimated: ['bottom2', 'case'],
  temperature_split: ['bottom3', 'case'],
  pressure_static_total_external: ['bottom4', 'case'],
};

/** The cell whose card explains a finding. */
export const cellOfFinding = (
  finding: string,
  engine: Pick<RAVAzedavo, 'showChargeAirflow' | 'mode' | 'data' | 'metering_device'>,
): CellPlace | undefined =>
  (engine.showChargeAirflow ? GUIDED_PLACES[finding] : undefined) ??
  (engine.mode === 'Refrigeration' ? CASE_PLACES[finding] : undefined) ??
  (hasPressuresOrValve(engine)
    ? undefined
    : (isHeatPumpHeating(engine.mode) ? HEATING_WITHOUT_GAUGES : WITHOUT_GAUGES)[finding]) ??
  PLACES[finding];
