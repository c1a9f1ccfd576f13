/*
 * Hands what a closed page returned over to the engine. `applyResult` tells the kinds of result
 * apart by the fields they carry: measurements with an atmospheric pressure, one picked value, or
 * something with a `type`. The project is saved when one of them matched; any other result leaves
 * engine and project as they were.
 */
import { EQUIPMENT_FIELDS, type EquipmentTexts } from '../../../providers/engine/saved-tests/older-records';
import type { InputData } from '../../../providers/engine/system/system-inputs';
import type { Reading } from '../../../providers/engine/state/keys';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { recalculate } from '../../../providers/engine/pass/recalculate';

/** What the pickers and the list of measurements close with. */
interface Picked {
  data?: Record<string, unknown> | null;
  airflow?: Reading;
  efficiency_seasonal?: Reading;
  custom_selected_efficiency?: Reading;
  efficiency_seasonal_custom?: Reading;
  metering_device?: string;
  type?: string;
}

/** Makes one picked value active; false when there is none. */
function activate(engine: RAVAzedavo, picked: Picked): boolean {
  // The word 'rated' falls through to the later checks, so `{ airflow: 'rated' }` alone ends in
  // false and nothing is recalculated or saved.
  if (picked.airflow && picked.airflow !== 'rated') engine.makeAirflowActive(picked.airflow, false);
  else if (picked.efficiency_seasonal) engine.makeSEERActive(picked.efficiency_seasonal, false);
  else if (picked.custom_selected_efficiency && picked.efficiency_seasonal_custom)
    engine.makeSEERActive(picked.custom_selected_efficiency, false, picked.efficiency_seasonal_custom);
  else if (picked.metering_device) engine.makeMeteringDeviceActive(picked.metering_device, false);
  else return false;
  return true;
}

/** Takes over what a page was closed with; the first value that it holds counts. */
export function applyResult(engine: RAVAzedavo, result: unknown, saveProject: () => void): void {
  if (typeof result !== 'object' || result === null) return;
  const picked = result as Picked;
  if (picked.data?.['pressure_atmospheric']) {
    engine.makeInputDataActive(result as InputData);
    const texts = result as Record<string, unknown>;
    // The texts are passed by position, so the order of `EQUIPMENT_FIELDS` must agree with the
    // parameters; the cast keeps the compiler from noticing a mismatch.
    engine.saveTemoraryEquip(...(EQUIPMENT_FIELDS.map((field) => texts[field]) as unknown as EquipmentTexts));
  } else if (activate(engine, picked)) {
    recalculate(engine);
  } else if (picked.type) engine.makeInputDataActive(result as InputData);
  else return;
  saveProject();
}
