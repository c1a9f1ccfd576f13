/*
 * Builds cold boxes with known conditions, runs the engine on them and checks which faults it
 * lists. The first tables describe a box by its physics, as temperatures of coil and condenser
 * with superheat and subcooling, and diagnose turns these into gauge pressures and line
 * temperatures before it calculates. The later table of service calls gives raw readings to
 * answerCall instead, as a technician would enter them. In both cases the outcome is read from
 * diagnostics.multi_point_analysis. The tests at the end look at single verdicts, at what counts
 * as a reading, and at how an engine behaves when it is run again after a change.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../create-engine';
import type { RAVAzedavo } from '../ravazedavo';
import type { SystemFault } from '../state/keys';
import { knownReading } from '../state/known-reading';
import { answerCall, type ServiceCall } from '../fixtures/service-call.fixture';

/** A walk-in cooler at 35 °F on a summer's day, as long as nothing else is said. °F */
interface ColdBox {
  refrigerant?: string;
  box?: number;
  /**
   * Falls back to box, so a row that gives only box describes a cooler that has reached its
   * temperature. A higher value makes a box that is too warm.
   */
  boxAir?: number;
  /** How far the coil is below its air by design; 0 where nobody has entered it. */
  difference?: number;
  /**
   * Falls back to boxAir less difference, 25 °F for the plain cooler. It is ignored for the gauge
   * reading once suction is given.
   */
  coil?: number;
  /** psig, in place of the coil's temperature. */
  suction?: number;
  outdoor?: number;
  condenser?: number;
  superheat?: number;
  subcooling?: number;
  device?: string;
  /** The condenser's control, if it is entered. */
  control?: string;
}

/**
 * Works backwards from the condition of the refrigerant to the readings that would show it. The
 * plain cooler has a coil of 35 - 10 = 25 °F, so its suction line is at about 25 + 9 = 34 °F, and
 * its liquid line at about 105 - 10 = 95 °F. The default of the coil follows boxAir and not box: a
 * row that warms the air without naming a coil warms the coil too.
 */
function diagnose({ box = 35, boxAir = box, difference = 10, condenser = 105, ...others }: ColdBox) {
  const { coil = boxAir - difference, superheat = 9, subcooling = 10, device = 'TXV', outdoor = 85, control } = others;
  const { engine, globals } = createEngine();
  engine.mode = globals.mode = 'Refrigeration';
  // Mode comes first, on the engine and on the globals alike, since the equipment fetched here is
  // to be that of the refrigeration test.
  const unit = globals.equipmentOf()!;
  // A difference of 0 leaves out the box temperature as well, so that the engine has no design to
  // compare with. Other targets of the unit are kept by the spread.
  if (difference)
    unit.targets = { ...unit.targets, box_temperature: box, temperature_difference_evaporator: difference };
  engine.metering_device = device;
  // Has to precede the pressures below: the same temperature gives a different saturation pressure
  // for each refrigerant.
  engine.makeRefrigerantActive(others.refrigerant ?? 'R404A');
  engine.makeSEERActive('13-16');
  // Puts the control's range at 90 to 105 °F of condensing temperature. It is merged into the
  // targets set above, so a row with a control needs targets to be there.
  if (control) Object.assign(unit.targets!, controlAt(engine, 90, 105), { head_pressure_controls: control });
  const dewPoint = others.suction ?? engine.calculationPressure(coil, 'evaporator');
  const bubblePoint = engine.calculationPressure(condenser, 'condenser');
  // Line temperatures start from the saturation temperature of the gauge pressure rather than from
  // coil or condenser, so superheat and subcooling come out as the row states them, even where
  // suction replaces the coil. If the suction pressure yields no saturation temperature, the box
  // air takes its place.
  Object.assign(engine.data, {
    pressure_evaporator: dewPoint,
    pressure_condenser: bubblePoint,
    temperature_suction_line_condenser:
      Number(engine.calculationSaturationForSHSC(dewPoint, 'evaporator') ?? boxAir) + superheat,
    temperature_liquid_line: Number(engine.calculationSaturationForSHSC(bubblePoint, 'condenser')) - subcooling,
    temperature_outdoor_dry_bulb: outdoor,
    temperature_entering_dry_bulb: boxAir,
    relative_humidity_entering: 80,
    temperature_leaving_dry_bulb: boxAir - 8,
    relative_humidity_leaving: 90,
  });
  // Repeats the run so that results which one pass leaves in the engine are there for the next,
  // and the lists are read once they have settled.
  for (let pass = 0; pass < 3; pass++) engine.runCalculations();
  return engine;
}

