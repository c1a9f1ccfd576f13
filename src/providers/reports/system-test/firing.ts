import { hasReading, isEntered } from '../../engine/formulas/presence';
import type { DisplayKind } from '../../engine/units/prettify-data';
import type { DisplaySettings } from '../../engine/units/unit-scales';
import {
  COMBUSTION_QUANTITIES,
  STAGE_SUFFIXES,
  stageKey,
  type HeatingKey,
  type StageSuffix,
} from '../../engine/state/heating-keys';
import type { ReportedEquipment, SavedTest, TestRecords } from '../report-records';
import { onScreen } from '../values';

export const hasStages = (equipment: ReportedEquipment | undefined): boolean =>
  Boolean(equipment?.multi_stage_heat_system);

/** The high fire's value; with a second stage the low fire's stands before it. */
export const bothStages = (
  equipment: ReportedEquipment | undefined,
  highFire: string,
  lowFire: () => string,
): string => (hasStages(equipment) ? `${lowFire()} / ${highFire}` : highFire);

/** The fires or cells whose flue gas is printed side by side, by the endings of their keys. */
export function firesOf(records: TestRecords): StageSuffix[] {
  const cells = cellsOf(records);
  if (cells.length) return cells;
  return hasStages(records.equipment) ? ['_low_fire', ''] : [''];
}

/** A value that is taken in both firing stages. */
export interface StagedRule {
  label: string;
  key: HeatingKey;
  /** Readings that stand in for `key` where that was not taken. */
  others?: readonly HeatingKey[];
  /** Without it the value is the same in both. */
  lowFire?: HeatingKey;
  as: DisplayKind;
  /** The low fire's, where it is written without the unit that follows both. */
  lowFireAs?: DisplayKind;
}

/** The reading that is printed for the high fire. */
export const takenKey = (
  { data = {} }: SavedTest,
  { key, others = [] }: Pick<StagedRule, 'key' | 'others'>,
): HeatingKey => [key, ...others].find((one) => hasReading(data[one])) ?? key;

/** Whether there is a value in either stage. */
export const isTaken = ({ test: { data = {} }, equipment }: TestRecords, { key, lowFire }: StagedRule): boolean =>
  hasReading(data[key]) || (hasStages(equipment) && !!lowFire && hasReading(data[lowFire]));

export function stagedText(
  { test, equipment }: TestRecords,
  { key, others, lowFire, as, lowFireAs = as }: StagedRule,
  settings: DisplaySettings,
): string {
  const data = test.data ?? {};
  const highFire = onScreen(data[takenKey(test, { key, others })], as, settings);
  return lowFire ? bothStages(equipment, highFire, () => onScreen(data[lowFire], lowFireAs, settings)) : highFire;
}

/** The manifold pressure is taken before and after the gas valve is adjusted; without an adjustment there is only one. */
export const MANIFOLD = {
  key: 'pressure_manifold_after',
  others: ['pressure_manifold', 'pressure_manifold_before'],
  lowFire: 'pressure_manifold_low_fire',
} as const;

const CELLS = STAGE_SUFFIXES.filter((stage) => stage !== '_low_fire');

/**
 * The cells of an appliance that is measured cell by cell, by the endings of their keys; none for any other. If nobody
 * has entered how many there are, they go as far as the last one that was read.
 */
export function cellsOf({ test: { data = {} }, equipment }: TestRecords): StageSuffix[] {
  if (!String(equipment?.heat_type).startsWith('70+')) return [];
  const count = equipment?.num_of_cells;
  if (isEntered(count)) return CELLS.slice(0, Math.max(Number(count), 0));
  const wasRead = (cell: StageSuffix): boolean =>
    cell !== '' && COMBUSTION_QUANTITIES.some((quantity) => hasReading(data[stageKey(quantity, cell)]));
  return CELLS.slice(0, CELLS.findLastIndex(wasRead) + 1);
}
