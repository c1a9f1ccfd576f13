import type { DeviceKind } from '../device-kind';
import type { KeyValueStore } from '../key-value-store';
import { BrowserTable } from './browser-table';
import { QueuedStore } from './queued-store';
import type { TextTable } from './text-table';

const SECRET_KEYS = ['auth_tokens'];

export function createKeyValueStore(device: DeviceKind): KeyValueStore {
  const store = new QueuedStore(device.onDevice ? phoneTable : async () => new BrowserTable());
  // Opening takes a while, so it begins now. The first read reports a failure.
  store.ready().catch(() => undefined);
  return store;
}

async function phoneTable(): Promise<TextTable> {
  const [{ SqliteTable }, { GuardedTable }, { SecureStorage, KeychainAccess }] = await Promise.all([
    import('./sqlite-table'),
    import('./guarded-table'),
    import('@aparajita/capacitor-secure-storage'),
  ]);
  // Instruments go on measuring for a locked phone, and their readings reach the cloud with these tokens.
  await SecureStorage.setDefaultKeychainAccess(KeychainAccess.afterFirstUnlockThisDeviceOnly);
  return new GuardedTable(new SqliteTable(), SecureStorage, SECRET_KEYS);
}
