import { readingOrNaN } from '../formulas/loose-numbers';
import { isEntered } from '../formulas/presence';
import type { EngineState } from '../state/engine-state';
import type { DataKey } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { followsChart, isFixedDevice, isHeatPumpHeating } from '../state/mode-and-device';
import { isMeteredOutdoors } from '../state/system-type';
import { expectedSubcooling, usualApproach } from '../targets/liquid-line-targets';
import { isExpansionValve } from './fault-checks';
import { FLOODED, HELD, HOT_GAS, HOT_LIQUID, STARVED, STARVED_MINI_SPLIT } from './limits';
import { isRightAllTheSame, sideOfSoundSplit, usualCoilOffset } from './sound-coil';

/** Where a reading lies against its band. */
type Standing = 'low' | 'right' | 'high';

const standing = (side: number | null | undefined): Standing | undefined =>
  side === -1 ? 'low' : side === 0 ? 'right' : side === 1 ? 'high' : undefined;

export const isNotHigh = (side: Standing | undefined): boolean => side === 'low' || side === 'right';
export const isNotLow = (side: Standing | undefined): boolean => side === 'right' || side === 'high';

/** The usual condensing temperature, °F, without the allowance for humid air, which would hide dirt. */
const usualCondensing = ({ data, targets }: EngineState): number =>
  readingOrNaN(data.temperature_outdoor_dry_bulb) + readingOrNaN(targets.temperature_difference_condenser);

/** °F by which the condenser is hotter than usual. */
export const condenserHeat = (engine: EngineState): number =>
  readingOrNaN(knownReading(engine, 'temperature_saturation_condenser')) - usualCondensing(engine);

/** °F by which the liquid line is warmer than usual, for the air outdoors. */
function liquidHeat(engine: EngineState): number {
  const { temperature_liquid_line: liquidLine, temperature_outdoor_dry_bulb: outdoor } = engine.data;
  // `data.approach` is never negative.
  return readingOrNaN(liquidLine) - readingOrNaN(outdoor) - readingOrNaN(usualApproach(engine));
}

/** °F by which the liquid is cooled further than usual. */
const excessSubcooling = (engine: EngineState): number =>
  readingOrNaN(engine.data.subcooling) - readingOrNaN(expectedSubcooling(engine));

/** Extra charge cools the liquid by this part of the subcooling that it adds. Dirt and foreign gases don't. */
const COOLED_BY_CHARGE = 0.2;

export const isCooledByCharge = (engine: EngineState): boolean =>
  liquidHeat(engine) <= -COOLED_BY_CHARGE * excessSubcooling(engine);

function standingOf(engine: EngineState, quantity: DataKey): Standing | undefined {
  const side = standing(engine.diagnostics[quantity]?.target_ref);
  if (quantity === 'pressure_evaporator' && side && isRightAllTheSame(engine)) return 'right';
  if (quantity !== 'subcooling' || !isFixedDevice(engine.metering_device) || !side || side === 'high') return side;
  // The target range of a fixed device is so wide that it says little.
  return excessSubcooling(engine) < 0 ? 'low' : 'right';
}

/** A compressor that lets gas back raises the pressure that it draws from, and lowers the other. */
export const isWeakCompressor = (engine: EngineState): boolean =>
  standingOf(engine, 'pressure_evaporator') === 'high' && standingOf(engine, 'pressure_condenser') === 'low';

/** Its valve is outdoors: the refrigerant boils in the thin line already, and its gas leaves by the thick one. */
function isStarvedMiniSplit(engine: EngineState): boolean {
  const { data, metering_device, mode, targets } = engine;
  const { temperature_suction_line_condenser: thick, temperature_liquid_line: thin } = data;
  // The chart of a fixed device may ask for more superheat than any valve holds.
  const starved = isFixedDevice(metering_device) ? readingOrNaN(targets.superheat) + STARVED : STARVED_MINI_SPLIT;
  return mode === 'nist-efficiency' && isMeteredOutdoors(engine) && readingOrNaN(thick) - readingOrNaN(thin) >= starved;
}

