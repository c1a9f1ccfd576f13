import { isEntered } from '../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { engineUnits } from '../../../providers/engine/state/system-defaults';
import { recalculate } from '../../../providers/engine/pass/recalculate';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { UnitSettings } from '../../../providers/global-vars/unit-settings';

/** psia */
const STANDARD_ATMOSPHERE = 14.696;

export function applyUnits(engine: RAVAzedavo, vars: GlobalVars, units: UnitSettings): void {
  Object.assign(vars.units, units);
  Object.assign(engine.units, engineUnits(vars.units));
  vars.storeUnitSettings();
}

/** Calculates with the pressure at sea level, or with that of the site's elevation as far as it is known. */
export function switchSeaLevel(engine: RAVAzedavo, vars: GlobalVars): void {
  const { data } = engine;
  const before = data.pressure_atmospheric;
  vars.setSeaLevel(!vars.seaLevel);
  const ofSite = data.pressure_atmospheric_actual;
  data.pressure_atmospheric = vars.seaLevel || !isEntered(ofSite) ? STANDARD_ATMOSPHERE : ofSite;
  // Calculated later, so that the switch moves at once.
  setTimeout(() => {
    if (engine.data.pressure_atmospheric === before) return;
    recalculate(engine);
  });
}
