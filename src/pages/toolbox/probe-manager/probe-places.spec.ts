/*
 * Checks for each kind of probe that the places offered to the user feed the right engine keys,
 * and that those keys are emptied when the instrument goes away. PROBES describes one probe per
 * row with its expected values; heard builds a bench for such a row and returns functions to tap
 * the probe, interrupt it and read the engine. The first test walks through the sheet of
 * ProbeActions, the second maps through the driver to circuits and ducts. Readings arrive only as
 * the fake clock is advanced.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { AirConditioner } from '../../../../local/instruments/air-conditioner';
import { createBench } from '../../../../local/instruments/bench';
import { KITS } from '../../../../local/instruments/kits';
import { recognise } from '../../../providers/instruments/toolbox/recognition';
import { familyOf, type FamilyDriver } from '../../../providers/instruments/toolbox/tool-families';
import { TestDialogs } from '../../../providers/instruments/instruments.fixture';
import type { ProbeSettings } from '../../../providers/instruments/probes/probe-driver';
import type { ProbePanel } from '../../../providers/instruments/probes/probe-maker';
import { ProbeActions } from './probe-actions';

/**
 * The asynchronous variant also lets promises settle between timers, which the simulated
 * connections depend on.
 */
const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);
// A fixed start keeps whatever depends on the date the same in each run.
beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2026, 5, 1) }));
afterEach(() => void vi.useRealTimers());

/** What the instruments measure: °F, %, psig, inH2O and lb. No two are alike. */
const MEASURED = {
  readings: {
    highPressure: 345.6,
    lowPressure: 118.4,
    liquidLine: 95.9,
    suctionLine: 52.7,
    returnAir: 75.2,
    returnHumidity: 48.3,
    supplyAir: 57.2,
    supplyHumidity: 81.4,
    outdoorAir: 88.7,
    returnStatic: -0.213,
    supplyStatic: 0.318,
  },
  tank: 23.4,
} as AirConditioner;

/** Engine keys and their values; those of the furnace side have "heating" in front. */
type Fed = Record<string, number | string>;

interface Probe {
  /**
   * Selects the driver, the panel and the stored key; the kit is a separate choice, since one
   * family can have several kits.
   */
  family: FamilyDriver;
  kit: string;
  /** The instrument, and the serial under which its probe is listed. */
  id: string;
  /**
   * One instrument can list several probes: the manifold appears under five serials, and UEI-LOW
   * carries both a clamp and a pressure probe.
   */
  serial: string;
  /** Its heading in the list of probes, and its unit. */
  listed: string;
  /** What the user has set for it before. It can be set for no other probe. */
  set?: ProbeSettings;
  /** Slots that other probes hold: further ones are offered then. */
  taken?: string[];
  /** What it feeds in each place, in the order in which the user is offered them. */
  places: Record<string, Fed>;
}

/**
 * Some drivers feed texts such as '75.2' and others numbers. The expected values keep that
 * difference, so a change of type fails the test.
 */
type Value = number | string;
/** The furnace burns low. Where the humidity is not measured, it is not written. */
const returnAir = (temperature: Value, humidity?: Value): Fed => ({
  temperature_entering_dry_bulb: temperature,
  ...(humidity && { relative_humidity_entering: humidity }),
  'heating temperature_return_low_fire': temperature,
});
/**
 * Mirrors the return side. Without a humidity the spread adds no key, and the exact comparison
 * then demands that none is fed.
 */
const supplyAir = (temperature: Value, humidity?: Value): Fed => ({
  temperature_leaving_dry_bulb: temperature,
  ...(humidity && { relative_humidity_leaving: humidity }),
  'heating temperature_supply_low_fire': temperature,
});
/**
 * Feeds the furnace side under a key without the firing stage, unlike return and supply air.
 * Probes that feed only the cooling side write their expectation out instead.
 */
const outdoorAir = (temperature: Value): Fed => ({
  temperature_outdoor_dry_bulb: temperature,
  'heating temperature_outdoor_air': temperature,
});
/**
 * The line and pressure places feed a single key each and nothing on the furnace side.
 */
const liquidLine = (temperature: Value): Fed => ({ temperature_liquid_line: temperature });
const suctionLine = (temperature: Value): Fed => ({ temperature_suction_line_condenser: temperature });
const dischargeLine = (temperature: Value): Fed => ({ temperature_discharge_line: temperature });
const vaporLine = (temperature: Value): Fed => ({ temperature_vapor_line: temperature });
const highSide = (pressure: Value): Fed => ({ pressure_condenser: pressure });
const lowSide = (pressure: Value): Fed => ({ pressure_evaporator: pressure });

