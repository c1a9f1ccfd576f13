/*
 * Shows the app's alerts, action sheets, loading overlays and toasts through Ionic. Questions pass
 * through one shared AskOnce under a key made from their words, then through open, which loads the
 * controller, creates the overlay and presents it; the answer is read when the overlay is
 * dismissed. The busy overlay and brief messages bypass AskOnce, as nobody answers them.
 */
import { inject, Injectable, Injector, type Type } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { addIcons } from 'ionicons';
import { alertCircle } from 'ionicons/icons';
import type { BackButtonEvent } from '../platform/back-presses';
import { AskOnce } from '../providers/dialogs/ask-once';
import { Dialogs, type AlertPlace, type Busy } from '../providers/dialogs/dialogs';
import { escapeMarkup } from '../providers/engine/units/number-text';
import { isInEntry, pauseInTyping } from './typing';

/** Texts are never read as markup; "<br>" alone becomes a line break. */
const plainLines = (text: string): string => text.replace(/<br\s*\/?>/gi, '\n');
/** For the places where Ionic reads markup. */
const escapedLines = (text: string): string => escapeMarkup(plainLines(text));

/** Ionic never reads a subtitle as markup. */
function alertText(text: string, place: AlertPlace['in'] = 'subtitle'): { subHeader?: string; message?: string } {
  if (place === 'subtitle') return { subHeader: plainLines(text) };
  return { message: place === 'markup' ? text : escapedLines(text) };
}

/** Takes Android's back button before anything below the overlay does. */
const keepOverlay = (event: Event): void => (event as BackButtonEvent).detail.register(1000, () => undefined);

/** The header that the user sees. A brief message stands below it, so that it covers neither "Close" nor "Submit". */
const headerInFront = (): HTMLElement | undefined =>
  [...document.querySelectorAll('ion-header')].filter((header) => header.checkVisibility()).at(-1);

/* The start needs neither sheets nor toasts, so their scripts are loaded later. */
const sheets = () => import('@ionic/angular/action-sheet-controller').then((m) => m.ActionSheetController);
/**
 * A script that has been loaded once is kept by the module system, so later toasts need no network
 * for it.
 */
const toasts = () => import('@ionic/angular/toast-controller').then((m) => m.ToastController);

/** Loads these scripts before they are needed, since the network may be gone then. */
export const loadDialogs = (): Promise<unknown> => Promise.allSettled([sheets(), toasts()]);

@Injectable()
export class AppDialogs extends Dialogs {
  /**
   * Controllers are looked up through the injector when needed, because the classes loaded later
   * do not exist yet when this service is built.
   */
  private readonly services = inject(Injector);
  private readonly overlays = inject(LoadingController);
  private readonly questions = new AskOnce();

  override isAsking(): boolean {
    // Loading overlays and toasts do not count, since they ask nothing.
    return isInEntry() || !!document.querySelector('ion-alert, ion-action-sheet');
  }

  async tell(title: string, text: string, button = 'OK', place?: AlertPlace): Promise<void> {
    await this.ask(title, text, [button], place);
  }

  async ask<B extends string>(
    title: string,
    text: string,
    buttons: readonly B[],
    place?: AlertPlace,
  ): Promise<B | null> {
    // The key leaves out the buttons, so two questions with the same title and text count as one
    // even if their answers differ.
    return this.questions.ask(`${title}\n${text}`, async () => {
      await pauseInTyping();
      // One function serves for adding and removing, because the browser finds a listener by its
      // identity. The try block begins right after, so the back button is given free again even if
      // the alert cannot be opened.
      if (place?.stays) document.addEventListener('ionBackButton', keepOverlay);
      try {
        const alert = await this.open(async () => AlertController, {
          header: title,
          ...alertText(text, place?.in),
          cssClass: 'zv-lines',
          backdropDismiss: !place?.stays,
          buttons: buttons.map((button) => ({
            text: button,
            role: button,
            cssClass: button === place?.main ? 'zv-main' : undefined,
          })),
        });
        const { role } = await alert.onDidDismiss();
        // Each button's role is its own text. A tap outside closes the alert with the role
        // "backdrop", which matches no ordinary button, and so gives null.
        return buttons.find((button) => button === role) ?? null;
      } finally {
        document.removeEventListener('ionBackButton', keepOverlay);
      }
    });
  }

  async choose<B extends string>(title: string, buttons: readonly B[], destructive?: B): Promise<B | null> {
    // The sheet sets the button with the role "cancel" apart, and gives "destructive" a colour of its own.
    const role = (button: B): string =>
      button === 'Cancel' ? 'cancel' : button === destructive ? 'destructive' : button;
    return this.questions.ask([title, ...buttons].join('\n'), async () => {
      const sheet = await this.open(sheets, {
        header: title,
        buttons: buttons.map((button) => ({ text: button, role: role(button), data: button })),
      });
      // The answer is read from data, since the role may have been replaced: "Cancel" has the role
      // "cancel" but still answers "Cancel". Closing the sheet by a tap beside it carries no data
      // and gives null.
      const { data } = await sheet.onDidDismiss<B>();
      return data ?? null;
    });
  }

  askText(title: string, placeholder: string, button: string, message = ''): Promise<string | null> {
    return this.questions.ask(title, async () => {
      const alert = await this.open(async () => AlertController, {
        header: title,
        message: escapedLines(message) || undefined,
        inputs: [{ name: 'text', type: 'text', placeholder, attributes: { autocapitalize: 'words' } }],
        buttons: [
          { text: 'Cancel', role: 'cancel' },
          { text: button, role: 'confirm' },
        ],
      });
      const { role, data } = await alert.onDidDismiss<{ values?: { text?: string } }>();
      // An empty entry that is confirmed gives an empty string, so callers can tell it from null,
      // which means that the user backed out.
      return role === 'confirm' ? (data?.values?.text ?? '') : null;
    });
  }

  busy(text: string): Busy {
    // The handle is returned at once, while the overlay is still being made. Both say and close
    // wait for this promise, so a task that ends very quickly still closes its overlay instead of
    // leaving it on the screen.
    const opened = this.overlays.create({ message: escapedLines(text), cssClass: 'zv-lines' }).then(async (overlay) => {
      await overlay.present();
      return overlay;
    });
    return {
      say: (next) => void opened.then((overlay) => (overlay.message = escapedLines(next))),
      close: async () => {
        await (await opened).dismiss();
      },
    };
  }

  async brief(text: string): Promise<void> {
    // Registers the drawing that the toast names as alert-circle.
    addIcons({ alertCircle });
    // Resolves when the toast is up, not when its 3 seconds are over. The header is looked up
    // before the toast's script is loaded.
    await this.open(toasts, {
      message: escapedLines(text),
      duration: 3000,
      icon: 'alert-circle',
      position: 'top',
      positionAnchor: headerInFront(),
    });
  }

  private async open<Options, Overlay extends { present(): Promise<void> }>(
    controller: () => Promise<Type<{ create(options: Options): Promise<Overlay> }>>,
    options: Options,
  ): Promise<Overlay> {
    // Loading, creating and presenting follow in this order, so callers get an overlay that is
    // already on the screen. If any step fails, the error reaches the caller.
    const overlay = await this.services.get(await controller()).create(options);
    await overlay.present();
    return overlay;
  }
}
