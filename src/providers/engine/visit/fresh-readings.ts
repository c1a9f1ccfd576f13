import { heldByProject, NOTED_SITE } from '../../global-vars/quick-tests/quick-tests';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { NAMEPLATES, STAGING } from '../../global-vars/records';
import { hasReading } from '../formulas/presence';
import { followStaticPressures } from '../pass/static-pressures';
import { FIRING_STAGES } from '../state/heating-keys';
import { ownSystem } from '../equipment/running-demo';
import { clockedMeter, takeClocked } from '../state/clocked-meter';
import { initialData } from '../state/cooling-defaults';
import type { HeldReadings, Values } from '../state/held-readings';
import { initialHeatingData } from '../state/heating-defaults';
import type { Targets } from '../state/families';
import { captureMark, circuitKey, type Reading } from '../state/keys';
import type { Sender } from '../state/live-readings';
import { initialHeatingTargets, initialTargets } from '../state/target-defaults';
import { PLAIN_TARGET_KEYS } from '../state/target-keys';
import { namesOfLines, OF_FORMS, OF_PROJECT, textOf } from './ages';
import { quickCustomer, servedNow } from './served-now';
import type { RecordsState } from '../saved-tests/records-state';

/* What the quick tests hold, which of it is still fresh, and how the rest leaves the gauges. */

type Family = 'data' | 'data_heating';

export const AIR_STREAMS = ['entering', 'leaving'] as const;

export const changedSince = (now: object = {}, before: object = {}): object =>
  Object.fromEntries(Object.entries(now).filter(([key, value]) => textOf(value) !== textOf((before as Values)[key])));

/** What was worked out from other readings is as old as they are, though it may appear later. */
const of = (family: string, values: Values = {}, source: Values = {}): Values =>
  Object.fromEntries(
    Object.entries(values)
      .filter(([key]) => !key.endsWith('_captured') && source[key] !== 'Calculated')
      .map(([key, value]) => [`${family}.${key}`, value]),
  );

/** The targets that the technician has entered, without those that the engine works out or fills in. */
function enteredTargets(targets: Targets = {}): object {
  const keys = [...PLAIN_TARGET_KEYS, 'pressure_static_total_external', 'temperature_difference_evaporator'] as const;
  const entered = keys.filter((key) => key !== 'superheat_fixed' && (targets[key] ?? '') !== '');
  const values = Object.fromEntries(entered.map((key) => [key, targets[key]]));
  const usual = { ...initialTargets(), head_pressure_controls: 'None' };
  return changedSince(changedSince(values, usual), defaultEquipment().targets);
}

/** All that the quick tests hold, under the names by which `Ages` notes when it was entered. */
export function heldValues(engine: RecordsState, readings?: HeldReadings): Values {
  const { datalog, datalog_heating, diagnostics, globalVars, savedTest } = engine;
  // The first two are written by the engine, and not by the technician.
  const { active_airflow_nominal: _airflow, active_refrigerant: _refrigerant, targets, ...own } = ownSystem(engine);
  const system = { ...changedSince(own, defaultEquipment()), ...enteredTargets(targets) };
  const customer = servedNow(engine);
  const trend = [datalog, datalog_heating].flatMap(({ time_start, time_elapsed }) =>
    time_elapsed.length ? [time_start, time_elapsed.at(-1)] : [],
  );
  const answers = { ...readings?.forms?.energystar, ...readings?.forms?.title24 };
  return {
    ...of('data', readings?.data, readings?.source),
    ...of('data_heating', readings?.data_heating, readings?.source_heating),
    // Must stand before `system`: `Ages.note` needs the system as it was before this nameplate.
    nameplate: NAMEPLATES.some((field) => own[field]) ? NAMEPLATES.map((field) => own[field]) : undefined,
    // As pairs, since a record with a name would be compared by its name alone.
    system: Object.keys(system).length ? Object.entries(system) : undefined,
    forms: readings?.forms,
    ...Object.fromEntries(Object.entries(answers).map(([field, value]) => [OF_FORMS + field, value])),
    clocking: readings?.clocking,
    trend: trend.length ? trend : undefined,
    dismissed: diagnostics.multi_point_analysis_cleared,
    // With the last test, since each new one shows that this customer is still served.
    customer: customer && [customer, savedTest?.test_id],
    found: globalVars.siteOf(STAGING)?.googleAddress ? true : undefined,
    entering: NOTED_SITE in globalVars.sites ? true : undefined,
    // Its age tells since when this customer has a name. While a form is open, the name may be empty for a moment.
    named: quickCustomer(engine) || NOTED_SITE in globalVars.sites ? true : undefined,
    ...Object.fromEntries(heldByProject(globalVars).map(([field, value]) => [OF_PROJECT + field, value])),
    ...Object.fromEntries(namesOfLines(globalVars.projects[STAGING]?.notes).map((line) => [line, true])),
  };
}