/** A step of the adjustment of a gas valve keeps its pressure. */
const STEP = 'heating pressure_manifold_low_fire';
/**
 * Returns the pressure that is expected to remain after the probe has gone: ['-0.233'] for the
 * place "Manifold Pressure", and an empty list for places without that key.
 */
const staysOf = (fed: Fed): Value[] => (STEP in fed ? [fed[STEP]!] : []);

/**
 * Family and kit are spread into the rows below; "as const" keeps the family a literal, as the
 * Probe type requires.
 */
const FIELDPIECE = { family: 'fp', kit: 'Fieldpiece probes' } as const;
/** The manifold's readings can't be corrected by the user. */
const MANIFOLD = { family: 'fp', kit: 'Fieldpiece manifold', id: 'FP-MANIFOLD' } as const;
const UEI = { family: 'uei', kit: 'UEi HUB probes' } as const;
const PRO = { family: 'sporlan_pro', kit: 'Sporlan Pro/R probes' } as const;
const TESTO = { family: 'testo', kit: 'Testo probes' } as const;
const GEN_1 = { family: 'sporlan_legacy', kit: 'Sporlan sensors (Gen 1)' } as const;

/**
 * Expected values follow from MEASURED and the row's settings: an offset is added and a zero
 * subtracted. The Fieldpiece clamp gives 95.9 - 1.5 = 94.4, the UEi pressure probe 118.4 + 1.2 =
 * 119.6, and the Testo manometer -0.213 - 0.02 = -0.233. The Fieldpiece pressure probe goes from
 * 360.3 - 14.696 = 345.604 to 343.104. The induced draft is expected with its sign turned. The
 * order of the places is part of the test, as is a missing "set", which means that no correction
 * is offered.
 */
