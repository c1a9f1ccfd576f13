import { getAirsideConditions } from '../formulas/air-state';
import { calculationAirflowSCFM } from '../formulas/airflow';
import { fromNonZero, nonZero, readingOf, type Amount } from '../formulas/amounts';
import { hasReading } from '../formulas/presence';
import { STANDARD_ATMOSPHERE } from '../formulas/saturation';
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

/** psia. Until the elevation of the house is known, the hood's earlier readings count as taken in the same air. */
function atmosphereOf({ data, grills }: EngineState): Reading {
  const { elevation, pressure_atmospheric: atmosphere } = data;
  const isKnown = hasReading(elevation) || atmosphere !== STANDARD_ATMOSPHERE;
  return (isKnown ? undefined : grills.find(({ hood }) => hood)?.hood?.atmosphere) ?? atmosphere;
}

/** Gives the hood's airflow, as standard air, to a grill, and sums up the system's. */
export function takeHoodReading(engine: EngineState, reading: HoodReading): void {
  const { grills } = engine;
  const atmosphere = atmosphereOf(engine);
  const standard = standardAirflow(atmosphere, reading);
  // Any app can send a document, also one with a number beyond all bounds.
  if (standard === undefined || !Number.isFinite(standard)) return;
  const filled = grillsToFill(grills);
  const { airflow, temperature, humidity } = reading;
  for (const grill of filled)
    Object.assign(grill, { airflow: standard, hood: { airflow, temperature, humidity, atmosphere } });
  takeResult(engine, 'cooling', 'airflow', 'Testo', sumOf(grills) + (filled.length ? 0 : standard));
}

/**
 * Corrects the hood's airflows once the elevation of the house is known: a document may have opened the app before
 * that.
 */
export function followAtmosphere(engine: EngineState): void {
  const { data, source, grills } = engine;
  const atmosphere = atmosphereOf(engine);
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
