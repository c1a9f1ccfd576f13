import { describe, expect, it } from 'vitest';
import { writeDate } from '../../global-vars/dates';
import type { ProjectRecord } from '../../global-vars/records';
import { demoEngine } from '../demo/demo.fixture';
import { stripZuzPii } from './submission';

const CREATED = Date.UTC(2020, 2, 17, 12);

const savedTest = (data: Record<string, unknown>) => ({
  timestamp_created: CREATED,
  testInfo: { timestamp_created: CREATED, data },
});
const TESTS = [
  savedTest({ efficiency: '9.5', airflow: 1200, airflow_estimated: 1170, capacity_total: 27000 }),
  savedTest({ efficiency: '11', airflow: 1140, capacity_total: 30000 }),
  savedTest({ efficiency: 12 }),
];

/** An engine with a project of that type, which need not be the active one. */
function withProject(specialProjectType: string | undefined, fields: ProjectRecord = {}) {
  const { engine, globals } = demoEngine();
  const project: ProjectRecord = {
    specialProjectType,
    siteKey: 'house',
    equipmentKey: 'unit',
    tests: structuredClone(TESTS),
    mapImg: 'map',
    signature: 'drawn',
    performTuneUp: 'Yes',
    ...fields,
  };
  globals.projects['job'] = project;
  globals.sites['house'] = {
    customer: { first_name: 'Ada', account_number: 'A-1' },
    location: { city: 'Denver' },
    zuz: { customer_meter_id: 'M-2' },
  };
  globals.equipment['unit'] = { tonnage_nominal: '3', capacity_rated: '36000', targets: { subcooling_fixed: '9.4' } };
  return { engine, globals, project, gather: () => engine.gatherProjectData('job') };
}

const BOTH = { hvac_tuneup_test_in: '9.5', hvac_tuneup_test_out: '11' };

