// @vitest-environment jsdom
import type { ChangeDetectorRef } from '@angular/core';
import { beforeEach, expect, it, vi } from 'vitest';
import type { PageHooks } from '../../providers/navigation/navigation';
import { AppNavigation, type StackModal } from './app-navigation';
import { OpenPages } from './open-pages';

/** A document of its own for each test, so that no earlier navigation listens in. */
let page: Document;
let pages: OpenPages;
let navigation: AppNavigation;
let root: HTMLIonNavElement;
let heard: string[];
/** The pages that are not refreshed. */
let resting: Set<string>;
/** Whether the screen is so large that a modal leaves room around it. */
let large: EventTarget & { matches: boolean };
/**
 * Holds each modal's options and its dismiss, so that a test can act as Ionic does when the user
 * taps outside.
 */
let modals: (StackModal & { dismiss(result?: unknown, role?: string): Promise<boolean> })[];

/** A stack that behaves as Ionic's does, without its animations; params are the page. */
function stack(): HTMLIonNavElement {
  const element = document.createElement('ion-nav') as HTMLIonNavElement;
  const views: HTMLElement[] = [];
  // Waits one microtask before changing anything, so two calls made together overlap as two quick
  // taps would. The view that was on top hears ionViewDidLeave only if another one has taken its
  // place; removing a view from below the top sends just ionNavDidChange.
  const move = async (change: () => void) => {
    const before = views.at(-1);
    await Promise.resolve();
    change();
    if (before && views.at(-1) !== before) before.dispatchEvent(new Event('ionViewDidLeave'));
    element.dispatchEvent(new Event('ionNavDidChange'));
    return true;
  };
  const add = (name: string, params: PageHooks = {}) => {
    const view = document.createElement(name);
    view.className = 'ion-page';
    // By default a page writes down "+" when shown and "-" when hidden. The params are spread
    // last, so a test's own hook replaces this one, and that event is then missing from heard.
    const hooks: PageHooks = {
      pageShown: () => void heard.push(`+${name}`),
      pageHidden: () => void heard.push(`-${name}`),
      ...params,
    };
    // Only detaching and reattaching are imitated: a page is in resting for as long as its change
    // detector is detached.
    pages.add(view, hooks, {
      detach: () => void resting.add(name),
      reattach: () => void resting.delete(name),
      detectChanges: () => undefined,
    } as ChangeDetectorRef);
    views.push(view);
    element.append(view);
  };
  return Object.assign(element, {
    push: (name: string, params: object) => move(() => add(name, params)),
    setRoot: (name: string, params: object) =>
      move(() => {
        // The old views go before the new one is added, so the stack holds exactly one page
        // afterwards.
        views.splice(0).forEach((view) => view.remove());
        add(name, params);
      }),
    removeIndex: (place: number) => move(() => views.splice(place, 1)[0].remove()),
    getLength: async () => views.length,
    canGoBack: async () => views.length > 1,
    getActive: async () => ({ element: views.at(-1) }),
  }) as unknown as HTMLIonNavElement;
}

/**
 * Imitates Ionic's modal around a stack of its own. The element and its content enter the document
 * only on present, and both dismissal promises are the same one, as there is no animation between
 * them.
 */
async function createModal(modal: StackModal): Promise<HTMLIonModalElement> {
  const element = document.createElement('ion-modal');
  let settle!: (end: { data: unknown }) => void;
  const end = new Promise<{ data: unknown }>((resolve) => (settle = resolve));
  const dismiss = async (data?: unknown, role?: string) => {
    // Every way of closing asks canDismiss first. A refusal leaves the modal in place and its
    // result open. After a first closing, asking again changes nothing, because a promise settles
    // only once.
    const may = await modal.canDismiss(data, role);
    if (may) {
      settle({ data });
      element.replaceChildren();
      element.remove();
    }
    return may;
  };
  modals.push({ ...modal, dismiss });
  const content = stack();
  return Object.assign(element, {
    present: async () => {
      element.append(content);
      page.body.append(element);
      await content.setRoot(modal.page, modal.params);
    },
    dismiss,
    onWillDismiss: () => end,
    onDidDismiss: () => end,
  }) as unknown as HTMLIonModalElement;
}

/**
 * A timer runs after the promise callbacks that are already queued, so work that only chains
 * promises has ended by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
/**
 * Element names are in lower case here, while heard and resting keep the names as they were
 * passed: "loginpage" against "LoginPage".
 */
const names = (nav: HTMLIonNavElement) => [...nav.children].map((page) => page.localName);