const PROBES: Record<string, Probe> = {
  'Fieldpiece clamp': {
    ...FIELDPIECE,
    id: 'FP-CLAMP-LIQUID',
    serial: '10000001',
    listed: 'JL3PC Line Temperature, F',
    set: { offset: -1.5 },
    places: {
      'Liquid Line': liquidLine(94.4),
      'Suction Line': suctionLine(94.4),
      'Discharge Line': dischargeLine(94.4),
      'Vapor Line': vaporLine(94.4),
    },
  },
  // It sends 360.3 psia, of which the air has 14.696.
  'Fieldpiece pressure probe': {
    ...FIELDPIECE,
    id: 'FP-PRESSURE-HIGH',
    serial: '20000001',
    listed: 'JL3PR Pressure, psi',
    set: { zero: 2.5 },
    places: { 'High Pressure': highSide(343.104), 'Low Pressure': lowSide(343.104) },
  },
  'Fieldpiece hygrometer': {
    ...FIELDPIECE,
    id: 'FP-AIR-RETURN',
    serial: '30000001',
    listed: 'JL3RH Hygrometer, F / RH%',
    taken: ['hygrometer_red', 'hygrometer_blue'],
    places: {
      'Return Air': returnAir(75.2, 48.3),
      'Supply Air': supplyAir(75.2, 48.3),
      'Return Air 2': returnAir(75.2, 48.3),
      'Return Air 3': returnAir(75.2, 48.3),
      'Return Air 4': returnAir(75.2, 48.3),
      'Supply Air 2': supplyAir(75.2, 48.3),
      'Supply Air 3': supplyAir(75.2, 48.3),
      'Supply Air 4': supplyAir(75.2, 48.3),
      'Outdoor Air': outdoorAir(75.2),
    },
  },
  // 23.4 lb are 10.614 kg.
  'Fieldpiece scale': {
    family: 'fp',
    kit: 'Fieldpiece scale',
    id: 'FP-SCALE',
    serial: '40000001',
    listed: 'SRS3 Refrigerant Scale, lbs',
    set: { zero: 0.4 },
    places: { 'Refrigerant Scale': { weight_refrigerant: 22.9998 } },
  },
  'Fieldpiece manifold, low side': {
    ...MANIFOLD,
    serial: '012345678',
    listed: 'SM480V Low Pressure, psi',
    places: { 'Low Pressure': lowSide(118.4) },
  },
  'Fieldpiece manifold, high side': {
    ...MANIFOLD,
    serial: '112345678',
    listed: 'SM480V High Pressure, psi',
    places: { 'High Pressure': highSide(345.6) },
  },
  'Fieldpiece manifold, suction line': {
    ...MANIFOLD,
    serial: '212345678',
    listed: 'SM480V Suction Temperature, F',
    places: { 'Suction Line': suctionLine(52.7) },
  },
  'Fieldpiece manifold, liquid line': {
    ...MANIFOLD,
    serial: '312345678',
    listed: 'SM480V Liquid Temperature, F',
    places: { 'Liquid Line': liquidLine(95.9) },
  },
  'Fieldpiece manifold, third clamp': {
    ...MANIFOLD,
    serial: '412345678',
    listed: 'SM480V Temperature, F',
    places: {
      'Outdoor Air': { temperature_outdoor_dry_bulb: 88.7 },
      'Discharge Line': dischargeLine(88.7),
      'Vapor Line': vaporLine(88.7),
    },
  },
  'UEi clamp': {
    ...UEI,
    id: 'UEI-LOW',
    serial: '01AF2105123701',
    listed: 'WPC1 Line Temperature, F',
    set: { offset: 2.1 },
    places: {
      'Liquid Line': liquidLine(54.8),
      'Suction Line': suctionLine(54.8),
      'Discharge Line': dischargeLine(54.8),
      'Vapor Line': vaporLine(54.8),
    },
  },
  'UEi pressure probe': {
    ...UEI,
    id: 'UEI-LOW',
    serial: '01AD2105123601',
    listed: 'WPP1 Pressure, psi',
    set: { zero: -1.2 },
    places: { 'High Pressure': highSide(119.6), 'Low Pressure': lowSide(119.6) },
  },
  'UEi hygrometer': {
    ...UEI,
    id: 'UEI-AIR-SUPPLY',
    serial: '01AE2105124001',
    listed: 'WHP1 Hygrometer, F / RH%',
    places: {
      'Return Air': returnAir(57.2, 81.4),
      'Supply Air': supplyAir(57.2, 81.4),
      'Outdoor Air': outdoorAir(57.2),
    },
  },
  'Sporlan Pro temperature probe': {
    ...PRO,
    id: 'SPORLAN-PRO-A00003',
    serial: 'A00003',
    listed: 'Temperature, F',
    set: { offset: 0.7 },
    places: {
      'Liquid Line': liquidLine(96.6),
      'Suction Line': suctionLine(96.6),
      'Discharge Line': dischargeLine(96.6),
      'Vapor Line': vaporLine(96.6),
      'Outdoor Air': { temperature_outdoor_dry_bulb: 96.6 },
      'Return Air': { temperature_entering_dry_bulb: 96.6 },
    },
  },
  'Sporlan Pro high pressure probe': {
    ...PRO,
    id: 'SPORLAN-PRO-A00001',
    serial: 'A00001',
    listed: 'High Pressure, psi',
    set: { zero: 2.5 },
    places: { 'High Pressure': highSide(343.1) },
  },
  'Sporlan Pro low pressure probe': {
    ...PRO,
    id: 'SPORLAN-PRO-A00002',
    serial: 'A00002',
    listed: 'Low Pressure, psi',
    set: { zero: 2.5 },
    places: { 'Low Pressure': lowSide(115.9) },
  },
  'Testo hygrometer': {
    ...TESTO,
    id: 'TESTO-30000001',
    serial: '30000001',
    listed: '605i Hygrometer, F / RH%',
    places: {
      'Return Air': returnAir('75.2', '48.3'),
      'Supply Air': supplyAir('75.2', '48.3'),
      'Outdoor Air': outdoorAir('75.2'),
    },
  },
  'Testo pressure probe': {
    ...TESTO,
    id: 'TESTO-10000001',
    serial: '10000001',
    listed: '549i Pressure, psig',
    set: { zero: 2.5 },
    places: { 'High Pressure': highSide('343.1'), 'Low Pressure': lowSide('343.1') },
  },
  'Testo air thermometer': {
    ...TESTO,
    id: 'TESTO-40000001',
    serial: '40000001',
    listed: '905i Air Temperature, F',
    places: { 'Return Air': returnAir('88.7'), 'Supply Air': supplyAir('88.7'), 'Outdoor Air': outdoorAir('88.7') },
  },
  'Testo clamp': {
    ...TESTO,
    id: 'TESTO-20000002',
    serial: '20000002',
    listed: '115i Line Temperature, F',
    set: { offset: -1.5 },
    places: {
      'Suction Line': suctionLine('51.2'),
      'Liquid Line': liquidLine('51.2'),
      'Discharge Line': dischargeLine('51.2'),
      'Vapor Line': vaporLine('51.2'),
    },
  },
  'Testo manometer': {
    ...TESTO,
    id: 'TESTO-50000001',
    serial: '50000001',
    listed: '510i Manometer, inH2O',
    set: { zero: 0.02 },
    places: {
      'Fuel Pressure': { 'heating pressure_fuel': '-0.233' },
      'Manifold Pressure': { 'heating pressure_manifold_low_fire': '-0.233' },
      Draft: { 'heating draft_low_fire': '-0.233' },
      'Induced Draft': { 'heating draft_induced_low_fire': 0.233 },
      // Pa
      'Combustion Air Zone Pressure': { 'heating pressure_caz_low_fire': -57.9797 },
      'Total Static Pressure': {
        pressure_static_total_external: '-0.233',
        'heating pressure_static_total_external_low_fire': '-0.233',
      },
      'Return Static Pressure': {
        pressure_static_return_external: '-0.233',
        'heating pressure_static_return_external_low_fire': '-0.233',
      },
      'Supply Static Pressure': {
        pressure_static_supply_external: '-0.233',
        'heating pressure_static_supply_external_low_fire': '-0.233',
      },
    },
  },
  // 8105 and 6812 steps.
  'Sporlan high pressure sensor': {
    ...GEN_1,
    id: 'SPORLAN-1-HIGH',
    serial: 'SPORLAN-1-HIGH',
    listed: 'High Pressure Sensor, psig',
    set: { zero: 2.5 },
    places: { 'High Pressure': highSide(343.0743) },
  },
  'Sporlan low pressure sensor': {
    ...GEN_1,
    id: 'SPORLAN-1-LOW',
    serial: 'SPORLAN-1-LOW',
    listed: 'Low Pressure Sensor, psig',
    set: { zero: 2.5 },
    places: { 'Low Pressure': lowSide(115.9091) },
  },
  'Sporlan temperature sensor': {
    ...GEN_1,
    id: 'SPORLAN-1-LIQUID',
    serial: 'SPORLAN-1-LIQUID',
    listed: 'Temp Sensor, F',
    set: { offset: 0.7 },
    places: {
      'Suction Line': suctionLine('96.6'),
      'Liquid Line': liquidLine('96.6'),
      'Discharge Line': dischargeLine('96.6'),
      'Vapor Line': vaporLine('96.6'),
    },
  },
};

