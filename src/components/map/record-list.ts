/*
 * Shows a long list of records while keeping the number of drawn rows small. The records are cut
 * into portions, each with its own div; an IntersectionObserver reports which divs come near the
 * screen, look keeps their numbers in near, and the template draws rows for those alone. SlideOut
 * reports a row, recordIn turns that element back into its record, and the template then adds the
 * option button to it. Taps leave through pick and the option through act; the list itself changes
 * no record.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  type AfterViewInit,
  Component,
  computed,
  contentChild,
  effect,
  ElementRef,
  inject,
  input,
  NgZone,
  type OnDestroy,
  output,
  signal,
  TemplateRef,
  viewChildren,
} from '@angular/core';
import { addIcons } from 'ionicons';
import { eyeOutline, trash } from 'ionicons/icons';
import { Icon } from '../icons/icon';
import { SlideOut } from './slide-out';

/** Rows that are drawn or dropped together. */
const PORTION = 10;
/** px, until a portion has been seen. */
const USUAL_ROW = 76;
/** How far beyond the screen portions are drawn. */
const MARGIN = '900px 0px';

/**
 * The keys are the values of the option input and also the button's CSS class, so 'delete' gets
 * the colour of .option.delete. The icon names are the kebab-case forms of the imported eyeOutline
 * and trash.
 */
const OPTIONS = {
  delete: { text: 'Delete', icon: 'trash' },
  view: { text: 'View', icon: 'eye-outline' },
};

/**
 * Records of which a tap opens one and a slide to the left uncovers "Delete". Of thousands only those near the screen are
 * drawn. The content of a row: `<ng-template let-record>`.
 */
@Component({
  selector: 'zv-record-list',
  imports: [Icon, NgTemplateOutlet],
  template: `
    @for (portion of portions(); track $index) {
      <div #portions [attr.data-portion]="$index" [style.height.px]="near().has($index) ? null : heightOf($index)">
        @if (near().has($index)) {
          @for (record of portion; track record) {
            <div class="record" [class.locked]="locked()(record)" [attr.data-at]="$index">
              @if (uncovered() === record) {
                <button type="button" class="option" [class]="option()" (click)="choose(record)">
                  <zv-icon [name]="OPTIONS[option()].icon" aria-hidden="true" />{{ OPTIONS[option()].text }}
                </button>
              }
              <button
                type="button"
                class="zv-row front"
                [class.current]="current()(record)"
                [attr.aria-current]="current()(record) || null"
                (click)="pick.emit(record)"
                (keydown.delete)="locked()(record) || act.emit(record)"
              >
                <ng-container [ngTemplateOutlet]="row()" [ngTemplateOutletContext]="{ $implicit: record }" />
              </button>
            </div>
          }
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .record {
      position: relative;
      overflow: hidden;
      touch-action: pan-y;
    }
    .record,
    [data-portion] + [data-portion] {
      border-top: 1px solid var(--zv-line);
    }
    [data-portion]:first-child > .record:first-child,
    [data-portion] + [data-portion] > .record:first-child {
      border-top: 0;
    }
    .front:not(.current) {
      background: #ffffff;
    }
    .front {
      -webkit-user-drag: none;
      user-select: none;
    }
    .option {
      position: absolute;
      inset: 0 0 0 auto;
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: 2px;
      width: 96px;
      border: 0;
      background: var(--ion-color-primary);
      color: #ffffff;
      font: inherit;
      font-size: 16px;
      font-weight: 600;
    }
    .option.delete {
      background: var(--ion-color-danger);
    }
    .option zv-icon {
      font-size: 24px;
    }
  `,
})
export class RecordList<T> implements AfterViewInit, OnDestroy {
  protected readonly OPTIONS = OPTIONS;
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly zone = inject(NgZone);

  readonly records = input.required<readonly T[]>();
  readonly option = input<keyof typeof OPTIONS>('delete');
  /** Records without the option. */
  readonly locked = input<(record: T) => boolean>(() => false);
  readonly current = input<(record: T) => boolean>(() => false);

  readonly pick = output<T>();
  /** The option was taken. */
  readonly act = output<T>();