beforeEach(async () => {
  [pages, heard, modals, resting] = [new OpenPages(), [], [], new Set()];
  navigation = new AppNavigation(pages, createModal);
  root = stack();
  page = document.implementation.createHTMLDocument();
  // A document made this way has no window, so one is supplied. Whatever the query, matchMedia
  // gives this object, which starts as a small screen.
  large = Object.assign(new EventTarget(), { matches: false });
  Object.defineProperty(page, 'defaultView', { value: { matchMedia: () => large } });
  page.body.append(root);
  await navigation.begin(root, 'LoginPage');
  await settled();
});

/** The tab page, with a stack for each of two tabs. */
async function openTabs(): Promise<Record<'home' | 'results', HTMLIonNavElement>> {
  const tabs = { home: stack(), results: stack() };
  const panels = Object.values(tabs).map((nav) => {
    const panel = document.createElement('div');
    panel.append(nav);
    return panel;
  });
  // Marks exactly one panel as chosen. The page gets this function as a param, through which the
  // navigation can switch tabs.
  const chooseTab = (tab: string) =>
    panels.forEach((panel, i) => panel.toggleAttribute('data-chosen-tab', Object.keys(tabs)[i] === tab));
  chooseTab('home');
  await navigation.setAppRoot('TabsPage', { chooseTab });
  // The last child of the root is the tab page just set; the panels have to stand in it before
  // their stacks get pages.
  root.lastElementChild!.append(...panels);
  await tabs.home.setRoot('VOZPage');
  await tabs.results.setRoot('ProjectsPage');
  await settled();
  // Forgets what was heard during the setup, so that tests see only their own events. The set of
  // resting pages is kept.
  heard.length = 0;
  return tabs;
}

it('opens one page for two quick taps', async () => {
  await Promise.all([navigation.push('RegisterPage'), navigation.push('RegisterPage')]);
  expect(names(root)).toEqual(['loginpage', 'registerpage']);
});

it('goes back one page for two quick taps, and never past the first', async () => {
  await navigation.push('RegisterPage');
  await navigation.push('AboutPage');
  // Both calls start with three pages on the stack, and together they take only "AboutPage" away.
  await Promise.all([navigation.pop(), navigation.pop()]);
  expect(names(root)).toEqual(['loginpage', 'registerpage']);
  expect(await navigation.pop()).toBe(true);
  expect(await navigation.pop()).toBe(false);
});

it('leaves the page that was asked, though another one is opened meanwhile', async () => {
  // Here canLeave answers late and with undefined, which does not count as a refusal. That leaves
  // time to open another page, and the one asked must then be taken from below it.
  await navigation.push('RegisterPage', { canLeave: settled });
  const left = navigation.pop();
  await navigation.push('AboutPage');
  expect(await left).toBe(true);
  expect(names(root)).toEqual(['loginpage', 'aboutpage']);
});

it("keeps a page that refuses to be left from the bar's button, and switches the swipe off", async () => {
  const { home } = await openTabs();
  await navigation.push('AboutPage', { canLeave: () => false });
  await settled();
  const button = document.createElement('ion-back-button');
  home.lastElementChild!.append(button);
  let ionicAnswered = false;
  // Stands for Ionic's own handler on the button. It stays silent only if the navigation stops the
  // click before this listener runs.
  button.addEventListener('click', () => (ionicAnswered = true));
  button.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
  await settled();
  expect(names(home)).toEqual(['vozpage', 'aboutpage']);
  expect(ionicAnswered).toBe(false);
  expect(home.swipeGesture).toBe(false);
});

it('leaves the back gesture to a system that has one, which would go back once more', async () => {
  // The third argument is what differs: even a page that may be left gets no swipe.
  navigation = new AppNavigation(pages, createModal, false);
  await navigation.begin(root, 'LoginPage');
  const { home } = await openTabs();
  await navigation.push('AboutPage');
  await settled();
  expect(home.swipeGesture).toBe(false);
});

it('tells pages when they come into sight and go, with the tabs too', async () => {
  await openTabs();
  await navigation.selectTab('results');
  expect(heard.splice(0)).toEqual(['-VOZPage', '+ProjectsPage']);
  await navigation.push('ProjectPage');
  await settled();
  expect(heard.splice(0)).toEqual(['-ProjectsPage', '+ProjectPage']);
  await navigation.setAppRoot('LoginPage');
  await settled();
  // The tab page and the page seen in it are both told, the outer one first. "VOZPage" and
  // "ProjectsPage" were hidden before and are not told twice.
  expect(heard).toEqual(['-TabsPage', '-ProjectPage', '+LoginPage']);
});

