/*
 * Lets someone sign on a canvas and stores the drawing as an image in the project. The pad is made
 * after the first render, since it needs the real canvas, and is then fitted to the window at once
 * and at each resize. `drawn` follows the end of a stroke and the clearing. Saving writes the
 * image to the project and to its template entry, stores the project and closes the page;
 * cancelling just closes it.
 */
import { afterNextRender, Component, type ElementRef, inject, type OnDestroy, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import SignaturePad from 'signature_pad';
import { PageHeader } from '../../../../components/frame/page-header';
import type { SignatureField } from '../../../../providers/global-vars/fields/sign-off';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { Navigation } from '../../../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../../../providers/project-template/project-template.provider';
import { padSize, scaleStrokes } from './strokes';

/** A signature for the active project: the customer's, the trade ally's ("ta") or the property manager's ("pm"). */
@Component({
  selector: 'page-signature',
  imports: [IonButton, IonContent, IonHeader, PageHeader],
  templateUrl: './signature.page.html',
  styleUrl: './signature.page.css',
  host: { '(window:resize)': 'resizeCanvas()' },
})
export class SignaturePage implements OnDestroy {
  private readonly vars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly template = inject(PROJECT_TEMPLATE);

  /**
   * Left out for the customer, whose signature goes to the field `signature`.
   */
  type?: 'ta' | 'pm';
  /**
   * The key is taken once, when the page is made, and saving uses this same key.
   */
  private readonly project = this.vars.activeProject;

  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  /**
   * Undefined until the first render, so resizing, clearing and saving must all cope without it.
   */
  private pad?: SignaturePad;
  protected readonly size = signal(padSize(window.innerWidth));
  protected readonly drawn = signal(false);

  constructor() {
    afterNextRender(() => {
      const ink = getComputedStyle(this.canvas().nativeElement).color;
      this.pad = new SignaturePad(this.canvas().nativeElement, { penColor: ink, minWidth: 1.2, maxWidth: 3 });
      this.pad.addEventListener('endStroke', () => this.doneDrawing());
      this.resizeCanvas();
    });
  }

  ngOnDestroy(): void {
    this.pad?.off();
  }

  /** A canvas loses what is on it with every new size. */
  resizeCanvas(): void {
    const { pad } = this;
    if (!pad) return;
    // The old width must be read before `size` is set, as the strokes are scaled by new width /
    // old width.
    const before = this.size().width;
    const { width, height } = padSize(window.innerWidth);
    this.size.set({ width, height });
    const canvas = this.canvas().nativeElement;
    // The canvas gets device pixels, while the strokes stay in CSS pixels: at a ratio of 2, a
    // width of 367.5 becomes 735. Setting the size also resets the context, so the scale is
    // applied again each time.
    canvas.width = width * devicePixelRatio;
    canvas.height = height * devicePixelRatio;
    canvas.getContext('2d')?.scale(devicePixelRatio, devicePixelRatio);
    // The pad keeps its strokes as points apart from the canvas, so they can be drawn again after
    // it was emptied.
    pad.fromData(scaleStrokes(pad.toData(), width / before));
  }

  doneDrawing(): void {
    this.drawn.set(true);
  }

  clearSignature(): void {
    this.pad?.clear();
    this.drawn.set(false);
  }

  async cancelSignature(): Promise<void> {
    await this.navigation.pop();
  }

  async saveSignature(): Promise<void> {
    const project = this.vars.projectOf(this.project);
    if (!this.pad || !project) return;
    // 'ta' gives `ta_signature`, 'pm' gives `pm_signature`.
    const field: SignatureField = this.type ? `${this.type}_signature` : 'signature';
    const image = (project[field] = this.pad.toDataURL());
    // A template without this entry is passed over: the value then goes to a throwaway object, and
    // the project still has the image.
    Object.assign(this.template.entry(`review.${field}`) ?? {}, { value: image });
    Object.assign(this.template.entry('review') ?? {}, { complete: true });
    void this.vars.storeProjectStructure();
    await this.navigation.pop();
  }
}
