import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { SectionHead } from './section-head';

/**
 * A block of rows under a head that folds it. A page that keeps the open flag itself binds it: `[(open)]="..."`. The
 * page's own marks in the head: `<span mark>..</span>`.
 */
@Component({
  selector: 'zv-fold-section',
  imports: [SectionHead],
  template: `
    <zv-section-head
      [title]="title()"
      [icon]="icon()"
      [colour]="colour()"
      [open]="open()"
      (openChange)="open.set(!!$event)"
    >
      <ng-content select="[mark]" />
    </zv-section-head>
    @if (open()) {
      <div class="zv-rows"><ng-content /></div>
    }
  `,
  styles: `
    zv-section-head + .zv-rows {
      border-top: 0;
    }
  `,
  host: { class: 'zv-card', '[attr.title]': 'null' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FoldSection {
  readonly title = input.required<string>();
  readonly open = model(false);
  readonly colour = input<'bar' | 'pale'>('bar');
  readonly icon = input<string>();
}
