// Finished projects, tests to be printed, and what comes back to a partner whose app started a project.
import { add } from './data.mjs';
import { accepted, ownRecords, refused } from './records.mjs';

const isSubmission = (body) => !!body?.Object?.projectObj && !!body.Object.siteObj && !!body.Object.equipmentObj;

const take = (to) => {
  return ({ body, data, user }) => {
    if (!isSubmission(body)) return refused('Validation failed: Object');
    const { id } = add(data, 'submissions', { to, company_id: user.company_id, body });
    return accepted({ id });
  };
};

/** A program's project, opened before any of its records have come. */
const open = ({ body, data, user }) => {
  const { id } = add(data, 'submissions', { to: 'opened', company_id: user.company_id, body });
  return { json: { id } };
};

function paper({ body, data, user }) {
  const known = ownRecords(data, 'projects', user).some(({ id }) => String(id) === String(body?.special_test_cloud_id));
  if (!known) return refused('No query results for project');
  add(data, 'submissions', { to: 'pdf', company_id: user.company_id, body });
  return accepted({});
}

function printTest({ body, data, user }) {
  if (!body || typeof body !== 'object') return { json: { Status: 'Error' } };
  add(data, 'submissions', { to: 'print', company_id: user.company_id, body });
  return { json: { Status: 'Success' } };
}

/** A partner's own service; "partner" is the token that its links carry. */
function partner({ body, data, authorization }) {
  if (authorization !== 'Bearer partner') return { status: 401, json: { error: 'unauthorized' } };
  add(data, 'submissions', { to: 'partner', body });
  return { status: 201, json: {} };
}

export const submissionRoutes = [
  ['POST', '/api/dt/saveJson', take('program')],
  ['POST', '/api/dt/saveSarnellProject', take('sarnell')],
  ['POST', '/api/dt/openProject', open],
  ['POST', '/api/dt/openZevarProject', open],
  ['POST', '/api/dt/savePdf', paper],
  ['POST', '/api/dt/pdf/generatePdf', printTest],
  ['POST', '/partner/share', partner, 'open'],
  ['POST', '/partner/create', partner, 'open'],
];
