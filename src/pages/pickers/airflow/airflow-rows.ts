import type { ListedChoice } from '../../../components/rows/choice-list';
import { isEntered, type Loose } from '../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { UnitSettings } from '../../../providers/global-vars/unit-settings';

const HUMID = '#00d';
const STANDARD = '#777';
const DRY = '#d00';

/** SCFM for each ton, by climate. */
const PER_TON = [
  ['350', '/Ton (Humid Climates)', HUMID],
  ['400', '/Ton (Std. Climates)', STANDARD],
  ['450', '/Ton (Dry Climates)', DRY],
] as const;

/** The row that was chosen for a system's design airflow. A typed number belongs to no row. */
export const rowOf = (chosen: Loose): string => (typeof chosen === 'string' ? chosen : '');

/** A system's rated airflow, SCFM, and its size, tons. */
export interface RatedSystem {
  airflow_rated?: Loose;
  tonnage_nominal?: Loose;
}

function unitLabel(unit: UnitSettings['airflow_units']): string {
  if (unit === 'm3/h') return 'm³/h (S)';
  return unit === 'SCFM' ? `${unit} ` : `${unit} (S)`;
}

/** A rated airflow rules out the usual ones; it is offered where the system's size is known. */
export function airflowRows(
  engine: Pick<RAVAzedavo, 'prettifyData'>,
  { airflow_units }: Pick<UnitSettings, 'airflow_units'>,
  { airflow_rated, tonnage_nominal }: RatedSystem,
): ListedChoice[] {
  const row = (value: string, amount: string, text: string, colour: string): ListedChoice => ({
    value,
    text: `${amount} ${unitLabel(airflow_units)}${text}`,
    icon: 'zv-fan',
    colour,
    explained: true,
  });
  if (!isEntered(airflow_rated))
    return PER_TON.map(([code, text, colour]) => row(code, engine.prettifyData(code, 'airflow0'), text, colour));
  if (!isEntered(tonnage_nominal)) return [];
  const perTon = Number(engine.prettifyData(airflow_rated, 'airflow0', true)) / Number(tonnage_nominal);
  return [row('rated', engine.prettifyData(perTon, '0'), '/Ton Design', HUMID)];
}
