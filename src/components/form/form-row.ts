/*
 * Turns one line of a form's table into a control: the line's properties select the look, and
 * value, unit, marks and locks are worked out from the answers at each call. An entry is stored
 * first, then the line's `changed` deed runs; `left` follows when the row is left or, for a line
 * that keeps its answer, after a pause in typing. One flag carries between these steps whether
 * something was written. Lists of marks are shared by the rows through a map outside the class.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { CODE_SCANNER } from '../../platform/tokens';
import type { Loose } from '../../providers/engine/formulas/presence';
import { ProjectRecords } from '../../providers/global-vars/project-records';
import type { ChoiceOption } from '../entries/choices';
import { unitLabel } from '../entries/unit-label';
import { SectionHead } from '../frame/section-head';
import { Icon } from '../icons/icon';
import { ChoiceRow } from '../rows/choice-row';
import { DateRow } from '../rows/date-row';
import { PickerRow } from '../rows/picker-row';
import { SegmentRow } from '../rows/segment-row';
import { SwitchRow } from '../rows/switch-row';
import { TextRow, type TextKind } from '../rows/text-row';
import { TickRow } from '../rows/tick-row';
import { ValueRow } from '../rows/value-row';
import { ask, templatePath, type Answers, type Deed, type FormRow } from './form';
import { FormPhotoRow } from './form-photo';
import { injectFormServices } from './form-services';

type Look =
  | 'heading'
  | 'choice'
  | 'segment'
  | 'number'
  | 'shown'
  | 'switch'
  | 'tick'
  | 'date'
  | 'picker'
  | 'button'
  | 'photo'
  | 'text';
/**
 * The values of `as` that name a look directly. `satisfies` checks their spelling against Look,
 * while the wider element type lets `includes` be asked about text kinds and undefined.
 */
const OWN_LOOKS: readonly unknown[] = ['heading', 'segment', 'shown', 'switch', 'tick', 'date'] satisfies Look[];

/** One row of a form, drawn from its line in the table. */
@Component({
  selector: 'zv-form-row',
  imports: [
    IonButton,
    Icon,
    ChoiceRow,
    DateRow,
    FormPhotoRow,
    PickerRow,
    SectionHead,
    SegmentRow,
    SwitchRow,
    TextRow,
    TickRow,
    ValueRow,
  ],
  templateUrl: './form-row.html',
  host: { '(typingpaused)': 'pause()' },
  styles: `
    :host {
      display: block;
    }
    .act {
      padding: 10px 12px;
    }
    .act ion-button {
      margin: 0;
    }
  `,
})
export class FormRowComponent<A extends Answers<string>> {
  protected readonly services = injectFormServices();
  private readonly scanner = inject(CODE_SCANNER);
  private edited = false;

  readonly row = input.required<FormRow<A, string>>();
  readonly answers = input.required<A>();
  /** The form's place in the project's template. */
  readonly section = input<string>();
  /** Nothing can be changed. */
  readonly viewing = input(false);

  /**
   * The order decides where several properties are set. With `as: 'segment'` and `options` the row
   * is a segment, because its own look is asked for before the options; with `options` and `kind`
   * it is a choice. `as: 'digits'` alone ends as 'text', `as: 'amount'` as 'number'.
   */
  protected look(): Look {
    const { as, photo, act, open, options, kind } = this.row();
    if (photo) return 'photo';
    if (act) return 'button';
    if (open) return 'picker';
    if (OWN_LOOKS.includes(as)) return as as Look;
    if (options) return 'choice';
    return kind || as === 'amount' ? 'number' : 'text';
  }

  protected label(): string {
    return ask(this.row().label, this.answers());
  }

  /**
   * Only a line without `unit` falls back on the unit of its kind. A `unit` function that returns
   * undefined leaves the row without one.
   */
  protected unit(): string | undefined {
    const { unit, kind } = this.row();
    return unit === undefined ? unitLabel(kind, this.services.vars.units) : ask(unit, this.answers());
  }

