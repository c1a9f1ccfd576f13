import { add } from './data.mjs';

export const accepted = (data) => ({ json: { status: 'success', message: '', data } });
export const refused = (message) => ({ json: { status: 'error', message } });

export const find = (data, kind, id, user) =>
  data[kind].find((record) => String(record.id) === String(id) && record.company_id === user.company_id);

function isJson(text) {
  if (typeof text !== 'string') return false;
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}

/**
 * The two calls of a kind of record: POST to the collection creates, POST to "{id}/update" changes.
 * @param {string} kind
 * @param {string} path of the collection; each `{}` in it is the id of an owner
 * @param {{owners?: Record<string, string>, named?: Record<string, string>, jsonOptional?: boolean}} rules
 *   `owners`: column and kind of each id in the path; `named`: the same for ids that the body must name
 */
function collection(kind, path, { owners = {}, named = {}, jsonOptional = false } = {}) {
  const columns = Object.keys(owners);
  const fault = ({ body, ids, data, user }) => {
    for (const [index, column] of columns.entries())
      if (!find(data, owners[column], ids[index], user)) return `No query results for ${owners[column]}`;
    if (typeof body !== 'object' || body === null) return 'Validation failed: no record';
    for (const [column, owner] of Object.entries(named))
      if (!find(data, owner, body[column], user)) return `Validation failed: ${column}`;
    if (!(jsonOptional && body.o_json === undefined) && !isJson(body.o_json)) return 'Validation failed: o_json';
    return null;
  };
  const owned = (ids) => Object.fromEntries(columns.map((column, index) => [column, Number(ids[index])]));

  const create = (call) => {
    const message = fault(call);
    if (message) return refused(message);
    return accepted(
      add(call.data, kind, { ...call.body, ...owned(call.ids), id: undefined, company_id: call.user.company_id }),
    );
  };
  const update = (call) => {
    const record = find(call.data, kind, call.ids.at(-1), call.user);
    if (!record || columns.some((column, index) => String(record[column]) !== call.ids[index]))
      return refused(`No query results for ${kind.replace(/s$/, '')}`);
    const message = fault(call);
    if (message) return refused(message);
    const { id, company_id } = record;
    return accepted(Object.assign(record, call.body, { id, company_id }));
  };
  return [
    ['POST', path, create],
    ['POST', `${path}/{}/update`, update],
  ];
}

function listProjects({ data, user }) {
  const own = data.projects.filter((project) => project.company_id === user.company_id);
  return accepted({ data: own, current_page: 1, last_page: 1 });
}

export const recordRoutes = [
  ...collection('customers', '/api/dt/customers'),
  ...collection('sites', '/api/dt/sites', { named: { zv_customer_id: 'customers' } }),
  ...collection('equipment', '/api/dt/sites/{}/equipment', { owners: { zv_site_id: 'sites' }, jsonOptional: true }),
  ...collection('projects', '/api/dt/projects', { named: { zv_site_id: 'sites', zv_equipment_id: 'equipment' } }),
  ...collection('tests', '/api/dt/projects/{}/tests', { owners: { zv_project_id: 'projects' } }),
  ['GET', '/api/dt/projects', listProjects],
];
