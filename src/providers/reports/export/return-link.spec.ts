/*
 * Checks the way results travel back to the calling app: which link schemes are accepted, how the
 * link is put together, how a job is encoded, and what both job exports contain. The tables in the
 * middle pair each exported key with the path of its answer in the records. `filledIn` builds
 * records from those paths, with each path as its own answer, so a value that lands in the wrong
 * field shows where it came from. The later tests use small records of their own for zeros, gaps
 * and verdicts.
 */
import { describe, expect, it } from 'vitest';
import { filledIn } from '../../global-vars/own-names.fixture';
import type { ReportedProject, TestRecords } from '../report-records';
import { jobExport, title24Export } from './job-export';
import { callerOf, encodeJob, inLink, returnLink } from './return-link';

describe('the way back to the calling app', () => {
  it('is open to app schemes alone', () => {
    const accepted = ['brasket', 'tol_vane', 'a+b.c-2'];
    // Besides missing values these are web and script schemes in either case, a name that starts
    // with a digit, and texts that hold more than a scheme, such as a colon, a slash or a space.
    const refused = ['', undefined, '1up', 'https', 'HTTP', 'javascript', 'intent', 'x://host/?', 'a b', 'tel:1'];
    expect(accepted.map((source) => callerOf({ source }))).toEqual(accepted);
    // The second argument names the source in the failure message, which a loop would otherwise
    // not tell.
    for (const source of refused) expect(callerOf({ source }), source).toBeNull();
  });

  // Each row gives the beginning of the link. In the reference the space, "&" and "#" are escaped
  // because they would end or split the parameter, while "/" and "é" stay as they came. The tests
  // follow the order of the list in `testsOf`, not that of the flags: airflow is set first here,
  // yet "ducts" leads. An energy code job with no flag set has no `test_results` at all.
  it.each<{ project: ReportedProject; start: string }>([
    { project: {}, start: 'app://data?source=zv&test_results=system_test&json_version=1&json=JOB&pdf=PDF' },
    {
      project: { project_reference_id: 'A/7 & 8#é' },
      start: 'app://data?source=zv&id=A/7%20%26%208%23é&test_results=system_test&json_version=1',
    },
    {
      project: {
        specialProjectType: 'Title 24 - AOR',
        title24: { project_information: { airflow: true, duct_test: true, fan_watt: false } },
      },
      start: 'app://data?source=zv&test_results=ducts,airflow&json_version=1',
    },
    {
      project: { specialProjectType: 'Title 24 - RNC' },
      start: 'app://data?source=zv&json_version=1&json=JOB',
    },
  ])('says what was tested: $start', ({ project, start }) => {
    expect(returnLink(project, 'app', 'JOB', 'PDF').startsWith(start)).toBe(true);
  });

  it('carries names in every script', () => {
    expect(inLink('+/8=')).toBe('-_8,');
    const job = { name: 'Nguyễn Müller 東京 "x"' };
    // Undoes `inLink` sign by sign. The fallback is there for the type alone, since the pattern
    // matches just the three keys of the table.
    const base64 = encodeJob(job).replace(/[-_,]/g, (sign) => ({ '-': '+', _: '/', ',': '=' })[sign] ?? '');
    // The reader turns each byte into one character.
    expect(JSON.parse(atob(base64))).toEqual(job);
  });
});

const ADDRESS = {
  address: 'site.location.address',
  address2: 'site.location.address2',
  city: 'site.location.city',
};
const PLACE = { latitude: 'site.latitude', longitude: 'site.longitude' };
/**
 * Ends with the metering device, and `LINES` holds the rest, so that the energy code's table can
 * put its furnace output between the two.
 */
const DEVICE = {
  equipment_name: 'equipment.name',
  ahri_certificate_number: 'equipment.ahri_certificate',
  system_type: 'equipment.system_type',
  refrigerant: 'equipment.refrigerant.name',
  condenser_make: 'equipment.condenser_make',
  condenser_model: 'equipment.condenser_model',
  condenser_serial: 'equipment.condenser_serial',
  ah_make: 'equipment.ah_make',
  ah_model: 'equipment.ah_model',
  ah_serial: 'equipment.ah_serial',
  evaporator_make: 'equipment.evaporator_make',
  evaporator_model: 'equipment.evaporator_model',
  evaporator_serial: 'equipment.evaporator_serial',
  tonnage_nominal: 'equipment.tonnage_nominal',
  metering_device: 'test.metering_device',
};
const LINES = {
  line_set_length: 'equipment.line_set_length',
  liquid_line_diameter: 'equipment.line_set_liquid_line_diameter',
  returns: 'equipment.filters',
};
/**
 * Not used for the energy code, where the state is fixed and has no path in the records.
 */
