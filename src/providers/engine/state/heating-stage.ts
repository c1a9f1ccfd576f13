import { nonZero } from '../formulas/amounts';
import type { EngineState } from './engine-state';
import {
  changesWithStage,
  isFlueGas,
  stageKey,
  STAGE_SUFFIXES,
  stageOf,
  type FiringStage,
  type FurnaceQuantity,
  type HeatingKey,
  type StageSuffix,
} from './heating-keys';
import type { Reading } from './keys';
import { ANALYZER, dropSent, stopSending } from './live-readings';
import { returnFlueGas } from './rising-oxygen';
import { submittedOf } from './submitted-readings';

const MOST_CELLS = 6;

/** The first cell has no suffix. */
const cellSuffix = (cell: number): StageSuffix => STAGE_SUFFIXES.find((stage) => stage === `_cell_${cell}`) ?? '';

const cellsOf = ({ globalVars }: EngineState): number =>
  Math.min(nonZero(globalVars.equipmentOf()?.num_of_cells as Reading) ?? MOST_CELLS, MOST_CELLS);

/** The cell after that one; after the last comes the first. */
export const getNextCell = (engine: EngineState, cell: number): StageSuffix =>
  cell < cellsOf(engine) ? cellSuffix(cell + 1) : '';

/** The suffix under which readings of the furnace itself are kept: only the low fire has its own. */
export const checkForLowFire = (stage: StageSuffix): FiringStage => (stage === '_low_fire' ? stage : '');

/** Whether the row of a reading is on the screen together with that stage or cell. */
export const isOfStage = (key: string, stage: StageSuffix): boolean =>
  !changesWithStage(key) || stageOf(key) === (isFlueGas(key) ? stage : checkForLowFire(stage));

type Firing = FurnaceQuantity | 'pressure_static_supply_external' | 'pressure_static_return_external';
/** Where a reading of the furnace itself stands while that stage or cell is on the screen. */
export const firingKey = <Q extends Firing>(quantity: Q, stage: StageSuffix): `${Q}${FiringStage}` =>
  stageKey(quantity, checkForLowFire(stage));

/** Appliances of the "70+" kind have cells, all others firing stages. */
export function hasStage(engine: EngineState, stage: StageSuffix): boolean {
  const { heat_type, multi_stage_heat_system } = engine.globalVars.equipmentOf() ?? {};
  const hasCells = heat_type?.startsWith('70+') ?? false;
  if (stage === '') return true;
  if (stage === '_low_fire') return !hasCells && !!multi_stage_heat_system;
  return hasCells && Number(stage.slice('_cell_'.length)) <= cellsOf(engine);
}

/**
 * Shows another stage or cell, which instruments fill from now on. Their last readings of the previous one stay with
 * it.
 */
export function turnToStage(engine: EngineState, next: StageSuffix): void {
  const { active_heating_stage_or_cell: before, analyzing, senders } = engine;
  if (next === before) return;
  returnFlueGas(engine);
  // That was read at another furnace, and has no place at this one.
  if (analyzing?.left) dropSent(engine, ANALYZER);
  // The first cell keeps only its flue gas: the readings of the furnace itself go on with the next cell.
  const staysBehind = (key: HeatingKey): boolean =>
    stageOf(key) === before && (before !== '' || next === '_low_fire' || isFlueGas(key));
  for (const [key, sender] of [...senders.heating].filter(([one]) => staysBehind(one)))
    // The furnace is often switched before the screen. Then instruments already send the next stage's readings, and
    // those that were submitted for this one come back.
    if (changesWithStage(key) && submittedOf(engine, key, true)) stopSending(engine, 'heating', key, sender.label);
    else senders.heating.set(key, { ...sender, outlasts: true });
  engine.active_heating_stage_or_cell = next;
}

/** Shows a stage or cell, or keeps the one on the screen; the first, when the appliance lacks it. */
export function makeHeatingActive(engine: EngineState, stage?: StageSuffix | null): void {
  const wanted = stage ?? engine.active_heating_stage_or_cell;
  turnToStage(engine, hasStage(engine, wanted) ? wanted : '');
}