/**
 * Describes a head pressure control by temperature and by pressure at once. The differentials are
 * widths and not upper limits: from 90 to 105 °F gives a minimum of 90 and a differential of 15,
 * and the pressures are converted at both ends before they are subtracted, because pressure does
 * not rise evenly with temperature.
 */
function controlAt(engine: RAVAzedavo, from: number, to: number) {
  const [lowest, highest] = [from, to].map((temperature) => engine.calculationPressure(temperature, 'condenser'));
  return {
    head_pressure_controls_min_temp: from,
    head_pressure_controls_temperature_differential: to - from,
    head_pressure_controls_min_pressure: lowest,
    head_pressure_controls_pressure_differential: highest - lowest,
  };
}

/** A reach-in whose suction line takes heat from the capillary tube, in a kitchen. */
const REACH_IN: ColdBox = {
  device: 'Cap. Tube',
  refrigerant: 'R134a',
  box: 38,
  difference: 18,
  superheat: 48,
  condenser: 106,
};
/**
 * With the usual difference of 10 °F its coil is at -15 °F, unless a row names another.
 */
const FREEZER: ColdBox = { box: -5, refrigerant: 'R448A', condenser: 103, superheat: 8 };
/**
 * Keeps the reach-in's coil of 38 - 18 = 20 °F, but its suction line leaves at about 30 °F where
 * the reach-in's leaves at about 68 °F.
 */
const BOTTLE_COOLER: ColdBox = { ...REACH_IN, refrigerant: 'R290', superheat: 10 };

/**
 * Each row stretches one circumstance that could pass for a fault, such as a warm box, a long
 * suction line or a cold day, and must still yield nothing. A limit in the fault checks that is
 * drawn tighter is likely to show here first.
 */
const SOUND: [string, ColdBox][] = [
  ['runs well', {}],
  ['has a receiver', { subcooling: 2 }],
  ['has a capillary tube', { device: 'Cap. Tube', superheat: 12 }],
  ['is still pulling down', { boxAir: 60, coil: 42, condenser: 114, subcooling: 4, superheat: 14 }],
  [
    'pulls down with a capillary tube',
    { device: 'Cap. Tube', boxAir: 50, coil: 37, condenser: 111, subcooling: 4, superheat: 20 },
  ],
  ['is still warm, and floods its coil', { boxAir: 65, coil: 45, condenser: 114, superheat: 2 }],
  ['has a long suction line', { superheat: 28 }],
  ['has a long suction line, and a coil that is a little cold', { coil: 20, superheat: 28 }],
  ['keeps flowers', { box: 37, difference: 15, refrigerant: 'R134a', condenser: 103 }],
  ['nobody has described', { difference: 0, coil: 24 }],
  ['freezes', FREEZER],
  ['freezes in winter', { ...FREEZER, outdoor: 10, condenser: 88 }],
  ['cools its suction line along the capillary tube', REACH_IN],
  ['does so in a hot kitchen', { ...REACH_IN, outdoor: 98, condenser: 120, superheat: 60 }],
  ['does so nearly at room temperature', { ...REACH_IN, boxAir: 50, coil: 27, superheat: 45, condenser: 108 }],
  ['freezes with a capillary tube', { ...REACH_IN, box: 0, difference: 12, superheat: 65 }],
  ['cools bottles', BOTTLE_COOLER],
  ['runs in winter', { outdoor: 20, condenser: 92 }],
  ['runs in winter with its condenser full of liquid', { outdoor: 5, condenser: 82, subcooling: 35 }],
  ['cycles its fans in winter', { outdoor: 20, condenser: 101, control: 'Fan Cycling' }],
];

/**
 * The faults after the box are the complete list, so a second suspicion fails a row as surely as a
 * missing one. They are written in alphabetical order, because the test sorts what it finds.
 * Readings follow from the row: the box that has lost its charge condenses at 70 °F with a
 * subcooling of -16, which puts its liquid line at about 86 °F, next to the outdoor 85 °F.
 */
