import type { DeviceKind } from '../device-kind';
import type { KeyValueStore } from '../key-value-store';
import { QueuedStore } from './queued-store';
import type { TextTable } from './text-table';

const SECRET_KEYS = ['auth_tokens'];

export const createKeyValueStore = (device: DeviceKind): KeyValueStore =>
  new QueuedStore(device.onDevice ? phoneTable : browserTable);

/* The plugins load with the first call, not with the app. */

async function browserTable(): Promise<TextTable> {
  const { BrowserTable } = await import('./browser-table');
  return new BrowserTable();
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
