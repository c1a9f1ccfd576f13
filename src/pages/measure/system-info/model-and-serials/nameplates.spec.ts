/*
 * Checks which records receive the engine's nameplates, and that a record owned by another project
 * is left alone both in reading and in writing.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../../providers/engine/create-engine';
import { recorded, recordNameplates } from './nameplates';

function scanned() {
  const { engine, globals } = createEngine();
  Object.assign(engine, { system_type: 'Split', condenser_serial: 'S1', ah_model: 'M2' });
  return { engine, globals };
}

it('records the nameplates in the project, without a record that pages chose before', () => {
  const { engine, globals } = scanned();
  globals.activeEquipment = undefined;
  recordNameplates(engine, globals);
  expect(globals.equipmentOf()).toMatchObject({ condenser_serial: 'S1', ah_model: 'M2' });

  // For a package unit the indoor model is emptied in the record only. The engine keeps M2, so
  // changing the type back can record it again.
  engine.system_type = 'Package';
  recordNameplates(engine, globals);
  expect(globals.equipmentOf()).toMatchObject({ system_type: 'Package', condenser_serial: 'S1', ah_model: '' });
  expect(engine.ah_model).toBe('M2');
});

it("neither reads nor changes another customer's system", () => {
  const { engine, globals } = scanned();
  globals.projects['other'] = { equipmentKey: 'others' };
  globals.equipment['others'] = { condenser_serial: 'X9', system_barcode: '123' };
  // The record chosen last belongs to the project "other", so it does not count as the system's
  // own.
  globals.activeEquipment = 'others';
  recordNameplates(engine, globals);
  expect(globals.equipment['others']).toEqual({ condenser_serial: 'X9', system_barcode: '123' });
  expect(recorded(globals, 'system_barcode')).toBeUndefined();

  // Once no project claims the record, the same choice makes it the system's own: it takes serial
  // S1 and its barcode 123 can be read.
  delete globals.projects['other'];
  recordNameplates(engine, globals);
  expect(globals.equipment['others']).toMatchObject({ condenser_serial: 'S1' });
  expect(recorded(globals, 'system_barcode')).toBe('123');
});