/** What the readings of a running system say, in the words of the rules that judge it. */
export interface Picture {
  heats: boolean;
  /** Whether gauges are connected to an air conditioner, or to a heat pump that cools. */
  isGauged: boolean;
  hasFixedDevice: boolean;
  /** One with a bulb, or an electronic one. */
  hasExpansionValve: boolean;
  hasElectronicValve: boolean;
  hasChart: boolean;
  // Against their bands.
  superheat: Standing | undefined;
  subcooling: Standing | undefined;
  suctionPressure: Standing | undefined;
  /** Whether the suction pressure is in its band, and not only right for the airflow that the system is designed for. */
  isSuctionOnTarget: boolean;
  headPressure: Standing | undefined;
  approach: Standing | undefined;
  liquidLine: Standing | undefined;
  split: Standing | undefined;
  /** The split against all that sound systems have. */
  soundSplit: Standing | undefined;
  isWeakCompressor: boolean;
  /** Whether the superheat is no lower than that of sound valves. */
  holdsSuperheat: boolean;
  /** Whether the coil is to be as cold as usual: nobody has designed the system for much air or for little. */
  isUsualCoil: boolean;
  hasMeasuredAirflow: boolean;
  isCooledByCharge: boolean;
  /** Whether a liquid line proves, without gauges, that the condenser is far too hot: liquid is never hotter than that. */
  hasHotLiquid: boolean;
  /** Whether the lines of a mini-split prove, without gauges, that its coil lacks refrigerant. */
  isStarvedMiniSplit: boolean;
  // °F, not a number where a reading is missing.
  degrees: Record<'superheat' | 'subcooling', number>;
  /** °F above what is usual in cooling; not a number in heating either. */
  above: Record<'condenser' | 'liquid' | 'coil' | 'superheat' | 'subcooling', number>;
  /** °F by which the condenser is hotter than the air outdoors, and the liquid line than the condenser. */
  condenserAboveAir: number;
  liquidAboveCondenser: number;
}

export function pictureOf(engine: EngineState): Picture {
  const { mode, metering_device, data, targets, diagnostics } = engine;
  const heats = isHeatPumpHeating(mode);
  const hasElectronicValve = metering_device === 'EXV';
  const inCooling = (difference: number) => (heats ? NaN : difference);
  const coil = readingOrNaN(knownReading(engine, 'temperature_saturation_evaporator'));
  const condensing = readingOrNaN(knownReading(engine, 'temperature_saturation_condenser'));
  const liquidLine = readingOrNaN(data.temperature_liquid_line);
  const [superheat, subcooling] = [readingOrNaN(data.superheat), readingOrNaN(data.subcooling)];
  return {
    heats,
    isGauged: mode === 'efficiency',
    hasFixedDevice: isFixedDevice(metering_device),
    hasExpansionValve: isExpansionValve(metering_device),
    hasElectronicValve,
    hasChart: followsChart(engine),
    superheat: standingOf(engine, 'superheat'),
    subcooling: standingOf(engine, 'subcooling'),
    suctionPressure: standingOf(engine, 'pressure_evaporator'),
    isSuctionOnTarget: diagnostics.pressure_evaporator?.target_ref === 0,
    headPressure: standingOf(engine, 'pressure_condenser'),
    approach: standingOf(engine, 'approach'),
    liquidLine: standingOf(engine, 'temperature_liquid_line'),
    split: standingOf(engine, 'temperature_split'),
    soundSplit: standing(sideOfSoundSplit(engine)),
    isWeakCompressor: isWeakCompressor(engine),
    holdsSuperheat: superheat >= (hasElectronicValve ? FLOODED : HELD),
    isUsualCoil: usualCoilOffset(engine) === 0,
    hasMeasuredAirflow: isEntered(data.airflow),
    isCooledByCharge: isCooledByCharge(engine),
    hasHotLiquid:
      mode === 'nist-efficiency' && liquidLine <= HOT_GAS && liquidLine >= usualCondensing(engine) + HOT_LIQUID,
    isStarvedMiniSplit: isStarvedMiniSplit(engine),
    degrees: { superheat, subcooling },
    above: {
      condenser: inCooling(condenserHeat(engine)),
      liquid: inCooling(liquidHeat(engine)),
      coil: inCooling(coil - readingOrNaN(targets.temperature_saturation_evaporator)),
      superheat: inCooling(superheat - readingOrNaN(targets.superheat)),
      subcooling: inCooling(excessSubcooling(engine)),
    },
    condenserAboveAir: condensing - readingOrNaN(data.temperature_outdoor_dry_bulb),
    liquidAboveCondenser: liquidLine - condensing,
  };
}