it('lets pages rest that nobody sees: those of other tabs, and those under a modal', async () => {
  await openTabs();
  expect([...resting]).toEqual(['ProjectsPage']);
  await navigation.selectTab('results');
  expect([...resting]).toEqual(['VOZPage']);
  void navigation.modal('NotesPage');
  await settled();
  // The small screen is covered by the modal, so the chosen tab's page rests too. A set keeps the
  // order of insertion, which is why "VOZPage" comes first.
  expect([...resting]).toEqual(['VOZPage', 'ProjectsPage']);
  // The phone is turned, and shows what lies around the modal.
  large.matches = true;
  large.dispatchEvent(new Event('change'));
  await settled();
  // Only the page around the modal is refreshed again; "VOZPage" belongs to a tab that is not
  // chosen and goes on resting.
  expect([...resting]).toEqual(['VOZPage']);
  await navigation.closeModal();
  await settled();
  expect([...resting]).toEqual(['VOZPage']);
});

it('goes on telling and refreshing pages after one of them has failed', async () => {
  const report = vi.spyOn(console, 'error').mockReturnValue();
  const broken = () => {
    throw new Error('broken');
  };
  const { results } = await openTabs();
  // Replaces the hook after the page has been opened, so that it fails only when the tab is
  // chosen.
  pages.in(results.lastElementChild!)!.pageShown = broken;
  await navigation.selectTab('results');
  await navigation.selectTab('home');
  // The failing "+ProjectsPage" is missing, but the events before and after it have all arrived.
  expect(heard.splice(0)).toEqual(['-VOZPage', '-ProjectsPage', '+VOZPage']);
  const result = navigation.modal('NotesPage', { pageHidden: broken });
  await settled();
  await navigation.closeModal('typed');
  expect(await result).toBe('typed');
  await settled();
  expect(heard).toEqual(['+NotesPage']);
  expect([...resting]).toEqual(['ProjectsPage']);
  // One report comes from the tab page's broken hook and one from the modal's, whose result still
  // reached its caller.
  expect(report).toHaveBeenCalledTimes(2);
  report.mockRestore();
});

it('refreshes a page that fails apart from the others, until it recovers', () => {
  const report = vi.spyOn(console, 'error').mockReturnValue();
  const record: { name?: string } = {};
  const attached = new Set<string>();
  const [sound, failing] = ['sound', 'failing'].map((name) => {
    const view = {
      reattach: () => void attached.add(name),
      detach: () => void attached.delete(name),
      // Throws for the failing page as long as the record has no name, as a template would that
      // reads a missing value.
      detectChanges: () => name === 'sound' || record.name!.length,
    };
    view.reattach();
    const element = page.body.appendChild(page.createElement(name));
    pages.add(element, {}, view as unknown as ChangeDetectorRef);
    return element;
  });
  pages.setFailingApart([failing, sound]);
  pages.retry();
  // The failing page stays detached, so it cannot stop the refreshing of the sound one, although
  // it was listed first.
  expect([...attached]).toEqual(['sound']);
  record.name = 'Mill Street';
  pages.retry();
  expect([...attached]).toEqual(['sound', 'failing']);
  // The failure is reported a single time, however often the page was tried.
  expect(report).toHaveBeenCalledTimes(1);
  report.mockRestore();
});

it('lets a page work on its own stack while another tab is chosen', async () => {
  const { home, results } = await openTabs();
  await navigation.on(results).push('ProjectPage');
  await settled();
  expect(names(results)).toEqual(['projectspage', 'projectpage']);
  expect(names(home)).toEqual(['vozpage']);
  // Both pages lie in a tab that is out of sight, so neither is told of being shown or hidden.
  expect(heard).toEqual([]);
});

it('gives what a modal is closed with, and asks its page before a tap outside closes it', async () => {
  let leave = false;
  const result = navigation.modal('NotesPage', { canLeave: () => leave });
  await settled();
  // The page refuses, so the tap outside closes nothing and the result stays open.
  expect(await modals[0].dismiss(undefined, 'backdrop')).toBe(false);
  leave = true;
  await navigation.closeModal({ note: 'done' });
  expect(await result).toEqual({ note: 'done' });
  await navigation.push('RegisterPage');
  // With the modal gone, a push goes to the root's stack again.
  expect(names(root)).toEqual(['loginpage', 'registerpage']);
  // A second tap, while the modal's content is already gone.
  expect(await modals[0].dismiss(undefined, 'backdrop')).toBe(true);
});

it('closes no other modal for a page that was closed before it answered', async () => {
  void navigation.modal('NotesPage');
  await settled();
  // Binds the navigation to the first modal's stack, as a page would that answers only after its
  // modal has gone.
  const late = navigation.on(page.querySelector<HTMLIonNavElement>('ion-modal ion-nav')!);
  await navigation.closeModal();
  void navigation.modal('AboutPage');
  await settled();
  await late.closeModal();
  // The late call must find its own modal closed and leave the one now open alone.
  expect(page.querySelectorAll('ion-modal aboutpage')).toHaveLength(1);
});
