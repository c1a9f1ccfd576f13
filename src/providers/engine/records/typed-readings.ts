import { defaultEquipment } from '../../global-vars/record-defaults';
import { bringBack, NOTED_SITE, systemsAt, type RenewedSystem } from '../../global-vars/quick-tests';
import { allFields, isRecord, STAGING, type EquipmentRecord } from '../../global-vars/records';
import { blowerPowerFactor } from '../calculations/electrical-rules';
import { hasReading, type Loose } from '../calculations/presence';
import { ownSystem, readSince } from '../demo/demo-traces';
import { keptCharge, VISIT } from '../state/charge-progress';
import { initialData } from '../state/cooling-defaults';
import type { Data } from '../state/families';
import type { Forms, HeldReadings, Values } from '../state/held-readings';
import { captureMark, CIRCUIT_QUANTITIES, type DataKey } from '../state/keys';
import { becomeResult, type Sender } from '../state/live-readings';
import { recalculate, recalculateHeating } from '../state/recalculate';
import { beginSystem } from '../state/resets';
import { ENTERED_READINGS } from '../state/system-inputs';
import { initialTitle24 } from '../state/title24';
import { isNonInvasive } from '../targets/system-under-test';
import { loadSystem, setActiveDisplay } from './equipment-copy';
import { Ages } from './ages';
import { copyOfSystem } from './copies';
import { changeCustomer, endVisit, noteCustomer, quickCustomer, settleCustomer } from './quick-customer';
import {
  AIR_STREAMS,
  changedSince,
  dropDerived,
  dropTypedPressures,
  freshReadings,
  heldValues,
  manifoldTargets,
} from './quick-readings';
import type { RecordsState } from './records-state';
import { resumeTestHalf } from './test-half';

const STORED = 'typed_readings';

/** The source label of a value that a page has derived from two typed ones. */
const CALCULATED = 'Calculated';

/** What the pages of the cooling side offer entries for, beside the humidity and the wet bulb of its air. */
const COOLING: readonly DataKey[] = [
  ...ENTERED_READINGS,
  ...([2, 3, 4] as const).flatMap((circuit) => CIRCUIT_QUANTITIES.map((quantity): DataKey => `${quantity}${circuit}`)),
  'pressure_static_supply_external',
  'pressure_static_return_external',
  'pressure_static_return_external_location',
  'pressure_static_return_external_location_other',
  'pressure_static_supply_external_location',
  'pressure_static_supply_external_location_other',
  'temperature_mixed_dry_bulb',
  'temperature_mixed2_dry_bulb',
  'temperature_attic_dry_bulb',
];

/** What a checklist asks beside them. */
const TICKS = ['balancing_report_attached', 'room_by_room_airflows_verified', 'oem_test_procedure_used'] as const;

/** From these come results of a test that has ended, which nobody needs to capture, beside live readings. */
const TESTERS: readonly unknown[] = ['Caldrix', 'Testo', 'Bacharach', 'dg-1000', 'iDVM550', 'iDVM-510'];

/** Of a furnace's values, those that come from the weather or from each pass. */
const NOT_OF_FURNACE = /^(elevation|pressure_atmospheric|airflow|gas_output)|_captured$/;

interface Stored extends HeldReadings {
  project: string;
  /** ms */
  time: number;
  /** Since when the quick tests hold each of them, ms. */
  ages?: Record<string, number>;
  /** The quick tests' own system, while a demo has changed its record. */
  system?: EquipmentRecord;
}

const NOTHING: HeldReadings = { data: {}, source: {}, data_heating: {}, source_heating: {}, grills: [] };

const isAnswer = (value: unknown): boolean =>
  value === true || (typeof value === 'string' ? value.trim() !== '' : hasReading(value as Loose));

/** Readings with their marks, and the labels of what has supplied them. */
type Labelled = [data: Values, source: Values];

/** Those that no instrument supplies at the moment, with their marks and labels. */
function heldOf(data: Values, source: Values, senders: ReadonlyMap<string, Sender>, keys: readonly string[]): Labelled {
  const isResult = (key: string): boolean => {
    const sender = senders.get(key);
    const isLive = sender?.label === source[key] && !sender?.isResult;
    return TESTERS.includes(source[key]) && !isLive && Number.isFinite(Number(data[key]));
  };
  const held = keys.filter((key) => {
    const label = source[key];
    return isAnswer(data[key]) && (!label || label === CALCULATED || data[captureMark(key)] || isResult(key));
  });
  const marks = held.map(captureMark).filter((mark) => data[mark]);
  const pick = (values: Values, names: string[]) => Object.fromEntries(names.map((name) => [name, values[name]]));
  return [
    pick(data, [...held, ...marks]),
    pick(
      source,
      held.filter((key) => source[key]),
    ),
  ];
}