const FAULTY: [string, ColdBox, ...SystemFault[]][] = [
  ['has an iced coil', { coil: 14, condenser: 100, superheat: 4 }, 'low_airflow'],
  ['has a dead fan', { coil: 5, condenser: 97, superheat: 1, subcooling: 4 }, 'low_airflow'],
  ['has iced up, and is 15 °F too warm', { boxAir: 50, coil: 16, condenser: 103 }, 'low_airflow'],
  ['has a dead fan, and is 25 °F too warm', { boxAir: 60, coil: 24, condenser: 106, subcooling: 3 }, 'low_airflow'],
  ['nobody has described, with a dead fan', { difference: 0, boxAir: 50, coil: 12 }, 'low_airflow'],
  ['freezes, and has iced up', { ...FREEZER, boxAir: 12, coil: -22, condenser: 98, subcooling: 4 }, 'low_airflow'],
  [
    'has a capillary tube and a dead fan',
    { ...REACH_IN, boxAir: 48, coil: 4, superheat: 1, subcooling: 3, condenser: 98 },
    'low_airflow',
  ],
  [
    'is low on charge',
    { boxAir: 45, coil: 12, condenser: 100, superheat: 30, subcooling: 0.2 },
    'refrigerant_undercharge',
  ],
  [
    'is low on charge in winter',
    { boxAir: 45, coil: 5, outdoor: 25, condenser: 88, superheat: 32, subcooling: 0.2 },
    'refrigerant_undercharge',
  ],
  [
    'has a capillary tube, and has leaked',
    { ...REACH_IN, boxAir: 52, coil: -8, condenser: 92, superheat: 70, subcooling: 0.2 },
    'refrigerant_undercharge',
  ],
  [
    'has a plugged dryer',
    { boxAir: 46, coil: 2, condenser: 101, superheat: 38 },
    'liquid_line_restriction',
    'txv_bulb_charge_lost',
  ],
  [
    'has a capillary tube that is nearly plugged',
    { ...REACH_IN, boxAir: 50, coil: -10, superheat: 65, subcooling: 17 },
    'liquid_line_restriction',
  ],
  [
    'has a plugged capillary tube',
    { ...REACH_IN, boxAir: 60, suction: -9, condenser: 90, subcooling: 3 },
    'liquid_line_restriction',
  ],
  [
    'has lost its charge',
    { ...REACH_IN, boxAir: 70, suction: -9, condenser: 70, subcooling: -16 },
    'refrigerant_undercharge',
  ],
  ['has a dirty condenser', { coil: 27, condenser: 123, subcooling: 4 }, 'dirty_condenser'],
  ['has a dead condenser fan', { boxAir: 39, coil: 33, condenser: 140, subcooling: 4 }, 'dirty_condenser'],
  [
    'has a dirty condenser, and is 5 °F too warm',
    { boxAir: 40, coil: 31, condenser: 120, subcooling: 4 },
    'dirty_condenser',
  ],
  [
    'has too much refrigerant, and is 5 °F too warm',
    { boxAir: 40, coil: 31, condenser: 118, subcooling: 24 },
    'refrigerant_overcharge',
  ],
  ['has a valve that floods its coil', { superheat: 0.5 }, 'txv_bulb_loose'],
  ['has such a valve, and is too warm', { boxAir: 45, coil: 39, condenser: 110, superheat: -1 }, 'txv_bulb_loose'],
];

/**
 * Gives undefined where the engine has made no list, which differs from an empty one: a test that
 * expects [] also proves that there were readings to judge.
 */
const faultsOf = ({ diagnostics }: RAVAzedavo) => diagnostics.multi_point_analysis?.map(({ type }) => type);

it.each(SOUND)('a sound cold box that %s', (_, box) => {
  const engine = diagnose(box);
  expect(faultsOf(engine)).toEqual([]);
  // Findings with a score of 0 are let through. Unsteady or missing key readings produce such a
  // finding, but they also appear among the faults, so the expectation above catches them.
  expect(engine.diagnostics.single_point_analysis?.filter(({ score }) => score)).toEqual([]);
});

