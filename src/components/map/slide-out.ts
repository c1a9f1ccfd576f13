/** px */
export const OPTION_WIDTH = 96;
/** px by which a finger moves before it counts as sliding. */
const SLACK = 8;

interface Slide {
  row: HTMLElement;
  x: number;
  y: number;
  /** Where the row stood. */
  from: number;
  sliding: boolean;
}

/**
 * Rows that are slid to the left to uncover what lies under their right end. One listener serves a list of any length.
 * A row is `.record`, what slides its `.front`; `.locked` ones stay.
 */
export class SlideOut {
  private slide?: Slide;
  private open?: HTMLElement;
  private justSlid = false;

  constructor(
    list: HTMLElement,
    /** The row whose option is wanted now, if any. */
    private readonly uncover: (row: HTMLElement | undefined) => void,
  ) {
    list.addEventListener('pointerdown', (event) => this.begin(event));
    list.addEventListener('pointermove', (event) => this.move(event));
    for (const end of ['pointerup', 'pointercancel']) list.addEventListener(end, () => this.end());
    // A tap that ends a slide or closes a row doesn't also choose the record.
    list.addEventListener('click', (event) => this.justSlid && event.stopPropagation(), { capture: true });
  }

  close(): void {
    if (this.open) place(this.open, 0);
    this.open = undefined;
    this.uncover(undefined);
  }

  private begin(event: PointerEvent): void {
    this.justSlid = false;
    const target = event.target as Element;
    const row = target.closest<HTMLElement>('.record');
    if (!row || target.closest('.option')) return;
    if (this.open) {
      this.justSlid = row === this.open;
      if (row !== this.open) this.close();
    }
    this.slide = {
      row,
      x: event.clientX,
      y: event.clientY,
      from: row === this.open ? -OPTION_WIDTH : 0,
      sliding: false,
    };
  }

  private move(event: PointerEvent): void {
    const { slide } = this;
    if (!slide) return;
    const dx = event.clientX - slide.x;
    if (!slide.sliding) {
      if (Math.abs(dx) < SLACK || Math.abs(dx) < Math.abs(event.clientY - slide.y)) return;
      slide.sliding = this.justSlid = true;
      if (slide.row.classList.contains('locked')) return void (this.slide = undefined);
      slide.row.setPointerCapture(event.pointerId);
      this.uncover(slide.row);
    }
    place(slide.row, Math.max(-OPTION_WIDTH, Math.min(0, slide.from + dx)), false);
  }

  private end(): void {
    const { slide } = this;
    this.slide = undefined;
    if (!slide) return;
    const opens = slide.sliding && shiftOf(slide.row) < -OPTION_WIDTH / 2;
    if (opens) {
      this.open = slide.row;
      place(slide.row, -OPTION_WIDTH);
    } else if (slide.sliding || slide.row === this.open) {
      this.open = slide.row;
      this.close();
    }
  }
}

const front = (row: HTMLElement) => row.querySelector<HTMLElement>('.front');
const shiftOf = (row: HTMLElement): number => Number(front(row)?.dataset['shift'] ?? 0);

function place(row: HTMLElement, shift: number, smooth = true): void {
  const element = front(row);
  if (!element) return;
  element.dataset['shift'] = String(shift);
  element.style.transition = smooth ? 'transform 0.2s' : 'none';
  element.style.transform = shift ? `translateX(${shift}px)` : '';
}