/**
 * Four decimals remove the noise of converted units, as with 22.9998 for the scale. Texts pass
 * unchanged.
 */
const rounded = (value: unknown) => (typeof value === 'number' ? Math.round(value * 1e4) / 1e4 : value);

/** The probe, saved and switched on, while a furnace burns low. Nobody has given it a place. */
async function heard({ family, kit, id, serial, set, taken = [] }: Probe) {
  // What remains after the named parts is used as the table of drivers, keyed by family.
  const { bluetooth, engine, globals, simulation, store, stream, ...drivers } = createBench();
  const { world } = simulation;
  const driver = drivers[family];
  const maker = familyOf(family);
  // The toolbox must have finished loading before a device is saved into it further down.
  await bluetooth.loaded;
  // Otherwise the probe could take a place by itself, and the test could not start from an engine
  // that is fed nothing.
  globals.disableAutoMap = true;
  // Determines the ending of the furnace keys, which is why the expected ones end in "_low_fire".
  engine.active_heating_stage_or_cell = '_low_fire';
  // Corrections and taken slots are set before the instrument is switched on, so they are in force
  // from its first reading.
  if (set) driver.probes_storage[serial] = set;
  // The holder is an invented serial. It only has to be there for the further places of that side
  // to be offered.
  for (const slot of taken) driver.probes_mapped[slot] = `another in ${slot}`;
  const instrument = KITS[kit](MEASURED).find((one) => one.id === id)!;
  world.add(instrument);
  // A family either holds its tools one by one, and the instrument is recognised like a scanned
  // one, or is saved as a single kit with the look of its row.
  await bluetooth.saveDevice('holds' in maker ? recognise(instrument, maker.kind) : { id: 'kit', ...maker.look });

  const dialogs = new TestDialogs();
  const needs = { bluetooth, driver, dialogs, navigation: { pop: async () => true }, globalVars: globals, engine };
  const actions = new ProbeActions(needs, family);
  // Fetched anew each time, since a removed or rediscovered probe need not keep the same row
  // object.
  const entry = () => actions.probes.find((probe) => probe.serial === serial)!;
  // The engine keeps cooling and furnace data apart, and both can have a key of the same name. The
  // prefix lets them stand side by side in one flat object.
  const sides = () =>
    [
      ['', engine.source, engine.data],
      ['heating ', engine.source_heating, engine.data_heating],
    ] as [string, Record<string, string | null>, Record<string, unknown>][];
  // Goes through the keys of both source and data, so a value whose source has been cleared is
  // still seen, and so is a source without a value.
  const values = (isWanted: (key: string, source: string | null) => unknown) =>
    Object.fromEntries(
      sides().flatMap(([side, source, data]) =>
        Object.keys({ ...source, ...data })
          .filter((key) => isWanted(side + key, source[key]))
          .map((key) => [side + key, rounded(data[key])]),
      ),
    );
  // Power alone is not enough: the stream is started again each time, and four seconds leave room
  // to connect and to deliver readings.
  const switchOn = async () => {
    world.power(id, true);
    stream(family);
    await after(4000);
  };
  await switchOn();
  return {
    driver,
    dialogs,
    entry,
    panel: maker.panel as ProbePanel,
    /** The stored places, as the app finds them at its next start. */
    storedPlaces: () => store.get<Record<string, string>>(`${family}_probes_mapped`),
    /** Everything that stands under the maker's name. */
    fed: () => values((_key, source) => source === maker.scanType),
    /**
     * Which of these readings are left, or wet bulbs that follow from them, whatever instrument is named as their
     * source.
     */
    left: (fed: Fed) => Object.values(values((key) => key in fed || key.endsWith('_wet_bulb'))).filter(Boolean),
    // The kept pressure is removed by hand, or it would still stand in the engine while the next
    // place is tested.
    resetSteps: () => void (engine.data_heating.pressure_manifold_low_fire = null),
    // Queues the answer, starts the tap, moves the clock and awaits last. Awaiting first would
    // never end where a search waits for the fake clock. The 2.5 seconds also let the next reading
    // reach the engine.
    tap: async (button: string) => {
      dialogs.answers.push(button);
      const done = actions.remapProbe(entry());
      await after(2500);
      await done;
    },
    switchOn,
    // Ends the connection from the app's side, while the instrument itself stays powered.
    switchOff: async () => {
      driver.status = null;
      await bluetooth.disconnect({ type: maker.row });
    },
    // The opposite case: the instrument vanishes without a word, and the app has 40 seconds to
    // notice that its readings have become stale.
    fallSilent: async () => {
      world.power(id, false);
      await after(40_000);
    },
  };
}

