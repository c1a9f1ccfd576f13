import { isEntered } from '../calculations/presence';
import type { EquipmentRecord } from '../../global-vars/records';

const POUNDS_PER_TON = 3;
const OUNCES_PER_POUND = 16;

/** Products such as 0.05 × 5.5 end a hair below the half that they mean. */
const withoutDrift = (value: number): number => Number(value.toFixed(6));

/** Tenths of a pound, halves up, as pounds and ounces. */
function poundsAndOunces(weight: number): string {
  const tenths = Math.round(withoutDrift(weight * 10));
  const pounds = Math.floor(tenths / 10);
  const ounces = withoutDrift(((tenths % 10) / 10) * OUNCES_PER_POUND);
  return pounds > 0 ? `${pounds}lbs, ${ounces}oz` : `${ounces}oz`;
}

/** The charge on the nameplate, lb. */
export function nameplateCharge(equipment: EquipmentRecord | undefined): number | undefined {
  const pounds = equipment?.lbsFactoryCharge;
  const ounces = equipment?.ouncesFactoryCharge;
  if (!isSetNumber(pounds) && !isSetNumber(ounces)) return undefined;
  return Number(pounds ?? 0) + Number(ounces ?? 0) / OUNCES_PER_POUND;
}

/** The text for a part of the system's charge: of its nameplate, else of what its size usually needs. */
export function chargeAmount(equipment: EquipmentRecord | undefined, percent: number): string {
  const pounds = equipment?.lbsFactoryCharge;
  const ounces = equipment?.ouncesFactoryCharge;
  const tons = equipment?.tonnage_nominal;
  const part = percent / 100;
  if (isSetNumber(pounds)) return poundsAndOunces((nameplateCharge(equipment) ?? 0) * part);
  if (isSetNumber(ounces)) return `${Math.round(withoutDrift(Number(ounces) * part))}oz`;
  return isEntered(tons) ? poundsAndOunces(POUNDS_PER_TON * Number(tons) * part) : '';
}

const isSetNumber = (value: unknown): value is number | string =>
  (typeof value === 'number' || typeof value === 'string') && isEntered(value);
