/*
 * Describes the two large dials as plain data for drawing. For each side dialOf first chooses the
 * readout by mode and by whether charge and airflow are shown; the kind of readout then decides
 * between a pressure scale, with saturation notches and a target band, and evenly divided ticks
 * without them. Needle angles and colours are taken ready-made from the engine's marks, and the
 * printed ends of the scale are worked out separately in scaleOf. Both have to describe the same
 * quantity, so a new kind of readout needs a change in each of these places.
 */
import type { Side } from '../../../providers/engine/formulas/refrigerant-table';
import { gaugeBounds } from '../../../providers/engine/formulas/saturation';
import type { DialSide, GaugeMark, NeedleId, TargetPathId } from '../../../providers/engine/display/gauge-marks';
import { carbonMonoxideEnd, chargeQuantity, leftScaleEnd } from '../../../providers/engine/display/needles';
import type { DisplayKind } from '../../../providers/engine/units/prettify-data';
import { isPartnerType } from '../../../providers/global-vars/project-types';
import type { GaugeEngine } from './gauge-engine';
import { stageKey } from '../../../providers/engine/state/heating-keys';
import type { DataKey, Reading } from '../../../providers/engine/state/keys';
import { knownPressure, knownReading, ownKey } from '../../../providers/engine/state/known-reading';
import { readingOf } from '../../../providers/engine/formulas/amounts';
import { isNonInvasive } from '../../../providers/engine/state/mode-and-device';
import { isJudged } from '../../../providers/engine/targets/judged';
import { unitLabel } from '../../entries/unit-label';
import { airflowPerTon } from './airflow-per-ton';
import { pressureScale, ticksUpTo, type PressureScale, type Ticks } from './dial-scales';

/** The readings whose probe has gone silent. */
export type SilentReadings = readonly DataKey[];

/**
 * Serves for needles, target marks and the ends of the target band alike.
 */
export interface NeedleView {
  id: NeedleId | TargetPathId;
  /**
   * In degrees, on the same scale as the ticks: -230 at the start, 50 at the end. A value halfway
   * stands at -230 + 140 = -90.
   */
  angle: number;
  visible: boolean;
  color: string;
}

/** The ends of a scale, as they are printed. */
type ScaleEnds = readonly [start: string, end: string];

interface PressureReadout {
  display: 'pressure';
  temperature: string;
  temperatureUnit: string;
  pressure: string;
  pressureUnit: string;
  /** No gauge is connected: it is the pressure to expect. */
  expected: boolean;
  /** Colour of the second letter of the title. */
  accent: string;
}
export interface ChargeReadout {
  display: 'charge';
  /** The sign above the value opens the picker for it. */
  sign?: { icon: 'zv-metering-device' | 'zv-fan'; color: string };
  /**
   * Names the setting that can be picked; the field "setting" below holds what is chosen now.
   */
  opens: 'metering_device' | 'airflow';
  says: string;
  setting: string;
  caption: string;
  value: string;
  unit: string;
  /** Nothing tells whether the value is right. */
  unjudged?: true;
}
interface FurnaceReadout {
  display: 'furnace';
  icon: 'zv-coaf' | 'zv-efficiency';
  value: string;
  unit: string;
  label: string;
}
/**
 * The field "display" tells the three apart, and for the last two it is also the key into
 * PLAIN_TICKS.
 */
export type DialReadout = PressureReadout | ChargeReadout | FurnaceReadout;

export interface TopDialView {
  side: DialSide;
  needle: NeedleView;
  /**
   * The id repeats the name of the needle, which is how dialOf finds the hub's mark.
   */
  hub: { id: 'gauge1-circle' | 'gauge2-circle'; color: string; silent: boolean };
  scale: ScaleEnds;
  ticks: Ticks;
  readout: DialReadout;
  /** Only where the dial shows pressures. */
  saturation?: { scale: ScaleEnds; notches: number[]; color: string };
  /** Its mark, and the ends of the band of good pressures. */
  target?: { marker: NeedleView; start: NeedleView; end: NeedleView };
}

export interface TopDialsView {
  left: TopDialView;
  right: TopDialView;
}

/**
 * The literal types kept by "as const" are needed: the keys of marks and data are put together
 * from these names, and plain strings wouldn't index them. Charge and furnace dials use the same
 * needles.
 */
const SIDES = {
  left: { side: 'evaporator', needle: 'gauge1', marker: 'gauge3' },
  right: { side: 'condenser', needle: 'gauge2', marker: 'gauge4' },
} as const;