/** The part of the readings that is still fresh. */
export function freshReadings(held: HeldReadings, isFresh: (name: string) => boolean): HeldReadings {
  const pick = (values: Values, family: string): Values =>
    Object.fromEntries(Object.entries(values).filter(([key]) => isFresh(`${family}.${key.replace(/_captured$/, '')}`)));
  const { clocked, clocking, forms, grills, ...others } = held;
  const [data, data_heating] = [pick(held.data, 'data'), pick(held.data_heating, 'data_heating')];
  return {
    ...others,
    data,
    data_heating,
    source: pick(held.source, 'data'),
    source_heating: pick(held.source_heating, 'data_heating'),
    grills: 'airflow' in data ? grills : [],
    ...('gas_input' in data_heating && clocked && { clocked }),
    ...(isFresh('clocking') && clocking && { clocking }),
    ...(isFresh('forms') && forms && { forms }),
  };
}

/** A test without gauges must not use pressures that were typed for another test. */
export function dropTypedPressures({ data, senders, source }: RecordsState): void {
  for (const side of ['evaporator', 'condenser'] as const)
    for (const circuit of ['', 2, 3, 4] as const) {
      const key = circuitKey(`pressure_${side}`, circuit);
      data[captureMark(key)] = undefined;
      if (senders.cooling.has(key)) continue;
      data[key] = undefined;
      source[key] = undefined;
    }
}

/** Takes typed and captured readings off the gauges: all, or those of which `isGone` is true. Live ones go on. */
export function dropHeld(
  engine: RecordsState,
  held: Pick<HeldReadings, Family>,
  isGone: (family: Family, key: string) => boolean = () => true,
): void {
  const { senders, source, source_heating } = engine;
  const initial = { data: initialData(), data_heating: initialHeatingData() };
  const sides = [
    ['data', source, senders.cooling] as const,
    ['data_heating', source_heating, senders.heating] as const,
  ];
  for (const [family, source, sent] of sides) {
    const [values, labels, before]: Values[] = [engine[family], source, initial[family]];
    const names = Object.keys(held[family]).filter((name) => !name.endsWith('_captured') && isGone(family, name));
    // The gas input follows from the clocked one, and goes with it. A live manifold pressure may make it look newer.
    if (names.includes('gas_input_before')) names.push('gas_input', 'gas_input_low_fire');
    for (const key of names) {
      values[captureMark(key)] = undefined;
      const { label, outlasts } = (sent as ReadonlyMap<string, Sender>).get(key) ?? {};
      if (label && label === labels[key] && !outlasts) continue;
      // A static pressure that follows from two others stays as long as they do.
      if (labels[key] === 'Calculated') continue;
      values[key] = before[key];
      labels[key] = undefined;
      if (key === 'airflow') engine.grills = [{ airflow: undefined, grillToFill: false }];
      if (key === 'gas_input')
        takeClocked(engine, clockedMeter({ gas_clock_time: 0, targets_heating: initialHeatingTargets() }));
    }
    // A furnace's temperature rise is gone, too, if only one of its two temperatures is left.
    for (const key of names.filter((name) => /^temperature_(supply|return)/.test(name))) {
      const rise = key.replace(/supply|return/, 'rise');
      const other = key.replace(/supply|return/, (end) => (end === 'supply' ? 'return' : 'supply'));
      if (hasReading(values[other] as Reading) && !values[captureMark(rise)]) values[rise] = undefined;
    }
  }
  dropDerived(engine);
}

/** Empties what was worked out from a reading that is gone, so that it can be typed. */
export function dropDerived({ data, data_heating, source, source_heating }: RecordsState): void {
  followStaticPressures(data, source);
  for (const stage of FIRING_STAGES) followStaticPressures(data_heating, source_heating, stage);
  const { calculated = {} } = data;
  for (const stream of AIR_STREAMS) {
    const dryBulb = `temperature_${stream}_dry_bulb` as const;
    const humidity = `relative_humidity_${stream}` as const;
    const wetBulb = `temperature_${stream}_wet_bulb` as const;
    const isLost = (key: typeof humidity | typeof wetBulb): boolean =>
      key === humidity ? !hasReading(data[wetBulb]) : !hasReading(data[dryBulb]) || !hasReading(data[humidity]);
    for (const key of [wetBulb, humidity] as const) {
      if (!calculated[key] || !isLost(key)) continue;
      data[key] = undefined;
      calculated[key] = false;
    }
  }
}
