import { describe, expect, it } from 'vitest';
import { openProject, shownLabels } from '../../../components/form/shown-rows.fixture';
import { submitForm } from '../../../components/form/submit-form';
import { ask } from '../../../components/form/form';
import type { ProjectRecord } from '../../../providers/global-vars/records';
import { correctiveActionForm } from './corrective-action-form';

const ALWAYS = ['Adjusted Charge', 'Cleaned Evaporator Coils', 'Cleaned Condenser Coils'];
const USUAL = [...ALWAYS, 'Replaced Filter', 'Combed Condenser Coils', 'Cleaned Blower Compartment'];

function labels(project: ProjectRecord, motor: string | null = null): string[] {
  const open = openProject({ project });
  open.engine.blower_motor_type = motor;
  return shownLabels(correctiveActionForm(), open).sort();
}

describe('The work that was done', () => {
  it.each<[ProjectRecord, string | null, string[]]>([
    [{ specialProjectType: 'RAZ' }, 'ECM', USUAL],
    [{ specialProjectType: 'RAZ', performDuctTest: 'No' }, 'PSC', [...USUAL, 'Duct Sealed', 'Adjusted Fan Speed']],
    [{ specialProjectType: 'VUZO Whole House' }, 'PSC', ALWAYS],
    [
      { specialProjectType: 'VUZO IEMF' },
      null,
      [
        ...ALWAYS,
        ...['Duct Sealed', 'Replaced Filter', 'Refrigerant Line Repaired', 'Combed Condenser Coils'],
        'Adjusted Fan Speed',
      ],
    ],
    [
      { specialProjectType: 'REDozezu - Midstream', performTuneUp: 'No' },
      null,
      [...USUAL, 'New Installation & Commissioning Completed'],
    ],
    [{ specialProjectType: 'Sarnell' }, 'PSC', []],
  ])('of %o with the motor %s', (project, motor, expected) =>
    expect(labels(project, motor)).toEqual([...expected].sort()),
  );

  it('asks for the amount only of a charge that was adjusted', () => {
    const project = { specialProjectType: 'RAZ', adjustedCharge: true, lbsAdjusted: '2.50' };
    expect(labels(project)).toEqual(expect.arrayContaining(['Add/Remove', 'Lbs', 'Oz']));
    expect(labels({ ...project, adjustedCharge: false })).not.toContain('Lbs');
  });

  it("finishes the partner's step that it was opened for", async () => {
    const { records, services } = openProject({ project: { specialProjectType: 'Sarnell' } });
    const form = correctiveActionForm('leak-test');
    expect(ask(form.title, records)).toBe('Pressure Leak Test');
    await submitForm(form, records, services);
    const { corrective_actions_submitted, sarnell_leak_test_completed, sarnell_evacuation_completed } = records.project;
    expect([corrective_actions_submitted, sarnell_leak_test_completed, sarnell_evacuation_completed]).toEqual([
      true,
      true,
      undefined,
    ]);
  });
});
