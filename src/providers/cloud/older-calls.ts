import type { WebRequest } from '../../platform/web-client';

/**
 * The older calls of the data API: one request for one kind of record. `records/cloud-rows.ts` reads the answers of
 * those that it names; nobody reads the others.
 */
export const OLDER_CALLS = {
  getProject: ['GET', '/api/dt/projects/get'],
  getProjectByCompanyId: ['GET', '/api/dt/projects/getByCompany'],
  getProjectByEquipmentId: ['GET', '/api/dt/projects/getByEquipment'],
  saveEquipment: ['POST', '/api/dt/equipments/create'],
  getEquipment: ['GET', '/api/dt/equipments/get'],
  getEquipmentByCompanyId: ['GET', '/api/dt/equipments/getByCompany'],
  getEquipmentBySiteId: ['GET', '/api/dt/equipments/getBySite'],
  updateEquipment: ['PUT', '/api/dt/equipments/update'],
  saveSites: ['POST', '/api/dt/sites/create'],
  getSites: ['GET', '/api/dt/sites/get'],
  getSitesByCompanyId: ['GET', '/api/dt/sites/getByCompany'],
  getSitesByCustomerId: ['GET', '/api/dt/sites/getByCustomer'],
  getCustomersByCompanyId: ['GET', '/api/dt/sites/getCustomersByCompany'],
  saveCustomer: ['POST', '/api/dt/customers/create'],
  getCustomer: ['GET', '/api/dt/customers/get'],
  saveTest: ['POST', '/api/dt/tests/create'],
  getTest: ['GET', '/api/dt/tests/get'],
  getTestByCompanyId: ['GET', '/api/dt/tests/getByCompany'],
  getTestByProjectId: ['GET', '/api/dt/tests/getByProject'],
} satisfies Record<string, readonly [WebRequest['method'], string]>;

export type OlderCall = keyof typeof OLDER_CALLS;