  protected readonly row = contentChild.required<TemplateRef<{ $implicit: T }>>(TemplateRef);
  /**
   * 25 records give Math.ceil(25 / 10) = 3 portions: 0 to 9, 10 to 19 and 20 to 24. An empty list
   * gives none. A portion's index here is its number in near, heights and data-portion.
   */
  protected readonly portions = computed(() => {
    const records = this.records();
    return Array.from({ length: Math.ceil(records.length / PORTION) }, (_, i) =>
      records.slice(i * PORTION, (i + 1) * PORTION),
    );
  });
  /**
   * Portion 0 is in from the start, so the first rows appear before the observer has reported.
   */
  protected readonly near = signal<ReadonlySet<number>>(new Set([0]));
  protected readonly uncovered = signal<T | undefined>(undefined);

  private readonly elements = viewChildren<ElementRef<HTMLElement>>('portions');
  private readonly heights = new Map<number, number>();
  private slides?: SlideOut;
  private readonly watch = signal<IntersectionObserver | undefined>(undefined);

  constructor() {
    addIcons({ eyeOutline, trash });
    // Runs again when the observer is made or the portion divs change. Disconnecting drops divs
    // that are gone, and a newly observed div is reported once whether it intersects or not, so
    // near is brought up to date.
    effect(() => {
      const watch = this.watch();
      const elements = this.elements();
      watch?.disconnect();
      for (const { nativeElement } of elements) watch?.observe(nativeElement);
    });
  }

  async ngAfterViewInit(): Promise<void> {
    const { nativeElement } = this.host;
    // Listeners that are added in here start no change detection. The callback enters the zone
    // again, because setting uncovered has to redraw the row.
    this.zone.runOutsideAngular(() => {
      this.slides = new SlideOut(nativeElement, (row) => this.zone.run(() => this.uncovered.set(this.recordIn(row))));
    });
    // Ionic scrolls an inner element of ion-content, and the margin works on the observer's root,
    // so that element must be the root for portions to be drawn ahead. Without an ion-content
    // around the list, root is undefined and the viewport serves.
    const root = await nativeElement.closest('ion-content')?.getScrollElement();
    this.watch.set(new IntersectionObserver((seen) => this.look(seen), { root, rootMargin: MARGIN }));
  }

  ngOnDestroy(): void {
    this.watch()?.disconnect();
  }

  protected choose(record: T): void {
    // Comes before act, since the listener may remove the record and with it the row.
    this.slides?.close();
    this.act.emit(record);
  }

  /** A portion that is not drawn keeps the room that it took. */
  protected heightOf(portion: number): number {
    // Four rows not yet measured get 4 * 76 = 304px. Without an estimate the undrawn divs would
    // collapse and many would count as near the screen at once.
    return this.heights.get(portion) ?? this.portions()[portion].length * USUAL_ROW;
  }

  private look(seen: IntersectionObserverEntry[]): void {
    // While the page is hidden nothing changes, so that the user finds the list as he left it.
    if (!this.host.nativeElement.offsetParent) return;
    // Starts from the present set, because the observer reports the divs whose state has changed
    // and leaves out the others. A new set is needed, as the signal would not notice a change
    // inside the old one.
    const near = new Set(this.near());
    // A first report also lists divs that were not drawn. near.delete is true just for a portion
    // that was in the set, so an estimated height is not stored as a measured one.
    for (const { boundingClientRect, isIntersecting, target } of seen) {
      const portion = Number((target as HTMLElement).dataset['portion']);
      if (isIntersecting) near.add(portion);
      else if (near.delete(portion) && boundingClientRect.height) this.heights.set(portion, boundingClientRect.height);
    }
    this.near.set(near);
  }

  private recordIn(row: HTMLElement | undefined): T | undefined {
    if (!row) return undefined;
    // data-at counts within the portion: row 3 of portion 2 is record 2 * 10 + 3 = 23, counted
    // from 0. The row must stay a direct child of the portion's div for this to work.
    const portion = Number((row.parentElement as HTMLElement).dataset['portion']);
    return this.portions()[portion]?.[Number(row.dataset['at'])];
  }
}
