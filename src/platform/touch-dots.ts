/*
 * Listens for presses on the whole document while switched on, and draws for each a ring that is
 * removed when its animation ends.
 */
import type { TouchIndicators } from './touch-indicators';

/** A fading ring wherever a finger or the mouse presses. */
export class TouchDots implements TouchIndicators {
  /**
   * An arrow function in a field, so that removing the listener finds the same function.
   */
  private readonly draw = (event: PointerEvent) => {
    const dot = document.createElement('div');
    dot.style.cssText = `position:fixed;left:${event.clientX - 24}px;top:${event.clientY - 24}px;width:48px;height:48px;
      border-radius:50%;border:3px solid #fff;background:#2b69ca99;box-shadow:0 0 0 1px #0e1b2a;
      pointer-events:none;z-index:100000`;
    document.body.append(dot);
    dot.animate({ opacity: [1, 0], transform: ['scale(0.7)', 'scale(1.2)'] }, 600).onfinish = () => dot.remove();
  };

  show(on: boolean): void {
    document.removeEventListener('pointerdown', this.draw, true);
    // Capturing, so a press is seen even where an element stops the event.
    if (on) document.addEventListener('pointerdown', this.draw, true);
  }
}
