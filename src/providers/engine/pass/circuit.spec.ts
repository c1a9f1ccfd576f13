import { beforeEach, expect, it } from 'vitest';
import { createEngine } from '../create-engine';
import { knownPressure, knownReading } from '../state/known-reading';

const FIRST = { pressure_condenser: 365, pressure_evaporator: 118, temperature_suction_line_condenser: 52 };
const SECOND = { pressure_condenser2: 420, pressure_evaporator2: 90, temperature_suction_line_condenser2: 60 };
const { engine, globals } = createEngine();
const shown = () => ({
  high: knownPressure(engine, 'condenser'),
  suctionLine: knownReading(engine, 'temperature_suction_line_condenser'),
  superheat: Math.round(Number(knownReading(engine, 'superheat'))),
  ratio: Number(knownReading(engine, 'compression_ratio')).toFixed(1),
});
const ONE = { high: 365, suctionLine: 52, superheat: 12, ratio: '2.9' };
const TWO = { high: 420, suctionLine: 60, superheat: 34, ratio: '4.2' };

beforeEach(() => {
  globals.projects['job'] = { equipmentKey: 'unit' };
  globals.equipment['unit'] = { multi_circuit: true, num_of_circuits: 2 };
  globals.activeProject = 'job';
  engine.setActiveDisplay();
  Object.assign(engine.data, FIRST, SECOND);
  engine.circuit_number = '';
  engine.runCalculations();
});

it('reads the circuit that the screen names, and leaves the readings of both where they are', () => {
  expect(shown()).toEqual(ONE);
  engine.circuit_number = 2;
  engine.runCalculations();
  expect(shown()).toEqual(TWO);
  expect(engine.data).toMatchObject({ ...FIRST, ...SECOND });
  engine.circuit_number = '';
  engine.runCalculations();
  expect(shown()).toEqual(ONE);
});

it('saves the test of that circuit, under its name', () => {
  engine.circuit_number = 2;
  engine.runCalculations();
  engine.takeSnapshot('A/C System Snapshot', 'Open');
  expect(engine.savedTest).toMatchObject({ testInfo: { data: { pressure_condenser: 420, pressure_condenser2: 365 } } });
  expect(engine.savedTest?.test_name).toContain('Circuit 2');
});

it('ends with its project', () => {
  engine.circuit_number = 2;
  globals.projects['next'] = { equipmentKey: 'other' };
  globals.equipment['other'] = { multi_circuit: true };
  engine.activateProject('next');
  expect(engine.circuit_number).toBe('');
  engine.data.pressure_condenser = 300;
  expect(knownPressure(engine, 'condenser')).toBe(300);
});
