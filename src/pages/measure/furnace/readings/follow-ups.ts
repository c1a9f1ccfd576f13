import { recalculateHeating } from '../../../../providers/engine/pass/recalculate';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { stageKey, type FiringStage } from '../../../../providers/engine/state/heating-keys';
import { hasStage } from '../../../../providers/engine/state/heating-stage';
import { readingOf } from '../../../../providers/engine/formulas/amounts';
import { rescaleGasInput, typedSlot } from '../../../../providers/instruments/manifold-sequence';
import { calculationStaticPressure } from '../../shared/static-pressure';

/** How much warmer the furnace makes the air, °F, and the airflow that follows from it. */
export function calculateTempRise(engine: RAVAzedavo, stage: FiringStage): void {
  const { data_heating: data } = engine;
  const [supply, back] = [
    readingOf(data[stageKey('temperature_supply', stage)]),
    readingOf(data[stageKey('temperature_return', stage)]),
  ];
  data[stageKey('temperature_rise', stage)] = supply === undefined || back === undefined ? null : supply - back;
  engine.checkHeatingTargets();
}

/** A typed manifold pressure is that of the open step of the adjustment, and the gas input goes with it. */
export function handleManifoldPressure(engine: RAVAzedavo, stage: FiringStage): void {
  const { data_heating: data } = engine;
  const key = stageKey('pressure_manifold', stage);
  // The pressure counts as typed now, no longer as an instrument's result.
  engine.results.heating.delete(key);
  // A low fire's pressure has no steps: it stays under its own key.
  const slot = key === 'pressure_manifold' ? typedSlot(data, hasStage(engine, '_low_fire')) : key;
  if (slot) {
    data[slot] = data[key];
    engine.visit.noteTyped('data_heating', slot);
    rescaleGasInput(data, slot);
  }
  recalculateHeating(engine);
}

/** Two typed duct pressures give the third. */
export function fillStaticPressures({ data_heating, source_heating }: RAVAzedavo, stage: FiringStage): void {
  calculationStaticPressure({ data: data_heating, source: source_heating }, stage);
}
