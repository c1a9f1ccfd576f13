import type { GaugeEngine } from './gauge-engine';
import { nonZero } from '../../../providers/engine/formulas/amounts';
import { chosenTonnage } from '../../../providers/engine/state/assumed-tonnage';

/** The design airflow for each ton of cooling, in the user's unit, without it. */
export function airflowPerTon(engine: GaugeEngine): string {
  const tons = nonZero(chosenTonnage(engine));
  const inUnit = (airflow: unknown): number => Number(engine.prettifyData(airflow, 'airflow1', true));
  const perTon =
    tons !== undefined && nonZero(engine.airflow_rated) !== undefined
      ? inUnit(engine.airflow_rated) / tons
      : inUnit(engine.airflow_nominal);
  return engine.prettifyData(perTon, '0');
}
