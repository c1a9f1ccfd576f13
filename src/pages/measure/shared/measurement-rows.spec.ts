import { beforeEach, describe, expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import type { Data } from '../../../providers/engine/state/families';
import { noteSender, stopSlot } from '../../../providers/engine/state/live-readings';
import { airRows } from '../cooling/indoor/air-rows';
import { pressureRows } from '../cooling/indoor/pressure-rows';
import { outdoorRows } from '../cooling/outdoor/outdoor-rows';
import type { ReadingRow } from './reading-row';

let { engine, globals } = createEngine();
beforeEach(() => ({ engine, globals } = createEngine()));

const page = (savedTestData?: Data) => ({ engine, vars: globals, savedTestData, entries: {} });
const outdoor = (saved?: Data) => outdoorRows(page(saved), globals.units);
const row = (rows: ReadingRow[], label: string) => rows.find(({ look }) => look.label === label)!;

describe('outdoor rows', () => {
  it('edit the circuit on the screen, and one outdoor air for all', () => {
    engine.circuit_number = 3;
    engine.source.pressure_evaporator3 = 'Testo';
    const rows = outdoor();
    row(rows, 'High Pressure').saveData(310);
    row(rows, 'Outdoor Air Temp.').saveData(0);
    expect(engine.data).toMatchObject({ pressure_condenser3: 310, temperature_outdoor_dry_bulb: 0 });
    expect(row(rows, 'Low Pressure')).toMatchObject({ source: 'Testo', readOnly: true });
  });

  it('show the estimated pressures when nothing is connected', () => {
    engine.mode = 'nist-efficiency';
    engine.data.pressure_evaporator_ghost = 130;
    engine.data.pressure_condenser_ghost = 0;
    const [low, high] = outdoor();
    expect(low).toMatchObject({ value: 130, note: undefined, readOnly: true });
    expect(high).toMatchObject({ note: 'Non-invasive', readOnly: true });
  });

  it('show a finished test and leave the engine alone; 0 counts as not saved', () => {
    engine.data.temperature_liquid_line = 80;
    const rows = outdoor({ temperature_liquid_line: 95, temperature_outdoor_dry_bulb: 0 });
    expect(row(rows, 'Liquid Line Temperature')).toMatchObject({ value: 95, readOnly: true });
    expect(row(rows, 'Outdoor Air Temp.').readOnly).toBe(false);
    expect(engine.data.temperature_liquid_line).toBe(80);
  });

  it('follow the engine when a stored test replaces its readings', () => {
    const rows = outdoor();
    engine.data = {};
    row(rows, 'Low Pressure').saveData(118);
    expect(engine.data.pressure_evaporator).toBe(118);
  });
});

it('lets a pressure that was typed elsewhere be when its row is only visited', () => {
  engine.data.pressure_static_return_external = 0.2;
  const { main, balancing } = pressureRows(page(), globals.units);
  balancing.back.saveData(0.4);
  main[0]!.leave();
  expect([engine.data.pressure_static_return_external, main[0]!.value]).toEqual([0.4, 0.2]);
});

it('offers a withdrawn total again as it was typed, and takes it once it is visited', () => {
  engine.data.pressure_static_total_external = 0.5;
  const [back, supply, total] = pressureRows(page(), globals.units).main;
  supply!.saveData(0.3);
  expect(back).toMatchObject({ calculated: true, readOnly: true });
  total!.saveData(null);
  expect(back).toMatchObject({ calculated: false, readOnly: false });
  expect(engine.data.pressure_static_return_external).toBeNull();
});

it('shows a derived wet bulb in place of its entry', () => {
  const rows = airRows(page(), '°F');
  row(rows, 'Return Temperature').saveData(80);
  row(rows, 'Return %RH').saveData(50);
  expect(row(rows, 'Return Wet Bulb')).toMatchObject({ calculated: true, readOnly: true });
  expect(row(rows, 'Supply Wet Bulb')).toMatchObject({ calculated: false, readOnly: false });
});

it.each(['a pass', 'no pass'])('a wet bulb that probes gave is gone with them, %s later', (pass) => {
  const probe = { label: 'Fieldpiece', slot: 'return' };
  const keys = ['temperature_entering_dry_bulb', 'relative_humidity_entering'] as const;
  for (const key of keys) {
    engine.source[key] = probe.label;
    noteSender(engine, 'cooling', key, probe);
  }
  Object.assign(engine.data, { temperature_entering_dry_bulb: 75, relative_humidity_entering: 50 });
  engine.runCalculations();
  const rows = airRows(page(), '°F');
  stopSlot(engine, 'Fieldpiece');
  if (pass === 'a pass') engine.runCalculations();
  row(rows, 'Return Temperature').saveData(85);
  const wetBulb = row(rows, 'Return Wet Bulb');
  expect([wetBulb.readOnly, wetBulb.value ?? null]).toEqual([false, null]);
  wetBulb.leave();
  expect(engine.data.relative_humidity_entering ?? null).toBeNull();
});

it('an entry does not bring back what an instrument has measured anew', () => {
  const rows = outdoor();
  const suction = row(rows, 'Suction Line Temperature');
  suction.saveData(50);
  engine.source.temperature_suction_line_condenser = 'Fieldpiece';
  engine.data.temperature_suction_line_condenser = 58;
  expect(suction.value).toBe(58);
  engine.source.temperature_suction_line_condenser = engine.data.temperature_suction_line_condenser = null;
  expect(suction.value).toBeUndefined();
});