it.each(FAULTY)('a cold box that %s', (_, box, ...faults) => {
  // Sorting drops the ranking, so these rows say which faults are listed and not which is the
  // gravest. It works on the new array from faultsOf and leaves the engine's own list as it is.
  expect(faultsOf(diagnose(box))?.sort()).toEqual(faults);
});

/**
 * Gives only what the calls share. Whatever a call adds after the spread wins, as outdoor and box
 * do in several rows.
 */
const COOLER: ServiceCall = { mode: 'Refrigeration', refrigerant: 'R404A', box: 36, outdoor: 80 };
/**
 * Gauges hold the suction pressure first, then the head pressure. Two rows below reuse these
 * readings under a wrong refrigerant: the pressures stay, but stand for other saturation
 * temperatures, so the lines no longer fit them.
 */
const RUNS: ServiceCall = {
  ...COOLER,
  returnAir: 36,
  supplyAir: 28,
  gauges: [64, 245],
  suctionLine: 36,
  liquidLine: 97,
};
/** Its solenoid valve is shut, and the compressor has pumped the coil empty. */
const RESTS: ServiceCall = {
  ...COOLER,
  returnAir: 37,
  supplyAir: 36.8,
  gauges: [12, 190],
  suctionLine: 58,
  liquidLine: 85,
};
/** Its fan runs, and the refrigerant is where it is coldest. */
const OFF: ServiceCall = {
  ...COOLER,
  refrigerant: 'R134a',
  device: 'Cap. Tube',
  returnAir: 38,
  supplyAir: 38.2,
  gauges: [31, 32],
  suctionLine: 52,
  liquidLine: 79,
};

