/*
 * Lets the user enter the nameplate's and the recovered charge, by hand or from a scale, and shows
 * the starting charge that follows. The weight rows read from and write to the Recovery object,
 * which updates the record; the last row only reads the result there. Turning the scale on locks
 * the weight rows and brings up the capture buttons. Typed weights are handed over as text,
 * because Recovery takes a stored number for a captured weight.
 */
import { Component, inject, input } from '@angular/core';
import { unitLabel } from '../../../components/entries/unit-label';
import { SectionHead } from '../../../components/frame/section-head';
import { CaptureButtons } from '../../../components/rows/capture-buttons';
import { SwitchRow } from '../../../components/rows/switch-row';
import { ValueRow } from '../../../components/rows/value-row';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { PartnerRecord } from '../../../providers/global-vars/fields/partner';
import { heardAgain } from '../evacuate/heard-again';
import type { ChargeKind, Recovery } from './recovery';

/**
 * The order here is the order of the cards. With `as const` each kind stays a literal that fits
 * ChargeKind.
 */
const KINDS = [
  { kind: 'nameplate', title: 'Nameplate Charge' },
  { kind: 'recovered', title: 'Recovered Charge' },
] as const;

/** The charge on the nameplate and the one that came out, and how much of the new refrigerant to begin with. */
@Component({
  selector: 'zv-partner-recovery',
  imports: [CaptureButtons, SectionHead, SwitchRow, ValueRow],
  template: `
    <section class="zv-card">
      <zv-switch-row
        label="Use Bluetooth Scale"
        [value]="record().use_scale"
        (valueChange)="record().use_scale = $event"
      />
    </section>
    @for (charge of kinds; track charge.kind) {
      <section class="zv-card">
        <zv-section-head colour="pale" [title]="charge.title">
          <zv-capture-buttons
            [visible]="!!record().use_scale"
            [captured]="recovery().isCaptured(charge.kind)"
            (captureTap)="capture(charge.kind)"
            (clearTap)="recovery().clearWeight(charge.kind)"
          />
        </zv-section-head>
        <zv-value-row
          label="Weight"
          kind="weight2"
          saveOn="key"
          [unit]="unit"
          [units]="engine"
          [value]="recovery().shown(charge.kind)"
          [readOnly]="!!record().use_scale"
          (changed)="recovery().write(charge.kind, $event === null ? undefined : $event.toString())"
        />
      </section>
    }
    <section class="zv-card">
      <zv-value-row
        label="Starting Charge"
        kind="weight2"
        [unit]="unit"
        [units]="engine"
        [value]="record().starting_charge"
        [readOnly]="true"
      />
    </section>
  `,
  styles: ':host { display: block; }',
})
export class RecoverySection {
  protected readonly engine = inject(RAVAzedavo);
  private readonly dialogs = inject(Dialogs);
  readonly recovery = input.required<Recovery>();
  /**
   * Must be the same object that the Recovery reads. The scale switch writes to this one, and
   * Recovery looks up `use_scale` in its own.
   */
  readonly record = input.required<PartnerRecord>();
  protected readonly kinds = KINDS;

  protected async capture(kind: ChargeKind): Promise<void> {
    // The weight is read after the wait, inside captureWeight, so what gets stored is the scale's
    // value at that moment and not the one at the tap.
    if (await heardAgain(this.engine, this.dialogs, ['weight_refrigerant'])) this.recovery().captureWeight(kind);
  }

  /**
   * A getter, so that the label is looked up anew from the current units whenever the template is
   * checked.
   */
  protected get unit(): string | undefined {
    return unitLabel('weight2', this.engine.globalVars.units);
  }
}
