/*
 * Checks two rules of the corrective action form: when a changed fan speed may be recorded, and
 * that submitting completes the partner's task it was opened for and no other.
 */
import { describe, expect, it } from 'vitest';
import { openProject, shownLabels } from '../../../components/form/shown-rows.fixture';
import { submitForm } from '../../../components/form/submit-form';
import { ask } from '../../../components/form/form';
import { correctiveActionForm } from './corrective-action-form';

describe('The work that was done', () => {
  // In a 'RAZ' project only a PSC motor brings up the row, and an unknown motor counts as another
  // kind. The last type asks whatever the motor is, so null is enough there.
  it.each([
    ['PSC', 'RAZ', true],
    ['ECM', 'RAZ', false],
    [null, 'RAZ', false],
    [null, 'VUZO IEMF', true],
  ])('with the motor %s in a project of type %s may be a fan speed: %s', (motor, specialProjectType, may) => {
    const open = openProject({ project: { specialProjectType } });
    open.engine.blower_motor_type = motor;
    expect(shownLabels(correctiveActionForm(), open).includes('Adjusted Fan Speed')).toBe(may);
  });

  it("finishes the partner's step that it was opened for", async () => {
    const { records, services } = openProject({ project: { specialProjectType: 'Sarnell' } });
    const form = correctiveActionForm('leak-test');
    expect(ask(form.title, records)).toBe('Pressure Leak Test');
    await submitForm(form, records, services);
    const { corrective_actions_submitted, sarnell_leak_test_completed, sarnell_evacuation_completed } = records.project;
    // The first flag belongs to the form itself, the second to the task; the evacuation's must
    // stay unset.
    expect([corrective_actions_submitted, sarnell_leak_test_completed, sarnell_evacuation_completed]).toEqual([
      true,
      true,
      undefined,
    ]);
  });
});
