/*
 * Checks which buttons and notes `panelOf` offers for each bottom view, depending on instruments,
 * captured values and whether somebody is just watching. The tests change one field after another
 * on the same engine, so each expectation builds on the lines before it.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { createEngine } from '../../providers/engine/create-engine';
import { panelOf } from './panels';

describe('the panel under the bottom cells', () => {
  let { engine } = createEngine();
  beforeEach(() => ({ engine } = createEngine()));
  // Puts the step number before the label, as in '2 Clock Meter'. An empty list means a panel
  // without buttons, while undefined would mean no panel at all.
  const labels = (watching = false): string[] | undefined =>
    panelOf(engine, watching)?.buttons.map(({ label, step }) => (step ? `${step} ${label}` : label));

  it('offers the Testo app outdoors for either of its instruments, indoors only for the probes', () => {
    engine.testoActive557 = true;
    engine.activeBottomView = 'outdoor';
    expect(labels()).toEqual(['View Outdoor', 'Measure']);
    // Watching takes away the button that measures but leaves the one that shows readings.
    expect(labels(true)).toEqual(['View Outdoor']);
    engine.activeBottomView = 'indoor';
    expect(labels()).toEqual(['Indoor Measurements']);
    engine.mode = 'Refrigeration';
    expect(labels()).toEqual(['Case Measurements']);
  });

  it('gets the weather first, then shows it, also at 0 degrees', () => {
    engine.activeBottomView = 'environment';
    expect(labels()).toEqual(['Get Weather']);
    expect(labels(true)).toEqual([]);
    // Zero is a real temperature, so a plain test for truth would wrongly go on asking for the
    // weather.
    engine.weather = { currently: { temperature: 0 } };
    expect(labels()).toEqual(['Weather Conditions']);
  });

  // The order of the assignments is the procedure itself: pressure before, gas input, pressure
  // after. Moving a line changes what the later ones expect.
  it('leads through clocking the gas meter', () => {
    engine.activeBottomView = 'input';
    const { data_heating: data } = engine;
    expect(labels()).toEqual(['1 Capture Pressure']);
    data.pressure_manifold_before_captured = true;
    expect(labels()).toEqual(['Back', '2 Clock Meter']);
    data.gas_input = 80000;
    expect(labels()).toEqual(['Back', '3 Capture Pressure']);
    // Low fire blocks the step that was open a moment ago, and a note takes the place of the
    // buttons.
    engine.active_heating_stage_or_cell = '_low_fire';
    expect(panelOf(engine, false)).toEqual({ buttons: [], note: ['Clock Meter in 2nd Stage', '(High Fire)'] });
    data.pressure_manifold_after_captured = true;
    expect(labels()).toEqual(['4 Capture Pressure']);
    // Back in high fire with both pressures and the input present, nothing is left to capture, so
    // the panel offers to start over.
    engine.active_heating_stage_or_cell = '';
    expect(labels()).toEqual(['Back', 'Reset All']);
    expect(labels(true)).toEqual([]);
  });

  it('shows the refrigerant scale once the guided charge is live and a scale reports', () => {
    engine.activeBottomView = 'charge_airflow';
    engine.source.weight_refrigerant = 'Scale';
    // Choosing the scale as source isn't enough: until the precheck is done, the usual buttons
    // stay.
    expect(labels()).toEqual(['System ID', 'System Info']);
    engine.charge_airflow_precheck = true;
    expect(labels()).toEqual(['Units', 'Zero/Tare', 'Log+Tare']);
    // A logged total adds Clear to the row.
    engine.data.refrigerant_charge_log_total = 4.2;
    expect(labels()).toEqual(['Units', 'Clear', 'Zero/Tare', 'Log+Tare']);
  });
});
