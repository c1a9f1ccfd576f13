import { getAirsideConditions } from '../calculations/air-state';
import { calculationAirflowSCFM } from '../calculations/airflow';
import { fromNonZero, nonZero, readingOf } from '../targets/amounts';
import type { EngineState } from '../state/engine-state';
import type { Grill } from '../state/families';
import type { Reading } from '../state/keys';
import type { Channel } from './document';

/** What a hood measures at one grill: CFM, °F and percent. */
export interface HoodReading {
  airflow?: Reading;
  temperature?: Reading;
  humidity?: Reading;
}

export function takeHoodChannel(hood: HoodReading, { unit, value }: Channel): void {
  if (unit === 'cfm') hood.airflow = value;
  if (unit === '°F') hood.temperature = value;
  if (unit === '%RH') hood.humidity = value;
}

/** The grills marked for this reading, or else the first one without an airflow. */
function grillsToFill(grills: Grill[]): Grill[] {
  const marked = grills.filter(({ grillToFill }) => grillToFill);
  return marked.length ? marked : grills.filter(({ airflow }) => !nonZero(airflow)).slice(0, 1);
}

/** Gives the hood's airflow, as standard air, to a grill, and sums up the system's. */
export function takeHoodReading({ data, source, grills }: EngineState, hood: HoodReading): void {
  const standard = fromNonZero(
    [data.pressure_atmospheric, hood.airflow, hood.temperature, hood.humidity],
    (pressure, airflow, temperature, humidity) =>
      calculationAirflowSCFM(airflow, getAirsideConditions(pressure, temperature, humidity).density),
  );
  // Any app can send a document, also one with a number beyond all bounds.
  if (standard === undefined || !Number.isFinite(standard)) return;
  const filled = grillsToFill(grills);
  for (const grill of filled) grill.airflow = standard;
  const total = grills.reduce((sum, { airflow }) => sum + (readingOf(airflow) ?? 0), 0);
  data.airflow = filled.length ? total : total + standard;
  source.airflow = 'Testo';
}
