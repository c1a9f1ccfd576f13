// The older family of calls: create, read by one of a record's own ids, update.
import { add } from './data.mjs';
import { accepted, find, ownRecords, refused } from './records.mjs';

/**
 * Fields after the spread win over the body, so a sender cannot choose the id or the company.
 * Records go to 'older', apart from the kinds that the reads below search.
 */
const create = (kind) => {
  return ({ body, data, user }) =>
    body && typeof body === 'object'
      ? accepted(add(data, 'older', { ...body, kind, id: undefined, company_id: user.company_id }))
      : refused('Validation failed');
};
/**
 * The id from the path is text, hence String. The answer is a list even for 'id', and an empty one
 * is still a success.
 */
const read = (kind, column) => {
  return ({ data, user, ids: [id] }) =>
    accepted(ownRecords(data, kind, user).filter((record) => String(record[column]) === id));
};

/**
 * Changes the stored record in place; id and company_id are put back over whatever the body says.
 */
function update({ body, data, user, ids: [id] }) {
  const record = find(data, 'older', id, user);
  if (!record) return refused('No query results for equipment');
  return accepted(Object.assign(record, body, { id: record.id, company_id: record.company_id }));
}

/** Starts a project that the office had opened. */
function start({ body, data, user }) {
  // Compared without conversion: "7" does not find 7.
  const project = ownRecords(data, 'projects', user).find(({ project_id }) => project_id === body?.project_id);
  if (!project) return refused('No query results for project');
  return accepted(Object.assign(project, { n_status: 2, s_status: body.status }));
}

/**
 * { get: 'id' } under 'projects' becomes GET /api/dt/projects/get/{}. Path and kind are separate
 * because they can differ, as 'equipments' and 'equipment' do.
 */
const reads = (path, kind, columns) =>
  Object.entries(columns).map(([name, column]) => ['GET', `/api/dt/${path}/${name}/{}`, read(kind, column)]);

export const olderRoutes = [
  ['POST', '/api/dt/projects/create', start],
  ...['equipments', 'sites', 'customers', 'tests'].map((kind) => ['POST', `/api/dt/${kind}/create`, create(kind)]),
  ['PUT', '/api/dt/equipments/update/{}', update],
  ...reads('projects', 'projects', { get: 'id', getByCompany: 'company_id', getByEquipment: 'zv_equipment_id' }),
  ...reads('equipments', 'equipment', { get: 'id', getByCompany: 'company_id', getBySite: 'zv_site_id' }),
  ...reads('sites', 'sites', { get: 'id', getByCompany: 'company_id', getByCustomer: 'zv_customer_id' }),
  ...reads('sites', 'customers', { getCustomersByCompany: 'company_id' }),
  ...reads('customers', 'customers', { get: 'id' }),
  ...reads('tests', 'tests', { get: 'id', getByCompany: 'company_id', getByProject: 'zv_project_id' }),
];
