import { expect, it } from 'vitest';
import { linkRecord } from '../../../components/map/link-record';
import { createEngine } from '../../../providers/engine/create-engine';
import { isOtherUnit } from '../../../providers/engine/records/earlier-unit';
import { globalVarsForTests } from '../../../providers/global-vars/for-tests';
import { equipmentForms } from '../equipment/equipment-forms';
import { completeEquipment, newEquipment } from '../equipment/new-equipment';
import { copyForQuickTests } from './copy-for-quick-tests';

it('gives the quick tests a copy that neither the cloud nor a photo ties to the chosen system', () => {
  const { globals: vars } = globalVarsForTests();
  vars.equipment = {
    e: { name: 'Roof', cloud_id: 3, photo_condenser: 'a.jpg', photos: {}, targets: { superheat: 12 } },
  };
  vars.setDefaultProject();
  linkRecord({ vars, engine: { setActiveDisplay: () => undefined, copyTitle24: () => undefined } }, 'staging', {
    equipmentKey: copyForQuickTests(vars, 'e'),
  });
  expect(vars.equipmentOf()).toEqual({ name: 'Roof', targets: { superheat: 12 } });
  vars.setDefaultProject();
  expect(vars.equipment['e']).toMatchObject({ name: 'Roof', cloud_id: 3, targets: { superheat: 12 } });
});

it.each([
  ['the same unit', 'A-1', 'A-1', 1, false],
  ['another one', 'A-1', 'B-2', 1, true],
  ['a new one', 'A-1', undefined, 1, true],
  ['a new one, after a test of a nameless one', undefined, undefined, 1, true],
  ['a new one, before any test', undefined, undefined, 0, false],
  ['the record of what was tested', undefined, 'B-2', 1, false],
  ['another one, before anything was measured', 'A-1', 'B-2', 0, false],
])('takes a record for %s: %s, then %s, with %s tests', (_, before, next, tests, isOther) => {
  const { engine, globals: vars } = createEngine();
  vars.equipment['one'] = { condenser_serial: before };
  vars.projects['job'] = { equipmentKey: 'one', tests: Array.from({ length: tests }, () => ({})) };
  expect(isOtherUnit(engine, 'job', { condenser_serial: next })).toBe(isOther);
});

it('fills in what the forms expect, and leaves what is there', () => {
  const system = { system_type: 'Package', tonnage_nominal: 0 };
  completeEquipment(system, { specialProjectType: 'nist-efficiency-hp' });
  expect(system).toMatchObject({
    system_type: 'Package',
    metering_device: 'TXV',
    tonnage_nominal: '',
    airflow_rated: null,
    targets: { superheat: 10, pressure_static_total_external: '' },
    title24: { system_information: {} },
  });
  expect(newEquipment()).toMatchObject({ tonnage_nominal: 2, targets: { pressure_static_total_external: 0.5 } });
});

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
