import { add } from './data.mjs';

export const accepted = (data) => ({ json: { status: 'success', message: '', data } });
export const refused = (message) => ({ json: { status: 'error', message } });

export const ownRecords = (data, kind, user) => data[kind].filter((record) => record.company_id === user.company_id);

export const find = (data, kind, id, user) =>
  ownRecords(data, kind, user).find((record) => String(record.id) === String(id));

/** The app's own record in a row; undefined when there is none that can be read. */
export function appRecord(row) {
  try {
    return typeof row?.o_json === 'string' ? JSON.parse(row.o_json) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * The two calls of a kind of record: POST to the collection creates, POST to "{id}/update" changes.
 * A record that the app sends again, because the answer to its creation was lost, is not created twice.
 * @param {string} kind
 * @param {string} path of the collection; each `{}` in it is the id of an owner
 * @param {{owners?: Record<string, string>, named?: Record<string, string>, jsonOptional?: boolean,
 *   same?: (record: any, body: any) => boolean}} rules
 *   `owners`: column and kind of each id in the path; `named`: the same for ids that the body must name;
 *   `same`: whether a body to be created means a record that is there
 */
function collection(kind, path, { owners = {}, named = {}, jsonOptional = false, same = sameKey } = {}) {
  const columns = Object.keys(owners);
  const fault = ({ body, ids, data, user }) => {
    for (const [index, column] of columns.entries())
      if (!find(data, owners[column], ids[index], user)) return `No query results for ${owners[column]}`;
    if (typeof body !== 'object' || body === null) return 'Validation failed: no record';
    for (const [column, owner] of Object.entries(named))
      if (!find(data, owner, body[column], user)) return `Validation failed: ${column}`;
    if (!(jsonOptional && body.o_json === undefined) && !appRecord(body)) return 'Validation failed: o_json';
    return null;
  };
  /** The numbers of the owner under which a record is sent: it moves there. */
  const owned = (ids) => Object.fromEntries(columns.map((column, index) => [column, Number(ids[index])]));

  const create = (call) => {
    const message = fault(call);
    if (message) return refused(message);
    const { data, user, body, ids } = call;
    const record = { ...body, ...owned(ids), company_id: user.company_id };
    const known = ownRecords(data, kind, user).find((one) => same(one, record));
    return accepted(
      known ? Object.assign(known, record, { id: known.id }) : add(data, kind, { ...record, id: undefined }),
    );
  };
  const update = (call) => {
    const { data, user, body, ids } = call;
    const record = find(data, kind, ids.at(-1), user);
    if (!record) return refused(`No query results for ${kind.replace(/s$/, '')}`);
    const message = fault(call);
    if (message) return refused(message);
    const { id, company_id } = record;
    return accepted(Object.assign(record, body, owned(ids), { id, company_id }));
  };
  return [
    ['POST', path, create],
    ['POST', `${path}/{}/update`, update],
  ];
}

function sameKey(record, body) {
  const key = appRecord(body)?.record_key;
  return !!key && appRecord(record)?.record_key === key;
}

const sameTests = (record, body) => record.zv_project_id === body.zv_project_id && record.s_type === body.s_type;

function listProjects({ data, user }) {
  return accepted({ data: ownRecords(data, 'projects', user), current_page: 1, last_page: 1 });
}

export const recordRoutes = [
  ...collection('customers', '/api/dt/customers'),
  ...collection('sites', '/api/dt/sites', { named: { zv_customer_id: 'customers' } }),
  ...collection('equipment', '/api/dt/sites/{}/equipment', { owners: { zv_site_id: 'sites' }, jsonOptional: true }),
  ...collection('projects', '/api/dt/projects', { named: { zv_site_id: 'sites', zv_equipment_id: 'equipment' } }),
  ...collection('tests', '/api/dt/projects/{}/tests', { owners: { zv_project_id: 'projects' }, same: sameTests }),
  ['GET', '/api/dt/projects', listProjects],
];
