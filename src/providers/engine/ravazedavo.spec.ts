/*
 * Drives the measurement engine through complete calculation passes and checks what comes out
 * against hand calculations, chart values and limits. Most cooling cases build an engine from one
 * shared set of air conditioner readings, change a few of them, choose a mode if it matters, and
 * then run the passes; the mode and the readings must be in place before that. Furnace cases write
 * into the heating readings and run the separate heating check instead. The results are read from
 * the engine's own data, targets and diagnostics, so a further pass on the same engine may change
 * what an earlier line has looked at.
 */
import { describe, expect, it } from 'vitest';
import { createEngine } from './create-engine';
import type { RAVAzedavo } from './ravazedavo';
import type { Data } from './state/families';
import { INITIAL_DATA_KEYS } from './state/keys';
import { knownReading } from './state/known-reading';
import type { TestMode } from '../global-vars/records';

const AIR_CONDITIONER: Data = {
  temperature_entering_dry_bulb: 75,
  relative_humidity_entering: 50,
  temperature_leaving_dry_bulb: 55,
  relative_humidity_leaving: 81,
  temperature_outdoor_dry_bulb: 85,
  temperature_suction_line_condenser: 50,
  temperature_liquid_line: 95,
  pressure_evaporator: 118,
  pressure_condenser: 350,
  airflow: 800,
  voltage_l1: 220,
  amperage_l1: 7,
  voltage_l1_ahu: 110,
  amperage_l1_ahu: 3,
};

/** Results settle on the second pass. */
function settle(engine: RAVAzedavo): Data {
  engine.runCalculations();
  engine.runCalculations();
  // This is the engine's own data object and not a copy.
  return engine.data;
}

/**
 * Overrides are assigned last, so they win over the shared readings, and an explicit undefined
 * takes a reading away. No pass has run yet, which lets a test still set the mode.
 */
function measured(readings: Data = {}): RAVAzedavo {
  const { engine } = createEngine();
  engine.tonnage_nominal = 2;
  Object.assign(engine.data, AIR_CONDITIONER, readings);
  return engine;
}

