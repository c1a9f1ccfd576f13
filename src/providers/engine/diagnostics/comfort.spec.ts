/*
 * Puts the readings of a house through the engine and checks what it finds, in cooling and in
 * heating, with gauges and without. Each case goes through engineOf, which fills in what the house
 * leaves out, sets up an engine from createEngine, writes the readings and runs the calculations.
 * faultsOf then reduces the engine to the names of its faults. The two large tables compare these
 * names, first for sound systems and then for faulty ones; the later tests also look at
 * capacities, targets and saved values. Cases spread the shared houses into new objects and never
 * change them.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../create-engine';
import { shownVerdict } from './compare-targets';
import { targetsToSave } from '../targets/judged';

/** Readings of an R410A system with nothing but gauges, clamps and air probes. °F, psig and % */
interface House {
  /**
   * Left out, it is 95 when cooling and 47 when heating.
   */
  outdoor?: number;
  /**
   * Left out, it is 75 °F at 50% when cooling and 70 °F at 40% when heating. A pair without its
   * humidity stays without it, since the default replaces only the whole pair.
   */
  returnAir?: [dryBulb: number, humidity?: number];
  supplyAir: [dryBulb: number, humidity?: number];
  /** None without gauges. */
  suction?: number;
  /**
   * This one decides whether the house counts as having gauges. A suction pressure alone would
   * still be written, but in a mode without gauges.
   */
  head?: number;
  suctionLine: number;
  liquidLine: number;
  device?: string;
  /**
   * Nominal CFM per ton, as a string. With the 3 tons that engineOf sets, '400' stands for 1,200
   * CFM and '350' for 1,050.
   */
  perTon?: string;
  heats?: true;
  systemType?: string;
  /** Measured, CFM. */
  airflow?: number;
  /** psia */
  atmosphere?: number;
}

/**
 * The default of outdoor depends on heats, so heats must come before it in the pattern. What is
 * not named here stays in readings.
 */
function engineOf({ heats, device = 'TXV', perTon = '400', outdoor = heats ? 47 : 95, ...readings }: House) {
  const { returnAir = heats ? [70, 40] : [75, 50], supplyAir } = readings;
  const { engine, globals } = createEngine();
  const hasGauges = readings.head !== undefined;
  if (hasGauges) engine.mode = heats ? 'Heat Pump' : 'efficiency';
  else engine.mode = heats ? 'nist-efficiency-hp' : 'nist-efficiency';
  // The mode is kept in two places, and both must agree before the first pass.
  globals.mode = engine.mode;
  engine.tonnage_nominal = 3;
  if (readings.systemType) engine.system_type = readings.systemType;
  engine.metering_device = device;
  engine.makeRefrigerantActive('R410A');
  engine.makeAirflowActive(perTon);
  engine.makeSEERActive('13-16');
  // Written only if given, so that the other houses keep the pressure that the engine starts with.
  if (readings.atmosphere) engine.data.pressure_atmospheric = readings.atmosphere;
  // A reading that the house lacks is written as undefined, and so replaces whatever value the
  // engine started with.
  Object.assign(engine.data, {
    airflow: readings.airflow,
    pressure_evaporator: readings.suction,
    pressure_condenser: readings.head,
    temperature_suction_line_condenser: readings.suctionLine,
    temperature_liquid_line: readings.liquidLine,
    temperature_outdoor_dry_bulb: outdoor,
    temperature_entering_dry_bulb: returnAir[0],
    relative_humidity_entering: returnAir[1],
    temperature_leaving_dry_bulb: supplyAir[0],
    relative_humidity_leaving: supplyAir[1],
  });
  // With several passes, a value that one pass leaves behind can enter the next before a test
  // looks at the verdict.
  for (let pass = 0; pass < 3; pass++) engine.runCalculations();
  return engine;
}

/**
 * Keeps the order of the list, so the tables below check which fault comes first as well as which
 * ones are found.
 */
