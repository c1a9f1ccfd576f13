import type { AlertPlace, Busy } from '../../../providers/dialogs/dialogs';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { createEngine } from '../../../providers/engine/create-engine';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { Navigation, type PageParams } from '../../../providers/navigation/navigation';
import type { PageName } from '../../../providers/navigation/page-names';
import { Subject } from 'rxjs';
import { MeasuringActions } from './actions';
import type { EntryPrompt } from '../../../providers/engine/sides/charge-side';

/** Answers every question with what it has been given. */
export class SayingDialogs extends Dialogs {
  readonly said: string[] = [];
  offered: readonly string[] = [];
  answer: string | null = null;

  async tell(title: string, text: string): Promise<void> {
    this.said.push(`${title}: ${text}`);
  }
  async ask<B extends string>(
    title: string,
    text: string,
    buttons: readonly B[],
    _place?: AlertPlace,
  ): Promise<B | null> {
    // Recorded in the same form as `tell`, then answered through `choose`, so `answer` serves both
    // kinds of dialog.
    this.said.push(`${title}: ${text}`);
    return this.choose(title, buttons);
  }
  async choose<B extends string>(_title: string, buttons: readonly B[]): Promise<B | null> {
    this.offered = buttons;
    // An `answer` that is not among the buttons gives null, as does the initial null. `offered`
    // keeps the buttons of the latest dialog only.
    return buttons.find((button) => button === this.answer) ?? null;
  }
  async askText(): Promise<null> {
    return null;
  }
  busy(): Busy {
    return { say: () => undefined, close: async () => undefined };
  }
  async brief(): Promise<void> {}
}

/** Remembers what was opened; modals close with `result`. */
export class OpenedPages extends Navigation {
  readonly opened: { page: PageName; params?: PageParams }[] = [];
  result: unknown;
  tab?: string;
  readonly appRootChanged = new Subject<PageName>();

  async push(page: PageName, params?: PageParams): Promise<void> {
    this.opened.push({ page, params });
  }
  async modal<T>(page: PageName, params?: PageParams): Promise<T | undefined> {
    this.opened.push({ page, params });
    // The cast is unchecked: the test has to set a `result` of the type that the caller expects.
    return this.result as T | undefined;
  }
  async selectTab(tab: string): Promise<void> {
    this.tab = tab;
  }
  async pop(): Promise<boolean> {
    return false;
  }
  async setRoot(): Promise<void> {}
  async setAppRoot(): Promise<void> {}
  async closeModal(): Promise<void> {}
  async closeModals(): Promise<void> {}
  async leave(): Promise<void> {}
  async returnToStart(): Promise<void> {}
}

class TypedNumbers implements EntryPrompt {
  /**
   * Texts by entry name, such as `lbs` and `oz`. Left undefined, it acts like a cancelled prompt,
   * and `ChargeEntries` stores nothing.
   */
  typed?: Record<string, string>;
  async ask(): Promise<Record<string, string> | undefined> {
    return this.typed;
  }
}

/** The screen's operations without the screen. */
class MeasuringOperations extends MeasuringActions {
  /**
   * Does nothing here, whereas the page resets the engine's display and renews the weather.
   */
  functionForDidEnter(): void {}
}

/** The same with a customer's project under way, and what it talks to. */
export function measuringScreen() {
  const { engine, globals: globalVars } = createEngine();
  globalVars.activeProject = 'job';
  // The project refers to its equipment by key, so 'unit' must match the key of the empty record
  // below.
  globalVars.projects['job'] = { equipmentKey: 'unit' };
  globalVars.equipment['unit'] = {};
  const needs = {
    engine,
    globalVars,
    dialogs: new SayingDialogs(),
    navigation: new OpenedPages(),
    prompt: new TypedNumbers(),
  };
  const page = new MeasuringOperations({
    ...needs,
    store: new MemoryStore(),
    browser: { outside: async () => undefined, inside: async () => undefined },
    scanner: { scan: async () => ({ text: '', format: '', cancelled: true }) },
    fp: null,
  });
  return { ...needs, page };
}