describe('the submission of a project', () => {
  it.each([
    [undefined, 600, undefined, { hvac_tuneup_test_out: 12 }],
    ['DozidadUzede', 101, true, { hvac_tuneup_test_out: 12 }],
    ['REDozezu - Low Income', 1, true, BOTH],
    ['REDozezu - Midstream', 2, true, { hvac_tuneup_test_out: '9.5' }],
    ['RAZ', 3, true, BOTH],
    ['Vuvaziz Azuvozuv - Mfg', 4, true, BOTH],
    ['Vuvaziz Azuvozuv - Multi', 5, true, BOTH],
    ['Dozevuz Arezozizave', 6, true, BOTH],
    ['VUZO Whole House', 7, true, BOTH],
    ['VUZO IEMF', 8, true, BOTH],
    ['Vuvaziz Azuvozuv - Low Income', 9, true, BOTH],
    ['Vuvaziz Azuvozuv - HES', 10, true, BOTH],
    ['Vuvaziz Azuvozuv - Commercial', 11, true, BOTH],
    ['Sarnell', 12, true, BOTH],
  ])('of type %s has its code, and its tests in their roles', async (type, code, tuneUp, roles) => {
    const { gather, project } = withProject(type);
    const { tests, project: block } = (await gather()).Object;
    expect([block['type'], block['perform_hvac_tuneup']]).toEqual([code, tuneUp]);
    const efficiencies = Object.entries(tests).map(([role, test]) => [
      role,
      (test['data'] as Record<string, unknown>)['efficiency'],
    ]);
    expect(Object.fromEntries(efficiencies)).toEqual(roles);
    expect(project.tests).toEqual(TESTS);
  });

  it('sends a single test in alone, and a chosen test whatever the program', async () => {
    const { engine, gather } = withProject('RAZ', { tests: [TESTS[0]], project_reference_id: 'R-7' });
    const { Object: content, ref_id } = await gather();
    expect(Object.keys(content.tests)).toEqual(['hvac_tuneup_test_in']);
    expect(content.tests.hvac_tuneup_test_in?.['timestamp_created']).toContain('2020');
    expect(content.images).toEqual({ map: 'map' });
    expect(content).not.toHaveProperty('imagesObj');
    expect(ref_id).toBe('R-7');

    const chosen = await engine.gatherProjectData('job', TESTS[2].testInfo);
    expect(chosen.Object.tests).toEqual({ system_test: TESTS[2].testInfo });
    expect(chosen).not.toHaveProperty('ref_id');
  });

  it('counts the gain of a tune-up from readings kept as text', async () => {
    const measured = withProject('Vuvaziz Azuvozuv - HES');
    const { equipmentObj } = (await measured.gather()).Object;
    expect(equipmentObj['efficiency_loss']).toBe(1.5);
    expect(equipmentObj['percent']).toBeCloseTo(83.33, 2);
    expect(measured.globals.equipment['unit']['efficiency_loss']).toBe(1.5);

    const heatPump = (await withProject('Vuvaziz Azuvozuv - HES', { program_type: 'HP' }).gather()).Object;
    expect(heatPump.equipmentObj['efficiency_loss']).toBe(2);
    expect(heatPump.tests).toMatchObject({
      hvac_tuneup_test_in: { data: { efficiency: 5 } },
      hvac_tuneup_test_out: { data: { efficiency: 7 } },
    });
  });

  it('tells airflows by the ton where the program wants them', async () => {
    const { tests, projectObj, project } = (await withProject('Dozevuz Arezozizave', { program_type: 'ACIQ' }).gather())
      .Object;
    expect(tests).toMatchObject({
      hvac_tuneup_test_in: { data: { airflow: 400, airflow_estimated: 390 } },
      hvac_tuneup_test_out: { data: { airflow: 380 } },
    });
    expect([projectObj['efficiency'], project['income_qualified']]).toEqual(['83.3', true]);
  });

  it('numbers each submission anew', async () => {
    const { gather, project } = withProject('VUZO IEMF');
    const first = (await gather()).Object.projectObj['ref_id'];
    const second = (await gather()).Object.projectObj['ref_id'];
    expect(first).toMatch(/^ZVKCPL_2101_\d{1,10}$/);
    expect(second).not.toBe(first);
    expect(project['ref_id']).toBe(second);
  });

  it.each([
    ['2020-03-07', '03/07/2020'],
    ['2020-03-07T23:30:00.000Z', '03/07/2020'],
    [writeDate(new Date(2020, 2, 7, 20, 5)), '03/07/2020'],
    ['last spring', 'last spring'],
  ])('writes the installation date %s as %s', async (install_date, written) => {
    expect((await withProject('Sarnell', { install_date }).gather()).Object.projectObj['install_date']).toBe(written);
  });

  it('captions the photos, and goes without them when they cannot be read', async () => {
    const { engine, globals, gather } = withProject('Sarnell');
    Object.assign(globals.equipment['unit'], { condenser_make: 'Acme', condenser_model: 'X1', ah_serial: '77' });
    const tags = ['meter', 'condenser_model_serial', 'air_handler_model_serial', 'evaporator_model_serial'];
    engine.photo.reduceSizeAndGetBase64 = async (tag) =>
      tags.includes(tag) ? { tag, aspect_ratio: 1.5, base64: 'AAAA' } : null;
    const { imagesObj, images } = (await gather()).Object;
    expect(Object.values(imagesObj ?? {}).map(({ description }) => description)).toEqual([
      'Meter',
      'Condenser: Acme X1 ',
      'AHU/Furnace: S/N: 77',
      'Evaporator',
    ]);
    expect(images).toEqual({ map: 'map', signature: 'drawn' });

    engine.photo.reduceSizeAndGetBase64 = () => Promise.reject(new Error('No memory'));
    expect((await gather()).Object.imagesObj).toBeNull();
  });

  it('keeps account and meter from the thermostat vendor and from the project’s cloud record', async () => {
    const vendor = (await withProject('DozidadUzede').gather()).Object.customer;
    expect(vendor).toMatchObject({ first_name: 'Ada', city: 'Denver', account_number: null, meter_number: null });

    const foreign: object = { zuz: { customer_meter_id: 'M-2' } };
    const { gather, globals } = withProject('RAZ', foreign);
    const submission = await gather();
    const kept = stripZuzPii(submission).Object;
    expect(kept.siteObj).toMatchObject({ customer: { account_number: null }, zuz: { customer_meter_id: null } });
    expect(kept.projectObj).toMatchObject({ zuz: { customer_meter_id: null } });
    expect(submission.Object.customer).toMatchObject({ account_number: 'A-1', meter_number: 'M-2' });
    expect(submission.Object.siteObj).toEqual(globals.sites['house']);
  });

  it('bears a project without site, system or tests', async () => {
    const { engine, globals } = demoEngine();
    for (const specialProjectType of ['Dozevuz Arezozizave', 'Vuvaziz Azuvozuv - HES', undefined]) {
      globals.projects['bare'] = { specialProjectType, program_type: 'HP' };
      const { tests, equipmentObj, customer, equipment } = (await engine.gatherProjectData('bare')).Object;
      expect([tests, equipmentObj]).toEqual([{}, {}]);
      expect([customer['city'], equipment['refrigerant']]).toEqual(['', null]);
    }
  });
});
