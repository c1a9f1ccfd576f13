/*
 * Translates the current step of the guided charge into what the message centre shows. The step's
 * button type is the key to both halves: a table gives the answers, and `signOf` gives the sign.
 * Turning signs follow from the type alone, while a diagnostic step also asks the gauges' status
 * mark.
 */
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { ProcedureButtons } from '../../../providers/engine/state/charge-procedure';
import type { ChargeAnswer } from '../../../providers/engine/charge/set-up-steps';
import { statusMarkView } from '../../gauges/view-model/status-mark';

/** An answer to the procedure, its end, or the editor of the step on show. */
export type MessageTap = ChargeAnswer | 'finish' | 'open editor';

interface MessageButton {
  label: string;
  checked?: true;
  /** Outlined, beside the answer that leads on. */
  aside?: true;
  tap: MessageTap;
}

interface MessageSign {
  icon: string;
  says: string;
  /** Names the sign's colour and direction. */
  kind: 'clockwise' | 'counter-clockwise' | 'caution' | 'minor';
}

export interface Message {
  /** May carry inline markup. */
  text: string;
  /** In smaller type below it. */
  beside?: string;
  buttons: readonly MessageButton[];
  sign?: MessageSign;
}

const CONFIRM: MessageButton = { label: 'Confirm', checked: true, tap: 'confirm' };
/**
 * A type without an entry gets no buttons. The order within an entry is the order on the screen.
 */
const BUTTONS: Partial<Record<ProcedureButtons, readonly MessageButton[]>> = {
  restart_timer: [{ label: 'Continue', tap: 'confirm' }],
  enter_skip: [
    { label: 'Skip', tap: 'skip' },
    { label: 'Enter', tap: 'open editor' },
  ],
  edit: [{ label: 'Edit', aside: true, tap: 'open editor' }, CONFIRM],
  'green flag': [{ label: 'Finish', checked: true, tap: 'finish' }],
  edit_confirm: [{ ...CONFIRM, tap: 'open editor' }],
  confirm: [CONFIRM],
  yes_no: [
    { label: 'No', tap: 'no' },
    { label: 'Yes', tap: 'yes' },
  ],
  blower_motor_type: [
    { label: 'ECM', tap: 'ecm' },
    { label: 'PSC', tap: 'psc' },
  ],
};

/**
 * The keys match the button types and status marks that `signOf` looks up, so renaming one means
 * changing it there too.
 */
const SIGNS = {
  clockwise: { icon: 'refresh', says: 'Turn clockwise', kind: 'clockwise' },
  'counter-clockwise': { icon: 'refresh', says: 'Turn counterclockwise', kind: 'counter-clockwise' },
  caution: { icon: 'zv-caution', says: 'Caution', kind: 'caution' },
  minor: { icon: 'zv-flag-red', says: 'Faults found', kind: 'minor' },
} as const satisfies Record<string, MessageSign>;

/**
 * The status mark is asked for at diagnostic steps alone, so a finding doesn't put a sign on other
 * instructions. Marks other than 'caution' and 'minor' give no sign.
 */
function signOf(engine: RAVAzedavo, type: ProcedureButtons): MessageSign | undefined {
  if (type === 'clockwise' || type === 'counter-clockwise') return SIGNS[type];
  const mark = type === 'diagnostic' ? statusMarkView(engine) : undefined;
  return mark === 'caution' || mark === 'minor' ? SIGNS[mark] : undefined;
}

/** What the guided charge says now, and what can be answered. */
export function messageOf(engine: RAVAzedavo): Message | undefined {
  // A number past the last step gives undefined and thus no message. `at` counts negative numbers
  // from the end, so -1 would show the last step.
  const step = engine.charge_airflow_procedure.at(engine.charge_airflow_current_step);
  if (!step) return undefined;
  const { description, beside, button_type: type } = step;
  // A step can have answers, a sign, both or neither; an empty list rather than undefined lets the
  // template read its length directly.
  return { text: description, beside, buttons: BUTTONS[type] ?? [], sign: signOf(engine, type) };
}