// Faults are compared unsorted here, so a row also fixes their ranking, the highest score first.
// The box that has leaked a little must name the undercharge before the restriction. Rows without
// a fault describe boxes that rest, defrost or simply run.
it.each<[met: string, call: ServiceCall, ...SystemFault[]]>([
  [
    'that has leaked',
    { ...COOLER, returnAir: 48, supplyAir: 45, gauges: [56, 227], suctionLine: 51, liquidLine: 97 },
    'refrigerant_undercharge',
  ],
  [
    'that has leaked a little',
    { ...COOLER, returnAir: 42, supplyAir: 38, gauges: [44, 229], suctionLine: 43.5, liquidLine: 96.5 },
    'refrigerant_undercharge',
    'liquid_line_restriction',
    'txv_bulb_charge_lost',
  ],
  [
    'that hardly cools any more',
    { ...COOLER, returnAir: 45, supplyAir: 43.5, gauges: [35, 219], suctionLine: 44, liquidLine: 97.5 },
    'refrigerant_undercharge',
  ],
  [
    'whose compressor is dead',
    { ...COOLER, returnAir: 44, supplyAir: 44, gauges: [90, 92], suctionLine: 46, liquidLine: 80 },
    'compressor_bad_valves_open_bypass',
  ],
  [
    'that is to freeze, but has iced up',
    { ...COOLER, box: 0, returnAir: 20, supplyAir: 12, gauges: [29, 205], suctionLine: 0, liquidLine: 82 },
    'low_airflow',
  ],
  [
    'so full of ice that no air gets through',
    { ...COOLER, returnAir: 44, supplyAir: 43, gauges: [30, 200], suctionLine: 2, liquidLine: 84 },
    'low_airflow',
  ],
  [
    'whose solenoid valve stays shut',
    { ...COOLER, outdoor: 82, returnAir: 52, supplyAir: 51.7, gauges: [8, 186], suctionLine: 68, liquidLine: 83 },
    'liquid_line_restriction',
    'txv_bulb_charge_lost',
    'refrigerant_undercharge',
  ],
  [
    'that has leaked, and whose coil was built to be colder',
    { ...COOLER, difference: 15, returnAir: 48, supplyAir: 45, gauges: [56, 227], suctionLine: 51, liquidLine: 97 },
    'refrigerant_undercharge',
  ],
  [
    'that has iced up, though its suction line gains heat',
    { ...COOLER, returnAir: 46, supplyAir: 40, gauges: [46, 226], suctionLine: 32, liquidLine: 95 },
    'low_airflow',
  ],
  [
    'whose fans are dead, before it gets warm',
    { ...COOLER, returnAir: 40, supplyAir: 39, gauges: [37, 216], suctionLine: 14, liquidLine: 90 },
    'low_airflow',
  ],
  [
    'with a dirty condenser, while the supply air probe hangs in the box',
    { ...COOLER, outdoor: 90, returnAir: 39, supplyAir: 38.5, gauges: [70, 355], suctionLine: 46, liquidLine: 125 },
    'dirty_condenser',
  ],
  [
    'that is empty, before it gets warm',
    { ...COOLER, outdoor: 85, returnAir: 39, supplyAir: 39, gauges: [5, 5], suctionLine: 70, liquidLine: 85 },
    'refrigerant_undercharge',
  ],
  [
    'whose compressor is dead behind a valve that holds the pressure',
    { ...COOLER, outdoor: 85, returnAir: 60, supplyAir: 60, gauges: [120, 191], suctionLine: 74, liquidLine: 85 },
    'compressor_bad_valves_open_bypass',
  ],
  // Each test begins with R410A.
  ['with R-404A, read as R410A', { ...RUNS, refrigerant: 'R410A' }, 'check_liquid_line_probe_placement'],
  ['with R-404A, read as R134a', { ...RUNS, refrigerant: 'R134a' }, 'check_liquid_line_probe_placement'],
  ['that runs well', RUNS],
  ['that rests', RESTS],
  ['that rests in a hot kitchen', { ...RESTS, outdoor: 98, gauges: [12, 240], suctionLine: 76, liquidLine: 99 }],
  ['that rests in winter', { ...RESTS, outdoor: 25, gauges: [45, 62], suctionLine: 34, liquidLine: 26 }],
  ['whose compressor is off', OFF],
  ['that defrosts', { ...OFF, returnAir: 45, supplyAir: 44, gauges: [28, 29] }],
  [
    'whose ice still cools the air',
    { ...RESTS, outdoor: 85, returnAir: 41, supplyAir: 36, gauges: [10, 191], suctionLine: 60, liquidLine: 85 },
  ],
  [
    'that freezes, and defrosts',
    { ...RESTS, box: 0, returnAir: 7, supplyAir: 30, gauges: [60, 175], suctionLine: 44, liquidLine: 81 },
  ],
  [
    'that freezes behind glass, with a capillary tube',
    {
      ...COOLER,
      refrigerant: 'R290',
      device: 'Cap. Tube',
      box: -5,
      returnAir: -5,
      supplyAir: -13,
      gauges: [8, 174],
      suctionLine: 20,
      liquidLine: 93,
    },
  ],
  [
    'with a small condenser',
    {
      ...OFF,
      outdoor: 78,
      supplyAir: 29,
      gauges: [18, 138],
      suctionLine: 45,
      liquidLine: 98,
    },
  ],
])('a technician finds a cold box %s', (_, call, ...faults) => {
  // For a row that ends after its call, the rest parameter is an empty array, and the engine must
  // list nothing.
  expect(faultsOf(answerCall(call))).toEqual(faults);
});

it('a restriction that has been dismissed stays away', () => {
  // The same readings as the plugged capillary tube in the table of faulty boxes, where the
  // restriction is listed.
  const engine = diagnose({ ...REACH_IN, boxAir: 60, suction: -9, condenser: 90, subcooling: 3 });
  engine.diagnostics.multi_point_analysis_cleared = ['liquid_line_restriction'];
  // The list is made during a run, so the dismissal shows only after another one. It also has to
  // outlast that run.
  engine.runCalculations();
  expect(faultsOf(engine)).toEqual([]);
});

it('liquid that returns through a capillary tube is out of range', () => {
  // The coil is at 25 °F and the suction line at about 25.3 °F, which is hardly any superheat.
  const { diagnostics } = diagnose({ device: 'Cap. Tube', superheat: 0.3 });
  expect(diagnostics.superheat?.target_ref).toBe(-1);
});