/** The colours of the places' names in the list of probes. */
const COLOURS: Record<string, 'blue' | 'red'> = {
  'Supply Air': 'blue',
  'Suction Line': 'blue',
  'Low Pressure': 'blue',
  'Return Air': 'red',
  'Liquid Line': 'red',
  'High Pressure': 'red',
};
/**
 * Numbered places such as "Return Air 2" are not in the table and are thus expected without a
 * colour, as are all places of Testo probes.
 */
const colourOf = (family: FamilyDriver, place: string) =>
  family === 'testo' || (family === 'sporlan_pro' && place === 'Return Air') ? undefined : COLOURS[place];

// The first element of an entry is the probe's name, which fills the title; the body needs only
// the second.
it.each(Object.entries(PROBES))(
  'a %s feeds each place that the user can give it, and leaves it free',
  async (...row) => {
    const [, probe] = row;
    const { places, set = {} } = probe;
    // The rest gathers the functions that switch the instrument and reset the steps, so they stay
    // together under one name.
    const { dialogs, entry, fed, left, panel, storedPlaces, tap, ...power } = await heard(probe);
    // The probe is already heard at this point, so this shows that an unmapped probe feeds
    // nothing.
    expect(fed()).toEqual({});
    const { unit, unit2 } = entry();
    const type = entry().type!;
    expect(`${panel.heading(entry())}, ${unit}${unit2 ? ` / ${unit2}` : ''}`).toBe(probe.listed);
    // Whether a correction is offered for this type must agree with the row having one in "set".
    expect([panel.zeroed.includes(type), panel.offset.includes(type)]).toEqual(['zero' in set, 'offset' in set]);
    // Opens the sheet just to record its buttons; cancelling leaves the probe without a place.
    await tap('Cancel');
    const offered = dialogs.sheet.filter((button) => button.startsWith('Map to '));
    // Compares the order too, which is that of the places in the row.
    expect(offered).toEqual(Object.keys(places).map((place) => `Map to ${place}`));

    // In reverse order, since a side's further places are offered only while its first one is taken.
    for (const [place, expected] of Object.entries(places).reverse()) {
      await tap(`Map to ${place}`);
      // The comparison is exact, so a key left over from the previous place fails here as well as
      // a missing one.
      expect(fed(), place).toEqual(expected);
      const { activity, mapping } = entry();
      expect(activity).toBe(3);
      // The place must already be stored, since the app reads it from there at its next start.
      expect(await storedPlaces()).toMatchObject({ [mapping!]: probe.serial });
      const colours = (['blue', 'red'] as const).filter((colour) => panel[colour].includes(mapping!));
      // At most one colour is expected; flat turns a missing one into an empty list. The same
      // place name can differ by family, as "Return Air" does for Sporlan Pro.
      expect(colours, place).toEqual([colourOf(probe.family, place) ?? []].flat());
      // Both ways of losing the instrument are tried in each place, since one is announced to the
      // app and the other is not.
      for (const end of [power.switchOff, power.fallSilent]) {
        await end();
        // Checks the source and the values separately: nothing may be named as fed by this maker,
        // and no reading may linger under another name, apart from the pressure that a step keeps.
        expect([fed(), left(expected)], place).toEqual([{}, staysOf(expected)]);
        await power.switchOn();
        // The mapping outlives the interruption, so the same place is fed again without another
        // tap.
        expect(fed(), place).toEqual(expected);
      }
      power.resetSteps();
    }
    // The loop ended with the first place of the row, so the probe's own row is compared with that
    // place's values.
    const { value, value2 } = entry();
    const shown = [value, ...(unit2 ? [value2] : [])].map(rounded);
    expect(Object.values(Object.values(places)[0])).toEqual(expect.arrayContaining(shown));
    // The last sheet tells which kind of driver this is: those that connect to each probe offer
    // "Disconnect", the others can merely have the place cleared.
    if (dialogs.sheet.includes('Disconnect')) {
      // The app must not connect it again until the user does.
      await tap('Disconnect');
      // Long enough for an automatic reconnection to show itself if there were one.
      await after(20_000);
      expect(fed()).toEqual({});
      // The probe is disconnected, so this tap searches for it instead of opening the sheet. It
      // returns to its old place and feeds the engine again.
      await tap('Remove Probe');
      expect(fed()).not.toEqual({});
      // Now the probe is connected and the sheet opens, so the removal takes effect.
      await tap('Remove Probe');
    } else await tap('Clear Mapping');
    expect(fed()).toEqual({});
  },
);

