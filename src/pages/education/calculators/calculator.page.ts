/*
 * Draws any of the calculators from its entry in CALCULATIONS: one row to fill in for each entry,
 * and one read-only row for each result. Typed numbers land in values under the name of their
 * entry, and the template calls results again when it is checked, so the outcome follows the
 * typing with no button. The engine lends its units, its list of refrigerants and its atmospheric
 * pressure, while the chosen refrigerant stays in a field of the page.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { unitLabel } from '../../../components/entries/unit-label';
import { PageHeader } from '../../../components/frame/page-header';
import { ChoiceRow } from '../../../components/rows/choice-row';
import { ValueRow } from '../../../components/rows/value-row';
import { hasReading } from '../../../providers/engine/formulas/presence';
import { findRefrigerant } from '../../../providers/engine/formulas/refrigerant-table';
import { STANDARD_ATMOSPHERE } from '../../../providers/engine/formulas/saturation';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { nonZero } from '../../../providers/engine/formulas/amounts';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { CALCULATIONS, type Calculation, type Result } from './calculations';
import type { Calculator } from './calculators';

/** One of the calculators. It takes what is typed here, and changes nothing outside. */
@Component({
  selector: 'page-calculator',
  imports: [IonHeader, IonContent, ChoiceRow, PageHeader, ValueRow],
  template: `
    <ion-header><zv-page-header [title]="item.name" /></ion-header>
    <ion-content>
      <div class="zv-form">
        <section class="zv-card">
          @if (calculation.ofRefrigerant) {
            <zv-choice-row
              label="Refrigerant"
              [options]="refrigerants"
              [value]="refrigerant"
              (valueChange)="refrigerant = $event"
            />
          }
          @for (entry of calculation.entries; track entry.name) {
            <zv-value-row
              saveOn="key"
              [label]="entry.label"
              [unit]="entry.unit ?? unitLabel(entry.kind, vars.units)"
              [kind]="entry.kind"
              [units]="engine"
              [whole]="entry.whole"
              [value]="values[entry.name]"
              (changed)="values[entry.name] = $event"
            />
          }
        </section>
        <section class="zv-card">
          @for (result of results(); track result.label) {
            <zv-value-row
              [label]="result.label"
              [value]="result.value"
              [shownAs]="result.kind"
              [units]="engine"
              [readOnly]="true"
            />
          }
        </section>
        <p class="zv-card zv-card-text">{{ item.desc }}</p>
      </div>
    </ion-content>
  `,
})
export class CalculatorPage implements OnInit {
  protected readonly engine = inject(RAVAzedavo);
  protected readonly vars = inject(GlobalVars);
  /**
   * A template reaches only members of its class, so the imported function is repeated as a field.
   */
  protected readonly unitLabel = unitLabel;

  /**
   * Has to be set by whoever opens the page before ngOnInit runs, which reads its link.
   */
  item!: Calculator;
  protected calculation!: Calculation;
  /**
   * Starts without keys, so an entry nobody has touched reads as undefined; null is allowed as
   * well.
   */
  protected readonly values: Record<string, number | null> = {};
  protected readonly refrigerants = this.engine.refrigerants.map(({ name }) => name);
  /**
   * Begins with the engine's refrigerant. A choice made here replaces this name alone and leaves
   * the engine's own selection as it was.
   */
  protected refrigerant = this.engine.refrigerant.name;

  ngOnInit(): void {
    this.calculation = CALCULATIONS[this.item.link];
  }

  /** Without all the entries, each result stands there empty. */
  protected results(): Result[] {
    // Runs at each check of the template and therefore must not change any state.
    const { entries, results } = this.calculation;
    // The formulas run even while entries are missing: Number(undefined) is NaN and Number(null)
    // is 0. They have to get through such input without throwing, because the labels and kinds of
    // the rows come from the same call.
    const values = Object.fromEntries(entries.map(({ name }) => [name, Number(this.values[name])]));
    const found = results(values, {
      atmosphere: nonZero(this.engine.data.pressure_atmospheric) ?? STANDARD_ATMOSPHERE,
      refrigerant: findRefrigerant(this.engine.refrigerants, this.refrigerant) ?? this.engine.refrigerant,
    });
    // Asks the raw entries and not the converted ones, where a null has already become 0 and would
    // pass for a typed zero.
    const complete = entries.every(({ name }) => hasReading(this.values[name]));
    // The values are blanked but the rows stay: psy with four of its five entries filled in still
    // lists six labels.
    return complete ? found : found.map((result) => ({ ...result, value: undefined }));
  }
}
