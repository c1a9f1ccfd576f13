import { readingOrNaN } from '../../engine/formulas/loose-numbers';
import { hasReading, isEntered } from '../../engine/formulas/presence';
import type { DisplayKind } from '../../engine/units/prettify-data';
import type { DisplaySettings } from '../../engine/units/unit-scales';
import type { HeatingKey, StageSuffix } from '../../engine/state/heating-keys';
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

/** The cells of an appliance that is measured cell by cell, by the endings of their keys; none for any other. */
export function cellsOf(equipment: ReportedEquipment | undefined): StageSuffix[] {
  const count = Math.min(readingOrNaN(equipment?.num_of_cells), 6);
  if (!String(equipment?.heat_type).startsWith('70+') || !isEntered(count) || count < 0) return [];
  const further = Array.from({ length: count - 1 }, (_, cell) => `_cell_${cell + 2}` as StageSuffix);
  return ['', ...further];
}
