/*
 * Works out a belt's length from three typed measures and puts it into the equipment record of a
 * project. Each change of an entry keeps its text and calculates again, and the result appears in
 * a row that can't be edited. Only submitting writes to the record; leaving in another way keeps
 * the calculation out of it.
 */
import { Component, inject } from '@angular/core';
import { SubmitPage } from '../../../components/frame/submit-page';
import { TextRow } from '../../../components/rows/text-row';
import { ValueRow } from '../../../components/rows/value-row';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { beltSize } from './belt-length';

@Component({
  selector: 'page-belt-size',
  imports: [SubmitPage, TextRow, ValueRow],
  template: `
    <zv-submit-page title="Calculate Belt Size" (submitted)="submit()">
      <div class="zv-card">
        @for (entry of entries; track entry.label) {
          <zv-text-row
            kind="number"
            unit="in"
            [label]="entry.label"
            [placeholder]="entry.example"
            [value]="entry.text"
            (valueChange)="entry.text = $event; calcBeltSize()"
          />
        }
        <zv-value-row label="Belt Size" unit="in" [value]="calculatedBeltSize || null" [readOnly]="true" />
      </div>
      <img class="zv-card" src="assets/img/belt-and-pulley-diagram.png" alt="A belt on a small and a large pulley" />
    </zv-submit-page>
  `,
  styles: 'img { width: 100%; }',
})
export class BeltSizeCalculatorModal {
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  /**
   * Key of the project whose equipment record receives the size.
   */
  project = '';

  /**
   * The order is binding: calcBeltSize takes the texts by position as distance, small and large
   * pulley.
   */
  protected readonly entries: { label: string; example: string; text?: string }[] = [
    { label: 'Shaft Distance Center to Center', example: 'i.e. 12' },
    { label: 'Small Pulley Diameter', example: 'i.e. 3' },
    { label: 'Large Pulley Diameter', example: 'i.e. 8' },
  ];
  calculatedBeltSize?: number;

  calcBeltSize(): void {
    // An entry that wasn't touched counts as NaN, which carries through the sum and so marks the
    // whole result as not ready.
    const [distance, small, large] = this.entries.map(({ text }) => (text === undefined ? NaN : Number(text)));
    const size = beltSize(distance, small, large);
    // With 12, 3 and 8 the sum is 24 + 17.28 + 1 = 42.28, rounded up to 43. A NaN leaves the
    // former result in place.
    if (!Number.isNaN(size)) this.calculatedBeltSize = size;
  }

  /** Without a result the size that was entered stays. */
  async submit(): Promise<void> {
    const record = this.vars.equipmentOf(this.project);
    if (record && this.calculatedBeltSize !== undefined) {
      record.belt_size = this.calculatedBeltSize;
      // Storing isn't awaited, so the page closes without waiting for it.
      void this.vars.storeProjectStructure();
    }
    await this.navigation.leave();
  }
}
