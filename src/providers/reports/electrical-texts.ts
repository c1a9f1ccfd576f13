import { usualPowerFactor } from '../engine/pass/power';
import { hasReading, isEntered, isSet, type Loose } from '../engine/formulas/presence';
import { fixedDecimals } from '../engine/units/number-text';
import { NO_VALUE } from '../engine/units/prettify-data';
import { USUAL_POWER_FACTOR } from '../engine/state/cooling-defaults';
import type { DataKey } from '../engine/state/keys';
import type { SavedTest } from './report-records';

export type ElectricalSide = '' | '_ahu';
type Leg = 1 | 2 | 3;

const captureTypeOf = (test: SavedTest, side: ElectricalSide): string | null | undefined =>
  side ? test.electrical_capture_type_ahu : test.electrical_capture_type;

/** Whether the power of a side was captured as such. Else it follows from volts and amperes, and is empty in place of 0. */
export const isPowerCaptured = (test: SavedTest, side: ElectricalSide): boolean =>
  captureTypeOf(test, side) === 'Power';

/** The power factor, where somebody has measured or entered it or the power was worked out with it. */
export function powerFactorOf({ data = {}, source = {}, ...test }: SavedTest, side: ElectricalSide): Loose {
  const value = data[`power_factor${side}`];
  const isWorkedWith = !isPowerCaptured(test, side) && isEntered(data[side ? 'power_ahu' : 'power_condenser']);
  const { blower_motor_type } = test;
  const isUsual = [USUAL_POWER_FACTOR, usualPowerFactor({ blower_motor_type }, side)].includes(Number(value));
  return isUsual && !isWorkedWith && !isSet(source[`power_factor${side}`]) ? null : value;
}

/** Volts and amperes of one side of a system; the keys are those of the first of each. */
export interface ElectricalTexts {
  voltage?: string;
  voltageKey: DataKey;
  amperage?: string;
  amperageKey: DataKey;
}

const LOW = [115, 120];
const HIGH = [208, 230, 240, 460, 480];

const joined = (values: Loose[]): string =>
  values.map((value) => (hasReading(value) ? fixedDecimals(Number(value), 1) : NO_VALUE)).join(' / ');

/**
 * Which readings say what a side draws, by its phases and nominal voltage: the first that are complete, else volts and
 * amperes as far as they are there. Of a side whose power was captured as such, the receipt names neither.
 */
export function electricalTexts(test: SavedTest, side: ElectricalSide, withPower: boolean): ElectricalTexts {
  const data = test.data ?? {};
  const keys = (what: 'voltage' | 'amperage', legs: Leg[], toGround: boolean): DataKey[] =>
    legs.map((leg) => `${what}_l${leg}${side}${toGround ? '_ph_to_gnd' : ''}` as const);
  const none: ElectricalTexts = { voltageKey: `voltage_l1${side}`, amperageKey: `amperage_l1${side}` };
  const read = (keys: DataKey[]): Loose[] => keys.map((key) => data[key]);

  if (isPowerCaptured(test, side)) {
    const one = (key: DataKey): string | undefined =>
      withPower && hasReading(data[key]) ? joined([data[key]]) : undefined;
    return { ...none, voltage: one(none.voltageKey), amperage: one(none.amperageKey) };
  }

  const phase = side ? test.phase_ahu : test.phase;
  const nominal = Number(side ? test.voltage_nominal_ahu : test.voltage_nominal);
  const attempts: { legs: Leg[]; toGround: boolean }[] =
    phase === 'Three'
      ? [{ legs: [1, 2, 3], toGround: false }]
      : phase !== 'Single' || ![...LOW, ...HIGH].includes(nominal)
        ? []
        : [
            { legs: [1], toGround: false },
            { legs: LOW.includes(nominal) ? [1] : [1, 2], toGround: true },
          ];
  const ways = attempts.map(({ legs, toGround }) => ({
    voltage: keys('voltage', legs, toGround),
    amperage: keys('amperage', legs, toGround),
  }));
  const valuesOf = ({ voltage, amperage }: (typeof ways)[number]): Loose[] => read([...voltage, ...amperage]);
  // What was measured in the chosen way comes first, unless a current flows between the phases.
  const isToGround = captureTypeOf(test, side) === 'Phase to Ground';
  if (isToGround && ways.findIndex((way) => valuesOf(way).every(isEntered)) !== 0) ways.reverse();
  const complete = ways.find((way) => valuesOf(way).every(hasReading));
  const taken = (what: 'voltage' | 'amperage'): DataKey[] | undefined =>
    (complete ?? ways.find((way) => read(way[what]).some(hasReading)))?.[what];
  const [volts, amperes] = [taken('voltage'), taken('amperage')];
  return {
    voltage: volts && joined(read(volts)),
    voltageKey: volts?.[0] ?? none.voltageKey,
    amperage: amperes && joined(read(amperes)),
    amperageKey: amperes?.[0] ?? none.amperageKey,
  };
}
