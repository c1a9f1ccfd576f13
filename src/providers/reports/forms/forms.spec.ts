import { beforeAll, describe, expect, it } from 'vitest';
import type { Mark, Page } from '../paper/drawing';
import type { Typeface } from '../paper/typeface';
import { writerForTests } from '../paper/writer.fixture';
import type { SavedTest, TestRecords } from '../report-records';
import { createEngine } from '../../engine/create-engine';
import { energyStarForm } from './energy-star/energy-star-form';
import { liveTitle24Form, title24Form } from './title24/title24-form';

let face: Typeface;
beforeAll(async () => void ({ face } = await writerForTests()));

/** A text with its place, or "✓" with the place of a check. */
const seen = (mark: Mark): string =>
  `${mark.what === 'text' ? mark.text : mark.what === 'picture' && mark.picture.startsWith('check') ? '✓' : '?'} ${mark.x},${mark.y}`;
const answers = ({ marks }: Page): string[] => marks.slice(1).map(seen);

describe('the Energy Star checklist', () => {
  const filled = (test: SavedTest, others: Partial<TestRecords> = {}): string[] =>
    answers(energyStarForm(face, { test, project: {}, ...others })[0]);

  it.each<{ of: string; test: SavedTest; has: string[]; lacks?: string[] }>([
    {
      of: 'a TXV at its target, where 0 is a value',
      test: { metering_device: 'TXV', data: { subcooling: 0 }, targets: { subcooling: 0 } },
      has: ['0.0 2.92,6.1', '0.0 2.92,6.29', '0.0 2.92,6.48', '✓ 7.33,7.45', '✓ 7.832,6.7', '✓ 7.832,5.74'],
      lacks: ['✓ 7.832,5.93', '✓ 7.832,7.46'],
    },
    {
      of: 'a piston just outside its band',
      test: { metering_device: 'Piston', data: { superheat: 15.05 }, targets: { superheat: 10 } },
      has: ['5.1 2.931,7.425', '✓ 7.832,7.46', '✓ 7.832,6.31'],
      lacks: ['✓ 7.33,7.45'],
    },
    {
      of: 'another device, which is not judged',
      test: { metering_device: 'EXV', data: { superheat: 10 }, targets: { superheat: 10 } },
      has: ['-- 5.1,4.568', '✓ 7.832,4.6'],
      lacks: ['✓ 7.33,7.45', '✓ 7.832,7.46', '✓ 7.832,6.7', '✓ 7.832,5.74'],
    },
    {
      of: 'pressures that were calculated',
      test: {
        data: { pressure_static_return_external: 0.3, pressure_static_total_external: 0.4999, airflow: 920 },
        source: { pressure_static_return_external: 'Calculated', pressure_static_total_external: 'Calculated' },
        targets: { pressure_static_total_external: 0.5, airflow: 800 },
      },
      has: ['0.300 5.1,9.023', '✓ 7.33,9.223', '0.000 5.9,9.568', '✓ 7.33,9.76'],
      lacks: ['✓ 7.33,8.871'],
    },
  ])('of $of', ({ test, has, lacks = [] }) => {
    const found = filled(test);
    expect(found).toEqual(expect.arrayContaining(has));
    for (const answer of lacks) expect(found).not.toContain(answer);
  });

  it('prints the day of the job as it is here', () => {
    const job_date = new Date(2021, 0, 5, 23, 30).toISOString();
    const project = { energystar: { project_information: { job_date } } };
    expect(filled({}, { project })).toContain('1/5/2021 7.26,2.75');
  });

  it('names the person where the customer is no company', () => {
    const customer = { name: '', first_name: 'Frida', last_name: 'Flores' };
    expect(filled({}, { site: { customer } })).toContain('Frida Flores 1.81,3.118');
  });
});

describe('the Title 24 form', () => {
  const pictures = (pages: Page[]): string[] =>
    pages.map(({ marks: [first] }) => (first.what === 'picture' ? first.picture.replace(/\D+24-|\.jpg/g, '') : ''));

  it('has the sheets of the tests that the job asks for, then the photos', () => {
    const photo = { tag: '', aspect_ratio: 2, base64: 'data:1', description: 'Condenser' };
    const project = { title24: { project_information: { refrigerant_charge: true, duct_test: false } } };
    const test: SavedTest = { title24: { project_information: { duct_test: true } as never } };
    const pages = title24Form(face, { test, project }, [photo, photo, photo]);
    expect(pictures(pages)).toEqual(['1', '2', '3', '4', '6', '7', 'data:1', 'data:1']);
    expect(answers(pages[0])).toContain('✓ 1.75,7.6');
    expect(pages[6].marks).toMatchObject([{ width: 7, height: 3.5 }, {}, { y: 5.5 }, {}]);
  });

  it.each([
    ['--', []],
    ['Fail', ['✓ 3.6,5.25']],
    ['Pass', ['✓ 1.75,5.25']],
  ] as const)('with an airflow judged as "%s" ticks %j', (airflow_pass_non_compliant, ticks) => {
    const project = { title24: { project_information: { airflow: true } } };
    const test = { title24: { test_results: { airflow_pass_non_compliant } } };
    const pages = title24Form(face, { test, project }, []);
    expect(answers(pages[4]).filter((answer) => answer.startsWith('✓'))).toEqual(ticks);
  });

  it('takes a zero for a bound, and rounds the efficiency', () => {
    const project = { title24: { project_information: { refrigerant_charge: true } } };
    const targets = { superheat_lower_bounds: 0, superheat_upper_bounds: 30 };
    const pages = title24Form(face, { test: { metering_device: 'TXV', targets, efficiency: 10.286_549 }, project }, []);
    expect(answers(pages[3])).toContain('10.29 4.4,5.35');
    expect(answers(pages[5])).toEqual(['0.0 2.9,3.9', '30.0 4.45,3.9']);
  });

  it('shrinks what is longer than its line, and says what it does not know', () => {
    const project = { title24: { project_information: { job_number: '7'.repeat(60) } } };
    const equipment = { condenser_serial: 'C1' };
    const pages = title24Form(face, { test: {}, project, equipment }, []);
    const [job] = pages[0].marks.slice(1);
    expect(job).toMatchObject({ what: 'text', x: 1.05 });
    expect(job.what === 'text' && (face.widthOf(job.text, 'normal') * job.size) / 72).toBeLessThanOrEqual(2.5);
    expect(answers(pages[3])).toEqual([' / SN: C1 1.6,5', 'N/A 4.4,5.35']);
  });

  it('of a running job has all sheets and no invented efficiency', () => {
    const { engine } = createEngine();
    engine.metering_device = 'Piston';
    Object.assign(engine.data, { superheat: 12.25, efficiency: null, airflow: 1000 });
    engine.targets.temperature_split = 18.810000000000002;
    const pages = liveTitle24Form(face, engine);
    expect(pictures(pages)).toHaveLength(9);
    expect(answers(pages[3])).toContain('N/A 4.4,5.35');
    expect(answers(pages[5])).toContain('18.81 2.3,6.55');
    expect(answers(pages[6])).toContain('12.25 2.9,7.05');
    expect(answers(pages[8])).toEqual(expect.arrayContaining(['0.58 2.75,1.95', '580 2.75,2.6']));
  });
});
