/*
 * Checks the labels and texts that `performanceGroups` gives for a fresh engine with a few fields
 * set. Each case fills the engine through `listOf` and reads the rows back by label, whichever
 * group they stand in.
 */
import { describe, expect, it } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import { performanceGroups } from './performance-rows';

/**
 * Flattens the groups into one record, so a label that occurs twice would keep only its last
 * value.
 */
function listOf(fill: (engine: ReturnType<typeof createEngine>['engine']) => void): Record<string, string> {
  const { engine } = createEngine();
  fill(engine);
  return Object.fromEntries(
    performanceGroups(engine).flatMap(({ rows }) => rows.map(({ label, value }) => [label, value])),
  );
}

describe('the list of performance values', () => {
  it('gives no design airflow while half of it is missing', () => {
    const missing = listOf((engine) => (engine.tonnage_nominal = null));
    expect(missing['Design Airflow (Nominal):']).toBe('--');
    // Both factors are strings here, as a form may leave them: 2.5 tons at 400 per ton make 1,000.
    const known = listOf((engine) => Object.assign(engine, { tonnage_nominal: '2.5', airflow_nominal: '400' }));
    expect(known['Design Airflow (Nominal):']).toBe('1,000 SCFM');
  });

  // Runs without and with a rating, since neither the nominal nor the rated figure may show for
  // refrigeration.
  it.each([null, 1200])("gives a cold box no air conditioner's design airflow, such as %s", (airflow_rated) => {
    const rows = listOf((engine) => Object.assign(engine, { mode: 'Refrigeration', airflow_rated }));
    expect(rows['Design Airflow (Nominal):']).toBe('--');
  });

  it('shows a capacity beside its share of the target', () => {
    const rows = listOf((engine) => {
      engine.capacity_rated = 36000;
      engine.data.capacity_total = 28500;
      engine.targets.capacity_total = 30000;
      engine.data.capacity_latent = 100;
      engine.targets.capacity_latent = 0;
    });
    // 36,000 / 12,000 gives 3.0 tons, and 28,500 of 30,000 gives 95.0 percent. The latent target
    // of 0 has no share to show.
    expect(rows['Rated:']).toBe('3.0 Tons / 36,000 Btu/h');
    expect(rows['Total:']).toContain('(95.0 Normalized)');
    expect(rows['Latent:']).toContain('(-- Normalized)');
  });

  it('names water that the air gains', () => {
    // The sign moves into the label, so -1.24 reads as 1.2; exactly 0 still counts as
    // dehumidification.
    expect(listOf(({ data }) => (data.dehumidification = -1.24))['Humidification:']).toBe('1.2 lb/hr');
    expect(listOf(({ data }) => (data.dehumidification = 0))['Dehumidification:']).toBe('0.0 lb/hr');
  });

  it('leaves out what a heat pump and a second filter without a reading do not have', () => {
    const rows = listOf((engine) => {
      // Two grills let the second filter pass the count, so it is the reading of 0 that removes
      // its row.
      engine.mode = 'nist-efficiency-hp';
      engine.grills = [
        { airflow: 400, grillToFill: false },
        { airflow: 400, grillToFill: false },
      ];
      engine.data.velocity_face_filter2 = 0;
    });
    // The array form takes the label as a single key instead of parsing it as a path.
    expect(rows).toHaveProperty(['COP:']);
    for (const absent of ['EER:', 'Bypass Factor:', 'Dehumidification:', 'Return 2 Filter Face Velocity:'])
      expect(rows).not.toHaveProperty([absent]);
  });
});
