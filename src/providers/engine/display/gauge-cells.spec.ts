import { describe, expect, it } from 'vitest';
import type { UnitSettings } from '../../global-vars/unit-settings';
import { displayEngine, setHeatType, type DisplayOnly } from '../fixtures/display-engine.fixture';
import { cellsOf } from './gauge-cells';

type Setup = Partial<DisplayOnly>;
type Cell = [number: 1 | 2 | 3 | 4, label: string, unit: string, value: string | undefined];

const nist: Setup = { mode: 'nist-efficiency', metering_device: 'Piston', data: {} };

const CASES: [view: string, setup: Setup, units: Partial<UnitSettings>, cell: Cell][] = [
  ['outdoor', {}, { temperature: 'C' }, [2, 'Superheat', 'K', 'superheat']],
  ['outdoor', nist, {}, [4, 'Approach', '&deg;F', 'approach']],
  [
    'outdoor',
    { ...nist, data: { pressure_condenser: 0 } },
    {},
    [4, 'Liquid Line', '&deg;F', 'temperature_liquid_line'],
  ],
  ['outdoor2', nist, {}, [2, 'Liquid Line', '&deg;F', 'temperature_liquid_line']],
  ['indoor2', { data: { airflow: 0, airflow_estimated: '350' } }, {}, [2, 'Airflow', 'SCFM', 'airflow_estimated']],
  ['indoor2', { data: {} }, { airflow_units: 'm3/h' }, [2, 'Airflow', 'm<sup>3</sup>/h (S)', undefined]],
  ['indoor2', {}, { capacity_units: 'kWh' }, [1, '&Delta; Enthalpy', 'kJ/kg', 'enthalpy_delta']],
  [
    'performance2',
    {},
    { static_pressure_units: 'mmH2O' },
    [3, 'TESP', 'mmH<sub>2</sub>O', 'pressure_static_total_external'],
  ],
  [
    'performance2',
    { mode: 'Refrigeration' },
    { airflow_units: 'm3/h' },
    [4, 'Fan Efficacy', 'W/m3/h', 'power_fan_draw_ahu'],
  ],
  ['charge_airflow', { metering_device: 'Piston' }, {}, [2, 'Approach', '&deg;F', 'approach']],
];

describe('a bottom cell', () => {
  it.each(CASES)('of "%s" with %j and %j reads %j', (view, setup, units, [number, ...expected]) => {
    const engine = displayEngine(setup);
    Object.assign(engine.globalVars.units, units);
    const { type, unit, value } = cellsOf(engine, view)[number - 1];
    expect([type, unit, value]).toEqual(expected);
  });

  it.each([
    ['90+ Boiler', ['pressure_manifold_before', 'draft_induced']],
    ['80+ Furnace', ['draft', 'draft_induced']],
    ['70+ Furnace', ['draft', 'pressure_caz']],
  ])('follows the way in which a "%s" draws its air', (heatType, keys) => {
    const engine = displayEngine({ mode: 'Gas Furnace' });
    setHeatType(engine, heatType);
    expect(
      cellsOf(engine, 't_p2')
        .slice(1, 3)
        .map(({ value }) => value),
    ).toEqual(keys);
  });

  it('follows the clocking of the gas meter', () => {
    const engine = displayEngine({ mode: 'Gas Furnace' });
    const key = () => cellsOf(engine, 'input')[1].value;
    const keys = [key()];
    engine.data_heating.pressure_manifold_before_captured = 1;
    keys.push(key());
    engine.data_heating.pressure_manifold_after_captured = 1;
    keys.push(key());
    engine.active_heating_stage_or_cell = '_low_fire';
    keys.push(key());
    const stages = ['_before', '', '_after', '_low_fire'];
    expect(keys).toEqual(stages.map((stage) => `pressure_manifold${stage}`));
  });

  it('lets no markup in from stored settings', () => {
    const engine = displayEngine();
    Object.assign(engine.globalVars.units, { capacity_units: '<img src=x onerror=alert(1)>' });
    expect(cellsOf(engine, 'performance')[0].unit).toBe('&lt;img src=x onerror=alert(1)&gt;');
  });

  it('is empty in a view without cells', () => {
    const engine = displayEngine();
    engine.getActiveDisplayFactors('info');
    expect(engine.activeDisplayFactors.bottom1).toEqual({});
    expect(engine.activeDisplayFactors.topLeft.type).toBe('Pressure');
  });
});
