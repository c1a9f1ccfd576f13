// The job-management service, which the cloud speaks to for companies that are linked with it.
import { nearestTo } from './look-ups.mjs';
import { accepted, find, ownRecords, refused } from './records.mjs';
import { add } from './data.mjs';

/**
 * Wraps a handler so that users whose f_third_party_linked is 0 are refused before it runs.
 */
const linked = (answer) => (call) =>
  call.user.f_third_party_linked ? answer(call) : refused('The company is not linked to a job-management service');

/**
 * Gives the nearest jobs, at most one page of them, and only the fields for a list; customer, site
 * and notes come once a project is made.
 */
function listJobs({ data, user, query }) {
  const jobs = nearestTo({ lat: query.get('lat'), lng: query.get('lng') }, ownRecords(data, 'jobs', user));
  return accepted({ projects: jobs.map(({ id, s_desc, d_km_dist }) => ({ id, s_desc, d_km_dist })) });
}

/** A project with the records of its customer and site, as the app reads them. */
function whole({ data, user }, project) {
  const site = find(data, 'sites', project.zv_site_id, user);
  const zv_customer = find(data, 'customers', site?.zv_customer_id, user);
  const zv_equipment = find(data, 'equipment', project.zv_equipment_id, user) ?? null;
  // The customer is nested in the site, so without a site there is none either. Missing equipment
  // becomes null.
  return { ...project, zv_site: site && { ...site, zv_customer }, zv_equipment };
}

/**
 * Turns a job into a project once. service_titan_job_id ties the two together, so asking again for
 * the same job adds no records.
 */
function projectOfJob(call) {
  const { data, user, body } = call;
  const job = find(data, 'jobs', body?.id, user);
  if (!job) return refused('No query results for job');
  const known = ownRecords(data, 'projects', user).find((project) => project.service_titan_job_id === job.id);
  // The status is 'error', yet the existing project comes along whole, so the caller can go on
  // with it.
  if (known) return { json: { status: 'error', message: 'Project Already Exists', data: whole(call, known) } };
  const { company_id } = user;
  // Customer, site, project: each later record stores the id of the one before. All carry the
  // user's company_id.
  const customer = add(data, 'customers', { ...job.customer, company_id });
  const site = add(data, 'sites', { ...job.site, zv_customer_id: customer.id, company_id });
  const { s_desc, s_notes, s_job_number } = job;
  const project = { n_status: 2, service_titan_job_id: job.id, s_desc, s_notes, s_job_number, zv_site_id: site.id };
  return accepted(whole(call, add(data, 'projects', { ...project, company_id })));
}

/**
 * Puts the project together anew from the records held now, so changes to its site or customer
 * since the first call show up.
 */
function again(call) {
  const project = find(call.data, 'projects', call.ids[0], call.user);
  return project ? accepted(whole(call, project)) : refused('No query results for project');
}

function takeReport({ data, user, body, ids: [id] }) {
  if (!find(data, 'projects', id, user)) return refused('No query results for project');
  if (body?.n_report_type !== 1 || !body.o_report_data) return refused('Validation failed: o_report_data');
  // The id from the path is text, and Number makes it comparable with the projects' numeric ids.
  add(data, 'submissions', { to: 'job', project: Number(id), company_id: user.company_id, body });
  return accepted({});
}

export const jobRoutes = [
  ['GET', '/api/dt/third_party/projects', linked(listJobs)],
  ['GET', '/api/dt/third_party/send_report_options', linked(() => accepted({ s_format: ['pdf'] }))],
  ['POST', '/api/dt/projects/from_third_party', linked(projectOfJob)],
  ['POST', '/api/dt/projects/{}/from_third_party', linked(again)],
  ['POST', '/api/dt/projects/{}/send_report_to_third_party', linked(takeReport)],
];
