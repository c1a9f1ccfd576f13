/*
 * Checks the handlers of two footers by calling them directly on instances made without a
 * template. What the outputs emit is collected in an array, so a wrong order or an extra event
 * fails the test.
 */
import '@angular/compiler';
import { DestroyRef, Injector, runInInjectionContext } from '@angular/core';
import { NEVER } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { KEYBOARD } from '../platform/tokens';
import { SubmitFooter } from './frame/submit-footer';
import { ScreenFooter } from './measuring/screen-footer';

afterEach(() => void vi.unstubAllGlobals());

/** A component without its screen, whose protected members a template would call. */
function make<T>(Component: new () => object): T {
  const providers = [
    { provide: DestroyRef, useValue: { onDestroy: () => () => undefined } },
    { provide: KEYBOARD, useValue: { shown: NEVER } },
  ];
  return runInInjectionContext(Injector.create({ providers }), () => new Component()) as T;
}

it('"Submit" first ends the entry that is being typed, which saves it', () => {
  const order: string[] = [];
  class Field {
    matches = () => true;
    blur = () => order.push('saved');
  }
  vi.stubGlobal('HTMLElement', Field);
  // The focused element is an instance of the stubbed HTMLElement, so an instanceof check holds
  // without a DOM.
  vi.stubGlobal('document', { activeElement: new Field() });
  const footer = make<{ submitted: SubmitFooter['submitted']; tap(): void }>(SubmitFooter);
  footer.submitted.subscribe(() => order.push('submitted'));
  footer.tap();
  expect(order).toEqual(['saved', 'submitted']);
});

// The numbers are the distance moved from the starting point, with y growing downwards, so -90 is
// up. A shift of 3 by 2 still counts as a tap.
it.each([
  ['a tap', 3, 2, ['tapped']],
  ['a swipe to the left', -90, 20, ['left']],
  ['a swipe to the right', 90, -20, ['right']],
  ['a swipe up', 20, -90, ['up']],
  ['a swipe down', 20, 90, []],
])('%s on a button of the measuring screen is that, and nothing else', (_, x, y, expected) => {
  const heard: string[] = [];
  type Point = { clientX: number; clientY: number };
  type Bar = Pick<ScreenFooter, 'actionsTapped' | 'swiped'> &
    Record<'begin' | 'end', (at: Point) => void> & { tap(output: object): void };
  const bar = make<Bar>(ScreenFooter);
  bar.swiped.subscribe((way) => heard.push(way));
  bar.actionsTapped.subscribe(() => heard.push('tapped'));
  bar.begin({ clientX: 200, clientY: 800 });
  bar.end({ clientX: 200 + x, clientY: 800 + y });
  // The tap follows every gesture, so the swipe cases also show that it is then ignored.
  bar.tap(bar.actionsTapped);
  expect(heard).toEqual(expected);
});
