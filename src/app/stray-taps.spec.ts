// @vitest-environment jsdom
import { expect, it } from 'vitest';
import { dropStrayTaps } from './stray-taps';

it('drops the second tap of a double tap on what the first one has opened, and no other', () => {
  document.body.innerHTML = '<button id="submit"><b>Sub</b><i>mit</i></button><button id="below">Edit</button>';
  dropStrayTaps(document);
  const heard: string[] = [];
  for (const button of document.querySelectorAll('button')) {
    button.addEventListener('click', () => heard.push(button.id));
  }
  const tap = (selector: string, detail: number, clientX = 100) =>
    document.querySelector(selector)?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail, clientX }));

  tap('b', 1);
  // `b` and `i` lie in the same button, so `closest()` finds one control for both and the second
  // tap counts.
  tap('i', 2);
  expect(heard).toEqual(['submit', 'submit']);
  // Same point, another control and a detail above 1: dropped. The remembered tap stays the one on
  // `#submit`.
  tap('#below', 3);
  expect(heard).toHaveLength(2);
  // A quick hand on the next button, and the same place a moment later.
  tap('#below', 2, 160);
  // A detail of 1 begins a new click, so the short distance no longer matters.
  tap('#submit', 1);
  tap('#below', 1);
  expect(heard).toEqual(['submit', 'submit', 'below', 'submit', 'below']);
});
