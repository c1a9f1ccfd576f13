/*
 * Builds an engine with scripted dialogs and feeds it made-up cooling readings, so that tests can
 * walk the charge procedure without hardware. `report` turns superheat and subcooling into raw
 * pressures and line temperatures, `runCalculations` works on those, and `shown` reads the step
 * that results. All helpers share the one `engine`, and `run` needs Vitest's fake timers to be on.
 */
import { vi } from 'vitest';
import { createEngine } from '../create-engine';
import { SilentDialogs } from '../state/stand-ins';

/** A 3-ton system at a summer's day. °F */
export interface SimulatedSystem {
  superheat: number;
  subcooling: number;
  supplyAir?: number;
  evaporator?: number;
  condenser?: number;
  outdoorAir?: number;
  returnHumidity?: number;
}

/** An engine whose user picks the answers given, and a system that reports every second. */
export function simulatedCharge(picks: Partial<Record<string, string>> = {}) {
  const told: string[] = [];
  const dialogs = new SilentDialogs();
  const answer = async (title: string) => (picks[title] ?? null) as never;
  dialogs.choose = answer;
  dialogs.ask = answer;
  dialogs.tell = async (title, text) => void told.push(`${title}: ${text}`);
  const { engine, globals } = createEngine({ dialogs });
  const unit = globals.equipmentOf()!;
  unit.tonnage_nominal = engine.tonnage_nominal = 3;

  const report = ({ superheat, subcooling, supplyAir = 55, ...others }: SimulatedSystem): void => {
    // `outdoorAir` has to come before `condenser`, whose default is built from it: 85 gives 105,
    // so a subcooling of 10 puts the liquid line at 95.
    const { evaporator = 42, outdoorAir = 85, condenser = outdoorAir + 20, returnHumidity = 50 } = others;
    Object.assign(engine.data, {
      pressure_evaporator: engine.calculationPressure(evaporator, 'evaporator'),
      pressure_condenser: engine.calculationPressure(condenser, 'condenser'),
      temperature_suction_line_condenser: evaporator + superheat,
      temperature_liquid_line: condenser - subcooling,
      temperature_entering_dry_bulb: 75,
      relative_humidity_entering: returnHumidity,
      temperature_leaving_dry_bulb: supplyAir,
      relative_humidity_leaving: 85,
      temperature_outdoor_dry_bulb: outdoorAir,
    });
  };
  /** Reports every second for as long as given, and tells the step on show and what it says. */
  const run = (system: SimulatedSystem, seconds: number): [number, string] => {
    for (let second = 0; second < seconds; second++) {
      report(system);
      // The readings go in before the pass and the clock moves after it, so timers see one pass
      // for each simulated second.
      engine.runCalculations('Probe');
      vi.advanceTimersByTime(1000);
    }
    return shown();
  };
  const shown = (): [number, string] => {
    const step = engine.charge_airflow_current_step;
    return [step, engine.charge_airflow_procedure[step].description];
  };
  return { engine, globals, unit, told, report, run, shown };
}
