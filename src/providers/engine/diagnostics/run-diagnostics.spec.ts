/*
 * Checks the ranking of faults and findings against a healthy air conditioner in which a few
 * readings are replaced. The engine comes from a fixture, gets its targets and is then diagnosed,
 * without the calculations that would derive one reading from another. Superheat, approach or
 * split therefore have to be replaced together with the temperatures they belong to. Most
 * expectations compare whole lists, in order and with scores, so they also prove that nothing else
 * is raised.
 */
import { describe, expect, it } from 'vitest';
import type { EngineState } from '../state/engine-state';
import type { Data } from '../state/families';
import { calculateTargets } from '../targets/calculate-targets';
import { engineWith, type Setup } from '../fixtures/engine.fixture';
import { runDiagnostics } from './run-diagnostics';

/** A three-ton R22 system on a summer day, with every reading where it belongs. */
const HEALTHY: Data = {
  temperature_outdoor_dry_bulb: 95,
  temperature_entering_dry_bulb: 75,
  temperature_entering_wet_bulb: 63,
  temperature_leaving_dry_bulb: 56.6,
  temperature_leaving_wet_bulb: 54,
  temperature_split: 18.4,
  pressure_evaporator: 68.5,
  pressure_condenser: 243,
  compression_ratio: 3.09,
  temperature_suction_line_condenser: 52,
  temperature_liquid_line: 105,
  superheat: 12,
  subcooling: 10,
  approach: 10,
  enthalpy_delta: 6.6,
  capacity_total: 34000,
  capacity_sensible: 23500,
  sensible_heat_ratio: 0.69,
};

/** Runs the targets and the diagnostics on a healthy system that differs in some readings. */
function diagnose(data: Data = {}, system: Setup['system'] = {}, prepare?: (engine: EngineState) => void): EngineState {
  // What a test passes comes after the defaults and wins. A null replaces a healthy reading as
  // well, which is how a test takes one away.
  const engine = engineWith({
    system: { tonnage_nominal: 3, blower_motor_type: 'ECM', ...system },
    data: { ...HEALTHY, ...data },
  });
  // Runs before the targets are calculated, since it may set values that they build on, and the
  // diagnostics come last because they compare readings with targets.
  prepare?.(engine);
  calculateTargets(engine);
  runDiagnostics(engine);
  return engine;
}

/**
 * Writes a fault as its type and score, so one comparison covers presence, order and votes. A list
 * that was not made looks like an empty one here.
 */
const ranked = ({ diagnostics }: EngineState): string[] =>
  (diagnostics.multi_point_analysis ?? []).map(({ type, score }) => `${type} ${score}`);

const findings = ({ diagnostics }: EngineState): string[] =>
  (diagnostics.single_point_analysis ?? []).map(({ type }) => type);

describe('a system with one known fault', () => {
  // The derived values fit the readings: approach is 104 - 95 = 9, and the compression ratio uses
  // absolute pressures, (215 + 14.7) / (50 + 14.7) = 3.55.
  const LOW_CHARGE: Data = {
    pressure_evaporator: 50,
    pressure_condenser: 215,
    compression_ratio: 3.55,
    superheat: 30,
    subcooling: 2,
    temperature_suction_line_condenser: 58,
    temperature_liquid_line: 104,
    approach: 9,
  };
  // Low suction and high superheat as with a low charge, but the subcooling of 25 tells that
  // liquid is held back. The approach is 96 - 95 = 1.
  const RESTRICTION: Data = {
    pressure_evaporator: 45,
    pressure_condenser: 260,
    compression_ratio: 4.6,
    superheat: 35,
    subcooling: 25,
    temperature_suction_line_condenser: 63,
    temperature_liquid_line: 96,
    approach: 1,
  };
  // Head pressure rises while superheat and subcooling stay near the healthy values, and the
  // liquid line is 120 - 95 = 25 °F above the outdoor air.
  const DIRTY_CONDENSER: Data = {
    pressure_evaporator: 76,
    pressure_condenser: 300,
    compression_ratio: 3.47,
    superheat: 10,
    subcooling: 10,
    temperature_liquid_line: 120,
    approach: 25,
  };
  // Less air is cooled further, so the split grows to 75 - 50 = 25 °F, while the superheat falls
  // to 4.
  const LOW_AIRFLOW: Data = {
    pressure_evaporator: 55,
    pressure_condenser: 225,
    compression_ratio: 3.44,
    superheat: 4,
    subcooling: 10,
    temperature_suction_line_condenser: 36,
    temperature_leaving_dry_bulb: 50,
    temperature_leaving_wet_bulb: 49,
    temperature_split: 25,
  };

  /** Superheat and subcooling with a fifth too much refrigerant, where the chart asks for a superheat of 5 °F. */
  const DRY_HEAT: Data = {
    temperature_entering_wet_bulb: 58,
    capacity_sensible: 28000,
    pressure_condenser: 285,
    superheat: 6,
    subcooling: 22,
    temperature_liquid_line: 103,
    approach: 8,
  };

  // The same readings appear with both metering devices, because the device decides which of them
  // vote and so changes the score. The measured airflows of 900 and 1560 CFM lie on either side of
  // the 1200 CFM that three tons are designed for.
  it.each<[name: string, data: Data, device: string, expected: string[]]>([
    ['healthy', {}, 'TXV', []],
    ['healthy', { superheat: 8 }, 'Piston', []],
    ['low charge', LOW_CHARGE, 'TXV', ['refrigerant_undercharge 4']],
    // A piston may subcool by anything up to 35 °F, so the subcooling does not vote.
    ['low charge', LOW_CHARGE, 'Piston', ['refrigerant_undercharge 3']],
    // Four votes of pressures and charge; approach, both line temperatures and the compression ratio confirm them.
    ['restriction', RESTRICTION, 'TXV', ['liquid_line_restriction 8', 'txv_bulb_charge_lost 2']],
    ['restriction', { ...RESTRICTION, subcooling: 20 }, 'Piston', ['liquid_line_restriction 3']],
    ['dirty condenser', DIRTY_CONDENSER, 'TXV', ['dirty_condenser 3']],
    ['dirty condenser', DIRTY_CONDENSER, 'Piston', ['dirty_condenser 6']],
    ['low airflow', LOW_AIRFLOW, 'TXV', ['low_airflow 6']],
    ['overcharge in dry heat', DRY_HEAT, 'Piston', []],
    ['measured low airflow', { airflow: 900 }, 'TXV', ['low_airflow 2', 'airflow_measured_vs_estimated_low 2']],
    ['measured high airflow', { airflow: 1560 }, 'Piston', ['high_airflow 2', 'airflow_measured_vs_estimated_high 2']],
  ])('%s: %o with a %s', (_, data, metering_device, expected) => {
    // Fixes the subcooling target at 10, which the healthy reading meets. The low charge is then 8
    // °F below it, and the restriction 15 °F above.
    const engine = diagnose(data, { metering_device }, ({ targets }) => (targets.subcooling_fixed = 10));
    expect(ranked(engine)).toEqual(expected);
  });
});

