import { isEntered } from './presence';
import type { EquipmentRecord } from '../../global-vars/records';
import type { UnitSettings } from '../../global-vars/unit-settings';

const POUNDS_PER_TON = 3;
const OUNCES_PER_POUND = 16;
const POUNDS_PER_KILOGRAM = 2.2046226218;

/** Products such as 0.05 × 5.5 end a hair below the half that they mean. */
const withoutDrift = (value: number): number => Number(value.toFixed(6));

/** A scale shows half ounces; less than that nobody can weigh. */
const leastOunces = (ounces: number): number => Math.max(Math.round(withoutDrift(ounces * 2)) / 2, 0.5);

/** Tenths of a pound, halves up, as pounds and ounces. */
function poundsAndOunces(weight: number): string {
  const tenths = Math.round(withoutDrift(weight * 10));
  if (!tenths) return `${leastOunces(weight * OUNCES_PER_POUND)}oz`;
  const pounds = Math.floor(tenths / 10);
  const ounces = withoutDrift(((tenths % 10) / 10) * OUNCES_PER_POUND);
  return pounds > 0 ? `${pounds}lbs, ${ounces}oz` : `${ounces}oz`;
}

/** The charge on the nameplate, lb. */
export function nameplateCharge(equipment: EquipmentRecord | undefined): number | undefined {
  const pounds = equipment?.lbsFactoryCharge;
  const ounces = equipment?.ouncesFactoryCharge;
  if (!isSetNumber(pounds) && !isSetNumber(ounces)) return undefined;
  const charge = Number(pounds ?? 0) + Number(ounces ?? 0) / OUNCES_PER_POUND;
  // The system's form keeps whatever was typed.
  return Number.isFinite(charge) ? charge : undefined;
}

/** The text for a part of the system's charge: of its nameplate, else of what its size usually needs. */
export function chargeAmount(
  equipment: EquipmentRecord | undefined,
  percent: number,
  unit: UnitSettings['weight_units'] = 'lbs',
): string {
  const { tonnage_nominal: tons, ouncesFactoryCharge: ounces, lbsFactoryCharge: pounds } = equipment ?? {};
  const charge = nameplateCharge(equipment) ?? (isEntered(tons) ? POUNDS_PER_TON * Number(tons) : undefined);
  if (charge === undefined) return '';
  const weight = (charge * percent) / 100;
  if (unit === 'kg') return `${Math.max(weight / POUNDS_PER_KILOGRAM, 0.01).toFixed(2)}kg`;
  if (unit === 'oz') return `${leastOunces(weight * OUNCES_PER_POUND)}oz`;
  if (!isSetNumber(pounds) && isSetNumber(ounces)) {
    const whole = Math.round(withoutDrift(weight * OUNCES_PER_POUND));
    return `${whole || leastOunces(weight * OUNCES_PER_POUND)}oz`;
  }
  return poundsAndOunces(weight);
}

const isSetNumber = (value: unknown): value is number | string =>
  (typeof value === 'number' || typeof value === 'string') && isEntered(value);