const REGION = { state: 'site.location.state', zip: 'site.location.zip' };

/** What the calling app reads, in the order in which it reads it, with the answer in each field. */
const JOB = {
  project: { project_name: 'project.name', notes: 'project.notes' },
  location: { site_name: 'site.site_name', ...ADDRESS, ...REGION, ...PLACE },
  customer: {
    customer_name: 'site.customer.name',
    customer_email: 'site.customer.email',
    customer_phone: 'site.customer.phone',
    ...ADDRESS,
    ...REGION,
    billing_address_same: 'site.customer.billing_address_same',
    ...PLACE,
  },
  equipment: { ...DEVICE, ...LINES },
};
/**
 * Values without a dot, "aor" and "CA", are no paths: the first is derived from the project type,
 * the second is a constant. The furnace output is expected from the project because the records
 * built from this table have none at the equipment.
 */
const TITLE_24_JOB = {
  project: {
    name: 'project.name',
    title_24_type: 'aor',
    job_number: 'project.title24.project_information.job_number',
    job_date: 'project.title24.project_information.job_date',
    rater: 'project.title24.project_information.rater',
    permit_number: 'project.title24.project_information.permit_number',
    permit_date: 'project.title24.project_information.permit_date',
    incentive_program: 'project.title24.project_information.incentive_program',
    notes: 'project.notes',
  },
  location: {
    site_name: 'site.site_name',
    ...ADDRESS,
    state: 'CA',
    zip: 'site.location.zip',
    ...PLACE,
    building_type: 'site.building_type',
    square_footage: 'site.title24.project_information.feet_served_by_system',
    jurisdiction: 'site.title24.project_information.jurisdiction',
  },
  customer: {
    client_name: 'site.title24.project_information.client_name',
    client_email: 'site.customer.email',
    client_phone: 'site.title24.project_information.client_phone',
    owner_name: 'site.title24.project_information.owner',
    owner_phone: 'site.title24.project_information.owner_phone',
  },
  equipment: { ...DEVICE, furnace_output: 'project.title24_system_information.furnace_output', ...LINES },
};

// `more` lists what the export adds to the system test after the measurements; a plain job adds
// nothing.
it.each([
  ['a system test', jobExport, JOB, {}],
  [
    'the energy code',
    title24Export,
    TITLE_24_JOB,
    {
      static_pressure_probe_placement: 'project.title24_system_information.pspp_hspp',
      airflow_measurement_method: 'project.title24_system_information.airflow_type',
    },
  ],
])('a job of %s goes back with each answer in its field', (_, write, job, more) => {
  // Takes the answers out of each block of the job. `more` is flat already and so joins the list
  // as one more block.
  const answers = [...Object.values(job), more].flatMap((fields) => Object.values<string>(fields));
  // The filter keeps the paths and drops the constants. The extra entries supply what no table
  // lists: the project type, from which "aor" follows, and one measurement with its target.
  const records = filledIn<TestRecords>(
    answers.filter((answer) => answer.includes('.')),
    { 'project.specialProjectType': 'Title 24 - AOR', 'test.data.superheat': 12, 'test.targets.superheat': 10 },
  );
  const { job_information, system_test } = write(records);
  // Compares the text because `toEqual` would accept the keys in any order, and the order is part
  // of the format.
  expect(JSON.stringify(job_information)).toBe(JSON.stringify(job));
  expect(JSON.stringify(system_test)).toBe(JSON.stringify({ superheat: 12, targets: { superheat: 10 }, ...more }));
});

