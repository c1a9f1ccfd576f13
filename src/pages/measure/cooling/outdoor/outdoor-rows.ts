/*
 * Lists the readings taken at the outdoor unit: two pressures, three line temperatures and the
 * outdoor air. The rows keep the page and read through it, so the pressure rows follow the
 * engine's mode on every access. The circuit and the choice between vapor and discharge line are
 * fixed when the list is built, so a change of either calls for a new list.
 */
import { isEntered } from '../../../../providers/engine/formulas/presence';
import { circuitKey, type CircuitQuantity, type Reading } from '../../../../providers/engine/state/keys';
import { AIR_PROBES, REFRIGERANT_PROBES, THERMOSTAT } from '../../../../providers/engine/state/probe-sources';
import { isHeatPumpHeating, isNonInvasive } from '../../../../providers/engine/state/mode-and-device';
import { ReadingRow, type PageReadings } from '../../shared/reading-row';

/**
 * Passed as `known` for the suction and liquid lines only; the vapor and discharge lines keep the
 * default of `line`, which has no thermostat.
 */
const LINES: readonly string[] = [...REFRIGERANT_PROBES, THERMOSTAT];

/** In the non-invasive modes nobody connects a gauge: the engine's estimate stands in its place. */
class PressureRow extends ReadingRow {
  /**
   * Ends when the row is finished: from then on value and readOnly come from ReadingRow again,
   * while source and calculated still go by the mode alone.
   */
  private get estimated(): boolean {
    return isNonInvasive(this.page.engine.mode) && !this.finished;
  }

  /**
   * Any field but the evaporator's gets the condenser's estimate, so a third pressure would need
   * its own case here.
   */
  private get estimate(): Reading {
    const { data } = this.page.engine;
    return this.look.field === 'pressure_evaporator' ? data.pressure_evaporator_ghost : data.pressure_condenser_ghost;
  }

  override get source(): string | null | undefined {
    return isNonInvasive(this.page.engine.mode) ? undefined : super.source;
  }

  override get calculated(): boolean {
    return isNonInvasive(this.page.engine.mode);
  }

  override get readOnly(): boolean {
    return this.estimated || super.readOnly;
  }

  override get value(): Reading {
    return this.estimated ? this.estimate : super.value;
  }

  /**
   * The text fills the gap only until the engine has an estimate to show.
   */
  override get note(): string | undefined {
    return this.estimated && !isEntered(this.estimate) ? 'Non-invasive' : undefined;
  }
}

/** The readings of the refrigerant circuit on the screen, and the air around the condenser. */
export function outdoorRows(page: PageReadings): ReadingRow[] {
  const { circuit_number, mode } = page.engine;
  // The key is made for one circuit, while `field` stays the bare name that PressureRow compares
  // to pick its estimate.
  const pressure = (field: 'pressure_evaporator' | 'pressure_condenser', label: string, placeholder: string) =>
    new PressureRow(page, circuitKey(field, circuit_number), {
      label,
      kind: 'pressurece1',
      placeholder,
      known: REFRIGERANT_PROBES,
      field,
    });
  const line = (
    field: CircuitQuantity,
    label: string,
    placeholder: string,
    known: readonly string[] = REFRIGERANT_PROBES,
  ) =>
    new ReadingRow(page, circuitKey(field, circuit_number), {
      label,
      kind: 'temperature1',
      placeholder,
      known,
      field,
    });

  return [
    pressure('pressure_evaporator', 'Low Pressure', 'i.e. 130'),
    pressure('pressure_condenser', 'High Pressure', 'i.e. 310'),
    line('temperature_suction_line_condenser', 'Suction Line Temperature', 'i.e. 44.3', LINES),
    line('temperature_liquid_line', 'Liquid Line Temperature', 'i.e. 95.6', LINES),
    isHeatPumpHeating(mode)
      ? line('temperature_vapor_line', 'Vapor Line Temperature', 'i.e. 170.3')
      : line('temperature_discharge_line', 'Discharge Line Temperature', 'i.e. 170.3'),
    new ReadingRow(page, 'temperature_outdoor_dry_bulb', {
      label: 'Outdoor Air Temp.',
      kind: 'temperature1',
      placeholder: 'i.e. 90.4',
      known: AIR_PROBES,
    }),
  ];
}