/** Each pass works the power out anew from volts and amperes, unless it was measured as such. */
const followsFromLegs = (engine: RecordsState, key: string): boolean =>
  (key === 'power_condenser' && engine.electrical_capture_type !== 'Power') ||
  (key === 'power_ahu' && engine.electrical_capture_type_ahu !== 'Power');

function coolingKeys(engine: RecordsState): string[] {
  const { data } = engine;
  const initial: Data = initialData();
  const air = AIR_STREAMS.map((stream) => {
    const humidity = `relative_humidity_${stream}` as const;
    return data.calculated?.[humidity] ? (`temperature_${stream}_wet_bulb` as const) : humidity;
  });
  const readings = [...COOLING, ...air].filter(
    (key) =>
      data[key] !== initial[key] &&
      (data[captureMark(key)] || !followsFromLegs(engine, key)) &&
      // It comes with the choice of the motor.
      !(key === 'power_factor_ahu' && data[key] === blowerPowerFactor(engine.blower_motor_type)) &&
      // The sum of grills that nobody has measured.
      !(key === 'airflow' && Number(data.airflow) === 0),
  );
  return [...readings, ...TICKS];
}

function furnaceKeys({ data_heating: data, source_heating: source }: RecordsState): string[] {
  const [readings, labels]: Values[] = [data, source];
  /** While a probe supplies one of the temperatures, the rise follows them, unless it is captured. */
  const isLive = (key: string): boolean =>
    key.startsWith('temperature_rise') &&
    !readings[`${key}_captured`] &&
    Boolean(labels[key.replace('rise', 'supply')] || labels[key.replace('rise', 'return')]);
  return Object.keys(data).filter((key) => !NOT_OF_FURNACE.test(key) && !isLive(key));
}

const hasKeys = (record: object): boolean => Object.keys(record).length > 0;

/** Set by the page itself. */
const DATES = /_date$/;

/** A project of these programs keeps its answers in its own records. */
function formsOf({ energystar, globalVars, title24 }: RecordsState): Forms | undefined {
  if (globalVars.projectIsT24() || globalVars.projectOf()?.specialProjectType === 'Energy Star') return undefined;
  const typed = (now: object, before?: object) =>
    Object.fromEntries(Object.entries(changedSince(now, before)).filter(([key]) => !DATES.test(key)));
  const forms = {
    title24: typed(title24.project_information, initialTitle24().project_information),
    energystar: typed(energystar.project_information),
  };
  return Object.values(forms).some(hasKeys) ? forms : undefined;
}

/** What has been read since takes the place of what was held before, with its marks and labels. */
function newest([data, source]: Labelled, [before, ofBefore]: Labelled): Labelled {
  const left = (values: Values): Values =>
    Object.fromEntries(Object.entries(values).filter(([key]) => !(key.replace(/_captured$/, '') in data)));
  return [
    { ...left(before), ...data },
    { ...left(ofBefore), ...source },
  ];
}

/** A demo's readings are nobody's: while it shows, what was held before it counts, and what has been read since. */
export function heldReadings(engine: RecordsState): HeldReadings | undefined {
  const { demo, demoReadings, enteredHalf, grills, senders } = engine;
  const before = demo?.held ?? NOTHING;
  const since = demo ? readSince(engine) : NOTHING;
  const ofSide = (
    family: 'data' | 'data_heating',
    labels: 'source' | 'source_heating',
    sent: ReadonlyMap<string, Sender>,
    keys: readonly string[],
  ): Labelled =>
    demoReadings.has(engine[family])
      ? newest(heldOf(since[family], since[labels], sent, keys), [before[family], before[labels]])
      : heldOf(engine[family], engine[labels], sent, keys);
  const [cooling, ofCooling] = ofSide('data', 'source', senders.cooling, coolingKeys(engine));
  const [furnace, ofFurnace] = ofSide('data_heating', 'source_heating', senders.heating, furnaceKeys(engine));
  const clocking = engine.gas_clock_started;
  const forms = formsOf(engine);
  const isQuickTest = engine.globalVars.activeProject === STAGING;
  const isSetUp = isQuickTest && hasKeys(changedSince(ownSystem(engine), defaultEquipment()));
  if (!hasKeys({ ...cooling, ...furnace }) && !clocking && !forms && !isSetUp) return undefined;
  return {
    data: cooling,
    source: ofCooling,
    data_heating: furnace,
    source_heating: ofFurnace,
    grills: 'airflow' in cooling ? grills : [],
    calculated: { ...((demoReadings.has(engine.data) && before.calculated) || engine.data.calculated) },
    ...('gas_input' in furnace && {
      clocked: (demoReadings.has(engine.data_heating) && before.clocked) || {
        time: engine.gas_clock_time,
        targets: manifoldTargets(engine),
      },
    }),
    ...(clocking && { clocking }),
    ...(forms && { forms }),
    ...(isSetUp && { isSetUp }),
    ...(enteredHalf && { half: { index: enteredHalf.index, done: [...enteredHalf.done] } }),
  };
}