describe('a cooling pass', () => {
  it('agrees with a calculation by hand for an R410A system', () => {
    const engine = measured();
    const data = settle(engine);

    // Pressure chart: R410A boils at 40 °F and 118 psig, and condenses between 106 and 107 °F at 350 psig.
    expect(data.superheat).toBeCloseTo(50 - 40, 0);
    // With 0 decimals toBeCloseTo allows a difference below 0.5, so a subcooling between 11.1 and
    // 12.1 passes for the 11.6 expected here.
    expect(data.subcooling).toBeCloseTo(106.6 - 95, 0);
    expect(data.approach).toBe(10);
    // Gauge pressures need the 14.7 psi of the atmosphere added before they can be divided: 364.7
    // / 132.7 is about 2.75, while 350 / 118 would give 2.97.
    expect(data.compression_ratio).toBeCloseTo((350 + 14.7) / (118 + 14.7), 2);

    // Psychrometric chart: 28.1 and 21.25 Btu/lb; a cubic foot weighs 0.0738 lb.
    const total = 60 * 0.0738 * 800 * (28.1 - 21.25);
    // Comparing the ratio with 1 makes the tolerance relative: half a percent of about 24,265
    // Btu/h here, and five percent of 17,280 Btu/h for the sensible part below.
    expect(Number(data.capacity_total) / total).toBeCloseTo(1, 2);
    expect(Number(data.capacity_sensible) / (1.08 * 800 * 20)).toBeCloseTo(1, 1);
    // 0.95 × 220 × 7 is 1463, and 0.95 × 110 × 3 is 313.5, which counts as 314 once rounded.
    expect(data.power_total).toBe(1463 + 314);
    expect(Number(data.efficiency)).toBeCloseTo(Number(data.capacity_total) / 1777, 6);

    // 1.12 × SEER - 0.02 × SEER² is the EER that the sensible heat would give at its usual share.
    const [seer, share] = [Number(data.efficiency_seasonal), Number(engine.targets.sensible_heat_ratio)];
    expect(1.12 * seer - 0.02 * seer ** 2).toBeCloseTo(Number(data.capacity_sensible) / share / 1777, 1);
    const air = {
      enthalpy_entering: 28.1,
      enthalpy_leaving: 21.25,
      enthalpy_delta: 6.85,
      dew_point_entering: 55.1,
      dew_point_leaving: 49.3,
      density_entering: 0.0738,
      density_leaving: 0.0767,
      temperature_entering_wet_bulb: 62.5,
      temperature_leaving_wet_bulb: 51.7,
      temperature_saturation_evaporator: 40,
      temperature_saturation_condenser: 106.6,
      temperature_split: 20,
      // 60 min × 800 CFM × 0.0731 lb × (0.00924 - 0.00743) lb of water, of which 8.33 lb make a gallon.
      dehumidification: 6.35,
      dehumidification_alt: 6.35 / 8.33,
      bypass_factor: (55 - 49.3) / (75 - 49.3),
      power_fan_draw_ahu: 314 / 800,
      tonnage: total / 12_000,
    };
    // The values reach from 0.0738 to 106.6, so no fixed number of decimals would suit them all;
    // each may be off by less than one percent. The key goes along as the message, so that a
    // failure names the reading.
    for (const [key, byHand] of Object.entries(air))
      expect(Math.abs(Number(data[key as keyof Data]) / byHand - 1), key).toBeLessThan(0.01);

    for (const [stream, wetBulb, humidity] of [
      ['entering', 62.5, 50],
      ['leaving', 51.7, 81],
    ] as const) {
      // The wet bulb has to match the chart within half a degree, and the humidity has to come
      // back within half a percent of the 50 and 81 that were entered.
      expect(engine.calculateWetBulb(stream)).toBeCloseTo(wetBulb, 0);
      expect(engine.calculateRelativeHumidity(stream)).toBeCloseTo(humidity, 0);
    }

    // The counterpart of the undercharge case below: with healthy readings superheat is on target
    // and the list of faults is empty, not undefined.
    expect(engine.diagnostics.superheat?.target_ref).toBe(0);
    expect(engine.diagnostics.multi_point_analysis).toEqual([]);
  });

  it('tells how far the coils of a cold box are from their air', () => {
    const engine = measured();
    engine.mode = engine.globalVars.mode = 'Refrigeration';
    const data = settle(engine);
    // The evaporator is compared with the entering air, 75 - 40 = 35 °F, and the condenser with
    // the outdoor air, 106.6 - 85 = 21.6 °F.
    expect(Number(data.temperature_difference_evaporator)).toBeCloseTo(75 - 40, 0);
    expect(Number(data.temperature_difference_condenser)).toBeCloseTo(106.6 - 85, 0);
    // A watt is 3.413 Btu/h, so dividing Btu/h per watt by it leaves a ratio without a unit, about
    // 4 here.
    expect(Number(data.cop)).toBeCloseTo(Number(data.capacity_total) / 1777 / 3.413, 3);
  });

  it('finds a charge that is too low', () => {
    // Both pressures drop while the suction line gets warmer, which raises superheat and leaves
    // little subcooling. The fault has to come first in the list; others may follow it.
    const engine = measured({
      pressure_evaporator: 95,
      pressure_condenser: 290,
      temperature_suction_line_condenser: 62,
      temperature_liquid_line: 91,
    });
    settle(engine);
    expect(engine.diagnostics.multi_point_analysis?.[0]?.type).toBe('refrigerant_undercharge');
  });

  it('measures from the air around the gauge line when no gauge is connected', () => {
    // The expected superheat is 60 - (-60) = 120 °F. A precision of -1 allows a difference below 5
    // °F, and the pressure itself must come back as null rather than as the 0 that was calculated
    // with.
    const data = settle(measured({ pressure_evaporator: undefined, temperature_suction_line_condenser: 60 }));
    // R410A boils near -60 °F at 0 psig.
    expect(data.superheat).toBeCloseTo(120, -1);
    expect(data.pressure_evaporator).toBeNull();
  });

  it.each([
    ['a raw superheat below 0', { temperature_suction_line_condenser: 30 }, 'superheat', 0],
    ['a vacuum deeper than any', { pressure_evaporator: -20 }, 'pressure_evaporator', -14.696],
    ['a warm coil that dries no air', { pressure_evaporator: 200 }, 'capacity_latent', 0],
  ] as const)('bounds %s', (_, readings, key, value) => {
    // A 30 °F suction line on a coil that boils at 40 °F would give -10, which has to become 0.
    // The comparison is exact, and toBe would also tell -0 from 0.
    expect(settle(measured(readings))[key]).toBe(value);
  });

  // Supply air equal to the return air means that no heat is moved, so efficiency and COP come out
  // as 0.
  const AS_RETURNED = { temperature_leaving_dry_bulb: 75, relative_humidity_leaving: 50 };
  it.each([
    ['efficiency', 'approach', { temperature_liquid_line: 85 }],
    ['efficiency', 'efficiency', AS_RETURNED],
    ['Refrigeration', 'cop', AS_RETURNED],
    ['Heat Pump', 'cop', AS_RETURNED],
  ] as const)('in mode %s takes %s of 0 for a reading, as one beside it', (mode, key, readings) => {
    // Shifts one temperature by the given amount and collects what a user would see: the text, the
    // verdict and the faults. A check that mistakes 0 for a missing reading would make the shift
    // of 0 differ from the shift of 0.001.
    const saysOf = (beside: number) => {
      const engine = measured({ temperature_outdoor_dry_bulb: mode === 'Heat Pump' ? 47 : 85, ...readings });
      engine.mode = engine.globalVars.mode = mode;
      const changed = key === 'approach' ? 'temperature_liquid_line' : 'temperature_leaving_dry_bulb';
      engine.data[changed] = Number(engine.data[changed]) + beside;
      settle(engine);
      const { [key]: verdict, multi_point_analysis: faults } = engine.diagnostics;
      return { shown: engine.prettifyData(knownReading(engine, key), '0'), verdict, faults };
    };
    expect(saysOf(0)).toEqual(saysOf(0.001));
    // Two missing readings would be equal as well, so the text itself must be 0.
    expect(saysOf(0).shown).toBe('0');
  });

  it('heats with the same air streams in reverse', () => {
    const engine = measured({ temperature_entering_dry_bulb: 70, temperature_leaving_dry_bulb: 90 });
    engine.mode = 'Heat Pump';
    const data = settle(engine);
    // The split stays positive although the supply air is now the warmer one: 90 - 70.
    expect(data.temperature_split).toBe(20);
    // 1.08 × 800 × 20 is exactly 17,280 Btu/h, and dividing by 3.413 × 1777 gives a COP of about
    // 2.85.
    expect(data.capacity_total).toBe(17280);
    expect(data.cop).toBeCloseTo(17280 / (3.413 * 1777), 6);
  });

  it.each(['efficiency', 'Heat Pump', 'Refrigeration'] as const)('calls the return air entering in mode %s', (mode) => {
    const engine = measured({
      temperature_entering_dry_bulb: 70,
      relative_humidity_entering: 40,
      temperature_leaving_dry_bulb: 90,
      relative_humidity_leaving: 21,
    });
    engine.mode = mode;
    const data = settle(engine);
    // By the psychrometric chart, at sea level: 70 °F and 40 %, 90 °F and 21 %.
    expect(data.dew_point_entering).toBeCloseTo(44.6, 0);
    expect(data.dew_point_leaving).toBeCloseTo(45.4, 0);
    expect(data.enthalpy_entering).toBeCloseTo(23.6, 0);
    expect(data.enthalpy_leaving).toBeCloseTo(28.5, 0);
    expect(Number(data.density_entering)).toBeGreaterThan(Number(data.density_leaving));
    // The enthalpy rises from about 23.6 to 28.5 in every mode here, but the difference counts as
    // positive just for the heat pump, where warming the air is the purpose.
    expect(Number(data.enthalpy_delta) > 0).toBe(mode === 'Heat Pump');
    // The supply air holds more water: none has been taken from it.
    expect(data.dehumidification).toBeLessThan(0);
    expect(data.dehumidification_alt).toBeLessThan(0);
  });

  it('leaves a measured humidity alone, and derives what is marked as derived', () => {
    const engine = measured({ relative_humidity_entering: 52 });
    // Many passes in a row would reveal a measured value that is derived again from its own
    // results and drifts a little each time.
    for (let pass = 0; pass < 600; pass++) engine.runCalculations();
    expect(engine.data.relative_humidity_entering).toBe(52);

    // Marked as calculated, the humidity gives way: it is worked out from the wet bulb of 62.5 °F
    // and returns to about 50, although 52 stood there before.
    engine.data.calculated = { relative_humidity_entering: true };
    engine.data.temperature_entering_wet_bulb = 62.5;
    engine.runCalculations();
    expect(engine.data.temperature_entering_wet_bulb).toBe(62.5);
    expect(engine.data.relative_humidity_entering).toBeCloseTo(50, 0);

    // Without the mark the wet bulb is the derived one again, and with no humidity to derive it
    // from, the old 62.5 must not linger.
    engine.data.calculated = {};
    engine.data.relative_humidity_entering = undefined;
    engine.runCalculations();
    expect(engine.data.temperature_entering_wet_bulb).toBeUndefined();
  });

  it.each([
    ['nist-efficiency', 'efficiency'],
    ['nist-efficiency-hp', 'Heat Pump'],
  ] as const)('goes from %s to %s once gauges are connected', async (nonInvasive, ordinary) => {
    const { engine, globals } = createEngine();
    engine.mode = globals.mode = nonInvasive;
    // A single pressure, even one as low as 5 psig, is enough to count as connected gauges; the
    // condenser side stays empty.
    Object.assign(engine.data, AIR_CONDITIONER, { pressure_evaporator: 5, pressure_condenser: undefined });
    engine.runCalculations();
    // The engine, the global variables and the store each hold the mode, and all three have to
    // change together.
    expect([engine.mode, globals.mode]).toEqual([ordinary, ordinary]);
    expect(await engine.collaborators.store.get('active_mode')).toBe(ordinary);
  });

  it('adds a point to the trend only for instruments, and judges stability only by their readings', () => {
    const engine = measured();
    engine.runCalculations();
    expect(engine.datalog.time_elapsed).toEqual([]);
    // Passing 'logit' marks a pass that an instrument has caused; the plain pass before it has
    // left the trend empty.
    engine.runCalculations('logit');
    expect(engine.datalog.superheat).toHaveLength(1);

    expect(engine.canRunStability).toBe(false);
    // The readings have been there all along. What changes the answer is that these three now name
    // an instrument as their source.
    engine.source = {
      temperature_entering_dry_bulb: 'Fieldpiece',
      temperature_leaving_dry_bulb: 'Fieldpiece',
      temperature_liquid_line: 'Sporlan Legacy',
    };
    engine.runCalculations();
    expect(engine.canRunStability).toBe(true);
    // The same three sources no longer suffice for a piston.
    engine.metering_device = 'Piston';
    engine.runCalculations();
    expect(engine.canRunStability).toBe(false);
  });

  it('bears whatever stands in the readings', () => {
    const modes: TestMode[] = [
      'efficiency',
      'Heat Pump',
      'nist-efficiency',
      'nist-efficiency-hp',
      'Refrigeration',
      'Gas Furnace',
    ];
    const absurd = [
      '',
      'abc',
      '12,5',
      -1e9,
      1e9,
      Infinity,
      -Infinity,
      NaN,
      0,
      null,
      undefined,
      '75',
      60,
      -20,
      300,
      100,
    ];
    let seed = 7;
    // A fixed seed gives the same sequence on every run, so a failure can be repeated. The product
    // stays far below 2^53 and is therefore exact. The first draw turns 7 into 337897, which
    // leaves 1 when divided by the six modes and so picks 'Heat Pump'.
    const pick = <T>(values: readonly T[]): T => values[(seed = (seed * 48271) % 2147483647) % values.length];
    // One engine serves all 600 runs, so whatever an absurd run leaves behind is carried into the
    // next.
    const { engine } = createEngine();
    for (let run = 0; run < 600; run++) {
      engine.mode = pick(modes);
      engine.metering_device = pick(['TXV', 'Piston', '', undefined]);
      engine.tonnage_nominal = pick(absurd);
      engine.airflow_nominal = pick(absurd);
      for (const key of INITIAL_DATA_KEYS) engine.data[key] = pick(absurd);
      engine.runCalculations('logit');
      engine.checkHeatingTargets('logit');
      // Reaching this line already shows that neither pass has thrown; beyond that, no reading may
      // be displayed as NaN.
      for (const key of INITIAL_DATA_KEYS) expect(engine.prettifyData(engine.data[key], '1')).not.toContain('NaN');
    }
  });
});