/** Scales without round numbers between their ends are divided evenly. */
const PLAIN_TICKS = { charge: ticksUpTo(4, 1), furnace: ticksUpTo(5, 1) };

/**
 * Looked up by the nominal airflow as a string. A value without an entry, such as "rated", has no
 * colour, and then the readout has no sign.
 */
const FAN_COLORS: Partial<Record<string, string>> = { '350': '#0000dd', '400': '#777777', '450': '#dd0000' };

/**
 * Renames the fill and leaves out the rest of the mark. Whoever needs the mark's path has to read
 * it from the mark itself.
 */
const needleOf = (id: NeedleView['id'], { angle, visible, fill }: GaugeMark): NeedleView => ({
  id,
  angle,
  visible,
  color: fill,
});

const degrees = (engine: GaugeEngine): string => `\u00B0${engine.globalVars.units.temperature}`;

function pressureReadout(engine: GaugeEngine, side: Side): PressureReadout {
  const { globalVars } = engine;
  const { pressurece_units: unit, negative_pressure_units: vacuumUnit } = globalVars.units;
  // The sign picks the unit: -5 is printed as -10.2 inHg, while 0 keeps the pressure unit. An
  // undefined reading becomes NaN, which isn't below 0, and so keeps it too.
  const shown = knownPressure(engine, side);
  return {
    display: 'pressure',
    temperature: engine.prettifyData(knownReading(engine, `temperature_saturation_${side}`), 'temperature1'),
    temperatureUnit: degrees(engine),
    pressure: engine.prettifyData(shown, 'pressurecegauges'),
    pressureUnit: Number(shown) < 0 ? vacuumUnit : unit,
    expected: isNonInvasive(engine.mode),
    accent: isPartnerType(globalVars.projectOf()?.specialProjectType) ? '#89c92e' : '#2b69ca',
  };
}

function refrigerantReadout(engine: GaugeEngine): ChargeReadout {
  // The name of the quantity does three jobs: it is the key of the reading, the caption in
  // capitals, and what isJudged is asked about. The field "unjudged" is added only when it is
  // true, so its mere presence tells.
  const method = chargeQuantity(engine);
  return {
    display: 'charge',
    sign: { icon: 'zv-metering-device', color: 'var(--zv-ink-2)' },
    opens: 'metering_device',
    says: 'Metering device',
    setting: engine.metering_device ?? '',
    caption: method.toUpperCase(),
    value: engine.prettifyData(knownReading(engine, method), 'temperature_differential1'),
    unit: unitLabel('temperature_differential1', engine.globalVars.units) ?? '',
    ...(!isJudged(engine, method) && { unjudged: true }),
  };
}

function supplyAirReadout(engine: GaugeEngine): ChargeReadout {
  const { airflow_units: airflowUnit } = engine.globalVars.units;
  // Here the text isn't passed through richText, so the raised 3 is a real character and not
  // markup.
  const unit = airflowUnit === 'SCFM' ? 'SCFM' : `${airflowUnit.replace('m3', 'm\u00B3')}(S)`;
  const color = FAN_COLORS[String(engine.airflow_nominal)];
  return {
    display: 'charge',
    ...(color && { sign: { icon: 'zv-fan', color } }),
    opens: 'airflow',
    says: 'Design airflow',
    setting: engine.globalVars.mode === 'Refrigeration' ? '' : `${airflowPerTon(engine)} ${unit}/Ton`,
    caption: 'SUPPLY AIR TEMP',
    value: engine.prettifyData(engine.data.temperature_leaving_dry_bulb, 'temperature1'),
    unit: degrees(engine),
  };
}

function furnaceReadout(engine: GaugeEngine, side: DialSide): FurnaceReadout {
  // Both readings belong to the active stage or cell, so their keys get its suffix from stageKey.
  const { data_heating: data, active_heating_stage_or_cell: stage } = engine;
  const show = (value: Reading): string => engine.prettifyData(value, '1');
  return side === 'left'
    ? { display: 'furnace', icon: 'zv-coaf', value: show(data[stageKey('coaf', stage)]), unit: 'ppm', label: 'COaf' }
    : {
        display: 'furnace',
        icon: 'zv-efficiency',
        value: show(data[stageKey('efficiency_gcv', stage)]),
        unit: '%',
        label: 'Efficiency',
      };
}

function readoutOf(engine: GaugeEngine, side: DialSide): DialReadout {
  // The furnace comes first, so showing charge and airflow has no effect on its dials.
  if (engine.globalVars.mode === 'Gas Furnace') return furnaceReadout(engine, side);
  if (!engine.showChargeAirflow) return pressureReadout(engine, SIDES[side].side);
  return side === 'left' ? refrigerantReadout(engine) : supplyAirReadout(engine);
}