/** The record gets back what a demo had changed when the app ended. Its photos stay. */
function takeBack(record: EquipmentRecord, own: EquipmentRecord): void {
  const [now, before] = [allFields(record), allFields(own)];
  for (const field of Object.keys(now)) if (!(field in before) && !/^photo(s$|_)/.test(field)) delete now[field];
  Object.assign(now, before);
}

/** The tests of the active project hold them. */
function areSaved({ globalVars }: RecordsState, held: HeldReadings): boolean {
  const project = globalVars.projectOf();
  const saved = [...(project?.tests ?? []), project?.return_duct_leakage_test].map((test) =>
    isRecord(test) && isRecord(test['testInfo']) && isRecord(test['testInfo']['data']) ? test['testInfo']['data'] : {},
  );
  const isSaved = (readings: Values): boolean => {
    const values = Object.entries(readings).filter(([key]) => !key.endsWith('_captured'));
    return !values.length || saved.some((data) => values.every(([key, value]) => String(data[key]) === String(value)));
  };
  return isSaved(held.data) && isSaved(held.data_heating);
}

/** The technician has typed or captured something that no test of the project holds. */
export function hasUnsavedReadings(engine: RecordsState): boolean {
  const held = heldReadings(engine);
  return !!held && !areSaved(engine, held);
}

/**
 * Keeps what was typed for the active project: a phone may end the app whenever its camera opens. It stands apart from
 * the records, which are sent and compared.
 */
export class TypedReadings {
  /** As it was stored last. Nothing is stored before the start has read it. */
  private stored?: string;
  private readonly ages = new Ages(() => this.engine.collaborators.clock.now());
  /** The start has read the quick tests back. */
  private hasVisits = false;
  /** The project that has taken over from the quick tests. */
  private next?: string;

  constructor(private readonly engine: RecordsState) {}

  /** Of the quick tests' customer only the time is kept here: the rest lies with the sites. */
  private textOf(held: HeldReadings | undefined): string {
    const { activeProject: project } = this.engine.globalVars;
    const customer = project === STAGING ? this.ages.times['customer'] : undefined;
    const isLent = project === STAGING && !!this.engine.demo?.undo.length;
    const system = isLent ? copyOfSystem(ownSystem(this.engine)) : undefined;
    return held || customer || system ? JSON.stringify({ ...(held ?? NOTHING), project, customer, system }) : '';
  }

  /** Run it often: it stores only what has changed, and what instruments send changes nothing. */
  keep(): void {
    const { collaborators, globalVars } = this.engine;
    if (globalVars.activeProject === STAGING) this.followVisit();
    if (this.stored === undefined) return;
    const text = this.textOf(heldReadings(this.engine));
    if (text === this.stored) return;
    this.stored = text;
    const { store, clock } = collaborators;
    const kept = () => ({ ...JSON.parse(text), time: clock.now(), ages: this.ages.times });
    const written = text ? store.set(STORED, kept()) : store.remove(STORED);
    // The next run tries again.
    written.catch(() => (this.stored = 'not stored'));
  }

  /** With the first reading of a new visit, those that a test of the last one holds are gone from the gauges. */
  private followVisit(): void {
    const { ages, engine } = this;
    const held = heldReadings(engine);
    const wasOver = ages.isOver;
    ages.note(heldValues(engine, held));
    if (this.hasVisits && !ages.isFresh('customer')) endVisit(engine, ages);
    if (engine.demo || !wasOver || ages.isOver || !ages.hasOldReadings) return;
    if (
      !held ||
      areSaved(
        engine,
        freshReadings(held, (name) => !ages.isFresh(name)),
      )
    )
      this.dropOld();
  }

  private dropOld(): void {
    const { ages, engine } = this;
    const held = heldReadings(engine);
    beginSystem(engine);
    loadSystem(engine, this.systemOfVisit(engine.globalVars.equipment[STAGING]));
    if (held) this.take(freshReadings(held, ages.isFresh));
    dropDerived(engine);
  }