describe('a furnace pass', () => {
  it('follows the probes with the rise and tells the airflow from it', () => {
    const { engine } = createEngine();
    Object.assign(engine.data_heating, { temperature_supply: 120, temperature_return: 70 });
    Object.assign(engine.data_heating, { gas_input: 100_000, efficiency_gcv: 80 });
    Object.assign(engine.data_heating, { gas_input_low_fire: '65000', efficiency_gcv_low_fire: '82.5' });
    // A rise entered by hand that contradicts the temperatures, 120 - 70 = 50, has to survive as
    // long as no source is named for them.
    engine.data_heating.temperature_rise = 30;
    engine.checkHeatingTargets();
    expect(engine.data_heating.temperature_rise).toBe(30);

    engine.source_heating = { temperature_supply: 'Testo', temperature_return: 'Testo' };
    engine.checkHeatingTargets();
    expect(engine.data_heating.temperature_rise).toBe(50);
    expect(engine.data_heating.airflow).toBeCloseTo(80000 / (1.08 * 50), 6);
    // Inputs may be text: '65000' at '82.5' percent gives 53,625 Btu/h.
    expect(engine.data_heating).toMatchObject({ gas_output: 80_000, gas_output_low_fire: 53_625 });
    engine.data_heating.gas_input = null;
    engine.checkHeatingTargets();
    // Without an input the output is cleared, so that the earlier 80,000 doesn't stay on.
    expect(engine.data_heating.gas_output).toBeUndefined();
  });

  it('tells no airflow while the supply air is colder than the return air', () => {
    const { engine } = createEngine();
    const { data_heating: data } = engine;
    // The suffix selects the stage, and both stages get the same readings because each has its own
    // rise and airflow.
    for (const stage of ['', '_low_fire'] as const)
      Object.assign(data, {
        [`temperature_supply${stage}`]: 62,
        [`temperature_return${stage}`]: 70,
        [`gas_input${stage}`]: 100_000,
        [`efficiency_gcv${stage}`]: 80,
      });
    engine.checkHeatingTargets();
    // Dividing by 1.08 × -8 would give a negative airflow, so there is none; the gas output
    // doesn't depend on the rise and remains.
    expect(data).toMatchObject({ temperature_rise: -8, gas_output: 80_000, airflow: undefined });
    expect(data).toMatchObject({ temperature_rise_low_fire: -8, airflow_low_fire: undefined });
  });

  it('judges the combustion of the stage on the screen, and leaves the manifold bands of a clocked meter alone', () => {
    const { engine } = createEngine();
    Object.assign(engine.data_heating, { co_low_fire: 900, gas_input: 100_000 });
    engine.targets_heating.pressure_manifold = 10;
    engine.checkHeatingTargets();
    // Carbon monoxide has been entered for low fire alone, so the stage that is active at first
    // has nothing to judge and gets -10. Switching the stage brings the 900 into view.
    expect(engine.diagnostics_heating.co?.target_ref).toBe(-10);
    engine.active_heating_stage_or_cell = '_low_fire';
    engine.checkHeatingTargets();
    expect(engine.diagnostics_heating.co?.target_ref).toBe(1);
    expect(engine.targets_heating.pressure_manifold).toBe(10);
  });
});

it('tells what air the goods of the active system need, as its record stands at the moment', () => {
  const { engine, globals } = createEngine();
  // A function and not a list, so that each call asks the engine anew.
  const needs = () => [
    [engine.getRelativeHumidityTarget(), engine.getRelativeHumidityLimit()],
    [engine.getDewPointTarget(), engine.getDewPointLimit()],
    [engine.getWetBulbTarget(), engine.getWetBulbLimit()],
  ];
  const none = [undefined, undefined];
  expect(needs()).toEqual([none, none, none]);
  // Only the record changes; no pass runs in between, so the getters have to read it at the time
  // of the call. Each pair below is a target and its limit.
  globals.equipmentOf()!.targets = { application: 'Multi-deck Fresh Meat' };
  expect(needs()).toEqual([
    [90, 5],
    [24.7, 1.2],
    [26.1, 0.5],
  ]);
});
