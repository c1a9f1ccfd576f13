/**
 * Shows one picture in a modal dialog made by hand, with a bar for closing and sharing. The
 * constructor builds everything but leaves the page untouched; `open` puts the dialog into the
 * page and starts listening for Ionic's back button. Cross, Escape and back button all end in the
 * dialog's own 'close' event, and the clean-up hangs on that alone.
 */
interface BackButtonEvent extends Event {
  detail: { register(priority: number, handler: () => void): void };
}

/** Before pages and overlays: the viewer lies on top of all. */
const FIRST = 200;

/**
 * Paths in a box of 24 by 24; the keys also serve as the buttons' labels for screen readers.
 */
const SIGNS = {
  Close: 'M6 6l12 12M18 6 6 18',
  Share: 'M12 15V3M8 7l4-4 4 4M6 11H5v10h14V11h-1',
};

/** A picture on black over the whole screen, closed by its cross, Escape or the device's back button. */
export class PictureViewer {
  private readonly dialog = document.createElement('dialog');
  /**
   * A field and not a method, so that the very same function is added and later removed.
   */
  private readonly goBack = (event: Event) =>
    (event as BackButtonEvent).detail.register(FIRST, () => this.dialog.close());

  /**
   * `share` gets a function that closes the viewer, for a modal dialog hides whatever the page
   * shows beneath it.
   */
  constructor(address: string, title: string, share: (close: () => void) => Promise<void>) {
    const { dialog } = this;
    dialog.setAttribute('aria-label', title);
    dialog.style.cssText = `position:fixed;inset:0;width:100%;height:100%;max-width:none;max-height:none;margin:0;padding:
      var(--ion-safe-area-top,0) 0 var(--ion-safe-area-bottom,0);border:0;background:#000;color:#fff;box-sizing:border-box`;
    const bar = document.createElement('div');
    bar.style.cssText = 'display:flex;align-items:center;height:56px;padding:0 6px';
    const name = document.createElement('span');
    name.textContent = title;
    name.style.cssText =
      'flex:1;overflow:hidden;text-overflow:ellipsis;white-space:nowrap;text-align:center;font-size:18px;font-weight:600';
    // A share sheet that was closed again is no failure.
    const shareButton = button('Share', () => void share(() => dialog.close()).catch(() => undefined));
    bar.append(
      button('Close', () => dialog.close()),
      name,
      shareButton,
    );
    const picture = document.createElement('img');
    picture.src = address;
    picture.alt = title;
    // The picture gets the height that the bar's 56px leave, and keeps its proportions.
    picture.style.cssText =
      'display:block;width:100%;height:calc(100% - 56px);object-fit:contain;touch-action:pinch-zoom';
    dialog.append(bar, picture);
    dialog.addEventListener('close', () => {
      document.removeEventListener('ionBackButton', this.goBack);
      dialog.remove();
    });
  }

  open(): void {
    document.addEventListener('ionBackButton', this.goBack);
    // `showModal` throws for a dialog outside the document, so this comes first.
    document.body.append(this.dialog);
    this.dialog.showModal();
  }
}

function button(name: keyof typeof SIGNS, act: () => void): HTMLButtonElement {
  const made = document.createElement('button');
  made.type = 'button';
  made.className = 'zv-bar-button';
  made.setAttribute('aria-label', name);
  // Only the fixed paths above go in as markup; the title is set as plain text.
  made.innerHTML = `<svg width="26" height="26" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="2"
    stroke-linecap="round" stroke-linejoin="round" aria-hidden="true"><path d="${SIGNS[name]}"/></svg>`;
  made.addEventListener('click', act);
  return made;
}
