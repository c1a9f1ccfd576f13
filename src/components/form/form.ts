import type { ScannedCode } from '../../platform/code-scanner/code-scanner';
import type { RAVAzedavo } from '../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import type { FieldPath, ProjectRecords } from '../../providers/global-vars/project-records';
import type { Navigation } from '../../providers/navigation/navigation';
import type { Dialogs } from '../../providers/dialogs/dialogs';
import type { FieldRules } from '../../providers/project-template/field-rules';
import type { ChoiceOption } from '../entries/choices';
import type { SaveOn } from '../entries/unit-entry';
import type { NumberKind } from '../entries/unit-text';
import type { Capitals, TextKind } from '../rows/text-row';

/** Where a form's answers are kept: a project's records, or the engine. */
export interface Answers<Path extends string> {
  read(path: Path): unknown;
  write(path: Path, value: unknown): void;
}

/** What rows and submit steps may use besides the answers. */
export interface FormServices {
  vars: GlobalVars;
  engine: RAVAzedavo;
  navigation: Navigation;
  dialogs: Dialogs;
  rules: FieldRules;
}

/** A value, or what gives it from the answers as they stand; asked at every refresh. */
export type Ask<T, A = ProjectRecords> = T | ((answers: A) => T);

/** What a row does: when it is changed, left or tapped. */
export type Deed<A = ProjectRecords> = (answers: A, services: FormServices) => unknown;

export interface FormPhoto {
  tag: string;
  /** Listed with the system's photos and sent to the cloud. */
  listed?: boolean;
  /** Asks whether to take it or to choose one from the phone. */
  ask?: boolean;
}

export interface FormRow<A = ProjectRecords, Path extends string = FieldPath> {
  label: Ask<string, A>;
  /** Where the answer is kept. */
  field?: Path;
  /**
   * "text" unless given. "number", "digits" and the texts keep what was typed; "amount" is kept as a number, in the unit
   * that stands there. A row with `options` is a choice, one with `kind` a number in the user's unit; "heading" divides a
   * block, "shown" is only read.
   */
  as?: TextKind | 'amount' | 'date' | 'switch' | 'tick' | 'segment' | 'heading' | 'shown';
  /** Such as "airflow0": shown and typed in the user's unit, kept in the engine's. */
  kind?: NumberKind;
  saveOn?: SaveOn;
  /** The user's unit stands there by itself for a `kind`. */
  unit?: Ask<string | undefined, A>;
  icon?: string;
  placeholder?: Ask<string, A>;
  upperCase?: boolean;
  /** "words" unless given. */
  capitals?: Capitals;
  options?: readonly ChoiceOption<string>[] | ((answers: A, services: FormServices) => readonly ChoiceOption<string>[]);
  /** Offers the scanner, whose code goes into the field, or to this function. */
  scan?: true | ((answers: A, code: ScannedCode) => void);
  /** The photo of this name, kept with the system's record; the row has no field. */
  photo?: string | FormPhoto;
  /** What a row shows that is answered elsewhere: on a page that `open` opens, or by a formula. */
  text?: (answers: A, services: FormServices) => string;
  /** `text` comes from the engine, whose units may hold markup. */
  formatted?: boolean;
  /** Beside the text, such as the refrigerant's tank in its colour; the page adds the icon. */
  sign?: (answers: A) => { icon: string; colour?: string };
  /** Makes the row a way to another page. */
  open?: Deed<A>;
  /** Makes the row a button; one that takes something away stands out. */
  act?: Deed<A>;
  destructive?: boolean;

  shown?: (answers: A, services: FormServices) => boolean;
  readOnly?: (answers: A, services: FormServices) => boolean;
  /** Can be changed while somebody else's measurements are watched, too. */
  whileViewing?: true;
  changed?: Deed<A>;
  left?: Deed<A>;
  /** `left` only keeps the answer somewhere: it also runs when nobody has typed for a moment. */
  keeps?: true;
  /** Tells what the row means, after a tap on its "i". */
  explain?: Deed<A>;
  /** Its name in the project's template, where that is not the field's own; false for a row without marks. */
  mark?: string | false;
  /** The same for the mark of a missing answer, where it differs. */
  missing?: string;
}

export interface FormBlock<A = ProjectRecords, Path extends string = FieldPath> {
  title?: Ask<string, A>;
  /** The block folds; its state is kept under this name while the app runs, or by these two. */
  fold?: string | { open(): boolean; toggle(): void };
  rows: Ask<readonly FormRow<A, Path>[], A>;
  shown?: (answers: A, services: FormServices) => boolean;
  /** Beside the title; the page adds the icon. */
  sign?: (answers: A) => { icon: string; colour?: string } | undefined;
  /** Belongs to the block before it. */
  pale?: boolean;
}

/** False ends the submission and keeps the form open. */
export type SubmitStep<A = ProjectRecords> = 'flag' | 'validate' | 'store' | Deed<A>;

export interface Form<A = ProjectRecords, Path extends string = FieldPath> {
  title: Ask<string, A>;
  /** Its place in the project's template, such as "job_site.customer_information": gives marks and the submitted flag. */
  section?: string;
  blocks: Ask<readonly FormBlock<A, Path>[], A>;
  /** Fills in what the form begins with; what it returns takes that back, unless the form is submitted. */
  begin?: (answers: A, services: FormServices) => (() => void) | undefined;
  /** What a submission does before the form closes, in this order; by default flag, validate, store. */
  submit?: readonly SubmitStep<A>[];
  /** The button stands below the rows, or stays in sight in the footer. */
  submitIn?: 'footer';
  /** The bar keeps the primary colour in every theme. */
  primary?: boolean;
  /** Only read while somebody else's measurements are watched. */
  viewing?: boolean;
  /** What the form is about, formatted. */
  about?: string;
}

export const SUBMIT_STEPS = ['flag', 'validate', 'store'] as const;

export const ask = <T, A>(question: Ask<T, A>, answers: A): T =>
  typeof question === 'function' ? (question as (answers: A) => T)(answers) : question;

/** Where the template says whether a field is required: below the form's section, under the field's own name. */
export function templatePath(section: string | undefined, name: string | false | undefined): string | undefined {
  if (!name || section === undefined) return undefined;
  return name.startsWith('data.') ? name : `data.${section}.${name}`;
}
