import type { Dialogs } from '../../../providers/dialogs/dialogs';
import { hasReading, isEntered } from '../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { Reading } from '../../../providers/engine/state/keys';
import { submitCooling, type SubmittedGroup } from '../../../providers/engine/state/taken-off';
import type { TestHalf } from '../../../providers/global-vars/fields/program-tasks';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';

/** A reading without which other results stay empty. */
export interface CrucialReading {
  name: string;
  value: Reading;
}

interface SubmitNeeds {
  engine: RAVAzedavo;
  vars: GlobalVars;
  dialogs: Dialogs;
  rules: { validateProject(): void };
}

const WARNING =
  'The following fields are used to calculate other values. Not entering this data will result in a failure to ' +
  'display some data in the app and on reports. How would you like to proceed.';

/** 0 °F is a temperature; of all else, an instrument that measures nothing sends 0. */
const missingReadings = (readings: readonly CrucialReading[]): string[] =>
  readings
    .filter(({ name, value }) => !(name.endsWith('Temperature') ? hasReading : isEntered)(value))
    .map(({ name }) => name);

/** Asks about crucial readings that are missing. True when the page may close. */
async function checkRequiredFields(
  { vars, dialogs }: SubmitNeeds,
  readings: readonly CrucialReading[],
): Promise<boolean> {
  const missing = missingReadings(readings);
  if (!vars.showPopup || !missing.length) return true;
  const names = missing.map((name) => `${name}<br>`).join('');
  const answer = await dialogs.ask('Missing Crucial Data', `${WARNING}<br><br>${names}`, [
    'Edit Data',
    'Save Data As Is',
  ]);
  return answer === 'Save Data As Is';
}

/** Saves the system, recalculates, and checks the readings after that. True when the page may close. */
export async function submitMeasurements(
  needs: SubmitNeeds,
  half: TestHalf,
  crucial: () => readonly CrucialReading[],
  group?: SubmittedGroup,
): Promise<boolean> {
  const { engine, vars, rules } = needs;
  if (group) submitCooling(engine, group);
  engine.setProjectFromActive();
  const project = vars.projectOf();
  if (project) project.snapshot_being_taken = half;
  engine.functionForDidEnter();
  rules.validateProject();
  // The engine calculates after a `setTimeout`, too: this one ends behind it.
  await new Promise((resolve) => setTimeout(resolve));
  return checkRequiredFields(needs, crucial());
}
