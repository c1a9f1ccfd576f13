/*
 * Checks how nameplate entries travel: from a scanned code into the record, from the system type
 * to the units asked for, and from the record into the engine.
 */
import { expect, it } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import type { EquipmentRecord } from '../../../providers/global-vars/records';
import { takeScannedCode } from './scanned-plate';
import { tellEngine } from './tell-engine';
import { unitGroups } from '../../measure/system-info/unit-groups';

// A unit's field is split only for a data matrix with a colon: "A:" gives the model "A" and an
// empty serial, while the same kind of code for system_barcode stays whole, having no unit prefix.
// Empty text leaves the record untouched.
it.each<[Parameters<typeof takeScannedCode>[1], string, string, EquipmentRecord]>([
  ['ah_serial', 'DATA_MATRIX', 'AB12:CD34', { ah_make: 'Goodman', ah_model: 'AB12', ah_serial: 'CD34' }],
  ['ah_serial', 'QR_CODE', 'AB12:CD34', { ah_serial: 'AB12:CD34' }],
  ['condenser_make', 'DATA_MATRIX', 'ab12', { condenser_make: 'ab12' }],
  [
    'evaporator_make',
    'DATA_MATRIX',
    'A:',
    { evaporator_make: 'Goodman', evaporator_model: 'A', evaporator_serial: '' },
  ],
  ['system_barcode', 'DATA_MATRIX', 'A:B:C', { system_barcode: 'A:B:C' }],
  ['ah_make', '', '', {}],
])('takes a code scanned for %s as %s "%s"', (field, format, text, expected) => {
  const record: EquipmentRecord = {};
  takeScannedCode(record, field, { text, format, cancelled: false });
  expect(record).toEqual(expected);
});

// Only two types narrow the list; others, and a missing one, get three units in this order.
it.each([
  ['Package', ['Package Unit']],
  ['Heat Only', ['Furnace']],
  ['Single Package', ['Condensing Unit', 'Air Handler/Furnace', 'Evaporator']],
  [undefined, ['Condensing Unit', 'Air Handler/Furnace', 'Evaporator']],
])('asks for the units of a system of type %s', (type, headings) => {
  expect(unitGroups(type).map(({ heading }) => heading)).toEqual(headings);
});

it('keeps a new system type when the engine next writes its system into the record', () => {
  const { engine, globals } = createEngine();
  const record = globals.equipmentOf()!;
  Object.assign(record, { system_type: 'Mini-split', airflow_nominal: 350, ah_serial: 'CD34' });
  // Has to come before setProjectFromActive, which would otherwise write the engine's earlier type
  // over 'Mini-split'. The airflow of 350 must survive both steps.
  tellEngine(engine, record);
  engine.setProjectFromActive();
  expect(record).toMatchObject({ system_type: 'Mini-split', airflow_nominal: 350 });
  expect(engine.ah_serial).toBe('CD34');
});
