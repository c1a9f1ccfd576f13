import type { EquipmentRecord } from '../../global-vars/records';
import { initialTargets } from '../state/target-defaults';
import { nonZero, type Amount } from '../formulas/amounts';

/** From where to where a reading is good; the ideal is the middle, unless it is given. */
export type Zone = readonly [from: number, to: number, ideal?: number];

/** %, as the kinds of appliances are named: what condenses, what does not, and old ones. */
const USUAL_EFFICIENCIES = [90, 80, 70] as const;
type Efficiency = (typeof USUAL_EFFICIENCIES)[number];
/** How the flue gases get out. */
type Venting = 'condensing' | 'inducer' | 'chimney';
export type Fuel = 'Natural Gas' | 'Propane' | 'Oil';

export interface Appliance {
  /** These two are undefined until the record names the kind of appliance. */
  usualEfficiency: Efficiency | undefined;
  venting: Venting | undefined;
  fuel: Fuel;
  isBoiler: boolean;
  /** What its rating plate says. */
  plate: EquipmentRecord;
}

function ventingOf(efficiency: Efficiency, fuel: Fuel, isBoiler: boolean): Venting {
  if (efficiency === 90) return 'condensing';
  // Only gas furnaces have an inducer. Boilers and oil burners need the draft of their chimney.
  return efficiency === 80 && !isBoiler && fuel !== 'Oil' ? 'inducer' : 'chimney';
}

export function applianceOf(plate: EquipmentRecord): Appliance {
  const type = plate.heat_type ?? '';
  const usualEfficiency = USUAL_EFFICIENCIES.find((efficiency) => type.startsWith(`${efficiency}+`));
  const fuel = plate.fuel_type === 'Propane' || plate.fuel_type === 'Oil' ? plate.fuel_type : 'Natural Gas';
  const isBoiler = type.endsWith('Boiler');
  const venting = usualEfficiency && ventingOf(usualEfficiency, fuel, isBoiler);
  return { usualEfficiency, venting, fuel, isBoiler, plate };
}

/**
 * ppm. ANSI Z21.47 and Z21.13 allow a new gas furnace or boiler 400, free of air; in the field a burner above 100 needs
 * service (BPI, Technical Standards for the Building Analyst, action levels).
 */
export const CARBON_MONOXIDE: Zone = [0, 100, 0];

/** ppm, in the room: what outdoor air may hold for eight hours (40 CFR 50.8). */
export const ROOM_CARBON_MONOXIDE: Zone = [0, 9, 0];

/** °F. Sealed appliances burn outdoor air, others that of the room, the cellar or the attic. */
export const COMBUSTION_AIR: Zone = [-40, 110, 60];

/** % of oxygen in air. */
const AIR = 20.9;
/** The carbon dioxide of a flame without excess air, % of dry flue gas: ASHRAE Handbook, Fundamentals, "Combustion". */
export const MOST_CARBON_DIOXIDE: Record<Fuel, number> = { 'Natural Gas': 11.8, Propane: 13.7, Oil: 15.4 };

/**
 * %. Gas burners take a quarter more air than they need, or up to nearly twice as much, those with a draft hood or an
 * inducer the most; oil burners are set to 10 to 13% of carbon dioxide, as their makers ask.
 */
export function oxygenZone({ fuel, venting }: Appliance, upTo?: number): Zone {
  if (fuel === 'Oil') return [3, upTo ?? 7.3];
  return [4.2, upTo ?? (venting === 'condensing' ? 9 : 10)];
}

/** %, from the oxygen: the less of it is left in the flue gas, the more carbon dioxide there is. */
export function carbonDioxideZone(appliance: Appliance, upTo?: number): Zone {
  const [least, most] = oxygenZone(appliance, upTo);
  const at = (oxygen: number): number => (MOST_CARBON_DIOXIDE[appliance.fuel] * (AIR - oxygen)) / AIR;
  return [at(most), at(least)];
}

/**
 * %, from the oxygen. Dry flue gas lacks the burnt hydrogen: analyzers show up to a tenth less than oxygen suggests.
 */
export function excessAirZone(appliance: Appliance, upTo?: number): Zone {
  const [least, most] = oxygenZone(appliance, upTo);
  const at = (oxygen: number): number => (100 * oxygen) / (AIR - oxygen);
  return [0.9 * at(least), at(most)];
}

/** % of oxygen. With more, the probe sits where it draws in air, whatever the fire. */
const MOST_AT_LOW_FIRE = 15;

