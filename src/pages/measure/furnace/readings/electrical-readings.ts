/*
 * Lists the electrical readings of a furnace, one input row each, with buttons to capture or clear
 * a value. On each rendering electricalReading() works out from the engine and the clamp routing
 * what a row shows, whether it can be typed in and which buttons it has. Captures change the
 * engine through the buttons' own actions, while typed values come in through take(). With
 * vars.lumetra set, the rows are read-only and have no buttons.
 */
import { Component, inject, input } from '@angular/core';
import { ValueRow } from '../../../../components/rows/value-row';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { HeatingKey } from '../../../../providers/engine/state/heating-keys';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import type { ClampRouting } from './clamp-routing';
import { ELECTRICAL_ROWS, electricalReading } from './electrical-rows';
import { TestButtons } from './test-buttons';

/** The electrical readings of a furnace: typed, or captured from a clamp meter. */
@Component({
  selector: 'zv-electrical-readings',
  imports: [TestButtons, ValueRow],
  template: `
    @for (row of rows; track row.key) {
      @let reading = electricalReading(row, engine, clamps());
      <div>
        <zv-value-row
          saveOn="key"
          [label]="row.label"
          [unit]="row.unit"
          [shownAs]="row.shownAs"
          [measured]="true"
          [units]="engine"
          [whole]="row.quantity === 'power_factor' ? 1 : undefined"
          [value]="reading.value"
          [source]="reading.source"
          [readOnly]="vars.lumetra || !reading.isTyped"
          (changed)="take(row.key, $event)"
        />
        @if (reading.buttons.length && !vars.lumetra) {
          <zv-test-buttons [buttons]="reading.buttons" />
        }
      </div>
    }
  `,
  host: { class: 'zv-card' },
})
export class ElectricalReadings {
  protected readonly engine = inject(RAVAzedavo);
  protected readonly vars = inject(GlobalVars);
  protected readonly rows = ELECTRICAL_ROWS;
  /**
   * A template reaches only members of its class, so the imported function has to be one.
   */
  protected readonly electricalReading = electricalReading;

  readonly clamps = input.required<ClampRouting>();

  /**
   * Takes a typed reading, unless one was captured since the user began to type. What a meter only shows doesn't
   * replace an entry.
   */
  protected take(key: HeatingKey, typed: number | null): void {
    const { data_heating, source_heating, visit } = this.engine;
    // A captured value and its label belong together: a late keystroke must not leave a typed
    // number under a meter's name.
    if (source_heating[key]) return;
    data_heating[key] = typed;
    visit.noteTyped('data_heating', key);
  }
}
