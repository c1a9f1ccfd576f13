import { hasReading } from '../formulas/presence';
import type { Side } from '../formulas/refrigerant-table';
import type { EngineState } from '../state/engine-state';
import { judgedKey, stageKey, type HeatingKey } from '../state/heating-keys';
import type { DataKey } from '../state/keys';
import { knownPressure, knownReading } from '../state/known-reading';
import { nonZero, readingOf, type Amount } from '../formulas/amounts';
import { getTargetSaturationTemperature } from '../targets/pressure-targets';
import { isFixedDevice, isNonInvasive } from '../state/mode-and-device';
import { displaySettings } from './display-settings';
import { cellsOf } from './gauge-cells';
import { BOTTOM_REST, NEEDLE_COLOR, NEEDLES, type DialSide, type GaugeMarks, type NeedleId } from './gauge-marks';
import {
  cellAngle,
  describeArc,
  efficiencyAngle,
  evenAngle,
  heatingCellAngle,
  pressureAngle,
  topGaugeAngle,
} from './gauge-scales';
import { prettifyData } from '../units/prettify-data';
import { isHeatingView } from './views';

const isNeedle = (id: string): id is NeedleId => NEEDLES.some((needle) => needle === id);

/** Turns a needle or target mark; without an angle it has no place and disappears. */
export function turnNeedle(marks: GaugeMarks, id: string, angle: Amount): void {
  if (!isNeedle(id)) return;
  const needle = marks[id];
  needle.visible = angle !== undefined && Number.isFinite(angle);
  if (needle.visible) needle.angle = Number(angle);
}

/** Needles that show estimated pressures have a colour of their own. */
export function colorNeedles({ mode }: EngineState, marks: GaugeMarks, ghost: boolean): void {
  const ghostColor = mode === 'nist-efficiency-hp' ? '#ffad31' : '#31c3ff';
  const color = ghost ? ghostColor : NEEDLE_COLOR;
  for (const id of ['gauge1', 'gauge1-circle', 'gauge2', 'gauge2-circle'] as const)
    marks[id].fill = marks[id].stroke = color;
}

/** Draws the band of good values at a dial's rim between two needle angles, or clears it. */
export function drawTargetArc(marks: GaugeMarks, low: Amount, high: Amount, side: DialSide): void {
  const missing = low === undefined || high === undefined || !Number.isFinite(low + high);
  // Needles count from 3 o'clock, arcs from 12.
  const [start, end] = missing ? [0, 0] : [low + 90, high + 90];
  const arc = (radius: number, from: number, to: number) => describeArc(150, 147, missing ? 0 : radius, from, to);
  marks[`${side}-gauge-target-arc`].path = arc(136, start, end);
  marks[`${side}-gauge-target-start-tick`].path = arc(128, start, start + 1);
  marks[`${side}-gauge-target-end-tick`].path = arc(128, end, end - 1);
  marks[`${side}-gauge-target-start-tick`].angle = start - 90;
  marks[`${side}-gauge-target-end-tick`].angle = end - 90;
}

/** The quantity by which the guided charge judges the refrigerant. */
export function chargeQuantity(engine: Pick<EngineState, 'metering_device' | 'showChargeAirflowApproach'>) {
  const { metering_device: device, showChargeAirflowApproach: byApproach } = engine;
  if (isFixedDevice(device)) return 'superheat';
  return byApproach ? 'approach' : 'subcooling';
}

/** The number at the end of the left dial's scale: of the guided charge's quantity, or else of the low side's gauge. */
export function leftScaleEnd(engine: EngineState): string {
  const [end, kind] = engine.showChargeAirflow
    ? ([engine.targets[`${chargeQuantity(engine)}_upper_bounds`], 'temperature_differential0'] as const)
    : ([engine.getRefrigerantPressureUpperBounds('evaporator'), 'pressurece0'] as const);
  return prettifyData(end, kind, displaySettings(engine));
}

/** Where the left dial of a furnace ends, ppm: at the low side's number, whatever unit the pressures have. */
export const carbonMonoxideEnd = (engine: EngineState): number =>
  engine.getRefrigerantPressureUpperBounds('evaporator');

const carbonMonoxideAngle = (engine: EngineState, coaf: Amount): Amount =>
  evenAngle(coaf, 0, carbonMonoxideEnd(engine));

function turnFurnaceNeedles(engine: EngineState, marks: GaugeMarks): void {
  const { data_heating: data, active_heating_stage_or_cell: stage } = engine;
  turnNeedle(marks, 'gauge1', carbonMonoxideAngle(engine, readingOf(data[stageKey('coaf', stage)])));
  turnNeedle(marks, 'gauge2', efficiencyAngle(data[stageKey('efficiency_gcv', stage)]));
}

function turnChargeNeedles(engine: EngineState, marks: GaugeMarks): void {
  const charge = chargeQuantity(engine);
  turnNeedle(marks, 'gauge1', topGaugeAngle(engine, knownReading(engine, charge), charge));
  const supply = 'temperature_leaving_dry_bulb';
  turnNeedle(marks, 'gauge2', topGaugeAngle(engine, engine.data[supply], supply));
}

function showTargetPressure(engine: EngineState, marks: GaugeMarks, side: Side): void {
  const { targets } = engine;
  const [mark, dial] = side === 'evaporator' ? (['gauge3', 'left'] as const) : (['gauge4', 'right'] as const);
  // A freezer's coil may be at 0 °F.
  const hasTarget = hasReading(targets[`temperature_saturation_${side}`]);
  const target = hasTarget ? nonZero(targets[`pressure_${side}`]) : undefined;
  turnNeedle(marks, mark, pressureAngle(engine, target, side));
  const band = getTargetSaturationTemperature(engine, side);
  drawTargetArc(marks, band?.low, band?.high, dial);
}

function turnPressureNeedles(engine: EngineState, marks: GaugeMarks): void {
  turnNeedle(marks, 'gauge1', pressureAngle(engine, knownPressure(engine, 'evaporator'), 'evaporator'));
  turnNeedle(marks, 'gauge2', pressureAngle(engine, knownPressure(engine, 'condenser'), 'condenser'));
  showTargetPressure(engine, marks, 'evaporator');
  showTargetPressure(engine, marks, 'condenser');
}

export function turnTopNeedles(engine: EngineState, marks: GaugeMarks): void {
  colorNeedles(engine, marks, isNonInvasive(engine.mode));
  if (engine.globalVars.mode === 'Gas Furnace') turnFurnaceNeedles(engine, marks);
  else if (engine.showChargeAirflow) turnChargeNeedles(engine, marks);
  else turnPressureNeedles(engine, marks);
}

/** Turns the needle of each cell that shows a value; the others stay as they are. */
export function turnCellNeedles(engine: EngineState, marks: GaugeMarks): void {
  const { activeBottomView: view, data_heating: heating, targets_heating: targets } = engine;
  if (view === 'environment') return;
  // The partner's baseline has the needles of the outdoor view, without its labels.
  const cells = cellsOf(engine, view === 'sarnell_baseline' ? 'outdoor' : view);
  cells.forEach(({ type, value }, index) => {
    if (type === undefined || value === 'icon') return;
    const needle = NEEDLES[index + 4];
    if (!value) turnNeedle(marks, needle, BOTTOM_REST);
    else if (isHeatingView(view)) {
      const key = value as HeatingKey;
      turnNeedle(marks, needle, heatingCellAngle(engine, heating[key], judgedKey(key, targets)));
    } else turnNeedle(marks, needle, cellAngle(engine, knownReading(engine, value as DataKey), value as DataKey));
  });
}