  /**
   * At the start, once the engine has the project's system. The quick tests begin with a usual one and without a customer
   * each time; what was read during the same visit comes back with the system and the customer that it belongs to, and so
   * does a charge that goes on.
   */
  async giveBack(quickTests?: RenewedSystem): Promise<void> {
    const { collaborators, globalVars } = this.engine;
    const kept = await collaborators.store.get<Stored>(STORED).catch(() => null);
    const isOfVisit = kept && Math.abs(collaborators.clock.now() - kept.time) < VISIT;
    const comesBack = isOfVisit && kept.project === globalVars.activeProject;
    if (quickTests && globalVars.activeProject === STAGING && (comesBack || keptCharge(this.engine))) {
      bringBack(globalVars, quickTests);
      if (comesBack && kept.system) takeBack(globalVars.equipment[STAGING], kept.system);
      setActiveDisplay(this.engine);
    }
    if (comesBack) this.take(kept);
    const { customer, named, ...ages } = kept?.ages ?? {};
    this.ages.restore({ ...(comesBack && ages), ...(customer && { customer }), ...(named && { named }) });
    this.stored = this.textOf(heldReadings(this.engine));
    // A form was open when the app ended; what was typed last may have no age yet.
    const wasTyping = NOTED_SITE in globalVars.sites;
    if (wasTyping || quickCustomer(this.engine)) await this.readVisit();
    if (wasTyping) this.settleCustomer();
    if (customer ? !this.ages.isFresh('customer') : !wasTyping) endVisit(this.engine, this.ages);
    this.hasVisits = true;
  }

  /** The tests and photos of the quick tests' customer, which may still lie in the store. */
  private async readVisit(): Promise<void> {
    const { globalVars } = this.engine;
    const { records } = globalVars.recordKeeper;
    if (globalVars.activeProject !== STAGING) return records.complete;
    const systems = systemsAt(globalVars, STAGING).map((key) => globalVars.equipment[key]);
    await Promise.all(systems.map((system) => records.readLongFields(system)));
  }

  /** A form about the quick tests' customer opens. */
  noteCustomer(): void {
    noteCustomer(this.engine);
  }

  /** The form has been left, or a test is about to be saved. */
  settleCustomer(): void {
    settleCustomer(this.engine, this.ages);
  }

  /** The quick tests turn to one of the saved sites. */
  chooseSite(siteKey: string): void {
    this.settleCustomer();
    if (this.engine.globalVars.projects[STAGING]?.siteKey !== siteKey)
      changeCustomer(this.engine, this.ages, { siteKey });
  }

  /** The quick tests' system for a project that begins with them: the usual one again, unless somebody works with it. */
  systemOfVisit(system: EquipmentRecord): EquipmentRecord {
    return this.ages.isOver ? defaultEquipment() : system;
  }

  /** What the quick tests held before a demo goes along into the next project as well. */
  outliveDemo(end: () => void): void {
    const held = this.engine.demo?.project === STAGING ? heldReadings(this.engine) : undefined;
    end();
    if (held) this.take(held);
  }

  /** A project begins with what the quick tests have read during this visit; what is older was another customer's. */
  leaveQuickTests(next: string | undefined): void {
    const { ages, engine } = this;
    const isTold = this.next === next;
    this.next = next;
    if (isTold || next === STAGING || (engine.ductsOf ?? STAGING) !== STAGING) return;
    if (ages.hasOldReadings) this.dropOld();
    if (isNonInvasive(engine.mode)) dropTypedPressures(engine);
  }

  take({ half, calculated, grills, clocked, clocking, forms, ...kept }: HeldReadings): void {
    const { engine } = this;
    engine.gas_clock_started = clocking;
    Object.assign(engine.title24.project_information, forms?.title24);
    Object.assign(engine.energystar.project_information, forms?.energystar);
    if (half) resumeTestHalf(engine, half);
    for (const [family, labels, side] of [
      ['data', 'source', 'cooling'],
      ['data_heating', 'source_heating', 'heating'],
    ] as const) {
      const [data, source]: Values[] = [engine[family], engine[labels]];
      // An instrument may have been quicker.
      for (const [key, value] of Object.entries(kept[family])) if (!source[key]) data[key] = value;
      for (const [key, label] of Object.entries(kept[labels])) {
        if (source[key]) continue;
        source[key] = label;
        becomeResult(engine, side, key);
      }
    }
    Object.assign((engine.data.calculated ??= {}), calculated);
    if (grills.length) engine.grills = grills;
    if (clocked) {
      engine.gas_clock_time = clocked.time;
      Object.assign(engine.targets_heating, clocked.targets);
    }
    if (engine.globalVars.mode === 'Gas Furnace') recalculateHeating(engine);
    else recalculate(engine);
  }
}
