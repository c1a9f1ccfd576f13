/*
 * Chooses the sign of the test mode and the text between the corners from the state of the engine
 * and the global variables. The functions only read that state and return new line objects, so
 * they have to be called again after a change. A gas furnace takes a path of its own through its
 * equipment record; elsewhere several circuits take precedence over the refrigerant.
 */
import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import type { EquipmentRecord } from '../../providers/global-vars/records';

export interface ModeIcon {
  icon: string;
  color: string;
  says: string;
}

const LEAF = { icon: 'zv-leaf' } as const;
const MODE_ICONS: Partial<Record<string, ModeIcon>> = {
  efficiency: { icon: 'zv-ac', color: '#2b69ca', says: 'Cooling' },
  'nist-efficiency': { ...LEAF, color: '#0b76a8', says: 'Non-invasive cooling' },
  'nist-efficiency-hp': { ...LEAF, color: '#b35900', says: 'Non-invasive heating' },
  'Heat Pump': { icon: 'zv-heat-pump', color: '#2b69ca', says: 'Heat pump heating' },
  'Gas Furnace': { icon: 'flame', color: '#ff8000', says: 'Gas furnace' },
  Refrigeration: { icon: 'snow', color: 'var(--ion-color-dark-blue)', says: 'Refrigeration' },
};

/** The sign of the test mode in the corner. */
export const modeIconOf = (mode: string): ModeIcon | undefined =>
  Object.hasOwn(MODE_ICONS, mode) ? MODE_ICONS[mode] : undefined;

/** What stands between the corners: the refrigerant, the circuit, or the firing stage. */
export interface HeaderLine {
  text: string;
  /** Colour of the refrigerant's tank before the text. */
  tank?: string;
  /** What a tap does; none when the line only tells. */
  tap?: 'refrigerant' | 'circuit' | 'stage';
}

const testedByCell = (heatType: string): boolean => heatType.startsWith('70+');

/**
 * The order of the tests matters. Low fire comes first, so a staged system gets its line even
 * without a heat type. Boilers tested by cell come next, whatever `staged` says, and the rest
 * needs a heat type.
 */
function stageLine(engine: RAVAzedavo, equipment: EquipmentRecord, profile: EquipmentRecord): HeaderLine | undefined {
  const stage = engine.active_heating_stage_or_cell;
  const { multi_stage_heat_system: staged, heat_type: heatType = '' } = equipment;
  if (stage === '_low_fire') return staged ? { text: '1st Stage', tap: 'stage' } : undefined;
  if (testedByCell(heatType)) {
    // Before a cell is chosen, the first one is named only if the equipment the screen was opened
    // with is tested by cell as well.
    const first = testedByCell(profile.heat_type ?? '') ? 'Cell #1' : '';
    // The prefix is 6 characters long, so '_cell_4' leaves '4' and gives 'Cell #4'.
    return { text: stage ? `Cell #${stage.slice('_cell_'.length)}` : first, tap: 'stage' };
  }
  if (!heatType) return undefined;
  if (staged) return { text: stage ? '' : '2nd Stage', tap: 'stage' };
  return stage ? undefined : { text: 'Single Stage' };
}

/** `profile` is the equipment with which the screen was opened. */
export function headerLineOf(
  engine: RAVAzedavo,
  globalVars: GlobalVars,
  profile: EquipmentRecord,
): HeaderLine | undefined {
  if (globalVars.mode === 'Gas Furnace') {
    const equipment = globalVars.equipmentOf();
    // Without an equipment record the result is undefined, and no line is shown.
    return equipment && stageLine(engine, equipment, profile);
  }
  const { lumetra } = globalVars;
  if (engine.multi_circuit_mode)
    return lumetra ? undefined : { text: `Circuit ${engine.circuit_number || '1'}`, tap: 'circuit' };
  const { name, hex } = engine.refrigerant;
  const line = { text: name, tank: hex };
  // While `lumetra` is set, or with a top view other than 'double', the refrigerant is still named
  // but the line can't be tapped.
  return lumetra || engine.topUI !== 'double' ? line : { ...line, tap: 'refrigerant' };
}
