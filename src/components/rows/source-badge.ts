import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

/** Which instrument a value comes from: its name with a green dot, or nothing when the row does not know it. */
@Component({
  selector: 'zv-source-badge',
  template: `
    @if (name(); as text) {
      <span class="badge">{{ text }}</span>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .badge {
      display: inline-flex;
      align-items: center;
      gap: 6px;
      padding: 2px 9px 2px 7px;
      border-radius: 8px;
      background: var(--zv-chip);
      color: var(--zv-ink-2);
      font-size: 14px;
      font-weight: 600;
      line-height: 20px;
    }
    .badge::before {
      content: '';
      width: 9px;
      height: 9px;
      border: 2px solid var(--ion-color-secondary);
      border-radius: 50%;
      background: var(--zv-ideal);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SourceBadge {
  /** The source label that the engine keeps for the value. */
  readonly source = input<string | null>();
  /** The labels that this row shows, compared exactly; all when left out. */
  readonly known = input<readonly string[]>();

  protected readonly name = computed(() => {
    const source = this.source();
    return source && (this.known()?.includes(source) ?? true) ? source : null;
  });
}
