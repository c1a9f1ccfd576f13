import { storeStripReadings } from '../../../providers/engine/equipment/active-system';
import { keepPower } from '../../../providers/engine/equipment/electrical-settings';
import { isEntered, isSet } from '../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { Data } from '../../../providers/engine/state/families';
import type { DataKey, Reading } from '../../../providers/engine/state/keys';
import { wiringOf, type ElectricalLine, type Section } from './electrical-lines';
import { GUIDED_SOURCE } from './guided-capture';
import { POWER_SOURCE, type PowerCapture } from './power-capture';

/** What the thermostat vendor's sensors supply. */
const SENSORS = 'DozidadUzede';
/** The step of the fan's first current. */
const FAN_CURRENT = 10;

type Engine = Parameters<typeof wiringOf>[0] & Pick<RAVAzedavo, 'data' | 'source'>;

/** One reading as its row shows it. */
export interface ShownReading {
  value: Reading;
  /** What an entry writes; without a key there is nothing to type. */
  entry?: DataKey;
  /** The names of the instruments that the row shows. */
  sources: string;
}

const named = (...sources: (string | false | undefined)[]): string => sources.filter(Boolean).join(', ');

/**
 * The key that a line is measured under; none until a way of measuring is chosen, or where that is the power itself.
 */
export function measuredKey({ side, toLine, toGround }: ElectricalLine, engine: Engine): DataKey | undefined {
  const { captureType } = wiringOf(engine, side);
  if (captureType === 'Phase to Phase') return toLine;
  return captureType === 'Phase to Ground' ? toGround : undefined;
}

/** A line's voltage or current. The first line can't be typed while a reading between the lines is supplied. */
export function lineReading(line: ElectricalLine, engine: Engine, isViewing: boolean): ShownReading {
  const { data, source } = engine;
  const key = measuredKey(line, engine);
  const isLocked = line.line === 1 && isSet(source[line.toLine]);
  // While somebody else's measurements are watched, the first line shows even before a way of measuring is chosen.
  const shown = isLocked || (isViewing && line.line === 1 && !key) ? line.toLine : key;
  return {
    value: shown && data[shown],
    entry: isLocked || isViewing ? undefined : key,
    sources: named(
      [source[line.toLine], source[line.toGround]].includes(GUIDED_SOURCE) && GUIDED_SOURCE,
      line.line === 1 && source[line.toLine] === SENSORS && SENSORS,
    ),
  };
}

/** Takes what was typed. */
export function writeReading({ side }: Section, engine: RAVAzedavo, key: DataKey, value: Reading): void {
  engine.data[key] = value;
  engine.visit.noteTyped('data', key);
  if (side === 'strip') storeStripReadings(engine);
  if (key === 'power_condenser' || key === 'power_ahu') keepPower(engine, key, engine.globalVars.equipmentOf());
}

/** What a row of the guided capture says of its step. */
export interface ShownStep {
  text: string;
  sources: string;
  isCurrent: boolean;
}

/** The value as it is kept: a number, or that the meter has to come back to zero. */
export function stepReading(line: ElectricalLine, engine: Engine, step: number): ShownStep {
  const { data, source } = engine;
  const key = measuredKey(line, engine);
  const isCurrent = line.step === step;
  const isCaptured = [source[line.toLine], source[line.toGround]].includes(GUIDED_SOURCE);
  // The fan's first current may also come from the sensors: it bears the meter's name only once it is captured.
  const isFanCurrent = line.step === FAN_CURRENT;
  const isSupplied = isFanCurrent && isSet(source[line.toLine]);
  const value = (key && data[key]) ?? (isSupplied ? data[line.toLine] : null);
  return {
    text: Number.isNaN(value) ? '--' : String(value ?? ''),
    sources: named(
      (isCaptured || (isCurrent && !isFanCurrent)) && GUIDED_SOURCE,
      isFanCurrent && source[line.toLine] === SENSORS && SENSORS,
    ),
    isCurrent,
  };
}

export function powerFactorReading({ powerFactor: key }: Section, engine: Engine, isViewing: boolean): ShownReading {
  const source = engine.source[key];
  return {
    value: engine.data[key],
    entry: isViewing || isSet(source) ? undefined : key,
    sources: named(source === SENSORS && SENSORS),
  };
}

/** Whether the iDVM550 has sent anything for this component. It never measures the strip. */
export const isHeard = ({ side }: Section, { power }: PowerCapture): boolean => side !== 'strip' && power !== undefined;

/** A component's power, W: of a finished test, supplied, live from the meter, or typed. */
export function powerReading(
  section: Section,
  engine: Engine,
  meter: PowerCapture,
  { isViewing, saved }: { isViewing: boolean; saved: Data },
): ShownReading {
  const key = section.power;
  const source = engine.source[key];
  const isLive = isHeard(section, meter) && isEntered(meter.power) && !isSet(source);
  const isSaved = isEntered(saved[key]);
  return {
    value: isSaved ? saved[key] : isLive ? meter.power : engine.data[key],
    entry: isViewing || isSaved || isLive || isSet(source) ? undefined : key,
    sources: named(source === 'Testo' && source, (source === POWER_SOURCE || isLive) && POWER_SOURCE),
  };
}

/** What the iDVM550 measures beside the power: live, or as it was captured. */
export function meterReadings(
  section: Section,
  { data, source }: Engine,
  meter: PowerCapture,
): { label: string; kind: '1' | '2'; value: Reading }[] {
  if (section.side === 'strip' || !(source[section.power] === POWER_SOURCE || isHeard(section, meter))) return [];
  const stored = (key: DataKey, live: Reading, decidedBy = key): Reading =>
    isSet(source[decidedBy]) ? data[key] : live;
  const factorDecidedBy = section.side === 'condenser' ? section.power : section.powerFactor;
  return [
    { label: 'Voltage', kind: '1', value: stored(section.voltage, meter.voltage) },
    { label: 'Amperage', kind: '2', value: stored(section.amperage, meter.amperage) },
    { label: 'Power Factor', kind: '2', value: stored(section.powerFactor, meter.power_factor, factorDecidedBy) },
  ];
}
