/*
 * Merges one cloud row without `o_json` into a project built from a link, and checks which side
 * each field comes from.
 */
import { expect, it } from 'vitest';
import { globalVarsForTests } from '../../global-vars/for-tests';
import { builtRecords, mergeCloudSystem } from './cloud-merge';

it('takes the columns of a system that the cloud has no whole record of, beside what the link said', () => {
  const { globals } = globalVarsForTests();
  globals.projects['job'] = { siteKey: 'house', equipmentKey: 'unit' };
  globals.equipment['unit'] = { name: 'System 2', condenser_make: null, tonnage_nominal: 3 };
  globals.sites['house'] = { site_name: 'Site 2', customer: { first_name: '', phone: '1' }, building_type: 'Condo' };
  const zv_customer = { id: 3, s_first_name: 'Ann', s_phone_number: '5550100' };
  const row = { id: 9, s_equipment_name: 'Attic', s_condenser_make: 'Halvex', zv_site_id: 7 };
  // `builtRecords` is taken right at the call, so nothing counts as entered since and the cloud's
  // columns win: phone '1' becomes '5550100'. Fields that the row lacks, such as the tonnage of 3,
  // stay as built.
  mergeCloudSystem(
    globals,
    'job',
    { ...row, zv_site: { id: 7, s_site_name: 'Okafor', zv_customer } },
    builtRecords(globals, 'job'),
  );
  expect(globals.equipment['unit']).toMatchObject({
    cloud_id: 9,
    name: 'Attic',
    condenser_make: 'Halvex',
    tonnage_nominal: 3,
  });
  expect(globals.sites['house']).toMatchObject({
    cloud_id: 7,
    site_name: 'Okafor',
    building_type: 'Condo',
    customer: { cloud_id: 3, first_name: 'Ann', phone: '5550100' },
  });
});
