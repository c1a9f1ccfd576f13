/*
 * Systems as another app may have written them are read with `systemOfRow`, put in place of the
 * project's own, and run through the engine's calculations. Odd values must neither stop these nor
 * get lost.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../engine/create-engine';
import { defaultEquipment } from '../../global-vars/record-defaults';
import { systemOfRow } from './row-records';

const load = (own: object) => {
  const { engine, globals } = createEngine();
  // Readings to calculate with, set before the system is replaced and the calculations run.
  Object.assign(engine.data, { pressure_evaporator: 118, temperature_suction_line_condenser: 55 });
  const system = (globals.equipment[globals.projectOf()!.equipmentKey!] = systemOfRow({
    id: 5,
    o_json: JSON.stringify(own),
  }));
  engine.setActiveDisplay();
  engine.makeRefrigerantActive(engine.refrigerant.name);
  engine.runCalculations();
  engine.updatePoints();
  return { engine, system };
};

it('no field of a system that another app has written stops the dials', () => {
  const system = { ...defaultEquipment(), photos: {}, filters: [], benchmarks: [], title24: {}, seerType: 'Standard' };
  // Spoils one field at a time with a text, a number, an object and a list; the rest stays valid,
  // so the message names the culprit.
  for (const field of Object.keys(system))
    for (const value of ['R22', 7, {}, [1]])
      expect(() => load({ ...system, [field]: value }), `${field}: ${JSON.stringify(value)}`).not.toThrow();
});

it('a refrigerant that is only named counts', () => {
  // The bare text becomes `{ name: 'R22' }`, while the object given as `system_type` is set aside
  // under `unreadable`.
  const { engine, system } = load({ refrigerant: 'R22', tonnage_nominal: '4', system_type: {} });
  expect([engine.refrigerant.name, engine.tonnage_nominal]).toEqual(['R22', '4']);
  expect(system).toMatchObject({ cloud_id: 5, refrigerant: { name: 'R22' }, unreadable: { system_type: {} } });
});
