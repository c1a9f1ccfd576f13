import { describe, expect, it } from 'vitest';
import type { ReportedProject, TestRecords } from '../report-records';
import { jobExport, title24Export } from './job-export';
import { callerOf, encodeJob, inLink, returnLink } from './return-link';

describe('the way back to the calling app', () => {
  it('is open to app schemes alone', () => {
    const accepted = ['brasket', 'tol_vane', 'a+b.c-2'];
    const refused = ['', undefined, '1up', 'https', 'HTTP', 'javascript', 'intent', 'x://host/?', 'a b', 'tel:1'];
    expect(accepted.map((source) => callerOf({ source }))).toEqual(accepted);
    for (const source of refused) expect(callerOf({ source }), source).toBeNull();
  });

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
    const base64 = encodeJob(job).replace(/[-_,]/g, (sign) => ({ '-': '+', _: '/', ',': '=' })[sign] ?? '');
    // The reader turns each byte into one character.
    expect(JSON.parse(atob(base64))).toEqual(job);
  });
});

describe('the results of a job', () => {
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
    site: { latitude: 0, location: { address: '', state: 'NV' } },
    equipment: { tonnage_nominal: 0, name: '' },
  };

  it('keep a zero, write an empty text as nothing, and leave out what was never asked', () => {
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

  it('of the energy code stand in California, and pass only as a whole', () => {
    expect(title24Export(records)).toMatchObject({
      job_information: { project: { title_24_type: 'rnc' }, location: { state: 'CA' } },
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

  it.each([
    ['Piston', 'Pass', '--', 'Pass', 'Pass'],
    ['Piston', 'Pass', '--', 'Fail', 'Non-Compliant'],
    ['TXV', 'Pass', 'Pass', '--', 'Non-Compliant'],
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
