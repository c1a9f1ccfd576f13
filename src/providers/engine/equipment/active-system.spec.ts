/*
 * Checks the traffic between a project's equipment record and the engine. `setActiveDisplay` loads
 * the active project's record into the engine, `setProjectFromActive` writes the engine's fields
 * back, and `activateProject` switches to another project. The tests look for values that get lost
 * or changed on the way, for assumed values that would pass as entered ones, and for leftovers of
 * one project in the next. Part of the loading runs on a timer, so a test that needs its result
 * moves the fake clock on by 50 or 100 ms.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { allFields, STAGING } from '../../global-vars/records';
import { keepCharge } from '../state/charge-progress';
import { jsonCopy } from '../../global-vars/copies';
import { confirmWiring } from './active-system';
import { engineInProject } from '../fixtures/records.fixture';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Everything that the engine takes from a system's record, each with a value of its own. */
const SYSTEM = {
  system_type: 'Package',
  tonnage_nominal: '3.5',
  refrigerant: { name: 'R22', hex: '#90ee90' },
  airflow_rated: 1234.5678,
  airflow_nominal: '350',
  efficiency_seasonal: '17+',
  efficiency_seasonal_benchmark: 18.1,
  efficiency_seasonal_ctoa: 19.2,
  efficiency_seasonal_custom: 20.3,
  seerType: 'Custom',
  metering_device: 'Piston',
  evaporator_high_efficiency: false,
  condenser_make: 'Northwind',
  condenser_model: 'N-1',
  condenser_serial: 'N1-77',
  ah_make: 'Halvex',
  ah_model: 'H-2',
  ah_serial: 'H2-88',
  evaporator_make: 'Corran',
  evaporator_model: 'C-3',
  evaporator_serial: 'C3-99',
  electrical_capture_type: 'Power',
  electrical_capture_type_ahu: 'Phase to Ground',
  electrical_capture_type_strip: 'Phase to Phase',
  phase: 'Three',
  voltage_nominal: '480',
  phase_ahu: 'Three',
  voltage_nominal_ahu: '208',
  phase_strip: 'Three',
  voltage_nominal_strip: '575',
  blower_motor_type: 'X13',
  extended_performance_conditions: 'Custom',
  outdoor_dry_bulb_rated: 96,
  temperature_entering_dry_bulb_rated: 81,
  temperature_entering_wet_bulb_rated: 68,
  capacity_rated: '41000',
  capacity_sensible_rated: '31000',
  capacity_latent_rated: '10000',
  sensible_heat_ratio_rated: 0.76,
  line_set_length: 12.345678901,
  line_set_location: 'Attic',
  line_set_lift: 13.4,
  line_set_liquid_line_diameter: '3/8',
  line_set_suction_line_diameter: '7/8',
  targets: { superheat: 8, approach: '6.5' },
};
/**
 * Readings of the strip heater that are stored in the record as well. The engine holds them in
 * `data` and not among its own fields, so they are compared separately.
 */
const STRIP = {
  voltage_l1_strip: 239.7,
  voltage_l2_strip: 238.6,
  voltage_l3_strip: 237.5,
  amperage_l1_strip: 21.1,
  amperage_l2_strip: 22.2,
  amperage_l3_strip: 23.3,
  voltage_l1_ph_to_gnd_strip: 119.4,
  voltage_l2_ph_to_gnd_strip: 118.3,
  amperage_l1_ph_to_gnd_strip: 24.4,
  amperage_l2_ph_to_gnd_strip: 25.5,
};

