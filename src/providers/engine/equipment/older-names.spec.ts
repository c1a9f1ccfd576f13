/*
 * Checks how copyUnderOlderNames treats a field that the engine leaves empty, which depends on the
 * list that holds the field.
 */
import { expect, it } from 'vitest';
import type { EquipmentRecord } from '../../global-vars/records';
import { createEngine } from '../create-engine';
import { copyUnderOlderNames } from './older-names';

it('keeps a choice that the engine lacks, and empties an entry', () => {
  const { engine } = createEngine();
  Object.assign(engine, {
    phase: '',
    metering_device: 'Piston',
    evaporator_high_efficiency: false,
    airflow_rated: null,
  });
  engine.targets.subcooling_fixed = 15;
  const record: EquipmentRecord = { active_phase: 'Three', active_airflow_rated: 900 };
  copyUnderOlderNames(engine, record);
  // The empty phase leaves 'Three' in place, whereas the null airflow overwrites 900. The band
  // '13-16' is the engine's own initial one, copied without the prefix.
  expect(record).toMatchObject({
    active_phase: 'Three',
    active_metering_device: 'Piston',
    active_evaporator_high_efficiency: false,
    active_targets_subcooling_fixed: 15,
    active_airflow_rated: null,
    efficiency_seasonal: '13-16',
  });
});
