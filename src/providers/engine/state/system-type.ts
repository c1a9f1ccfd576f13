import type { Loose } from '../formulas/presence';

/** Whether the indoor unit has a supply of its own. One program calls a split system "Split System". */
export const isSplit = (systemType: Loose): boolean => systemType === 'Split' || systemType === 'Split System';

/** Whether the indoor unit has a nameplate of its own; that of a mini-split is fed by the outdoor one. */
export const hasIndoorUnit = (systemType: Loose): boolean => isSplit(systemType) || systemType === 'Mini-split';