const faultsOf = (house: House) => engineOf(house).diagnostics.multi_point_analysis?.map(({ type }) => type);

/**
 * The base of the cooling cases: a row changes only the readings that its fault or climate would
 * move. At 118 psig R410A boils at about 40 °F, so a suction line of 52 °F means some 12 °F of
 * superheat.
 */
const SUMMER: House = { supplyAir: [57, 78], suction: 118, head: 378, suctionLine: 52, liquidLine: 103 };
/**
 * Carries heats, so each row that spreads it also gets the defaults and the mode for heating.
 */
const WINTER: House = { heats: true, supplyAir: [98, 15], suction: 99, head: 359, suctionLine: 41, liquidLine: 99 };

/** Its thin line is cold behind the valve. */
const MINI_SPLIT: House = {
  systemType: 'Mini-split',
  perTon: '350',
  outdoor: 88,
  supplyAir: [54, 90],
  suctionLine: 52,
  liquidLine: 49,
};

// These rows guard against false alarms. The explicit tuple type lets a row pass [57, 78] as a
// pair, where plain inference would make it a list of any length.
it.each<[string, House]>([
  ['the usual airflow', SUMMER],
  ['little air, as in damp country', { ...SUMMER, perTon: '350', supplyAir: [55, 80], suction: 115, suctionLine: 50 }],
  ['much air, as in dry country', { ...SUMMER, perTon: '450', supplyAir: [58, 77], suction: 120, suctionLine: 53 }],
  [
    'little air in great heat',
    { ...SUMMER, perTon: '350', outdoor: 105, supplyAir: [54, 80], head: 454, suctionLine: 49, liquidLine: 115 },
  ],
  [
    'a piston on a warm day',
    { device: 'Piston', outdoor: 85, supplyAir: [56, 77], suction: 113, head: 330, suctionLine: 54, liquidLine: 92 },
  ],
  [
    'a fixed orifice',
    { device: 'Fixed Orifice', supplyAir: [56.5, 79], suction: 120.5, head: 378, suctionLine: 48, liquidLine: 105 },
  ],
  ['to heat', WINTER],
  ['to heat with an indoor coil that subcools a lot', { ...WINTER, head: 363, liquidLine: 91 }],
  ['to heat with much air', { ...WINTER, perTon: '450', supplyAir: [95, 17], head: 345, liquidLine: 96 }],
  [
    'to heat in a frost',
    { ...WINTER, outdoor: 17, supplyAir: [89, 21], suction: 54, head: 303, suctionLine: 13, liquidLine: 83 },
  ],
  ['to heat with a piston and no subcooling', { ...WINTER, device: 'Piston', suctionLine: 40, liquidLine: 109 }],
  [
    'to heat on a mild day with a piston and no gauges',
    { heats: true, device: 'Piston', outdoor: 55, supplyAir: [98, 15], suctionLine: 52, liquidLine: 92 },
  ],
  ['to heat with much subcooling and no gauges', { heats: true, supplyAir: [98, 15], suctionLine: 41, liquidLine: 84 }],
  ['a good condenser and no gauges', { returnAir: [80, 51], supplyAir: [61, 88], suctionLine: 60.5, liquidLine: 100 }],
  [
    'a warm coil in great heat and no gauges',
    { outdoor: 105, returnAir: [80, 51], supplyAir: [62, 85], suctionLine: 65, liquidLine: 115 },
  ],
  ['its valve outdoors and no gauges', MINI_SPLIT],
  [
    'its valve outdoors, in a humid house',
    { ...MINI_SPLIT, returnAir: [75, 66], supplyAir: [57, 90], suction: 112, head: 325 },
  ],
  [
    'a house at 88 °F',
    { returnAir: [88, 45], supplyAir: [67, 77], suction: 141, head: 395, suctionLine: 62.6, liquidLine: 106.4 },
  ],
])('nothing is wrong with a system that has %s', (_, house) => {
  // An analysis that was never made fails here too, since undefined does not equal an empty list.
  expect(faultsOf(house)).toEqual([]);
});

