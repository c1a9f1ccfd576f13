/*
 * Plays a short sequence of slides with a bar of five segments below, and offers a button at the
 * end. The component keeps no time itself: the parent moves `progress` on in steps of 20, for
 * which UPGRADE_STEPS gives the delays. Slide number `at` is in view when `at * 20` equals the
 * progress, so at 40 the third slide shows and two segments are filled.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { calculator, checkmark, flag, flash, globe, phonePortrait } from 'ionicons/icons';
import { Icon } from '../../../components/icons/icon';

/**
 * Six slides match the six values of `progress`, and the five delays in UPGRADE_STEPS lead from
 * one to the next, so a change in number affects all three and the segments. Icons must differ, as
 * the template tracks slides by them.
 */
const SLIDES = [
  { icon: 'flash', text: 'Upgrading performance engine...' },
  { icon: 'flag', text: 'Upgrading diagnostic engine...' },
  { icon: 'calculator', text: 'Upgrading calculations...' },
  { icon: 'phone-portrait', text: 'Upgrading interface...' },
  { icon: 'globe', text: 'Transforming Velnor experience...' },
  { icon: 'checkmark', text: 'Velnor Upgrade Complete!' },
];

/** When each further slide comes, ms after the one before. */
export const UPGRADE_STEPS = [2500, 3000, 2200, 2400, 2800];

/** Shown once, after a manifold hub has connected for the first time. */
@Component({
  selector: 'zv-velnor-upgrade',
  imports: [IonButton, Icon],
  template: `
    <div class="slides" role="status">
      @for (slide of slides; track slide.icon; let at = $index) {
        <div
          class="slide"
          [style.translate]="(at * 20 - progress()) * 5 + '%'"
          [attr.aria-hidden]="at * 20 !== progress()"
        >
          <zv-icon [name]="slide.icon" aria-hidden="true" />
          <h3>{{ slide.text }}</h3>
        </div>
      }
    </div>
    <div class="segments">
      @for (end of [20, 40, 60, 80, 100]; track end) {
        <span [class.done]="progress() >= end"></span>
      }
    </div>
    @if (progress() === 100) {
      <ion-button fill="outline" (click)="closed.emit()">Start Using!</ion-button>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-top: 20%;
      text-align: center;
      animation: appear 0.8s both;
    }
    @keyframes appear {
      from {
        opacity: 0;
      }
    }
    .slides {
      position: relative;
      height: 110px;
      overflow: hidden;
    }
    .slide {
      position: absolute;
      inset: 0;
      transition: translate 0.5s;
    }
    zv-icon {
      font-size: 40px;
      color: var(--ion-color-primary);
    }
    .segments {
      display: flex;
      gap: 6px;
      margin: 0 14% 25px;
    }
    .segments span {
      flex: 1;
      height: 8px;
      border-radius: 4px;
      background: #cccccc;
    }
    .segments .done {
      background: var(--zv-ideal);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VelnorUpgrade {
  /** 0, 20, 40, 60, 80 or 100. */
  readonly progress = input.required<number>();
  /**
   * Sent by the button, which exists at a progress of exactly 100. Removing the component is up to
   * the parent.
   */
  readonly closed = output<void>();

  /**
   * Templates reach members of the class but not constants of the module.
   */
  protected readonly slides = SLIDES;

  constructor() {
    addIcons({ calculator, checkmark, flag, flash, globe, phonePortrait });
  }
}
