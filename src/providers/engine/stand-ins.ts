/*
 * Lets the engine run without a phone, a screen or a network, by giving it collaborators that do
 * nothing, answer null or fail at once. `plainCollaborators` puts them together, and
 * `plainGlobals` makes the global state on the same store; a caller replaces single parts through
 * `others`.
 */
import { NEVER } from 'rxjs';
import type { AppLifecycle } from '../../platform/app-lifecycle';
import type { KeyValueStore } from '../../platform/key-value-store';
import { MemoryStore } from '../../platform/storage/memory-store';
import { WebError, type WebClient } from '../../platform/web-client';
import { Dialogs, type Busy } from '../dialogs/dialogs';
import { GlobalVars } from '../global-vars/global-vars';
import { Navigation } from '../navigation/navigation';
import type { Collaborators } from './state/collaborators';

const done = async (): Promise<void> => undefined;

/** Nobody answers: every question is dismissed. */
export class SilentDialogs extends Dialogs {
  tell: Dialogs['tell'] = done;
  ask: Dialogs['ask'] = async () => null;
  choose: Dialogs['choose'] = async () => null;
  askText: Dialogs['askText'] = async () => null;
  /**
   * Gives back a working handle, so that code can report progress and close it as usual.
   */
  busy = (): Busy => ({ say: () => undefined, close: done });
  brief: Dialogs['brief'] = done;
}

/** No page ever opens. */
class NoNavigation extends Navigation {
  push = done;
  pop = async (): Promise<boolean> => false;
  setRoot = done;
  setAppRoot = done;
  /**
   * Settles at once, so awaiting code goes on as after a page closed without a result.
   */
  modal = async (): Promise<undefined> => undefined;
  closeModal = done;
  closeModals = done;
  leave = done;
  selectTab = done;
  returnToStart = done;
  /**
   * Neither emits nor completes: a subscriber simply waits.
   */
  appRootChanged = NEVER;
}

const settings = {
  cloudURL: '',
  lumetraURL: '',
  zv_client_id: 0,
  zv_client_secret: '',
  zevar_live: { redirect_uri: '', client_id: '', client_secret: '', url: '' },
  sitePassphrase: '',
  weatherURL: '',
  weatherKey: '',
  mapsURL: '',
  mapsKey: '',
};

const lifecycle: AppLifecycle = { ready: done, paused: NEVER, resumed: NEVER, backPressed: NEVER, exit: done };

/**
 * Rejects instead of hanging, so callers take their path for a failed request.
 */
const offline: WebClient = { send: () => Promise.reject(new WebError(0, '')) };

/** The global state of a new installation whose quick-tests project is active. */
export function plainGlobals(store: KeyValueStore = new MemoryStore()): GlobalVars {
  const globals = new GlobalVars({
    settings,
    store,
    cipher: { encipher: async (text) => text, decipher: async (text) => text },
    device: { onDevice: false, system: 'browser' },
    network: { type: () => 'none', changes: NEVER },
    power: { keepScreenOn: done },
    touches: { show: () => undefined },
    browser: { outside: done, inside: done },
    lifecycle,
    navigation: new NoNavigation(),
  });
  // No records are read here, so readiness is declared by hand before the default project is set.
  globals.recordsReady = true;
  globals.recordKeeper.release();
  globals.setDefaultProject();
  return globals;
}

/** What the engine needs to run in a script: no screen, no network, nobody to ask. */
export function plainCollaborators(others: Partial<Collaborators> = {}): Collaborators {
  // Shared with the globals made below. Whoever passes `globalVars` should pass its store too, or
  // the engine gets a new, empty one beside it.
  const store = others.store ?? new MemoryStore();
  return {
    globalVars: others.globalVars ?? plainGlobals(store),
    store,
    web: offline,
    dialogs: new SilentDialogs(),
    clock: { now: () => Date.now() },
    settings,
    onDevice: false,
    position: () => Promise.reject(new Error('No position')),
    developmentPosition: { latitude: 0, longitude: 0 },
    // A script that needs the table passes its own function in `others`, which is spread last and
    // therefore wins.
    refrigerantData: () => Promise.reject(new Error('No table')),
    ...others,
  };
}
