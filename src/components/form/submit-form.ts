import type { ProjectRecords } from '../../providers/global-vars/project-records';
import { SUBMIT_STEPS, type Form, type FormServices, type SubmitStep } from './form';

/** What "Submit" does with the records before the form closes; false when a step keeps it open. */
export async function submitForm<A>(
  { section, submit = SUBMIT_STEPS }: Pick<Form<A, string>, 'section' | 'submit'>,
  answers: A,
  services: FormServices,
): Promise<boolean> {
  const steps = {
    flag: () => section !== undefined && (answers as ProjectRecords).submit(section.split('.').at(-1)!),
    validate: () => services.rules.validateProject(),
    // The form closes without waiting for the phone's storage, which announces a failure by itself.
    store: () => void services.vars.storeProjectStructure(),
  };
  for (const step of submit as readonly SubmitStep<A>[]) {
    if (typeof step !== 'function') steps[step]();
    else if ((await step(answers, services)) === false) return false;
  }
  return true;
}