describe('the system of a project', () => {
  it('goes into the engine and back unchanged', () => {
    const { engine, unit } = engineInProject();
    const recorded = { ...SYSTEM, ...STRIP };
    // A copy goes into the record, so nothing done to its nested refrigerant or targets can alter
    // the constants that later serve as the expectation.
    Object.assign(unit, jsonCopy(recorded));
    engine.setActiveDisplay();
    expect(engine).toMatchObject(SYSTEM);
    expect(engine.data).toMatchObject(STRIP);
    // The record names no subcooling; the usual 10 is filled in beside the recorded superheat of
    // 8.
    expect(engine.targets).toMatchObject({ superheat: 8, subcooling: 10 });
    // The fields are removed from the record so that their return proves the engine wrote them.
    // Makes, models, serials and capture types stay, because writing back does not cover them.
    for (const field of Object.keys(recorded))
      if (!/_(make|model|serial)$|capture/.test(field)) delete unit[field as 'phase'];
    engine.setProjectFromActive();
    expect(unit).toMatchObject(recorded);
    expect(unit.targets).toMatchObject({ subcooling: 10 });
  });

  // A missing or empty field gets its usual value, while a stored false is an answer and must not
  // be replaced by true. A rated airflow becomes a number, and 0 counts as none. The usual capture
  // type differs between the condenser and the air handler.
  it.each([
    { field: 'tonnage_nominal', stored: undefined, loaded: 1 },
    { field: 'airflow_rated', stored: '1200', loaded: 1200 },
    { field: 'airflow_rated', stored: 0, loaded: null },
    { field: 'evaporator_high_efficiency', stored: false, loaded: false },
    { field: 'evaporator_high_efficiency', stored: undefined, loaded: true },
    { field: 'metering_device', stored: '', loaded: 'TXV' },
    { field: 'electrical_capture_type', stored: undefined, loaded: 'Phase to Phase' },
    { field: 'electrical_capture_type_ahu', stored: undefined, loaded: 'Phase to Ground' },
  ])('loads $field $stored as $loaded', ({ field, stored, loaded }) => {
    const { engine, unit } = engineInProject();
    // Starting from true, the engine must really take over the stored false and cannot just happen
    // to hold it.
    engine.evaporator_high_efficiency = true;
    Object.assign(unit, { [field]: stored });
    engine.setActiveDisplay();
    expect(engine).toMatchObject({ [field]: loaded });
  });

  // At 115 or 120 V there is no second leg to measure against, so a missing capture type, and even
  // a stored "Phase to Phase", loads as "Phase to Ground". "Power" does not depend on the legs and
  // is kept. At 240 V the usual "Phase to Phase" applies. The empty side is the condenser, whose
  // fields have no suffix.
  it.each([
    ['', '115', undefined, 'Phase to Ground'],
    ['', '120', 'Phase to Phase', 'Phase to Ground'],
    ['_ahu', '120', 'Phase to Phase', 'Phase to Ground'],
    ['_strip', '120', undefined, 'Phase to Ground'],
    ['', '120', 'Power', 'Power'],
    ['', '240', undefined, 'Phase to Phase'],
  ])('has one leg, which is measured against neutral: %s, %s V, %s', (side, volts, stored, loaded) => {
    const { engine, unit } = engineInProject();
    Object.assign(unit, { [`voltage_nominal${side}`]: volts, [`electrical_capture_type${side}`]: stored });
    engine.setActiveDisplay();
    expect(engine).toMatchObject({ [`electrical_capture_type${side}`]: loaded });
  });

  it('is asked for its size until somebody has chosen one, also when that is the usual one', () => {
    const { engine, unit } = engineInProject();
    unit.tonnage_nominal = '';
    engine.setActiveDisplay();
    // The engine works with an assumed size by now. Writing it back would turn the assumption into
    // an answer, and the question would not be asked again.
    engine.setProjectFromActive();
    expect(unit.tonnage_nominal).toBe('');
    // The size equals the assumed one, but it has been set on purpose and therefore has to reach
    // the record.
    engine.tonnage_nominal = '1';
    engine.setProjectFromActive();
    expect(unit.tonnage_nominal).toBe('1');
  });

  it('leaves nothing of what was entered about it to the next one', () => {
    const { engine, globals, unit } = engineInProject();
    Object.assign(unit, jsonCopy({ ...SYSTEM, ...STRIP }));
    engine.setActiveDisplay();
    globals.projects['next'] = { equipmentKey: 'other' };
    globals.equipment['other'] = { ...defaultEquipment(), seerType: 'Standard' };
    engine.activateProject('next');
    // Writing back brings to light what the engine still holds of the first system: it would land
    // in the record of the second.
    engine.setProjectFromActive();
    // The filter drops the one falsy value, `evaporator_high_efficiency`. The comparison below
    // then lists every field that still has its old value, so a failure names the fields.
    const entered = Object.entries({ ...SYSTEM, ...STRIP }).filter(([, value]) => value);
    const { other } = globals.equipment;
    expect(entered.filter(([field, value]) => allFields(other)[field] === value)).toEqual([]);
    expect(engine).toMatchObject({ line_set_lift: null, capacity_rated: null, ah_serial: null, phase: 'Single' });
    // The power factor begins at its usual 0.95 instead of being emptied with the readings, as a
    // power cannot be worked out without it.
    expect(engine.data.power_factor_ahu).toBe(0.95);
  });

  // The second record has an empty static pressure, which counts as not entered and gives the
  // usual 0.5. Targets without a usual value must go entirely: `application` may not even remain
  // as a key. The choice of SEER returns from "Benchmark" to "Standard" as well.
  it('has the usual targets where nobody has entered one, and not those of the system before', () => {
    const { engine, globals, unit } = engineInProject();
    const entered = { pressure_static_total_external: 0.8, approach_user_defined: 4, application: 'Freezer' };
    Object.assign(unit, { targets: entered, seerType: 'Benchmark' });
    engine.setActiveDisplay();
    expect(engine.targets).toMatchObject(entered);
    globals.projects['next'] = { equipmentKey: 'other' };
    globals.equipment['other'] = { targets: { pressure_static_total_external: '' } };
    engine.activateProject('next');
    expect(engine.targets).toMatchObject({ pressure_static_total_external: 0.5 });
    expect(engine.targets).not.toMatchObject({ approach_user_defined: 4 });
    expect(engine.targets).not.toHaveProperty('application');
    expect(engine.seerType).toBe('Standard');
  });

  // With propane the manifold target is 10, and the low fire pressure entered as text becomes the
  // number 6. The next record names neither, so its target is 3.5 and it has none for low fire.
  // The targets are worked out again after each load, which is where an old value could survive.
  it('is a furnace that is not judged like the previous one', () => {
    const { engine, globals, unit } = engineInProject();
    globals.mode = engine.mode = 'Gas Furnace';
    Object.assign(unit, { fuel_type: 'Propane', gas_manifold_pressure_low_fire: '6' });
    engine.setActiveDisplay();
    engine.checkHeatingTargets();
    expect(engine.targets_heating).toMatchObject({ pressure_manifold: 10, pressure_manifold_low_fire: 6 });
    globals.projects['next'] = { equipmentKey: 'other' };
    globals.equipment['other'] = {};
    engine.activateProject('next');
    engine.checkHeatingTargets();
    expect(engine.targets_heating).toMatchObject({ pressure_manifold: 3.5, pressure_manifold_low_fire: undefined });
  });

  // The record is corrected after the charge has been kept. Loading must bring back the step of
  // the charge but not the answers it was kept with, or the correction would be undone.
  it('is charged as it was entered last', () => {
    const { engine, globals, unit } = engineInProject();
    Object.assign(unit, { tonnage_nominal: '1', metering_device: 'TXV', lbsFactoryCharge: 5 });
    engine.setActiveDisplay();
    engine.charge_airflow_current_step = 10;
    keepCharge(engine);
    const corrected = { tonnage_nominal: '4', metering_device: 'Piston', lbsFactoryCharge: 10 };
    Object.assign(unit, corrected);
    // Set back to 0, so that the 10 found after loading can only come from the kept charge.
    engine.charge_airflow_current_step = 0;
    engine.setActiveDisplay();
    expect(unit).toMatchObject(corrected);
    expect(engine).toMatchObject({ tonnage_nominal: '4', metering_device: 'Piston', charge_airflow_current_step: 10 });
    // The instruction must be worded from the corrected answers, among them the factory charge of
    // 10 lbs, and not from the ones the charge began with.
    expect(engine.charge_airflow_procedure[10].description).toBe('Add 8lbs, 0oz refrigerant to liquid line');

    // The question about a valve is skipped for a piston.
    globals.projects['job'].guided_charge!.step = 36;
    // The kept step 36 does not fit the corrected metering device, so the charge goes on at step
    // 4.
    engine.charge_airflow_current_step = 0;
    engine.setActiveDisplay();
    expect(engine.charge_airflow_current_step).toBe(4);
  });

  // The next project has no charge of its own and begins at step 0, with no precheck and an empty
  // log. The first charge stays with its project and is found again on return. There the log holds
  // bare amounts, -1.5, and not the entries with type and tank that the engine uses.
  it('does not go on with the charge of another one', () => {
    const { engine, globals, job } = engineInProject();
    engine.setActiveDisplay();
    engine.charge_airflow_current_step = 12;
    engine.charge_airflow_precheck = true;
    engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -1.5, tank: null }];
    keepCharge(engine);
    globals.projects['next'] = { equipmentKey: 'other' };
    globals.equipment['other'] = {};
    engine.activateProject('next');
    expect(engine).toMatchObject({ charge_airflow_current_step: 0, charge_airflow_precheck: false });
    expect(engine.data.refrigerant_charge_log).toEqual([]);
    globals.activeProject = 'job';
    engine.setActiveDisplay();
    expect(engine).toMatchObject({ charge_airflow_current_step: 12, charge_airflow_precheck: true });
    expect(job.guided_charge?.log).toEqual([-1.5]);
  });

  // A kept circuit is taken up again only while the system still has it: 2 of 3 is, but 2 of 1
  // falls back to the first, written as an empty string. A charge that names no circuit leaves the
  // one on the screen, which is the first after the visit to the other project. The step is
  // resumed in all three cases.
  it.each([
    ['its own circuit', 2, {}, 2],
    ['the first, where it has lost that one', 2, { num_of_circuits: 1 }, ''],
    ['the one on the screen, where the charge names none', undefined, {}, ''],
  ] as const)('is charged on %s after another project', (_, circuit, corrected, expected) => {
    const { engine, globals, job, unit } = engineInProject();
    Object.assign(unit, { multi_circuit: true, num_of_circuits: 3 });
    engine.setActiveDisplay();
    Object.assign(engine, { circuit_number: 2, charge_airflow_current_step: 12, charge_airflow_precheck: true });
    keepCharge(engine);
    expect(job.guided_charge?.circuit).toBe(2);
    // Replaces the circuit that has just been kept, which also gives the case of a charge without
    // one.
    Object.assign(job.guided_charge!, { circuit });
    Object.assign(unit, corrected);
    globals.projects['next'] = { equipmentKey: 'other' };
    // The other system has three circuits too, so circuit 2 would be possible there. It has to be
    // given up because the project has changed.
    globals.equipment['other'] = { multi_circuit: true, num_of_circuits: 3 };
    engine.activateProject('next');
    expect(engine.circuit_number).toBe('');
    engine.activateProject('job');
    expect(engine).toMatchObject({ circuit_number: expected, charge_airflow_current_step: 12 });
  });

  // Submitting a form loads the same project again, and that must not throw the user back to the
  // first stage. Both projects have the same kind of furnace with several stages, so only the
  // change of project can explain the empty stage at the end.
  it('keeps the stage on the screen while its forms are submitted; the next project begins at the first', () => {
    const { engine, globals, unit } = engineInProject();
    const furnace = { heat_type: '80+ Furnace', multi_stage_heat_system: true };
    Object.assign(unit, furnace);
    globals.projects['next'] = { equipmentKey: 'other' };
    globals.equipment['other'] = { ...furnace };
    globals.mode = engine.mode = 'Gas Furnace';
    const stageIn = (key: string) => {
      globals.activeProject = key;
      engine.setActiveDisplay();
      // Lets the delayed part of the loading finish, since it could still change the stage.
      vi.advanceTimersByTime(100);
      return engine.active_heating_stage_or_cell;
    };
    stageIn('job');
    engine.active_heating_stage_or_cell = '_low_fire';
    expect([stageIn('job'), stageIn('next')]).toEqual(['_low_fire', '']);
  });

  it('is not written into the project that becomes active next', () => {
    const { engine, globals, unit } = engineInProject();
    unit.tonnage_nominal = '5';
    engine.setActiveDisplay();
    globals.projects['next'] = { equipmentKey: 'other' };
    globals.equipment['other'] = { tonnage_nominal: '2' };
    // The engine must hold the next system before anything is written back. Otherwise the 5 tons
    // of the first would replace the 2 tons of the second.
    engine.activateProject('next');
    engine.setProjectFromActive();
    expect(globals.equipment['other'].tonnage_nominal).toBe('2');
    expect(unit.tonnage_nominal).toBe('5');
  });

  // Both projects share one equipment record, so the duct test has to be tied to the project and
  // not to the equipment. Loading the same project again keeps the 95, and either way of changing
  // to the other clears it.
  it.each(['activateProject', 'setActiveDisplay'] as const)('leaves the duct test behind (%s)', (way) => {
    const { engine, globals } = engineInProject();
    globals.projects['next'] = { equipmentKey: 'unit' };
    engine.setActiveDisplay();
    engine.title24.duct_test.tested_cfm = 95;
    engine.setActiveDisplay();
    expect(engine.title24.duct_test.tested_cfm).toBe(95);
    if (way === 'activateProject') engine.activateProject('next');
    else {
      globals.activeProject = 'next';
      engine.setActiveDisplay();
    }
    expect(engine.title24.duct_test.tested_cfm).toBeUndefined();
  });

  // Volts × amperes × the usual power factor of 0.95: 240 × 10 gives 2280 W, 120 × 4 gives 456 W,
  // together 2736 W. The assumed wiring must be enough for that, as no phase or voltage is
  // recorded.
  it.each([STAGING, 'job'])('has a power before anybody has named a phase and a voltage (%s)', (project) => {
    const { engine, globals } = engineInProject();
    globals.activeProject = project;
    engine.setActiveDisplay();
    Object.assign(engine.data, { voltage_l1: 240, amperage_l1: 10, voltage_l1_ahu: 120, amperage_l1_ahu: 4 });
    // The readings are in place before the delayed calculation runs, so it finds them without
    // another call.
    vi.advanceTimersByTime(50);
    expect(engine.data).toMatchObject({ power_condenser: 2280, power_ahu: 456, power_total: 2736 });
  });

  // The engine calculates with an assumed wiring, but the record stays empty until somebody
  // decides. Choosing a phase records that phase alone; the voltage beside it is still an
  // assumption.
  it('is wired as somebody has said, and by nobody else', () => {
    const { engine, unit } = engineInProject();
    engine.setActiveDisplay();
    engine.setProjectFromActive();
    for (const field of ['phase', 'voltage_nominal', 'phase_ahu', 'voltage_nominal_ahu', 'blower_motor_type'] as const)
      expect(unit[field], field).toBeFalsy();
    engine.phase = 'Three';
    engine.setProjectFromActive();
    expect([unit.phase, unit.voltage_nominal]).toEqual(['Three', undefined]);
    // Confirming accepts the wiring as it stands. The chosen "Three" stays, and the assumed 240 V
    // and the air handler's "Single" are now recorded too.
    confirmWiring(engine);
    expect([unit.phase, unit.voltage_nominal, unit.phase_ahu]).toEqual(['Three', 240, 'Single']);
  });

  // These fields go from the pages straight into the record. If the engine wrote its own copy
  // back, it could overwrite a newer entry, so not even the keys may appear.
  it('leaves to the pages what only they write', () => {
    const { engine, unit } = engineInProject();
    Object.assign(engine, { multi_circuit_mode: true, ah_make: 'X', electrical_capture_type: 'Power' });
    engine.setProjectFromActive();
    for (const field of ['multi_circuit_mode', 'multi_circuit', 'ah_make', 'electrical_capture_type'])
      expect(unit).not.toHaveProperty(field);
  });

  it('shows itself in the view of its mode', () => {
    const { engine, globals } = engineInProject();
    // The spy still runs the real calculation and counts its calls over both halves of the test.
    const pass = vi.spyOn(engine, 'runCalculations');
    engine.active_heating_stage_or_cell = '_low_fire';
    globals.mode = 'Gas Furnace';
    engine.setActiveDisplay();
    vi.advanceTimersByTime(50);
    expect(engine).toMatchObject({ activeBottomView: 'info_heating', active_heating_stage_or_cell: '' });
    // Loading a furnace does not start this calculation; the single call counted at the end
    // belongs to the cooling mode.
    expect(pass).not.toHaveBeenCalled();

    globals.mode = 'efficiency';
    // While the guided charge is shown, its view is kept and not replaced by the first view of the
    // mode.
    engine.showChargeAirflow = true;
    engine.activeBottomView = 'charge_airflow';
    engine.setActiveDisplay();
    vi.advanceTimersByTime(50);
    expect(engine.activeBottomView).toBe('charge_airflow');
    expect(pass).toHaveBeenCalledOnce();
  });

  // The first load sets its view with a delay, and a view chosen in the meantime has to win. A
  // later load does go back to the first view, "info" or "info_heating" depending on the mode.
  it.each(['efficiency', 'Gas Furnace'])('leaves the view that was chosen while the app still started (%s)', (mode) => {
    const { engine, globals } = engineInProject();
    globals.mode = mode;
    engine.setActiveDisplay();
    engine.activeBottomView = 'chosen';
    vi.advanceTimersByTime(50);
    expect(engine.activeBottomView).toBe('chosen');
    engine.setActiveDisplay();
    vi.advanceTimersByTime(50);
    expect(engine.activeBottomView).toMatch(/^info/);
  });

  it('cannot reach the prototype of what it is copied into', () => {
    const { engine, unit } = engineInProject();
    // `JSON.parse` makes "__proto__" an ordinary key of the object, which a literal would not.
    // Copying it by plain assignment would then exchange the prototype of the targets. Both that
    // key and "constructor" are left out, while the approach beside them still arrives.
    unit.targets = JSON.parse('{"__proto__": {"superheat": 1}, "constructor": 2, "approach": 3}');
    engine.setActiveDisplay();
    expect(Object.getPrototypeOf(engine.targets)).toBe(Object.prototype);
    expect(Object.hasOwn(engine.targets, 'constructor')).toBe(false);
    expect(engine.targets.approach).toBe(3);
    // The general copy leaves out the same two keys, so the rule does not hang on the loading of
    // targets alone.
    expect(Object.keys(jsonCopy(unit.targets) ?? {})).toEqual(['approach']);
  });
});