/** What is printed at the ends of the outer scale. */
function scaleOf(engine: GaugeEngine, side: DialSide): ScaleEnds {
  const { data, targets, globalVars, showChargeAirflow: charge } = engine;
  const print = (value: Reading, kind: DisplayKind): string => engine.prettifyData(value, kind);
  // These ends don't depend on the pressure units. Efficiency starts at 50, so 75 % stands in the
  // middle of the scale.
  if (globalVars.mode === 'Gas Furnace')
    return side === 'left' ? ['0', print(carbonMonoxideEnd(engine), '0')] : ['50', '100'];
  // The right dial then shows the supply air temperature and runs between the bounds of its
  // target. The left one goes on to the lines below.
  if (side === 'right' && charge)
    return [
      print(targets.temperature_leaving_dry_bulb_lower_bounds, 'temperature0'),
      print(targets.temperature_leaving_dry_bulb_upper_bounds, 'temperature0'),
    ];
  // Absolute pressure starts at the atmosphere, not at 0: 14.696 is printed as "15". A charge dial
  // shows a temperature difference, which starts at 0 whatever the pressure unit.
  const isAbsolute = !charge && globalVars.units.pressurece_units === 'PSIA';
  const start = isAbsolute ? print(data.pressure_atmospheric, '0') : '0';
  if (side === 'left') return [start, leftScaleEnd(engine)];
  return [start, print(engine.getRefrigerantPressureUpperBounds('condenser'), 'pressurece0')];
}

function saturationOf(engine: GaugeEngine, dial: DialSide, { notches }: PressureScale): TopDialView['saturation'] {
  const { refrigerant, marks } = engine;
  const { side } = SIDES[dial];
  // The order matters: a bound that the refrigerant's own record carries replaces the one from
  // gaugeBounds.
  const bounds = { ...gaugeBounds(refrigerant), ...refrigerant };
  const print = (temperature: Reading): string => {
    const text = engine.prettifyData(temperature, 'temperature0');
    // Only a real number gets a true minus sign and a degree sign. Without the check the
    // placeholder "--" would have its first dash replaced and a degree sign added.
    return readingOf(temperature) === undefined ? text : `${text.replace('-', '\u2212')}\u00B0`;
  };
  return {
    scale: [print(bounds[`${side}_saturation_lower_bounds`]), print(bounds[`${side}_saturation_upper_bounds`])],
    notches,
    color: marks[dial === 'left' ? 'refColorLeft' : 'refColorRight'].fill,
  };
}

function dialOf(engine: GaugeEngine, dial: DialSide, silent: SilentReadings): TopDialView {
  const { marks } = engine;
  const { side, needle, marker } = SIDES[dial];
  // Has to be known before the scale, which is chosen by its display.
  const readout = readoutOf(engine, dial);
  const hub = `${needle}-circle` as const;
  // Whether these ends are visible is taken from their path and not from the mark's own flag: an
  // empty path means that there is nothing to draw.
  const [start, end] = [`${dial}-gauge-target-start-tick`, `${dial}-gauge-target-end-tick`] as const;
  const { display } = readout;
  // Both branches return objects that are reused between readings, so the ticks stay identical and
  // needn't be drawn again. They must not be changed by whoever draws them.
  const scale =
    display === 'pressure'
      ? pressureScale(engine.refrigerant, side, engine.getRefrigerantPressureUpperBounds(side))
      : { ticks: PLAIN_TICKS[display] };
  // The presence of notches marks a pressure scale. On other dials saturation and target are left
  // out altogether. The hub looks up the key of the current circuit, so a silent probe of another
  // circuit doesn't mark it.
  return {
    side: dial,
    needle: needleOf(needle, marks[needle]),
    hub: { id: hub, color: marks[hub].fill, silent: silent.includes(ownKey(engine, `pressure_${side}`)) },
    scale: scaleOf(engine, dial),
    ticks: scale.ticks,
    readout,
    ...('notches' in scale && {
      saturation: saturationOf(engine, dial, scale),
      target: {
        marker: needleOf(marker, marks[marker]),
        start: { ...needleOf(start, marks[start]), visible: marks[start].path !== '' },
        end: { ...needleOf(end, marks[end]), visible: marks[end].path !== '' },
      },
    }),
  };
}

/** The two large dials of the measuring screen. */
export const topDialsView = (engine: GaugeEngine, silent: SilentReadings = []): TopDialsView => ({
  left: dialOf(engine, 'left', silent),
  right: dialOf(engine, 'right', silent),
});
