import { usualPowerFactor } from '../engine/pass/power';
import { isEntered, isSet, type Loose } from '../engine/formulas/presence';
import { fixedDecimals } from '../engine/units/number-text';
import { USUAL_POWER_FACTOR } from '../engine/state/cooling-defaults';
import type { DataKey } from '../engine/state/keys';
import type { SavedTest } from './report-records';

export type ElectricalSide = '' | '_ahu';
type Leg = 1 | 2 | 3;

/** The power factor, where somebody has measured or entered it or the power was worked out with it. */
export function powerFactorOf({ data = {}, source = {}, ...test }: SavedTest, side: ElectricalSide): Loose {
  const value = data[`power_factor${side}`];
  const captureType = side ? test.electrical_capture_type_ahu : test.electrical_capture_type;
  const isWorkedWith = captureType !== 'Power' && isEntered(data[side ? 'power_ahu' : 'power_condenser']);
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

const joined = (values: Loose[]): string => values.map((value) => fixedDecimals(Number(value), 1)).join(' / ');

/**
 * Which readings say what a side draws, by its phases and nominal voltage. Of a side whose power was captured as such,
 * the report names volts and amperes as far as they are there, the receipt none.
 */
export function electricalTexts(test: SavedTest, side: ElectricalSide, withPower: boolean): ElectricalTexts {
  const data = test.data ?? {};
  const keys = (what: 'voltage' | 'amperage', legs: Leg[], toGround: boolean): DataKey[] =>
    legs.map((leg) => `${what}_l${leg}${side}${toGround ? '_ph_to_gnd' : ''}` as const);
  const none: ElectricalTexts = { voltageKey: `voltage_l1${side}`, amperageKey: `amperage_l1${side}` };
  const read = (keys: DataKey[]): Loose[] => keys.map((key) => data[key]);

  const captureType = side ? test.electrical_capture_type_ahu : test.electrical_capture_type;
  if (captureType === 'Power') {
    const one = (key: DataKey): string | undefined =>
      withPower && isEntered(data[key]) ? joined([data[key]]) : undefined;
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
  for (const { legs, toGround } of attempts) {
    const volts = keys('voltage', legs, toGround);
    const amperes = keys('amperage', legs, toGround);
    if ([...read(volts), ...read(amperes)].every(isEntered))
      return {
        voltage: joined(read(volts)),
        voltageKey: volts[0],
        amperage: joined(read(amperes)),
        amperageKey: amperes[0],
      };
  }
  return none;
}