describe('conditions that raise a fault alone', () => {
  // One voltage is text, as some other readings in this table are, so values in the form of
  // strings go through the checks too.
  const THREE_PHASE: Data = { voltage_l1: 460, voltage_l2: 470, voltage_l3: '455' };

  // Rows differ from the healthy system in a single respect where possible, so a score comes from
  // that condition alone. The empty rows mark where a condition does not apply: three voltages on
  // a single-phase unit, for instance. A liquid line of 94 °F is just 1 °F below the outdoor air
  // and already counts.
  it.each<[data: Data, system: Setup['system'], expected: string[]]>([
    [THREE_PHASE, { phase: 'Three' }, ['voltage_imbalance_condenser 5']],
    [{ ...THREE_PHASE, voltage_l2: 0 }, { phase: 'Three' }, ['voltage_imbalance_condenser 5']],
    [THREE_PHASE, { phase: 'Single' }, []],
    [{ temperature_suction_line_condenser: 65 }, {}, ['suction_line_temp_high 20']],
    [{ temperature_discharge_line: 226 }, {}, ['temperature_discharge_line_temp 20']],
    [{ power_factor: '0.9' }, {}, ['power_factor_compressor_low 5']],
    [{ capacity_sensible: 21000 }, {}, ['sensible_capacity_low 5']],
    // The split of 18.4 °F speaks for the design airflow of 1200 CFM.
    [{ airflow: '1000' }, {}, ['low_airflow 2', 'airflow_measured_vs_estimated_low 2']],
    [{ temperature_liquid_line: 94 }, {}, ['liquid_line_below_ambient 14']],
    [{ temperature_liquid_line: 110 }, { mode: 'nist-efficiency' }, ['nist_liquid_line 5']],
    [{ temperature_suction_line_condenser: 58 }, { mode: 'nist-efficiency', metering_device: 'AXV' }, []],
  ])('%o with %o', (data, system, expected) => {
    expect(ranked(diagnose(data, system))).toEqual(expected);
  });

  // The limits themselves still pass: 67.9 °F dry bulb is too cool and 68 is not, and 54 °F wet
  // bulb is too low while 55 is not.
  it.each([
    [{ temperature_entering_dry_bulb: 67.9 }, 'efficiency', 14],
    [{ temperature_entering_wet_bulb: 54 }, 'efficiency', 14],
    [{ temperature_entering_dry_bulb: 68, temperature_entering_wet_bulb: 55 }, 'efficiency', 0],
    // Cool return air is what a heat pump is there for.
    [{ temperature_entering_dry_bulb: 64 }, 'Heat Pump', 0],
  ] as const)('the evaporator load with %o in %s', (data, mode, score) => {
    expect(diagnose(data, { mode }).diagnostics.system_wide.low_evaporator_load).toBe(score);
  });

  // Undefined stands for a check that could not be made, and 0 for one that found nothing. Mixing
  // them up would report a system as sound in a point nobody measured.
  it('the counter of a fault has no value while a reading for it is missing', () => {
    const { system_wide } = diagnose({ temperature_liquid_line: null, airflow: null }).diagnostics;
    expect(system_wide.liquid_line_below_ambient).toBeUndefined();
    expect(system_wide.airflow_measured_vs_estimated_low).toBeUndefined();
  });
});