// Compare rows with SUMMER to see what tells faults apart. A high charge raises the head from 378
// to 405 but cools the liquid line from 103 to 96, while a dirty condenser raises both, to 475 and
// 112. With both faults the head rises further, to 510, and the liquid is at 108.
it.each<[string, House, string[]]>([
  // The small split of a starved coil looks like warm air from a leaking duct.
  [
    'a low charge and little air',
    { perTon: '350', supplyAir: [56.1, 83], suction: 114.6, head: 373.7, suctionLine: 62.4, liquidLine: 111.4 },
    ['refrigerant_undercharge'],
  ],
  // In humid air the coil takes out more water, and less heat.
  [
    'a measured airflow in a humid house',
    { ...SUMMER, returnAir: [75, 65], supplyAir: [60, 80], suction: 122, suctionLine: 54, airflow: 1100 },
    ['airflow_measured_vs_estimated_low'],
  ],
  ['a high charge', { ...SUMMER, head: 405, suctionLine: 51, liquidLine: 96 }, ['refrigerant_overcharge']],
  ['a clogged filter', { ...SUMMER, supplyAir: [46, 88], suction: 101, head: 368, suctionLine: 43 }, ['low_airflow']],
  ['a dirty condenser', { ...SUMMER, suction: 121, head: 475, liquidLine: 112 }, ['dirty_condenser']],
  [
    'a dirty condenser and a high charge',
    { ...SUMMER, suction: 120, head: 510, liquidLine: 108 },
    ['dirty_condenser', 'refrigerant_overcharge'],
  ],
  [
    'a dirty condenser, a high charge and a piston',
    { ...SUMMER, device: 'Piston', suction: 122, head: 560, suctionLine: 49, liquidLine: 108 },
    ['dirty_condenser'],
  ],
  // Its efficiency has not been entered, and the usual one means a larger condenser.
  [
    'a high charge and a small condenser',
    { ...SUMMER, head: 432, suctionLine: 51, liquidLine: 98.5 },
    ['refrigerant_overcharge'],
  ],
  [
    'a clogged filter at 10,000 ft',
    { atmosphere: 10.1, supplyAir: [46.5, 86], suction: 104, head: 405, suctionLine: 42, liquidLine: 106 },
    ['low_airflow'],
  ],
  [
    'warm air in its return duct',
    { ...SUMMER, supplyAir: [62, 78], suction: 129, suctionLine: 56 },
    ['return_duct_leakage_suspected', 'sensible_capacity_low'],
  ],
  [
    'far too much air, and a condenser that is large for it',
    { supplyAir: [60, 75], suction: 123.7, head: 371.7, suctionLine: 54.2, liquidLine: 101 },
    ['sensible_capacity_low', 'return_duct_leakage_suspected'],
  ],
  [
    'far too much air, and no ducts',
    { ...MINI_SPLIT, supplyAir: [62, 75], suctionLine: 56, liquidLine: 52 },
    ['high_airflow', 'sensible_capacity_low'],
  ],
  // A worn compressor would flood the coil.
  [
    'far too much air, and a piston',
    { device: 'Piston', supplyAir: [61, 75], suction: 129, head: 350, suctionLine: 52, liquidLine: 99 },
    ['return_duct_leakage_suspected', 'sensible_capacity_low'],
  ],
  // The coil is as warm as the usual airflow would leave it.
  [
    'much air, and a piston that is too small',
    {
      device: 'Piston',
      perTon: '450',
      supplyAir: [58.6, 74],
      suction: 114.9,
      head: 378.9,
      suctionLine: 58.9,
      liquidLine: 100.8,
    },
    ['liquid_line_restriction'],
  ],
  // A valve that is too large does the same, but nobody replaces it before he has looked at the bulb.
  [
    'a loose bulb',
    { ...SUMMER, suction: 129, suctionLine: 47, liquidLine: 112 },
    ['txv_bulb_loose', 'oversized_or_missing_piston'],
  ],
  // The list has no fault for it, but shows that it cools too little. It must not blame too much air.
  [
    'a worn compressor',
    { ...SUMMER, supplyAir: [59, 78], suction: 131, head: 357, suctionLine: 56 },
    ['sensible_capacity_low'],
  ],
  [
    'to heat with a low charge',
    { ...WINTER, suction: 87, head: 335, suctionLine: 44, liquidLine: 104 },
    ['refrigerant_undercharge'],
  ],
  ['to heat with a high charge', { ...WINTER, head: 388, suctionLine: 39, liquidLine: 78 }, ['refrigerant_overcharge']],
  [
    'to heat with a low charge and no gauges',
    { heats: true, outdoor: 40, supplyAir: [92, 18.6], suctionLine: 37.5, liquidLine: 100.3 },
    ['nist_liquid_line'],
  ],
  [
    'to heat with two thirds of its charge and no gauges',
    { heats: true, outdoor: 30, supplyAir: [83.4, 25], suctionLine: 30.4, liquidLine: 86 },
    ['nist_liquid_line'],
  ],
  [
    'to heat with a piston, a low charge and no gauges',
    { heats: true, device: 'Piston', outdoor: 42, supplyAir: [94.5, 15], suctionLine: 38.4, liquidLine: 101.3 },
    ['nist_suction_line'],
  ],
  [
    'a piston, a clogged condenser and no gauges',
    { device: 'Piston', supplyAir: [56.8, 80], suctionLine: 45.7, liquidLine: 133.2 },
    ['dirty_condenser'],
  ],
  [
    'a dead condenser fan and no gauges',
    { supplyAir: [64, 70], suctionLine: 52, liquidLine: 140 },
    ['dirty_condenser', 'sensible_capacity_low'],
  ],
  [
    'its clamp on the hot gas and no gauges',
    { device: 'Piston', supplyAir: [58, 80], suctionLine: 47, liquidLine: 160 },
    ['check_liquid_line_probe_placement'],
  ],
  [
    'its valve outdoors, a low charge and no gauges',
    { ...MINI_SPLIT, supplyAir: [60, 75], suctionLine: 67 },
    ['suction_line_temp_high', 'refrigerant_undercharge', 'sensible_capacity_low'],
  ],
  [
    'a split system that is entered as a mini-split, a low charge and no gauges',
    { ...MINI_SPLIT, suctionLine: 60, liquidLine: 104 },
    ['nist_liquid_line'],
  ],
  // The condenser is the indoor coil: it is hot, but clean.
  ['to heat with a clogged filter', { ...WINTER, supplyAir: [124, 7], head: 488, liquidLine: 117 }, ['low_airflow']],
])('finds what is wrong with a system that has %s', (_, house, faults) => {
  // The whole list must match: one more fault, or the same ones in another order, fails the row.
  expect(faultsOf(house)).toEqual(faults);
});

