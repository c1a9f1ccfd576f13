import { getAirsideConditions } from '../formulas/air-state';
import { calculationAirflowSCFM } from '../formulas/airflow';
import { fromNonZero, nonZero, readingOf, type Amount } from '../formulas/amounts';
import type { EngineState } from '../state/engine-state';
import type { Grill } from '../state/families';
import type { Reading } from '../state/keys';
import { takeResult } from '../state/live-readings';

/** What a hood measures at one grill: CFM, °F and percent. */
export interface HoodReading {
  airflow?: Reading;
  temperature?: Reading;
  humidity?: Reading;
}

/** The grills marked for this reading, or else the first one without an airflow. A single grill is measured again. */
function grillsToFill(grills: Grill[]): Grill[] {
  const marked = grills.filter(({ grillToFill }) => grillToFill);
  if (marked.length) return marked;
  return grills.length === 1 ? grills : grills.filter(({ airflow }) => !nonZero(airflow)).slice(0, 1);
}

/** SCFM */
const standardAirflow = (atmosphere: Reading, { airflow, temperature, humidity }: HoodReading): Amount =>
  fromNonZero([atmosphere, airflow, temperature, humidity], (pressure, actual, dryBulb, moisture) =>
    calculationAirflowSCFM(actual, getAirsideConditions(pressure, dryBulb, moisture).density),
  );

const sumOf = (grills: readonly Grill[]): number =>
  grills.reduce((sum, { airflow }) => sum + (readingOf(airflow) ?? 0), 0);

/** Gives the hood's airflow, as standard air, to a grill, and sums up the system's. */
export function takeHoodReading(engine: EngineState, reading: HoodReading): void {
  const { data, grills } = engine;
  const { pressure_atmospheric: atmosphere } = data;
  const standard = standardAirflow(atmosphere, reading);
  // Any app can send a document, also one with a number beyond all bounds.
  if (standard === undefined || !Number.isFinite(standard)) return;
  const filled = grillsToFill(grills);
  const { airflow, temperature, humidity } = reading;
  for (const grill of filled)
    Object.assign(grill, { airflow: standard, hood: { airflow, temperature, humidity, atmosphere } });
  takeResult(engine, 'cooling', 'airflow', 'Testo', sumOf(grills) + (filled.length ? 0 : standard));
}

/** A document may open the app, before anybody knows how high the house stands. */
export function followAtmosphere({ data, source, grills }: EngineState): void {
  const { pressure_atmospheric: atmosphere } = data;
  const before = sumOf(grills);
  for (const grill of grills) {
    const { hood } = grill;
    if (!hood || source.airflow !== 'Testo' || hood.atmosphere === atmosphere) continue;
    grill.airflow = standardAirflow(atmosphere, hood) ?? grill.airflow;
    hood.atmosphere = atmosphere;
  }
  const change = sumOf(grills) - before;
  if (change) data.airflow = Number(data.airflow) + change;
}
