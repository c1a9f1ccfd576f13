import { vi } from 'vitest';
import { createEngine } from '../create-engine';
import { SilentDialogs } from '../state/stand-ins';

/** A 3-ton system at a summer's day; only its charge and the supply air change. °F */
export interface SimulatedSystem {
  superheat: number;
  subcooling: number;
  supplyAir?: number;
}

const EVAPORATOR = 42;
const CONDENSER = 110;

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

  const report = ({ superheat, subcooling, supplyAir = 55 }: SimulatedSystem): void => {
    Object.assign(engine.data, {
      pressure_evaporator: engine.calculationPressure(EVAPORATOR, 'evaporator'),
      pressure_condenser: engine.calculationPressure(CONDENSER, 'condenser'),
      temperature_suction_line_condenser: EVAPORATOR + superheat,
      temperature_liquid_line: CONDENSER - subcooling,
      temperature_entering_dry_bulb: 75,
      relative_humidity_entering: 50,
      temperature_leaving_dry_bulb: supplyAir,
      relative_humidity_leaving: 85,
      temperature_outdoor_dry_bulb: 85,
    });
  };
  /** Reports every second for as long as given, and tells the step on show and what it says. */
  const run = (system: SimulatedSystem, seconds: number): [number, string] => {
    for (let second = 0; second < seconds; second++) {
      report(system);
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
