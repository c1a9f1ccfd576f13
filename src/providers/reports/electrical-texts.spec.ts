import { expect, it } from 'vitest';
import { powerFactorOf } from './electrical-texts';

it.each([
  ['ECM', { power_factor_ahu: 0.65 }, null],
  ['Three Phase', { power_factor_ahu: 0.82 }, null],
  [null, { power_factor_ahu: 0.95 }, null],
  ['ECM', { power_factor_ahu: 0.65, power_ahu: 400 }, 0.65],
  ['ECM', { power_factor_ahu: 0.8 }, 0.8],
])("a power factor that only comes with the fan's motor is none: %s, %o", (blower_motor_type, data, printed) => {
  expect(powerFactorOf({ data, blower_motor_type }, '_ahu')).toBe(printed);
});
