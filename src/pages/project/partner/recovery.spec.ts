/*
 * Tests how the two charges, the scale and the system's own factory charge act on one another. A
 * real engine with its globals is used, and only the storing is replaced, so that the tests can
 * compare what was stored with the record in memory.
 */
import { expect, it, vi } from 'vitest';
import { nameplateCharge } from '../../../providers/engine/formulas/charge-amount';
import { createEngine } from '../../../providers/engine/create-engine';
import type { PartnerRecord } from '../../../providers/global-vars/fields/partner';
import { Recovery } from './recovery';

function recovering(record: PartnerRecord = {}) {
  const { engine, globals } = createEngine();
  const equipment = globals.equipmentOf()!;
  // Each test starts with a system that already has a charge of 7.
  equipment.lbsFactoryCharge = '7';
  /** What was stored last of the record. */
  let kept: PartnerRecord = {};
  // The clone freezes the record as it was when stored. A change made after the call to store
  // would therefore show up as a difference between `kept()` and the record.
  vi.spyOn(globals, 'storeProjectStructure').mockImplementation(async () => !!(kept = structuredClone(record)));
  return { engine, equipment, record, recovery: new Recovery(engine, globals, () => record), kept: () => kept };
}

it('opening the step keeps the charge that the system has, until another one is entered', () => {
  const { equipment, record, recovery } = recovering();
  recovery.setStartingCharge();
  // The record has no nameplate charge yet, so the system's 7 neither changes nor counts.
  expect([equipment.lbsFactoryCharge, record.starting_charge]).toEqual(['7', '--']);
  recovery.write('recovered', '8.5');
  expect([equipment.lbsFactoryCharge, record.starting_charge]).toEqual(['7', '6.8']);
  recovery.write('nameplate', '10');
  // Now 10 and 8.5 compete, and the smaller still decides: 0.8 × 8.5 = 6.8.
  expect([equipment.lbsFactoryCharge, record.starting_charge]).toEqual(['10', '6.8']);
  recovery.write('nameplate', '');
  expect([equipment.lbsFactoryCharge, record.starting_charge]).toEqual(['', '6.8']);
});

it('each charge keeps the weight of its own capture, while the scale goes on', () => {
  const { engine, equipment, record, recovery, kept } = recovering({ use_scale: true });
  engine.data.weight_refrigerant = 10.123456;
  expect(recovery.shown('nameplate')).toBe('10.123456');
  recovery.captureWeight('nameplate');
  engine.data.weight_refrigerant = 8;
  expect([recovery.shown('nameplate'), recovery.shown('recovered')]).toEqual(['10.123456', '8']);
  recovery.captureWeight('recovered');
  // 0.8 × 8, since the recovered charge is below the captured 10.123456.
  expect(record.starting_charge).toBe('6.4');
  expect(kept()).toEqual(record);
  expect(equipment.lbsFactoryCharge).toBe(10.123456);
  engine.resetData();
  engine.data.weight_refrigerant = 8;
  // The reset has removed the capture marks, so the stored charge decides: it is a number and thus
  // counts as captured.
  expect([recovery.isCaptured('nameplate'), recovery.shown('nameplate')]).toEqual([true, '10.123456']);
  recovery.clearWeight('nameplate');
  expect(recovery.shown('nameplate')).toBe('8');
  expect(record).not.toHaveProperty('nameplate_charge');
  expect(kept()).toEqual(record);

  // Capturing without a weight sets the mark but deletes the charge. The row then stays blank
  // instead of following the scale.
  engine.data.weight_refrigerant = null;
  recovery.captureWeight('recovered');
  expect([recovery.isCaptured('recovered'), recovery.shown('recovered'), record.starting_charge]).toEqual([
    true,
    '',
    '--',
  ]);
});

it('a charge in pounds includes the ounces, wherever it was entered last', () => {
  const { equipment, record, recovery } = recovering({ nameplate_charge: '7' });
  Object.assign(equipment, { lbsFactoryCharge: '5', ouncesFactoryCharge: '8' });
  recovery.setStartingCharge();
  // 5 lb 8 oz are 5.5 lb. That differs from the record's 7, so the system's value wins, and 0.8 ×
  // 5.5 gives 4.4.
  expect([record.nameplate_charge, record.starting_charge]).toEqual(['5.5', '4.4']);
  recovery.write('nameplate', '6');
  // The entry also clears the ounces; if the 8 stayed, the sum would be 6.5.
  expect(nameplateCharge(equipment)).toBe(6);
});