/** The zone of a reading that tells how much air the flame gets. At low fire, more than usual has no verdict. */
export function lowFireZone(
  appliance: Appliance,
  zoneOf: (appliance: Appliance, upTo?: number) => Zone,
  reading: Amount = NaN,
): Zone | undefined {
  const holds = ([from, to]: Zone): boolean => reading >= from && reading <= to;
  const usual = zoneOf(appliance);
  return holds(zoneOf(appliance, MOST_AT_LOW_FIRE)) && !holds(usual) ? undefined : usual;
}

/**
 * ppm, as the sensor reads it beside that much oxygen, %. More air than any sound appliance takes thins the gas, and so
 * less of it is allowed.
 */
export function thinnedMonoxideZone(appliance: Appliance, oxygen: Amount = 0): Zone {
  const [, most] = oxygenZone(appliance);
  const [from, to, ideal] = CARBON_MONOXIDE;
  const share = Math.min((AIR - oxygen) / (AIR - most), 1);
  return [from, Math.max(to * share, ROOM_CARBON_MONOXIDE[1]), ideal];
}

/**
 * °F. What does not condense keeps its flue 140 °F above the dew point of 135 °F (ANSI Z21.47, vent category I), and no
 * hotter than its vent may get: 470 °F in type B (UL 441), 570 °F in type L for oil and ahead of a draft hood (UL 641).
 * Condensing appliances vent through plastic: 149 °F in PVC, 194 °F in the CPVC of boilers (ULC S636).
 */
export function stackZone({ usualEfficiency, venting, fuel, isBoiler }: Appliance): Zone | undefined {
  if (venting === 'condensing') return [70, isBoiler ? 194 : 149, 100];
  return venting && [275, usualEfficiency === 80 && fuel !== 'Oil' ? 470 : 570, 360];
}

/** %. A sound condensing appliance comes down to this while its return is too warm for the flue gas to condense. */
const WITHOUT_CONDENSING = 85;
/** Gross over net heat of combustion: the net one leaves out the heat of the steam (ASHRAE Handbook, "Combustion"). */
const GROSS_PER_NET: Record<Fuel, number> = { 'Natural Gas': 1.11, Propane: 1.085, Oil: 1.065 };

/**
 * %. The rating counts the losses of starts and pauses (10 CFR 430, subpart B, appendix N), so that a steady flame does
 * better; five points are left to the analyzer and its idea of the fuel. The net efficiency is never below the gross.
 */
export function efficiencyZone(
  { usualEfficiency, venting, fuel, plate }: Appliance,
  of: 'gross' | 'net',
): Zone | undefined {
  const rated = nonZero(plate.gas_efficiency_rated) ?? usualEfficiency;
  const factor = of === 'net' ? GROSS_PER_NET[fuel] : 1;
  if (rated === undefined) return undefined;
  const least = venting === 'condensing' ? Math.min(rated - 5, WITHOUT_CONDENSING) : rated - 5;
  return [least, 100 * factor, rated * factor];
}

/**
 * inH2O. Plates name the range; else it ends at what appliances are tested with, 10.5 or 13 for propane (ANSI Z21.47),
 * and starts at what makers ask for.
 */
export function supplyZone({ fuel, plate }: Appliance): Zone | undefined {
  if (fuel === 'Oil') return undefined;
  const [least, usual, most] = fuel === 'Propane' ? [10, 11, 13] : [5, 7, 10.5];
  const from = nonZero(plate.gas_supply_pressure_min) ?? least;
  const to = nonZero(plate.gas_supply_pressure_max) ?? most;
  return from < to ? [from, to, Math.min(Math.max(usual, from), to)] : undefined;
}

/** inH2O: the usual manifold pressure of gas valves. */
const MANIFOLD: Record<Exclude<Fuel, 'Oil'>, number> = { 'Natural Gas': 3.5, Propane: 10 };

/**
 * inH2O: the manifold pressure that the plate asks for, or else the usual one. Oil has none, nor has a condensing boiler
 * whose plate names none: its valve follows the fan, and the pressure behind it is near zero.
 */
export function ratedManifold({ venting, fuel, isBoiler, plate }: Appliance): Amount {
  if (fuel === 'Oil') return undefined;
  const rated = nonZero(plate.gas_manifold_pressure);
  if (rated !== undefined && rated > 0) return rated;
  return isBoiler && venting === 'condensing' ? undefined : MANIFOLD[fuel];
}

/** 3.2 to 3.8 inH2O at 3.5: the input then changes by 4%, since it follows the root of the pressure. */
export const aroundManifold = (pressure: number): Zone => [pressure * (1 - 0.3 / 3.5), pressure * (1 + 0.3 / 3.5)];

/**
 * inH2O: how far a gas valve may be adjusted; beyond it the orifice has to be changed. Some plates ask for another
 * pressure than the usual ones.
 */