/**
 * These slots bear the same name as the engine key they feed, so each is paired with itself below.
 */
const DUCTS = ['temperature_attic_dry_bulb', 'temperature_mixed_dry_bulb', 'temperature_mixed2_dry_bulb'];
/**
 * Appends the circuit's number to both slot and key: clamp_red yields clamp_red2 with
 * temperature_liquid_line2, and so on up to 4. The first circuit has no number and is covered by
 * the test above.
 */
const ofCircuits = (places: Record<string, string>) =>
  [2, 3, 4].flatMap((circuit) =>
    Object.entries(places).map(([slot, key]) => [`${slot}${circuit}`, `${key}${circuit}`] as const),
  );
it.each([
  [
    'Fieldpiece clamp',
    94.4,
    ofCircuits({
      clamp_red: 'temperature_liquid_line',
      clamp_blue: 'temperature_suction_line_condenser',
      clamp_discharge: 'temperature_discharge_line',
      clamp_vapor: 'temperature_vapor_line',
    }),
  ],
  [
    'Fieldpiece pressure probe',
    343.104,
    ofCircuits({ pressure_red: 'pressure_condenser', pressure_blue: 'pressure_evaporator' }),
  ],
  ['Fieldpiece hygrometer', 75.2, DUCTS.map((key) => [key, key] as const)],
  ['Testo hygrometer', '75.2', DUCTS.map((key) => [key, key] as const)],
])('a %s feeds further circuits and ducts', async (name, value, places) => {
  const { driver, entry, fed } = await heard(PROBES[name]);
  for (const [slot, key] of places) {
    // Mapped through the driver, because the sheets checked above do not offer these places.
    driver.mapProbe(entry().serial, slot);
    await after(2500);
    // Exactly one key may be fed, so moving the probe on must also have emptied the previous
    // slot's key. For hygrometers it shows besides that no humidity is fed from a duct.
    expect(fed()).toEqual({ [key]: value });
  }
});