  protected placeholder(usual: string): string {
    return ask(this.row().placeholder ?? usual, this.answers());
  }

  protected options(): readonly ChoiceOption<string>[] {
    const { options = [] } = this.row();
    return typeof options === 'function' ? options(this.answers(), this.services) : options;
  }

  protected value(): Loose {
    const { field } = this.row();
    return field === undefined ? undefined : (this.answers().read(field) as Loose);
  }

  /**
   * Booleans, objects and undefined give null, an empty entry. In a row that can be edited, a 0
   * stays visible.
   */
  protected typed(): string | number | null {
    const value = this.value();
    // In a record that is only read, 0 is no answer.
    if (this.readOnly() && Number(value) === 0) return null;
    return typeof value === 'string' || typeof value === 'number' ? value : null;
  }

  protected text(): string {
    const { text } = this.row();
    return text ? text(this.answers(), this.services) : String(this.value() ?? '');
  }

  protected sign(): { icon?: string; colour?: string } {
    return this.row().sign?.(this.answers()) ?? {};
  }

  protected textKind(): TextKind {
    return (this.row().as as TextKind | undefined) ?? 'text';
  }

  /**
   * `whileViewing` lifts only the lock that comes from viewing; the line's own `readOnly` still
   * holds.
   */
  protected readOnly(): boolean {
    const { readOnly, whileViewing } = this.row();
    return (this.viewing() && !whileViewing) || !!readOnly?.(this.answers(), this.services);
  }

  protected project(): string {
    const answers: unknown = this.answers();
    return answers instanceof ProjectRecords ? answers.key : '';
  }

  /** The template is the active project's: for another one it says nothing. */
  protected marks(): Marks {
    // With the section 'job_site.customer_information', the field 'site.customer.first_name' gives
    // 'data.job_site.customer_information.first_name'. A `mark` of false passes through `??`, so
    // the path is undefined and the row has no marks.
    const { field, mark, missing } = this.row();
    const answers: unknown = this.answers();
    if (!(answers instanceof ProjectRecords && answers.active)) return NO_MARKS;
    const path = templatePath(this.section(), mark ?? field?.split('.').at(-1));
    return path === undefined ? NO_MARKS : marksAt(path, templatePath(this.section(), missing) ?? path);
  }

  /**
   * The answer is stored before `changed` runs, so that the deed reads the new value. A line
   * without a field still runs its deed.
   */
  protected write(value: unknown): void {
    const { field } = this.row();
    this.edited = true;
    if (field !== undefined) this.answers().write(field, value);
    this.act(this.row().changed);
  }

  /** A row that only keeps its answer does nothing if nobody has typed. */
  protected leave(): void {
    if (this.edited || !this.row().keeps) this.act(this.row().left);
    // Cleared after each run: when a pause has already kept the answer, leaving the row without
    // further typing does not run `left` again.
    this.edited = false;
  }

  protected pause(): void {
    if (this.row().keeps) this.leave();
  }

  protected act(deed: Deed<A> | undefined): void {
    void deed?.(this.answers(), this.services);
  }

  protected async scan(): Promise<void> {
    const code = await this.scanner.scan();
    const { scan } = this.row();
    if (!code.text) return;
    // A function receives the whole code and takes the place of write(), so neither the `edited`
    // flag nor `changed` comes into play here.
    if (typeof scan === 'function') scan(this.answers(), code);
    else this.write(code.text);
  }
}

interface Marks {
  required?: readonly string[];
  missing?: readonly string[];
}
const NO_MARKS: Marks = {};
const known = new Map<string, Marks>();

/** The same list at every refresh, so that a row knows that nothing has changed. */
function marksAt(required: string, missing: string): Marks {
  // Each pair of paths has one entry for as long as the module lives. Rows with the same pair hold
  // the same object, so it must not be changed in place.
  const key = `${required} ${missing}`;
  let marks = known.get(key);
  if (!marks) known.set(key, (marks = { required: [required], missing: [missing] }));
  return marks;
}
