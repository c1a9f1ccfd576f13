import { randomBytes } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { startingJobs, startingSites } from './starting-sites.mjs';

/** Everyone's password. */
export const PASSWORD = 'zelvora';

/** One user for each kind of rights, in a company of his own. */
const PEOPLE = [
  ['technician@example.com', []],
  ['title24@example.com', ['user-title24']],
  [
    'utility@example.com',
    ['user-icf', 'raz-technician', 'vuzo-multifamily', 'entergy-arkansas', 'entergy-mississippi'],
  ],
  ['everything@example.com', ['zv-super'], { f_third_party_linked: 1, service_titan_id: 7001 }],
  ['contractor@brandvik.example.com', []],
];

/** Projects that the utility's office has opened and nobody has started. */
const openProjects = (company) => [
  {
    id: 901,
    company_id: company,
    n_status: 1,
    project_id: 'EA-2041',
    json_object: {
      program_id: 'entergy-arkansas',
      project_number: '2041',
      project_reference_id: 'R-77120',
      address: '1200 Main Street',
      city: 'Little Rock',
      state: 'AR',
      zip: '72202',
    },
  },
];

/** What the storage service wants before the file, in this order. */
export const SIGNED_FIELDS = ['key', 'X-Amz-Credential', 'X-Amz-Algorithm', 'X-Amz-Date', 'Policy', 'X-Amz-Signature'];

const APP_ICON = join(dirname(fileURLToPath(import.meta.url)), '../../src/assets/img/zelvora.png');

/** A file that its owner has: {kind, owner: "companies/4"}. */
export const newFile = (kind, owner) => ({
  kind,
  owner,
  inputs: Object.fromEntries(SIGNED_FIELDS.map((field) => [field, randomBytes(8).toString('hex')])),
  uploaded: false,
});

/** The company of the user who may do everything has a logo from the start. */
const startingFiles = (company) => [
  {
    ...newFile('images', `companies/${company}`),
    id: 801,
    bytes: readFileSync(APP_ICON),
    type: 'image/png',
    uploaded: true,
  },
];

export function startingData() {
  const users = PEOPLE.map(([email, permissions, more], index) => ({
    id: index + 1,
    email,
    password: PASSWORD,
    company_id: index + 1,
    permissions,
    f_third_party_linked: 0,
    service_titan_id: null,
    ...more,
  }));
  return {
    users,
    companies: users.map(({ company_id, email }) => ({
      id: company_id,
      s_company_name: email.split('@')[0],
    })),
    /** Token to user id. */
    tokens: new Map(),
    ...startingSites(1, 20_000),
    projects: openProjects(3),
    tests: [],
    files: startingFiles(4),
    jobs: startingJobs(4, 30_000),
    /** Finished projects and reports, by whom they were sent to. */
    submissions: [],
    /** Records of the older calls. */
    older: [],
    /** Codes and tokens that the thermostat's vendor has given. */
    vendorCodes: [],
    vendorTokens: [],
    /** Live streams. */
    streams: [],
    /** Every request since the last reset, for tests to look at. */
    requests: [],
    /** What the next calls to a path are to do. */
    orders: [],
    lastId: 1000,
  };
}

/** Adds a record under a new id. */
export function add(data, kind, record) {
  const added = { ...record, id: record.id ?? ++data.lastId };
  data[kind].push(added);
  return added;
}