// The return air is at 70 °F, so the first two rows carry the same heat: 1,200 CFM * 27 °F = 1,350
// CFM * 24 °F = 32,400. The third has 1,200 * 20 = 24,000, about a quarter less.
it.each([
  // A band of a tenth below what 1,200 CFM carry at the usual split, and with more air no more heat.
  ['400', 1200, 97, []],
  ['450', 1350, 94, []],
  ['400', 1200, 90, ['sensible_capacity_low', 'airflow_measured_vs_estimated_low']],
])(
  'the heat that a measured airflow carries, at %s CFM per ton: %d CFM at %d °F',
  (perTon, airflow, supply, faults) => {
    // The first and third rows differ in nothing but the supply temperature, so that alone must
    // bring up both faults, even the one about the airflow.
    expect(faultsOf({ ...WINTER, perTon, airflow, supplyAir: [supply, 17] })).toEqual(faults);
  },
);

// The split is 75 - 63.5 = 11.5 °F, against 18 °F in SUMMER. Read as a sign of more air, it would
// raise the airflow by more than half, and the capacity with it.
it('a starved coil is not credited with the air that its small split suggests', () => {
  // The ratio may be off by less than 0.05, so the capacity has to lie between about 22,040 and
  // 24,360 Btu/h.
  const { data } = engineOf({ supplyAir: [63.5, 62], suction: 80, head: 348, suctionLine: 71, liquidLine: 106 });
  // 55% of the charge: 23,200 Btu/h in truth.
  expect(Number(data.capacity_total) / 23_200).toBeCloseTo(1, 1);
});