// The limit lies between the two values, and the moderate excess of 0.6 must not be mentioned.
it('a static pressure of more than twice the rated one is too high', () => {
  expect(findings(diagnose({ pressure_static_total_external: 0.6 }))).toEqual([]);
  expect(findings(diagnose({ pressure_static_total_external: 1.15 }))).toEqual(['pressure_static_total_external']);
});

describe('the list of faults and findings', () => {
  it('names only missing key measurements as long as there are any', () => {
    // A suction line of 66 °F would raise a fault of its own, as 65 does above, but is held back
    // while the superheat is missing.
    const engine = diagnose({ superheat: null, temperature_suction_line_condenser: 66 });
    expect([ranked(engine), findings(engine)]).toEqual([['key_factors 5'], ['key_factors']]);
  });

  // The metering device decides which reading has to be steady: the split with a TXV, the
  // superheat with a piston. The liquid line is steady in all rows, so it cannot be the cause.
  it.each([
    ['TXV', true, false, []],
    ['TXV', false, true, ['stability 20']],
    ['Piston', true, false, ['stability 20']],
    ['Piston', true, true, []],
  ])('of a %s with a steady split: %s, and a steady superheat: %s', (metering_device, split, superheat, expected) => {
    const engine = diagnose({ superheat: 8 }, { metering_device, canRunStability: true }, ({ stable, targets }) => {
      Object.assign(stable, { temperature_split: split, temperature_liquid_line: true, superheat });
      targets.subcooling_fixed = 10;
    });
    expect(ranked(engine)).toEqual(expected);
  });

  // Both faults fit these readings, but high airflow is hidden until the duct has been dismissed.
  // The second run works on the same engine, where the dismissal is kept, and starts from an
  // estimate of 1500 that it has to replace.
  it('leaves a dismissed fault out, and has high airflow in place of a leaking return duct', () => {
    // Warm supply air with a small split.
    const data = { temperature_leaving_dry_bulb: 62, temperature_leaving_wet_bulb: 60, temperature_split: 13 };
    const engine = diagnose(data);
    expect(ranked(engine)).toEqual(['return_duct_leakage_suspected 4']);
    engine.diagnostics.multi_point_analysis_cleared = ['return_duct_leakage_suspected'];
    engine.data.airflow_estimated = 1500;
    runDiagnostics(engine);
    expect(ranked(engine)).toEqual(['high_airflow 4']);
    // Such a split cannot tell the airflow: the design airflow stands in.
    expect(engine.data.airflow_estimated).toBe(1200);
  });

  it('begins with critical findings, then follows the order of the readings, and has only what the mode measures', () => {
    const data = {
      superheat: 30,
      temperature_suction_line_condenser: 66,
      temperature_discharge_line: 230,
      approach: 3,
      cop: 9,
    };
    // Findings are sorted by score, and equal scores keep the order of the readings because the
    // sort is stable. The cop is entered as well but must be absent, being a heating quantity.
    expect(findings(diagnose(data))).toEqual([
      'temperature_suction_line_condenser',
      'temperature_discharge_line',
      'superheat',
      'approach',
    ]);
    expect(findings(diagnose(data, { mode: 'nist-efficiency' }))).not.toContain('superheat');
  });
});

it('absurd readings raise no error, and every listed fault has a title and a score', () => {
  // Mixes text, an empty field, infinities and missing values. Number turns '1e400' into Infinity,
  // so an overflow can come from a string too.
  const absurd = ['much', '', -1e9, Infinity, -Infinity, NaN, null, undefined, 0, '1e400'];
  const keys = Object.keys(engineWith({}).data).filter((key) => key !== 'calculated');
  for (let run = 0; run < 300; run++) {
    // Picks values by a fixed rule instead of at random, so a failure can be repeated. In run 0
    // the first three keys take the entries 0, 3 and 6: 'much', Infinity and null.
    const data = Object.fromEntries(keys.map((key, i) => [key, absurd[(run * 7 + i * (run + 3)) % absurd.length]]));
    const { multi_point_analysis = [], single_point_analysis = [] } = diagnose(data).diagnostics;
    // The pattern asks for a capital and a space, so a fault that falls back to its raw type for
    // want of a title fails. A score of NaN is no integer and fails as well.
    for (const { title, score } of [...multi_point_analysis, ...single_point_analysis])
      expect([title, Number.isInteger(score)]).toEqual([expect.stringMatching(/^[A-Z].* /), true]);
  }
});
