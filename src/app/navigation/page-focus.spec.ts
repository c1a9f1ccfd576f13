// @vitest-environment jsdom
import { expect, it, vi } from 'vitest';
import { PageFocus } from './page-focus';

/**
 * The class and the level 1 heading are what PageFocus searches for. jsdom lays nothing out, so
 * each title has left 0 and counts as in sight.
 */
function addPage(markup: string): HTMLElement {
  const page = document.createElement('div');
  page.className = 'ion-page';
  page.innerHTML = `<ion-title role="heading" aria-level="1">Title</ion-title>${markup}`;
  document.body.append(page);
  return page;
}

it('goes to the title of a page that comes, and back to the row that was tapped', async () => {
  const focus = new PageFocus(document);
  const list = addPage('<button>First</button><button>Second</button>');
  focus.moveTo(list);
  const title = list.querySelector('ion-title');
  await vi.waitFor(() => expect(document.activeElement).toBe(title));

  // As on an iPhone, where a tap moves no focus.
  const [, second] = list.querySelectorAll('button');
  // click() sends a click without moving the focus, so only the click listener can remember this
  // button for the list.
  second.click();
  const form = addPage('<input>');
  focus.moveTo(form);
  await vi.waitFor(() => expect(document.activeElement).toBe(form.querySelector('ion-title')));

  form.remove();
  focus.moveTo(list);
  await vi.waitFor(() => expect(document.activeElement).toBe(second));

  // A view within the page takes its place.
  second.onclick = () => second.remove();
  // PageFocus remembers the button before its own handler removes it. After the delay it is no
  // longer connected, so the list is entered again and its title takes the focus.
  second.click();
  await vi.waitFor(() => expect(document.activeElement).toBe(title));
});

it('leaves an entry alone that is being typed into', () => {
  // Has to come before moveTo, whose work waits on a timer. Otherwise the check would run before
  // anything could have taken the focus away.
  vi.useFakeTimers();
  const focus = new PageFocus(document);
  const page = addPage('<input>');
  const entry = page.querySelector('input')!;
  entry.focus();
  focus.moveTo(page);
  vi.runAllTimers();
  vi.useRealTimers();
  expect(document.activeElement).toBe(entry);
});
