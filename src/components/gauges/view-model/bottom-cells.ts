import { shownVerdict } from '../../../providers/engine/diagnostics/compare-targets';
import { isDisplayKind, NO_VALUE } from '../../../providers/engine/units/prettify-data';
import type { GaugeEngine } from './gauge-engine';
import type { CellFactor } from '../../../providers/engine/state/display-factors';
import { judgedKey, type HeatingKey } from '../../../providers/engine/state/heating-keys';
import type { DataKey } from '../../../providers/engine/state/keys';
import { knownReading, ownKey } from '../../../providers/engine/state/known-reading';
import type { TargetQuantity } from '../../../providers/engine/state/target-keys';
import { readingOf } from '../../../providers/engine/formulas/amounts';
import { readBand } from '../../../providers/engine/targets/band';
import { isJudged } from '../../../providers/engine/targets/judged';
import { betterSide } from '../../../providers/engine/targets/wider-bands';
import { fixedCellsOf, type FixedCellView } from './fixed-cells';
import { plainText, richText, type TextLine } from './rich-text';
import type { NeedleView, SilentReadings } from './top-dials';

const CELL_POSITIONS = ['bottom1', 'bottom2', 'bottom3', 'bottom4'] as const;
type CellPosition = (typeof CELL_POSITIONS)[number];

/** Colours of the lower, middle and upper third of the scale. */
export type Bands = readonly [low: string, middle: string, high: string];

export interface GaugeCellView {
  kind: 'dial';
  needle: NeedleView;
  bands: Bands;
  unit: readonly TextLine[];
  /** The unit is a leaf: the figure counts for the environment. */
  leaf: boolean;
  value: string;
  label: readonly TextLine[];
  silent: boolean;
}
/** `says` is what a screen reader reads. */
type BottomCellView = (GaugeCellView | FixedCellView) & { position: CellPosition; says: string };
export type BottomCellsView = readonly BottomCellView[];

const [LOW, IDEAL, HIGH, NONE] = ['var(--zv-low)', 'var(--zv-ideal)', 'var(--zv-high)', 'var(--zv-none)'];
const [YELLOW, LIME] = ['#f7db0c', '#dded34'];

const NO_TARGET: Bands = [NONE, NONE, NONE];
/** Too low, good, too high. */
const AROUND_TARGET: Bands = [LOW, IDEAL, HIGH];
/** The more, the better. */
const RISING: Bands = [YELLOW, LIME, IDEAL];

const PERFORMANCE: readonly Bands[] = [RISING, [YELLOW, IDEAL, HIGH], [YELLOW, IDEAL, HIGH], AROUND_TARGET];
const PERFORMANCE2: readonly Bands[] = [RISING, RISING, [IDEAL, LIME, HIGH], [IDEAL, LIME, HIGH]];

function bandsOf({ activeBottomView: view, mode }: GaugeEngine, index: number): Bands {
  if (view === 'performance') return PERFORMANCE[index];
  if (view !== 'performance2') return AROUND_TARGET;
  return index === 2 && mode === 'Refrigeration' ? RISING : PERFORMANCE2[index];
}

const [RETURN_AIR, SUPPLY_AIR] = ['temperature_entering_dry_bulb', 'temperature_leaving_dry_bulb'] as const;
/** By view, the reading of each cell that shows when its probe has gone silent. */
const PROBED: Partial<Record<string, readonly (DataKey | undefined)[]>> = {
  outdoor: ['temperature_suction_line_condenser', undefined, undefined, 'temperature_liquid_line'],
  outdoor2: ['temperature_outdoor_dry_bulb', undefined, undefined, 'temperature_discharge_line'],
  indoor: [RETURN_AIR, RETURN_AIR, SUPPLY_AIR, SUPPLY_AIR],
};

/** Empty in a view without cells of its own. */
const factorOf = (engine: GaugeEngine, position: CellPosition): CellFactor => engine.activeDisplayFactors[position];

/** Whether the quantity of a cell has a target by which it is judged; 0 is one. */
export function hasTarget(engine: GaugeEngine, position: CellPosition): boolean {
  const { value: key } = factorOf(engine, position);
  if (!key) return false;
  const { targets, targets_heating: heating, globalVars } = engine;
  if (globalVars.mode === 'Gas Furnace') return readBand(heating, judgedKey(key as HeatingKey, heating)) !== undefined;
  return isJudged(engine, key) && readingOf(targets[key as TargetQuantity]) !== undefined;
}

const NEEDLES = ['gauge5', 'gauge6', 'gauge7', 'gauge8'] as const;

function dialOf(engine: GaugeEngine, index: number, silent: SilentReadings): GaugeCellView {
  const position = CELL_POSITIONS[index];
  const { value: key, format = '', unit = '', type } = factorOf(engine, position);
  const furnace = engine.globalVars.mode === 'Gas Furnace';
  const reading = furnace ? engine.data_heating[key as HeatingKey] : knownReading(engine, key as DataKey);
  const id = NEEDLES[index];
  const { angle, visible, fill: color } = engine.marks[id];
  const probed = PROBED[engine.activeBottomView]?.[index];
  return {
    kind: 'dial',
    needle: { id, angle, visible, color },
    bands: hasTarget(engine, position) ? bandsOf(engine, index) : NO_TARGET,
    unit: richText(unit),
    leaf: unit.includes('leaf'),
    value: engine.prettifyData(reading, isDisplayKind(format) ? format : undefined),
    label: richText(type),
    silent: probed !== undefined && silent.includes(ownKey(engine, probed)),
  };
}

/** The verdict that the cell's card shows, too. The needle tells less: it also rests on what lies far below its band. */
function verdict(engine: GaugeEngine, { bands }: GaugeCellView, key = ''): string {
  if (bands === NO_TARGET) return '';
  const { diagnostics_heating, globalVars, targets_heating } = engine;
  const side =
    globalVars.mode === 'Gas Furnace'
      ? diagnostics_heating[judgedKey(key as HeatingKey, targets_heating)]?.target_ref
      : shownVerdict(engine, key as DataKey);
  // Better than expected is no fault.
  if (side === 0 || (side && side === betterSide(engine, key))) return ', on target';
  return side === -1 ? ', below target' : side === 1 ? ', above target' : '';
}

function sayDial(engine: GaugeEngine, cell: GaugeCellView, key: string | undefined): string {
  const { label, value, unit, silent } = cell;
  if (value === NO_VALUE) return `${plainText(label)}: no value`;
  return (
    `${plainText(label)}: ${value} ${plainText(unit)}`.trim() +
    verdict(engine, cell, key) +
    (silent ? ', probe silent' : '')
  );
}

function sayFixed({ lines, caption, name, target }: FixedCellView): string {
  const value = plainText(lines);
  if (name) return `${name}: ${value === NO_VALUE ? 'no value' : `${value} ${plainText(caption)}`}`.trim();
  return `${target ? 'Target ' : ''}${plainText(caption)} ${value === NO_VALUE ? 'no value' : value}`.trim();
}

/** The four cells under the dials, from left to right: each a small dial, or the fixed cell that takes its place. */
export function bottomCellsView(engine: GaugeEngine, silent: SilentReadings = []): BottomCellsView {
  const fixed = fixedCellsOf(engine);
  return CELL_POSITIONS.map((position, index) => {
    const cell = fixed[index];
    if (cell) return { ...cell, position, says: sayFixed(cell) };
    const dial = dialOf(engine, index, silent);
    return { ...dial, position, says: sayDial(engine, dial, factorOf(engine, position).value) };
  });
}
