import { Component, input } from '@angular/core';
import { SectionHead } from '../../../components/frame/section-head';
import { CaptureButtons } from '../../../components/rows/capture-buttons';
import { SwitchRow } from '../../../components/rows/switch-row';
import { TextRow } from '../../../components/rows/text-row';
import type { PartnerRecord } from '../../../providers/global-vars/fields/partner';
import type { Recovery } from './recovery';

const KINDS = [
  { kind: 'nameplate', title: 'Nameplate Charge' },
  { kind: 'recovered', title: 'Recovered Charge' },
] as const;

/** The charge on the nameplate and the one that came out, and how much of the new refrigerant to begin with. */
@Component({
  selector: 'zv-partner-recovery',
  imports: [CaptureButtons, SectionHead, SwitchRow, TextRow],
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
            (captureTap)="recovery().captureWeight(charge.kind)"
            (clearTap)="recovery().clearWeight(charge.kind)"
          />
        </zv-section-head>
        @if (record().use_scale) {
          <div class="zv-row">
            <span class="zv-row-label">Weight (lbs)</span>
            <span class="zv-row-value">{{ recovery().shown(charge.kind) }}</span>
          </div>
        } @else {
          <zv-text-row
            kind="number"
            label="Weight"
            unit="lbs"
            [value]="recovery().shown(charge.kind)"
            (valueChange)="recovery().write(charge.kind, $event)"
          />
        }
      </section>
    }
    <section class="zv-card">
      <div class="zv-row">
        <span class="zv-row-label">Starting Charge (lbs):</span>
        <span class="zv-row-value">{{ record().starting_charge }}</span>
      </div>
    </section>
  `,
  styles: ':host { display: block; }',
})
export class RecoverySection {
  readonly recovery = input.required<Recovery>();
  readonly record = input.required<PartnerRecord>();
  protected readonly kinds = KINDS;
}
