/*
 * Draws a section heading with buttons that hold or release the readings of one group. It keeps no
 * capture state of its own: the template asks the engine about the given group, and a tap goes
 * back to the engine with that same group. While the lumetra flag is set, the buttons are hidden
 * for any group.
 */
import { Component, inject, input } from '@angular/core';
import { SectionHead } from '../../../components/frame/section-head';
import { CaptureButtons } from '../../../components/rows/capture-buttons';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import {
  groupCaptured,
  hasUncaptured,
  showCaptureButton,
  type CaptureGroup,
} from '../../../providers/engine/state/capture';
import { GlobalVars } from '../../../providers/global-vars/global-vars';

/** The head of a group of readings, which can be held together once an instrument supplies one of them. */
@Component({
  selector: 'zv-capture-head',
  imports: [CaptureButtons, SectionHead],
  template: `
    <zv-section-head colour="plain" [title]="title()">
      <zv-capture-buttons
        [visible]="!vars.lumetra && showCaptureButton(engine, group())"
        [captured]="groupCaptured(engine, group())"
        [incomplete]="hasUncaptured(engine, group())"
        (captureTap)="engine.captureMeasurements(group())"
        (clearTap)="engine.clearCapturedMeasurements(group())"
      />
    </zv-section-head>
  `,
  styles: ':host { display: block; }',
  host: { '[attr.title]': 'null' },
})
export class CaptureHead {
  protected readonly engine = inject(RAVAzedavo);
  protected readonly vars = inject(GlobalVars);
  /**
   * A template reaches only members of its class, so the imported functions are repeated as
   * fields.
   */
  protected readonly showCaptureButton = showCaptureButton;
  protected readonly groupCaptured = groupCaptured;
  protected readonly hasUncaptured = hasUncaptured;

  /**
   * A static title attribute would also stay on the host element, where browsers show it as a
   * tooltip; the host binding to null removes it.
   */
  readonly title = input.required<string>();
  readonly group = input.required<CaptureGroup>();
}
