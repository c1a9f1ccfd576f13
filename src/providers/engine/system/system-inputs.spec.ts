/*
 * Takes engines through choices of refrigerant, airflow and efficiency, and through the result of
 * the measurement modal, then reads the targets that follow. `createEngine` also hands out the
 * globals behind the engine, so a test can prepare projects and equipment there and see what was
 * written back.
 */
import { describe, expect, it } from 'vitest';
import { createEngine } from '../create-engine';
import { RAVAzedavo } from '../ravazedavo';
import { plainCollaborators } from '../stand-ins';
import refrigerants from '../../../assets/json/refrigerants.json';

describe('the refrigerant', () => {
  it('stays the chosen one when the table arrives after the choice', async () => {
    const engine = new RAVAzedavo(plainCollaborators({ refrigerantData: async () => refrigerants }));
    // Not awaited yet, so the choice below comes before the table. Once the table is in, the name
    // held by then is looked up again, and the table's own record takes the place of the earlier
    // one.
    const table = engine.getRefrigerants();
    engine.makeRefrigerantActive('R22');
    expect(engine.refrigerant.name).toBe('R22');
    await table;
    expect(engine.refrigerant).toBe(engine.refrigerants.find(({ name }) => name === 'R22'));
    expect(engine.getRefrigerantPressureUpperBounds('condenser')).toBeGreaterThan(250);
  });

  it('is the first of the table for an unknown name', () => {
    const { engine } = createEngine();
    engine.makeRefrigerantActive('R999');
    expect(engine.refrigerant.name).toBe('R12');
  });

  it('has a gauge scale from its coldest on when it cannot boil at 0 psig', () => {
    const { engine } = createEngine();
    // R744 is carbon dioxide, which has no liquid state at 0 psig, so its scale needs another
    // starting point.
    engine.makeRefrigerantActive('R744');
    expect(engine.refrigerant.evaporator_saturation_lower_bounds).toBe(-68);
  });
});

describe('airflow and efficiency', () => {
  // The columns are CFM per ton, large coil, initial difference and target. A large coil takes 5
  // °F off, as in 40 - 5 = 35. 375 has no entry, so both targets keep their earlier 35, without
  // any allowance.
  it.each([
    [350, false, 40, 40],
    ['350', true, 40, 35],
    ['450', true, 30, 25],
    ['375', true, 35, 35],
  ])('%s CFM per ton with a large coil: %s', (perTon, large, initial, target) => {
    const { engine } = createEngine();
    engine.evaporator_high_efficiency = large;
    engine.makeAirflowActive(perTon);
    const { temperature_difference_evaporator_initial, temperature_difference_evaporator } = engine.targets;
    expect([temperature_difference_evaporator_initial, temperature_difference_evaporator]).toEqual([initial, target]);
  });

  it('takes a custom condenser difference from the record, and without a project from the caller', () => {
    const { engine, globals } = createEngine();
    globals.equipment['staging']['efficiency_seasonal_custom'] = '17';
    engine.makeSEERActive('Custom', false, 18);
    expect(engine.targets.temperature_difference_condenser).toBe(17);
    // With a project, the record's 17 went before the caller's 18. Without one the caller's
    // counts, and 20 when the caller gives none.
    globals.activeProject = undefined;
    engine.makeSEERActive('Custom', false, 18);
    expect(engine.targets.temperature_difference_condenser).toBe(18);
    engine.makeSEERActive('Custom');
    expect(engine.targets.temperature_difference_condenser).toBe(20);
  });

  it('leaves a stored system alone that the engine has not taken yet', () => {
    const { engine, globals } = createEngine();
    globals.activeEquipment = 'staging';
    globals.equipment['staging'] = { efficiency_seasonal: '10-12', airflow_nominal: '350' };
    // A copy, because a write into the record itself would otherwise change the expectation along
    // with it.
    const before = { ...globals.equipment['staging'] };
    engine.functionForDidEnter();
    expect(globals.equipment['staging']).toMatchObject(before);
  });

  it("never writes the efficiency into another project's system", () => {
    const { engine, globals } = createEngine();
    globals.projects['other'] = { equipmentKey: 'theirs' };
    globals.equipment['theirs'] = { efficiency_seasonal: '6-9' };
    // No project refers to this system, so unlike the one of `other` it may be written.
    globals.equipment['loose'] = {};
    globals.activeEquipment = 'theirs';
    engine.makeSEERActive('17+');
    expect(globals.equipment['theirs'].efficiency_seasonal).toBe('6-9');
    globals.activeEquipment = 'loose';
    engine.makeSEERActive('17+');
    expect(globals.equipment['loose'].efficiency_seasonal).toBe('17+');
  });
});

describe('the result of the measurement modal', () => {
  it('may be the engine itself', () => {
    const { engine } = createEngine();
    engine.airflow_rated = 1000;
    engine.tonnage_nominal = 3;
    engine.metering_device = 'Piston';
    engine.evaporator_high_efficiency = true;
    engine.data.temperature_liquid_line = '95';
    Object.assign(engine.data, { relative_humidity_leaving: 0, temperature_outdoor_dry_bulb: 0, airflow: 0 });
    engine.makeInputDataActive(engine);
    // 1000 CFM over 3 tons are 333.3 per ton, so 35 + (400 - 333.3) / 10 = 41.667. The large coil
    // then takes off 5.
    expect(engine.targets.temperature_difference_evaporator_initial).toBeCloseTo(41.667, 3);
    expect(engine.targets.temperature_difference_evaporator).toBeCloseTo(36.667, 3);
    // Entering the screen applies the nominal airflow anew.
    engine.functionForDidEnter();
    // The allowance comes off the stored initial difference, so applying it again does not lead to
    // 31.667.
    expect(engine.targets.temperature_difference_evaporator).toBeCloseTo(36.667, 3);
    expect(engine.data.temperature_liquid_line).toBe(95);
    expect(engine.data).toMatchObject({ relative_humidity_leaving: 0, temperature_outdoor_dry_bulb: 0 });
    expect(engine.data.airflow).toBeUndefined();
  });
});