export function adjustableManifold(plate: EquipmentRecord): Zone {
  const rated = ratedManifold(applianceOf(plate)) ?? MANIFOLD['Natural Gas'];
  return rated >= 3.2 && rated <= 3.8 ? [3.2, 3.8] : aroundManifold(rated);
}

export type ManifoldPlace = 'under' | 'within' | 'over';

/** How a manifold pressure, inH2O, lies to what the gas valve may be adjusted to. */
export function manifoldPlace(plate: EquipmentRecord, pressure: number): ManifoldPlace {
  const [least, most] = adjustableManifold(plate);
  if (pressure > most) return 'over';
  return pressure < least ? 'under' : 'within';
}

/**
 * Whether the valve can't be adjusted to the target of a clocked meter, inH2O: it was clocked with a slip, or the orifice
 * is wrong. Nobody should be told to set that pressure.
 */
export const isOutOfReach = (target: Amount, plate: EquipmentRecord = {}): boolean =>
  target !== undefined && manifoldPlace(plate, target) !== 'within';

/** °F. The plate's range; else that of nearly all plates. A boiler heats water. */
export function riseZone({ isBoiler, plate }: Appliance): Zone | undefined {
  if (isBoiler) return undefined;
  const from = nonZero(plate.gas_temperature_rise_rated_min);
  const to = nonZero(plate.gas_temperature_rise_rated_max);
  return from === undefined || to === undefined || from >= to ? [30, 70] : [from, to];
}

/** °F. Colder return air lets the flue gas condense in the heat exchanger, as makers warn. */
export const RETURN_AIR: Zone = [50, 80];

const PASCAL_PER_INH2O = 248.84;

/**
 * Pa, by the outdoor air in °F: the least draft of a chimney (BPI, Technical Standards for the Heating Professional).
 */
function leastDraft(outdoorAir: Amount): number {
  if (outdoorAir === undefined || outdoorAir > 90) return -0.5;
  return outdoorAir < 10 ? -2.5 : outdoorAir / 40 - 2.75;
}

/**
 * inH2O. A chimney of 20 ft draws up to 0.1 in winter (ASHRAE Handbook, HVAC Systems and Equipment, "Chimney, Vent, and
 * Fireplace Systems"). Behind an inducer there must only be no overpressure (ANSI Z21.47, vent category I); plastic
 * vents are under pressure.
 */
export function draftZone({ venting }: Appliance, outdoorAir: Amount): Zone | undefined {
  if (venting === undefined || venting === 'condensing') return undefined;
  return [-0.1, venting === 'chimney' ? leastDraft(outdoorAir) / PASCAL_PER_INH2O : 0];
}

/**
 * inH2O. The inducer has to hold the pressure switch closed, whose setting the plate names; it can't pull too hard.
 * Analyzers show its suction without a sign.
 */
export function inducedDraftZone(switchSetting: Amount, reading: Amount): Zone | undefined {
  if (switchSetting === undefined) return undefined;
  const [least, most] = [Math.abs(switchSetting), 5];
  return Number(reading) < 0 ? [-most, -least, -least] : [least, most, least];
}

/** Pa: how far fans may lower the pressure of the appliance's room (BPI, depressurization limits). */
const LOWEST_ROOM_PRESSURE: Record<Venting, number> = { chimney: -5, inducer: -15, condensing: -50 };
export const roomPressureZone = ({ venting }: Appliance): Zone | undefined =>
  venting && [LOWEST_ROOM_PRESSURE[venting], 5, 0];

/**
 * The share of its plate's input that a burner needs at an elevation in feet. Above 2000 ft burners are set 4% lower for
 * each 1000 ft of height (NFPA 54), unless their maker says otherwise.
 */
export function leastShare(elevation: Amount = 0): number {
  const thousandFeet = elevation / 1000;
  return thousandFeet > 2 ? 1 - 0.04 * thousandFeet : 1;
}

/** Btu/h: the plate's input within 5%, as makers ask, and less in thin air. */
export const inputZone = (rated: Amount, elevation: Amount): Zone | undefined =>
  rated === undefined ? undefined : [rated * leastShare(elevation) * 0.95, rated * 1.05, rated];

const ABOVE_RATED = Number(initialTargets().pressure_static_total_external_ideal_high);

/** inH2O. Above the rating as much as in cooling, with the same fan and ducts; most furnaces are rated for 0.5. */
export function staticPressureZone({ isBoiler, plate }: Appliance): Zone | undefined {
  const rated = nonZero(plate.pressure_static_total_external_rated) ?? 0.5;
  return isBoiler ? undefined : [0, rated + ABOVE_RATED, rated];
}
