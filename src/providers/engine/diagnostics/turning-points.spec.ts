import { expect, it } from 'vitest';
import type { RAVAzedavo } from '../ravazedavo';
import type { DataKey } from '../state/keys';
import { systemOnTarget, type System } from '../fixtures/on-target.fixture';

/**
 * Where something appears: a fault with its weight, or the finding that a quantity is low or high. The limits are those
 * of the quantity, and of the reading that is moved for a fault, unless `of` names another. A minus before a reading
 * says that it moves the other way.
 */
type Turn = readonly [
  name: DataKey | `${string} ${number}`,
  below: number | undefined,
  above: number | undefined,
  moved?: DataKey | `-${DataKey}`,
  of?: DataKey,
];

/** For limits on one side. */
const NONE = undefined;

/** In the units of the engine: °F, psig, %, inH2O, CFM, W, V and Btu/lb. */
const SYSTEMS: Record<string, Omit<System, 'refrigerant'> & { program?: string; turns: readonly Turn[] }> = {
  'an air conditioner with a valve': {
    mode: 'efficiency',
    metering_device: 'TXV',
    outdoor: 95,
    turns: [
      ['check_liquid_line_probe_placement 5', NONE, 135, 'temperature_liquid_line'],
      ['liquid_line_below_ambient 14', 95, NONE, 'temperature_liquid_line'],
      ['suction_line_temp_high 20', NONE, 65, 'temperature_suction_line_condenser'],
      ['temperature_discharge_line_temp 20', NONE, 225, 'temperature_discharge_line'],
      ['low_evaporator_load 14', 68, NONE, 'temperature_entering_dry_bulb'],
      ['low_evaporator_load 14', 55, NONE, 'relative_humidity_entering', 'temperature_entering_wet_bulb'],
      // 8 above the coil.
      ['supply_air_probe_in_los 5', 48, NONE, 'temperature_leaving_dry_bulb'],
      ['power_factor_compressor_low 5', 0.94, NONE, 'power_factor'],
      // 2% of the mean from the leg that is furthest away.
      ['voltage_imbalance_condenser 5', 451.85, 469.27, 'voltage_l3'],
      ['voltage_imbalance_ahu 5', 227.4, 234.65, 'voltage_l2_ahu'],
      // 10% from the 1,212 that the split tells.
      ['airflow_measured_vs_estimated_low 2', 1090.8, NONE, 'airflow'],
      ['airflow_measured_vs_estimated_high 2', NONE, 1333.2, 'airflow'],
      ['low_airflow 2', 1080, NONE, 'airflow'],
      ['high_airflow 2', NONE, 1320, 'airflow'],
      ['pressure_evaporator', 64.289, 73.01],
      ['pressure_condenser', 232.825, 252.978],
      ['compression_ratio', 2.822, 3.389, 'pressure_condenser'],
      ['superheat', 6, 24, 'temperature_suction_line_condenser'],
      ['subcooling', 7, 13, '-temperature_liquid_line'],
      ['approach', 7, 13, 'temperature_liquid_line'],
      ['temperature_suction_line_condenser', 46, 64],
      ['temperature_liquid_line', 102, 108],
      ['temperature_discharge_line', 100, 225],
      ['temperature_outdoor_dry_bulb', 70, 115],
      ['temperature_entering_dry_bulb', 70, 85],
      ['temperature_entering_wet_bulb', 59, 71, 'relative_humidity_entering'],
      ['temperature_split', 16.2, 22.2, '-temperature_leaving_dry_bulb'],
      ['temperature_leaving_dry_bulb', 52.8, 58.8],
      ['temperature_leaving_wet_bulb', 42.8, 58.8, 'temperature_leaving_dry_bulb'],
      ['enthalpy_delta', 6, 7.333, '-relative_humidity_leaving'],
      // What 1,200 CFM carry at the right split, and 10% to either side; the total may lack the latent part.
      ['capacity_sensible', 22_402, 27_380, 'airflow'],
      ['capacity_total', 24_891, NONE, 'airflow'],
      ['sensible_heat_ratio', 0.612, 0.839, 'relative_humidity_leaving'],
      ['pressure_static_total_external', 0.2, 1.1],
      ['power_fan_draw_ahu', NONE, 0.58, 'power_ahu'],
      ['efficiency', 9.785, NONE, '-power_condenser'],
      ['efficiency_seasonal', 12, NONE, '-power_condenser'],
    ],
  },
  'an air conditioner with a piston': {
    mode: 'efficiency',
    metering_device: 'Piston',
    outdoor: 75,
    turns: [
      // The chart asks for 14.9 with such air.
      ['superheat', 9.9, 19.9, 'temperature_suction_line_condenser'],
      ['temperature_suction_line_condenser', 49.9, 64.9],
      ['subcooling', 10, 45, '-temperature_liquid_line'],
      ['temperature_liquid_line', 71, 90],
      ['approach', NONE, 13, 'temperature_liquid_line'],
    ],
  },
  'a valve without gauges': {
    mode: 'nist-efficiency',
    metering_device: 'TXV',
    outdoor: 95,
    turns: [['nist_liquid_line 5', 98, 108, 'temperature_liquid_line']],
  },
  'a piston without gauges': {
    mode: 'nist-efficiency',
    metering_device: 'Piston',
    outdoor: 95,
    turns: [['nist_suction_line 5', 39, 55, 'temperature_suction_line_condenser']],
  },
  'a heat pump that heats': {
    mode: 'Heat Pump',
    metering_device: 'TXV',
    outdoor: 47,
    turns: [
      ['pressure_evaporator', 55.549, 66.355],
      ['pressure_condenser', 175.541, 241.75],
      ['compression_ratio', 2.347, 3.651, 'pressure_condenser'],
      ['temperature_suction_line_condenser', 40.465, 58.465],
      // From 13 below the coolest condenser to 7 below the hottest one.
      ['temperature_liquid_line', 79.7, 107.7],
      ['approach', 14.7, 42.7, 'temperature_liquid_line'],
      ['temperature_split', 21.7615, 31.7615, 'temperature_leaving_dry_bulb'],
      ['temperature_leaving_dry_bulb', 88.7615, 94.7615],
      ['temperature_entering_dry_bulb', 55, 75],
      ['temperature_outdoor_dry_bulb', NONE, 65],
      ['temperature_vapor_line', 153, 161],
      ['cop', 2, NONE, '-power_condenser'],
      // 5% less than 1,200 CFM carry at the right split. More is never too much.
      ['capacity_total', 32_949, NONE, 'airflow'],
      ['capacity_sensible', 32_949, NONE, 'airflow'],
      // 10% less than 1,200 CFM carry.
      ['sensible_capacity_low 5', 31215, NONE, 'airflow', 'capacity_sensible'],
    ],
  },
  'a heat pump in a program that asks for less': {
    mode: 'Heat Pump',
    metering_device: 'TXV',
    outdoor: 47,
    program: 'Dozevuz Arezozizave',
    turns: [['sensible_capacity_low_85 5', 29_480, NONE, 'airflow', 'capacity_sensible']],
  },
  'a cooler for drinks': {
    mode: 'Refrigeration',
    metering_device: 'TXV',
    outdoor: 85,
    turns: [
      ['pressure_evaporator', 47.64, 54.96],
      ['pressure_condenser', 201.74, 220.04],
      ['temperature_entering_dry_bulb', 34, 40],
      ['temperature_entering_wet_bulb', 31.5, 33.6, 'relative_humidity_entering'],
      ['subcooling', 1, 13, '-temperature_liquid_line'],
    ],
  },
};