describe('the results of a job', () => {
  // Sparse on purpose: zeros, empty texts and missing answers stand side by side, and the site
  // lies outside California.
  const records: TestRecords = {
    test: {
      metering_device: 'TXV',
      data: { superheat: 0 },
      title24: {
        duct_test: { pass_non_compliant: 'Pass by Smoke' } as never,
        // Smoke lets the system pass.
        test_results: { duct_test_pass_non_compliant: 'Pass', subcool_pass_non_compliant: 'Pass' },
      },
    },
    project: {
      name: 'Job',
      specialProjectType: 'Title 24 - RNC',
      title24_system_information: { airflow_type: 'flow hood' },
    },
    site: { latitude: 0, location: { address: '', state: 'NV' }, customer: { name: 'Ann Miller', phone: '0101' } },
    equipment: { tonnage_nominal: 0, name: '' },
  };

  it('keep a zero, write an empty text as nothing, and leave out what was never asked', () => {
    // Goes through JSON as on the way to the caller, which drops keys that hold undefined. In the
    // bare object `billing_address_same` would still be there.
    const written = JSON.parse(JSON.stringify(jobExport(records))) as Record<string, Record<string, unknown>>;
    expect(written).toMatchObject({
      job_information: {
        location: { address: null, state: 'NV', latitude: 0, longitude: null },
        equipment: { equipment_name: null, tonnage_nominal: 0, metering_device: 'TXV', returns: null },
      },
      system_test: { superheat: 0 },
    });
    expect(written['job_information']['customer']).not.toHaveProperty('billing_address_same');
    expect(written['system_test']).not.toHaveProperty('targets');
  });

  it('of the energy code stand in California, name the customer of a chosen site, and pass only as a whole', () => {
    // The site's "NV" gives way to "CA". Subcooling has passed, but split and superheat have no
    // result, and so the charge as a whole does not pass.
    expect(title24Export(records)).toMatchObject({
      job_information: {
        project: { title_24_type: 'rnc' },
        location: { state: 'CA' },
        customer: { client_name: 'Ann Miller', client_phone: '0101' },
      },
      system_test: { airflow_measurement_method: 'flow hood' },
      test_results: {
        ducts: 'Pass by Smoke',
        airflow: 'Non-Compliant',
        refrigerant_charge: 'Non-Compliant',
        fan_efficacy: 'Non-Compliant',
      },
    });
    // A furnace's test knows nothing of the energy code.
    expect(title24Export({ test: { data: {} }, project: {} })).toMatchObject({
      test_results: { ducts: 'Non-Compliant' },
    });
  });

  it('of the energy code each follow from their own test', () => {
    // Pairs each single check with the one verdict it may change. Three of them share the
    // refrigerant charge.
    const results = {
      duct_test_pass_non_compliant: 'ducts',
      airflow_pass_non_compliant: 'airflow',
      fan_watt_pass_non_compliant: 'fan_efficacy',
      temp_split_pass_non_compliant: 'refrigerant_charge',
      subcool_pass_non_compliant: 'refrigerant_charge',
      superheat_pass_non_compliant: 'refrigerant_charge',
    };
    for (const [failed, result] of Object.entries(results)) {
      // One check fails and the other five pass, so a verdict that reads the wrong check, or one
      // too many, shows up in the comparison.
      const test_results = Object.fromEntries(
        Object.keys(results).map((test) => [test, test === failed ? 'Fail' : 'Pass']),
      );
      const job = title24Export({ test: { data: {}, title24: { test_results } }, project: {} });
      const others = { ducts: 'Pass', airflow: 'Pass', refrigerant_charge: 'Pass', fan_efficacy: 'Pass' };
      expect(job['test_results'], failed).toEqual({ ...others, [result]: 'Non-Compliant' });
    }
  });

  // "--" means that there is no result. Behind a piston it is forgiven for subcooling, and
  // superheat decides: "Pass" in the first row, "Non-Compliant" in the second. For a TXV all three
  // checks must pass, so "--" in either place fails the charge.
  it.each([
    ['Piston', 'Pass', '--', 'Pass', 'Pass'],
    ['Piston', 'Pass', '--', 'Fail', 'Non-Compliant'],
    ['TXV', 'Pass', 'Pass', '--', 'Non-Compliant'],
    ['TXV', 'Pass', '--', 'Pass', 'Non-Compliant'],
    ['TXV', 'Pass', 'Pass', 'Pass', 'Pass'],
  ] as const)(
    'judge the charge of a %s by split %s, subcooling %s, superheat %s',
    (device, split, sub, sup, charge) => {
      const test_results = {
        temp_split_pass_non_compliant: split,
        subcool_pass_non_compliant: sub,
        superheat_pass_non_compliant: sup,
      };
      const test = { metering_device: device, data: {}, title24: { test_results } };
      expect(title24Export({ test, project: {} })).toMatchObject({ test_results: { refrigerant_charge: charge } });
    },
  );
});