// The reach-in's coil is at 20 °F, so its suction line is at about 90, 95 and 50 °F in these rows.
// Behind a capillary tube the limit lies between 70 and 75 °F of superheat, while a valve is
// already judged high at 30.
it.each([
  ['Cap. Tube', 70, 0],
  ['Cap. Tube', 75, 1],
  // Nothing warms the suction line behind a valve.
  ['TXV', 30, 1],
])('behind a %s, %d °F of superheat are judged %d, and so is the suction line', (device, superheat, verdict) => {
  const { diagnostics } = diagnose({ ...REACH_IN, device, superheat });
  const { superheat: ofSuperheat, temperature_suction_line_condenser: ofLine, system_wide } = diagnostics;
  expect([ofSuperheat?.target_ref, ofLine?.target_ref]).toEqual([verdict, verdict]);
  // A 0 means that the check has run and found nothing. A counter that could not be worked out
  // would be undefined and fail.
  expect(system_wide.suction_line_temp_high).toBe(0);
});

// With 25 °F outdoors, 104 °F is 79 °F above the air and still right, because the control holds
// the condenser there. Both verdicts must agree, or the technician would read two different things
// from one condition.
it.each([
  // The fans start at 105 °F.
  [104, 0],
  [107, 1],
])('in winter a condenser held at %d °F is judged %d, as its pressure is', (condenser, verdict) => {
  const { diagnostics } = diagnose({ outdoor: 25, condenser, control: 'Fan Cycling' });
  const { temperature_difference_condenser: ofDifference, pressure_condenser: ofPressure } = diagnostics;
  expect([ofDifference?.target_ref, ofPressure?.target_ref]).toEqual([verdict, verdict]);
});

it('only a measured airflow tells the capacity of a cold box, and no air conditioner’s airflow judges it', () => {
  const engine = diagnose({});
  const power = { power_condenser: 900, power_ahu: 100 };
  Object.assign(engine, { electrical_capture_type: 'Power', electrical_capture_type_ahu: 'Power' });
  // Readings stay in the engine from one call to the next, so the later calls still have the
  // electrical power of the first.
  const results = (readings: object) => {
    Object.assign(engine.data, readings);
    for (let pass = 0; pass < 2; pass++) engine.runCalculations();
    const { capacity_total, capacity_latent, dehumidification, power_fan_draw_ahu, cop } = engine.data;
    const efficiency = knownReading(engine, 'efficiency');
    return [capacity_total, capacity_latent, dehumidification, power_fan_draw_ahu, cop, efficiency];
  };
  // A rated airflow may be left of the air conditioner before.
  engine.airflow_rated = '1200';
  // A set with undefined as its sole member proves that none of the six results has a value.
  expect(new Set(results(power))).toEqual(new Set([undefined]));
  const known = results({ airflow: 3000 });
  // A result that is missing becomes NaN, which is not above 0, so this also fails for an absent
  // one.
  expect(known.every((result) => Number(result) > 0)).toBe(true);
  expect(engine.diagnostics.airflow?.target_ref).toBeUndefined();
  // Object.assign copies a value of undefined too, which takes the airflow away again. Results of
  // the run before must vanish with it instead of staying behind.
  expect(new Set(results({ airflow: undefined }))).toEqual(new Set([undefined]));
});

// Guards against taking 0 for an empty field, as a test for truth would.
it('a suction line and the air of a box at 0 °F are readings', () => {
  const { data } = diagnose({ box: 0, superheat: 10 });
  const dewPoint = Number(data.temperature_suction_line_condenser) - Number(data.superheat);
  // Air enters at 0 °F and leaves at -8 °F.
  expect(data.temperature_split).toBe(8);
  // A superheat that is just the negated dew point puts the suction line at 0 °F: with a dew point
  // near -10 °F, it is about 10.
  const engine = diagnose({ box: 0, superheat: -dewPoint });
  expect(Number(engine.data.temperature_suction_line_condenser)).toBeCloseTo(0, 9);
  // Adding and subtracting may leave a tiny remainder, which would pass as a reading, so the exact
  // 0 is set by hand.
  engine.data.temperature_suction_line_condenser = 0;
  engine.runCalculations();
  expect(Number(engine.data.superheat)).toBeCloseTo(-dewPoint, 6);
});

// The coil is meant to be 10 °F below the box, so the zero falls on the box in one row and on the
// coil in the other. As the coil sits at its design temperature, target and reading must agree to
// within 0.05 psi. A missing target becomes NaN and fails.
it.each([0, 10])('a box at %d °F has a suction target', (box) => {
  const { targets, data } = diagnose({ box });
  expect(Number(targets.pressure_evaporator)).toBeCloseTo(Number(data.pressure_evaporator), 1);
});
