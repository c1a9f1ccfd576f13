/*
 * Draws the window for one map pin: its header, its text and a button for each thing the pin
 * allows. The pin decides what is shown, as its flags turn buttons on and its label fields give
 * their wording. A click changes nothing here; it leaves through act as one word, and the parent
 * that passed the pin in has to carry it out. The host sets no position, so the close button is
 * placed against the nearest positioned ancestor. The layout for low maps likewise depends on an
 * element further out being a size container.
 */
import { Component, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import type { MapPin } from '../../providers/map-state/map-pin';
import { Icon } from '../icons/icon';

/**
 * The words follow the action and not the flag: hasContinue leads to 'view',
 * hasMakePinLocationCurrent to 'actions' and hasNavigation to 'navigate'. 'close' has no flag and
 * is offered with every pin.
 */
export type PinAct = 'close' | 'actions' | 'view' | 'start' | 'copy' | 'navigate' | 'delete';

/** What stands in the window over a pin. Pins change in place, so it is looked at anew at every refresh. */
@Component({
  selector: 'zv-pin-window',
  imports: [Icon],
  template: `
    @if (pin(); as pin) {
      <button type="button" class="close" aria-label="Close" (click)="act.emit('close')">
        <zv-icon name="close" aria-hidden="true" />
      </button>
      <b>{{ pin.toolTipHeader }}</b>
      @if (pin.infoText) {
        <p>{{ pin.infoText }}</p>
      }
      @if (pin.hasMakePinLocationCurrent) {
        <button type="button" class="plain" (click)="act.emit('actions')">{{ pin.labelMakePinLocationCurrent }}</button>
      }
      @if (pin.hasContinue) {
        <button type="button" class="main" (click)="act.emit('view')">{{ pin.labelContinue }}</button>
      }
      @if (pin.hasStart || pin.hasCopy || pin.hasNavigation) {
        <b>Actions</b>
      }
      @if (pin.hasStart) {
        <button type="button" class="start" (click)="act.emit('start')">{{ pin.labelStart }}</button>
      }
      @if (pin.hasCopy) {
        <button type="button" class="plain" (click)="act.emit('copy')">{{ pin.labelCopy }}</button>
      }
      @if (pin.hasNavigation) {
        <button type="button" class="plain" (click)="act.emit('navigate')">{{ pin.labelNavigation }}</button>
      }
      @if (pin.hasDelete) {
        <button type="button" class="delete" (click)="act.emit('delete')">{{ pin.labelDelete }}</button>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 8px;
      padding: 14px;
      font-family: var(--ion-font-family);
    }
    b {
      min-height: 20px;
      padding-inline-end: 34px;
      overflow-wrap: anywhere;
      /* Its buttons must stay in sight, however large the texts are. */
      font-size: min(15px, 18px / var(--zv-text-scale, 1));
      font-weight: 700;
      color: var(--zv-ink-2);
    }
    p {
      margin: -6px 0 2px;
      overflow-wrap: anywhere;
      font-size: min(20px, 24px / var(--zv-text-scale, 1));
      font-weight: 600;
      line-height: 1.25;
      white-space: pre-line;
      color: var(--zv-ink);
    }
    button {
      min-height: 44px;
      padding: 4px 10px;
      border: 2px solid currentColor;
      border-radius: var(--zv-radius);
      background: #ffffff;
      color: var(--ion-color-primary);
      font: inherit;
      font-size: min(18px, 22px / var(--zv-text-scale, 1));
      font-weight: 600;
    }
    .main {
      min-height: 48px;
      border-color: var(--ion-color-secondary);
      background: var(--ion-color-secondary);
      color: #ffffff;
    }
    .start {
      color: var(--ion-color-secondary);
    }
    .delete {
      color: var(--ion-color-danger);
    }
    .close {
      position: absolute;
      top: 2px;
      right: 2px;
      display: grid;
      place-items: center;
      width: 44px;
      padding: 0;
      border: 0;
      background: transparent;
      color: var(--zv-ink);
      font-size: 28px;
    }
    button:focus-visible {
      outline: 3px solid var(--ion-color-warning);
    }
    /* A low map has room for three lines. */
    @container (max-height: 260px) {
      :host {
        display: grid;
        grid-auto-columns: 1fr;
        gap: 6px 8px;
        padding: 8px 12px;
      }
      b,
      p {
        grid-column: 1 / span 2;
      }
      b,
      p {
        overflow: hidden;
        text-overflow: ellipsis;
        white-space: nowrap;
      }
      p {
        font-size: 17px;
      }
      .main {
        min-height: 44px;
      }
    }
  `,
})
export class PinWindow {
  /**
   * While it is undefined the window is empty, the close button included. The signal compares by
   * identity and does not notice a changed flag or label on the same pin; reading the fields in
   * the template at each check picks them up, and a computed value derived from the pin would go
   * stale.
   */
  readonly pin = input<MapPin>();
  /**
   * Carries the word without the pin, so the listener must use the pin it has passed in. 'delete'
   * goes out at once; a question beforehand is up to the listener.
   */
  readonly act = output<PinAct>();

  constructor() {
    // Ionicons files the picture under the name 'close', the same string that the template hands
    // to zv-icon, so the two must change together.
    addIcons({ close });
  }
}
