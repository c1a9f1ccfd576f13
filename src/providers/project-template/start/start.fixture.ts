/*
 * Puts together the services of a start around an engine that keeps its data in memory, with
 * silent dialogs and a cloud that only writes down its calls. Templates are read from the real
 * asset folder, so a start meets the same forms as in the app.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { MemoryStore } from '../../../platform/storage/memory-store';
import { createEngine } from '../../engine/create-engine';
import { SilentDialogs } from '../../engine/stand-ins';
import { SettingsProvider } from '../../global-vars/settings-provider';
import { ProjectTemplate } from '../project-template';
import type { StartServices } from './start-services';

/** What projects are started with, on a phone that may know where it is. What was asked of the cloud stands in `asked`. */
export function startForTests(
  place?: { latitude: number; longitude: number },
  others: Parameters<typeof createEngine>[0] = {},
) {
  // The engine and the services share one store, so a test can read back what a start has kept.
  const { store = new MemoryStore() } = others;
  const { engine, globals: vars } = createEngine({ ...others, store });
  const dialogs = new SilentDialogs();
  const asked: unknown[][] = [];
  const load = async (file: string): Promise<unknown> =>
    JSON.parse(await readFile(join(import.meta.dirname, '../../../assets/project_templates', file), 'utf8'));
  const services = {
    vars,
    engine,
    store,
    dialogs,
    template: new ProjectTemplate({ vars, engine, dialogs, load }),
    theme: new SettingsProvider(),
    cloud: {
      // The name of the call comes first, then its arguments: openProject(10) leaves
      // ['openProject', 10].
      openProject: async (...args) => void asked.push(['openProject', ...args]),
      saveCustomerSiteEquipment: async (...args) => void asked.push(['save', ...args]),
    },
    position: async () => place,
  } satisfies StartServices;
  return { ...services, services, asked };
}
