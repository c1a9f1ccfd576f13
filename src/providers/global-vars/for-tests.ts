/*
 * Builds a `GlobalVars` whose platform parts live in memory or do nothing, so that a test runs
 * without a device. A part passed in `needs` replaces the default as a whole, and the caller gets
 * back the handles with which it drives and watches the service.
 */
import { EMPTY, Subject } from 'rxjs';
import { OpensslCipher } from '../../platform/openssl-cipher';
import { MemoryStore } from '../../platform/storage/memory-store';
import type { PageName } from '../navigation/page-names';
import { GlobalVars, type GlobalVarsNeeds } from './global-vars';

/** A `GlobalVars` on a quiet device in a browser, with what a test may want to look at. */
export function globalVarsForTests(needs: Partial<GlobalVarsNeeds> = {}) {
  // `next()` on it plays the pausing of the app. It reaches the service only while `needs` brings
  // no `lifecycle` of its own.
  const paused = new Subject<void>();
  const opened: PageName[] = [];
  // Chosen before the service is built, so that the caller can read what the service has stored.
  const store = needs.store ?? new MemoryStore();
  const globals = new GlobalVars({
    settings: {
      cloudURL: 'https://cloud.example',
      lumetraURL: 'https://streams.example',
      zv_client_id: 2,
      zv_client_secret: '',
      zevar_live: { redirect_uri: '', client_id: '', client_secret: '', url: '' },
      sitePassphrase: 'c2FtcGxlLXBhc3NwaHJhc2U=',
    },
    store,
    cipher: new OpensslCipher(),
    device: { onDevice: false, system: 'browser' },
    network: { type: () => 'wifi', changes: EMPTY },
    power: { keepScreenOn: async () => undefined },
    touches: { show: () => undefined },
    browser: { outside: async () => undefined, inside: async () => undefined },
    lifecycle: {
      ready: async () => undefined,
      paused,
      resumed: EMPTY,
      backPressed: EMPTY,
      exit: async () => undefined,
    },
    navigation: {
      push: async () => undefined,
      pop: async () => true,
      setRoot: async () => undefined,
      setAppRoot: async (page) => void opened.push(page),
      // Resolves to undefined, which `showWelcome` takes as closed without a result, so it stores
      // nothing.
      modal: async (page) => void opened.push(page),
      closeModal: async () => undefined,
      closeModals: async () => undefined,
      leave: async () => undefined,
      selectTab: async () => undefined,
      returnToStart: async () => undefined,
      appRootChanged: EMPTY,
    },
    ...needs,
  });
  return { globals, store, paused, opened };
}