/** Readings without a target, and some with a wide one. */
const OTHERS = {
  temperature_discharge_line: 170,
  power_factor: 0.97,
  voltage_l1: 460,
  voltage_l2: 461,
  voltage_l3: 462,
  voltage_l1_ahu: 230,
  voltage_l2_ahu: 231,
  voltage_l3_ahu: 232,
};

/**
 * The listed faults and findings, but for the one that a fixed device's target is at its minimum, which is no fault of
 * the system.
 */
function shown({ diagnostics }: RAVAzedavo): string[] {
  const { multi_point_analysis: faults = [], single_point_analysis: findings = [] } = diagnostics;
  const ofReadings = findings.filter(({ type }) => type !== 'superheat_target_fixed_md');
  return [
    ...faults.map(({ type, score }) => `${type} ${score}`),
    ...ofReadings.map(({ type, title }) => `${type} ${title.split(' ').at(-1)}`),
  ];
}

/** Moves a reading away from where it is right until something appears, and finds the value at which that begins. */
function turningPoint(engine: RAVAzedavo, name: string, moved: DataKey, direction: number, of: DataKey): number {
  const sound = { ...engine.data };
  const appearsAt = (distance: number): boolean => {
    Object.assign(engine.data, sound, { [moved]: Number(sound[moved]) * (1 + direction * distance) });
    // Some targets follow a pass later; the steps become too small for that to matter.
    engine.runCalculations();
    return shown(engine).includes(name);
  };
  let [from, to] = [0, 0.05];
  while (!appearsAt(to) && to < 1) [from, to] = [to, 2 * to];
  while (to - from > 1e-4) {
    const middle = (from + to) / 2;
    if (appearsAt(middle)) to = middle;
    else from = middle;
  }
  const turn = appearsAt(to) ? Number(engine.data[of]) : NaN;
  Object.assign(engine.data, sound);
  return turn;
}

it.each(Object.entries(SYSTEMS))('where findings turn: %s', (_, { turns, program, ...system }) => {
  const engine = systemOnTarget({ refrigerant: 'R22', ...system })!;
  engine.phase = engine.phase_ahu = 'Three';
  engine.globalVars.projectOf()!.specialProjectType = program;
  Object.assign(engine.data, OTHERS);
  engine.runCalculations();
  expect(shown(engine)).toEqual([]);

  const wrong: string[] = [];
  for (const [name, below, above, move = name as DataKey, of] of turns) {
    const isFault = name.includes(' ');
    const moved = move.replace('-', '') as DataKey;
    const sign = move === moved ? 1 : -1;
    const quantity = of ?? (isFault ? moved : (name as DataKey));
    for (const [side, limit, direction] of [
      ['Low', below, -sign],
      ['High', above, sign],
    ] as const) {
      if (limit === undefined) continue;
      const turn = turningPoint(engine, isFault ? name : `${name} ${side}`, moved, direction, quantity);
      if (!(Math.abs(turn / limit - 1) < 0.001)) wrong.push(`${name}: ${quantity} ${turn}, not ${limit}`);
    }
  }
  expect(wrong).toEqual([]);
});
