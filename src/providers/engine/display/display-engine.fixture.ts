import { plainCollaborators } from '../state/stand-ins';
import { initialUnitSettings } from '../../global-vars/unit-settings';
import { DisplaySide } from './display-side';

/** The measuring screen's data without the rest of the engine. */
export class DisplayOnly extends DisplaySide {
  /**
   * Does nothing, so tests see no results of this analysis.
   */
  chargeAirflowAnalysis(): void {}
}

export function displayEngine(state: Partial<DisplayOnly> = {}): DisplayOnly {
  const engine = new DisplayOnly(plainCollaborators());
  engine.globalVars.units = initialUnitSettings();
  engine.refrigerant = { ...engine.refrigerant, evaporator_upper_bounds: 240, condenser_upper_bounds: 550 };
  // The mode is kept in two places; the assignment below reaches only the engine's own.
  if (state.mode) engine.globalVars.mode = state.mode;
  // Comes last, so the given state wins over the defaults.
  return Object.assign(engine, state);
}

export function setHeatType(engine: DisplayOnly, heatType: string, cells?: number): void {
  const equipment = engine.globalVars.equipmentOf();
  if (!equipment) throw new Error('The quick-tests project has lost its equipment');
  Object.assign(equipment, { heat_type: heatType, num_of_cells: cells });
}