// Both give nearly the same heat, but the air warms by 13.2 °F in one and by 27.4 °F in the other.
// By the usual 1.08 * CFM * rise, that is about 1,200 CFM and, behind the clogged filter, 600.
it.each([
  ['a sound heat pump in a hard frost', [83.2, 22], 278, 71.1, 17_100],
  ['a heat pump with a clogged filter in a hard frost', [97.4, 14], 355, 76.4, 17_700],
] as const)('%s still gives heat', (_, [dryBulb, humidity], head, liquidLine, heat) => {
  // The rows are readonly because of as const, and House wants a pair that can be changed, so a
  // new one is built.
  const supplyAir: House['supplyAir'] = [dryBulb, humidity];
  const { data } = engineOf({ heats: true, outdoor: 0, supplyAir, suction: 35, head, suctionLine: -2, liquidLine });
  // Only a lower bound, about 10,300 Btu/h for the first row. A missing capacity becomes NaN and
  // fails as well.
  expect(Number(data.capacity_total) / heat).toBeGreaterThan(0.6);
});

it('no chart for cooling judges the superheat of a heat pump that heats', () => {
  const { targets, diagnostics } = engineOf({ ...WINTER, device: 'Piston', suctionLine: 36, liquidLine: 109 });
  // Both the target and the reference of the verdict are checked, as either could bring the chart
  // back. Having no verdict at all also passes.
  expect([targets.superheat, diagnostics.superheat?.target_ref]).toEqual([undefined, undefined]);
});

it('what follows from the pressure outdoors is not judged without gauges, nor in a saved test', () => {
  // Without a head, engineOf chooses the heating mode that has no gauges.
  const engine = engineOf({ heats: true, outdoor: 17, supplyAir: [86, 20], suctionLine: 14, liquidLine: 83 });
  const saved = targetsToSave(engine);
  for (const quantity of ['superheat', 'subcooling', 'temperature_suction_line_condenser'] as const) {
    // The screen and the saved test are checked separately, since each gets its values through a
    // function of its own.
    expect(shownVerdict(engine, quantity)).toBeUndefined();
    expect(saved).not.toHaveProperty(`${quantity}_ideal_low`);
  }
});

it.each([
  ['with', 38, 22],
  ['without', undefined, undefined],
])('a worn compressor shows in heating %s a hygrometer', (_, entering, leaving) => {
  // Against WINTER the suction is higher, 125 instead of 99, and the head lower, 280 instead of
  // 359: the compressor hardly builds up a difference. Here as const keeps heats as the literal
  // true that House asks for.
  const worn = { heats: true, suction: 125, head: 280, suctionLine: 46, liquidLine: 85 } as const;
  // The return air is given even without its humidity, or the default of 40% would step in and the
  // second row would have a hygrometer after all.
  const { data, diagnostics } = engineOf({ ...worn, returnAir: [70, entering], supplyAir: [85, leaving] });
  // Other faults may stand beside this one, so the list is not compared as a whole.
  expect(diagnostics.multi_point_analysis?.map(({ type }) => type)).toContain('sensible_capacity_low');
  // Without the humidity no capacity is shown.
  expect(data.capacity_sensible === undefined).toBe(entering === undefined);
});
