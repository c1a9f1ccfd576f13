/*
 * Checks what happens to system records around the choice of one: the copy that quick tests work
 * on, the charging progress kept for each unit, the defaults filled into a record, and the forms
 * asked for by project type. The first two tests repeat by hand the steps that the select page
 * takes, in the same order.
 */
import { expect, it } from 'vitest';
import { linkRecord } from '../../../components/map/link-record';
import { createEngine } from '../../../providers/engine/create-engine';
import { keepTestedUnit } from '../../../providers/engine/equipment/earlier-unit';
import { keepCharge } from '../../../providers/engine/state/charge-progress';
import { completeEquipment } from '../../../providers/global-vars/complete-system';
import { globalVarsForTests } from '../../../providers/global-vars/for-tests';
import { equipmentForms } from '../equipment/equipment-forms';
import { newEquipment } from '../equipment/new-equipment';
import { copyForQuickTests } from './copy-for-quick-tests';

it('gives the quick tests a copy that neither the cloud nor a photo ties to the chosen system', () => {
  const { globals: vars } = globalVarsForTests();
  vars.equipment = {
    e: { name: 'Roof', cloud_id: 3, photo_condenser: 'a.jpg', photos: {}, targets: { superheat: 12 } },
  };
  vars.setDefaultProject();
  // The copy is made while the arguments are evaluated, so the staging record is there before the
  // project is linked to it. Two empty functions are all that this link needs of an engine.
  linkRecord({ vars, engine: { setActiveDisplay: () => undefined, copyTitle24: () => undefined } }, 'staging', {
    equipmentKey: copyForQuickTests(vars, 'e'),
  });
  // Takes out the fields that the copy must lack, so that the rest can be compared separately.
  const { cloud_id, photo_condenser, photos, ...copy } = vars.equipmentOf()!;
  expect([cloud_id, photo_condenser, photos]).toEqual([undefined, undefined, undefined]);
  expect(copy).toMatchObject({ name: 'Roof', targets: { superheat: 12 } });
  // Sets up the quick tests' project again to show that the saved system keeps its cloud_id and
  // targets whatever becomes of the copy.
  vars.setDefaultProject();
  expect(vars.equipment['e']).toMatchObject({ name: 'Roof', cloud_id: 3, targets: { superheat: 12 } });
});

it('charges each unit of the quick tests on its own, and goes on with one that comes back', () => {
  const { engine, globals: vars } = createEngine();
  vars.equipment = { roof: { condenser_serial: 'A-1' }, attic: { condenser_serial: 'B-2' } };
  vars.activeProject = 'staging';
  vars.setDefaultProject();
  // What was done has to be kept for the previous unit before beginUnit clears the engine and the
  // link replaces the record.
  const choose = (key: string) => {
    keepTestedUnit(vars, 'staging', key);
    engine.beginUnit();
    linkRecord({ vars, engine }, 'staging', { equipmentKey: copyForQuickTests(vars, key) });
  };
  const charge = () => [engine.charge_airflow_current_step, vars.projectOf()?.lbsAdjustment ?? ''];
  choose('roof');
  engine.charge_airflow_current_step = 7;
  keepCharge(engine);
  vars.projectOf()!.lbsAdjustment = '1.37';
  choose('attic');
  // The attic was never charged, so the step is 0, and a missing adjustment reads as an empty
  // string.
  expect(charge()).toEqual([0, '']);
  choose('roof');
  // The serial A-1 is back, and with it step 7 and the 1.37 that were set before the attic was
  // chosen.
  expect(charge()).toEqual([7, '1.37']);
});

it('fills in what the forms expect, and leaves what is there', () => {
  const system = { system_type: 'Package', tonnage_nominal: 0 };
  completeEquipment(system, { specialProjectType: 'nist-efficiency-hp' });
  // A tonnage of 0 counts as not filled in and becomes an empty string, while 'Package' stays.
  expect(system).toMatchObject({
    system_type: 'Package',
    metering_device: 'TXV',
    tonnage_nominal: '',
    airflow_rated: null,
    targets: { superheat: 10, pressure_static_total_external: '' },
    title24: { system_information: {} },
  });
  // A new record starts with real values, a tonnage of 2 and a static pressure of 0.5, where
  // completing an existing one leaves blanks.
  expect(newEquipment()).toMatchObject({ tonnage_nominal: 2, targets: { pressure_static_total_external: 0.5 } });
});

// The second column names the sections that the predicate below reports as present; the first two
// types get their forms without any.
it.each([
  ['efficiency', [], ['System Information', 'System Profile', 'Electrical Information']],
  ['RAZ', [], ['System Information', 'Current Condition', 'System Profile', 'Electrical Information']],
  [
    'REDozezu - Midstream',
    ['installation_information'],
    [
      'System Information',
      'Photo Documentation',
      'System Profile',
      'Installation Information',
      'Electrical Information',
    ],
  ],
])('asks of a system in a project of type %s', (type, sections: string[], titles) => {
  expect(equipmentForms(type, (name) => sections.includes(name)).map(({ title }) => title)).toEqual(titles);
});
