// Live streams of a measurement, and the page on which others watch them: /lumetra/?stream_id=KEY
import { randomBytes } from 'node:crypto';
import { add } from './data.mjs';
import { accepted, find, refused } from './records.mjs';

/** ms without a viewer */
const PATIENCE = 10 * 60_000;
/**
 * A final status: no function here sets another one after it, take refuses further data, and
 * watchers are told that the stream is over.
 */
const CLOSED = 90;

/** What the app sees of a stream. */
function state(stream) {
  // No timer closes an unwatched stream; it happens when the app next asks for the state. One
  // created at 12:00 and asked about at 12:11 without a viewer closes then. After watch has set
  // viewers, this rule no longer applies.
  if (!stream.viewers && Date.now() - stream.since > PATIENCE) stream.n_status = CLOSED;
  const { id, s_share_key, n_status, viewers } = stream;
  const s_status = n_status === CLOSED ? 'Closed' : viewers ? 'Active' : 'Ready to Start';
  return { id, s_share_key, s_status, n_status, zv_stream_members: viewers ? [{ s_name: 'Viewer' }] : [] };
}

/**
 * A stream may do without a project, but one that is named has to be found for this user. Only
 * undefined skips the lookup; null does not.
 */
function create({ body, data, user }) {
  if (body?.zv_project_id !== undefined && !find(data, 'projects', body.zv_project_id, user))
    return refused('No query results for project');
  // Twelve hex digits that watchers pass as stream_id. Without f_share_key it stays null and watch
  // can't find the stream.
  const s_share_key = body?.f_share_key ? randomBytes(6).toString('hex') : null;
  const { company_id } = user;
  return {
    json: state(add(data, 'streams', { company_id, s_share_key, n_status: 10, viewers: 0, since: Date.now() })),
  };
}

/**
 * Turns a handler of (stream, call) into a route handler: it looks the stream up by the id in the
 * path and by the user, so the handlers need not deal with a missing one.
 */
const ofStream = (answer) => (call) => {
  const stream = find(call.data, 'streams', call.ids[0], call.user);
  return stream ? answer(stream, call) : refused('No query results for stream');
};

function take(stream, { body }) {
  if (stream.n_status === CLOSED) return refused('The stream is closed');
  try {
    // The body carries JSON as text, and only the latest is kept. Parsing comes before the
    // assignment, so bad text, or no body at all, is refused and leaves the previous data
    // standing.
    stream.newest = JSON.parse(body.data);
  } catch {
    return refused('Validation failed: data');
  }
  return accepted({});
}

function stop(stream, { body }) {
  if (body?.f_stop === 1) stream.n_status = CLOSED;
  return accepted({});
}

function watch({ query, data }) {
  const key = query.get('stream_id');
  // The test of key matters: a request without stream_id gives null, which would otherwise equal
  // the null key of a stream that is not shared.
  const stream = key && data.streams.find(({ s_share_key }) => s_share_key === key);
  if (!stream) return { status: 404, json: {} };
  stream.viewers = 1;
  // Before the first data, newest is undefined and spreads to nothing, so the page gets only open
  // and goes on waiting.
  return { json: { open: stream.n_status !== CLOSED, ...stream.newest } };
}

/**
 * The page hands its own query string on to /lumetra/data, asks again 2 s after each answer and
 * stops once the stream is closed or unknown. Its table shows only values that are numbers.
 */
const VIEWER = `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Live stream</title>
<style>body { font: 17px/1.5 system-ui; margin: 24px; } td { padding: 2px 16px 2px 0; font-variant-numeric: tabular-nums; }</style>
<h1>Live stream</h1><p id="state">Waiting for data…</p><table id="readings"></table>
<script>
const show = async () => {
  const reply = await fetch('/lumetra/data' + location.search);
  const { open, active, project } = reply.ok ? await reply.json() : {};
  document.querySelector('#state').textContent = !reply.ok ? 'There is no such stream.' : !open ? 'The stream has ended.'
    : active ? [project?.name, active.mode].filter(Boolean).join(', ') : 'Waiting for data…';
  const rows = Object.entries(active?.data ?? {}).filter(([, value]) => typeof value === 'number');
  document.querySelector('#readings').replaceChildren(...rows.map((row) => {
    const line = document.createElement('tr');
    line.append(...row.map((text) => Object.assign(document.createElement('td'), { textContent: text })));
    return line;
  }));
  if (open) setTimeout(show, 2000);
};
show();
</script>`;

export const streamRoutes = [
  ['POST', '/api/dt/streams', create],
  ['GET', '/api/dt/streams/{}', ofStream((stream) => ({ json: state(stream) }))],
  ['POST', '/api/dt/streams/{}/data', ofStream(take)],
  ['POST', '/api/dt/streams/{}/members/update', ofStream(stop)],
  ['GET', '/lumetra/', () => ({ text: VIEWER, type: 'text/html' }), 'open'],
  ['GET', '/lumetra/data', watch, 'open'],
];
