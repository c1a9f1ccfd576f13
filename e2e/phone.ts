import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import type { Page } from '@playwright/test';

interface Database {
  run(statement: string, values?: unknown[]): void;
  exec(statement: string, values?: unknown[]): { columns: string[]; values: unknown[][] }[];
}
interface Call {
  callbackId: string;
  pluginId: string;
  methodName: string;
  options: Record<string, never>;
}
type Answer = (options: Record<string, never>) => unknown;

const packages = join(import.meta.dirname, '../node_modules');
const framework = join(packages, '@capacitor/android/capacitor/src/main');
const { dependencies } = JSON.parse(readFileSync(join(packages, '../package.json'), 'utf8')) as {
  dependencies: object;
};
const startSqlite = createRequire(import.meta.url)('sql.js') as () => Promise<{ Database: new () => Database }>;

/** The plugins with their methods, as their own sources declare them. */
function plugins(): { name: string; methods: { name: string; rtype?: string }[] }[] {
  const folders = [
    framework,
    join(packages, '../android/app/src/main'),
    ...Object.keys(dependencies).map((name) => join(packages, name, 'android/src/main')),
  ];
  const sources = folders.filter(existsSync).flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => /\.(java|kt)$/.test(file))
      .map((file) => readFileSync(join(folder, file), 'utf8')),
  );
  return sources
    .filter((source) => /@CapacitorPlugin[^]*class \w/.test(source))
    .map((source) => ({
      name: (/@CapacitorPlugin\([^@]*?name = "(\w+)"/.exec(source) ?? /class (\w+)/.exec(source))![1],
      methods: [
        ...[...source.matchAll(/@PluginMethod\b(.*)[^]{0,80}?(?:public void|fun) (\w+)\(/g)].map(
          ([, returns, name]) => ({
            name,
            rtype: returns.includes('CALLBACK') ? 'callback' : 'promise',
          }),
        ),
        { name: 'addListener' },
        { name: 'removeListener' },
      ],
    }));
}

/** An Android phone: the app talks to it through the framework's own bridge, and finds its records after a restart. */
export class Phone {
  /** By "Plugin.method". A call that is not listed succeeds with nothing. */
  readonly answers: Record<string, Answer> = {};
  private readonly listeners = new Map<string, Call>();
  private readonly waiting = new Map<string, unknown>();

  constructor(private readonly page: Page) {}

  async connect(): Promise<void> {
    const { Database } = await startSqlite();
    const database = new Database();
    const secrets = new Map<string, unknown>();
    Object.assign(this.answers, {
      'CapacitorSQLite.execute': ({ statements }) => database.run(statements),
      'CapacitorSQLite.executeSet': ({ set }) =>
        (set as { statement: string; values: unknown[] }[]).forEach((it) => database.run(it.statement, it.values)),
      'CapacitorSQLite.query': ({ statement, values }) => {
        const [found] = database.exec(statement, values);
        const rows = found?.values.map((row) => Object.fromEntries(row.map((cell, i) => [found.columns[i], cell])));
        return { values: rows ?? [] };
      },
      'SecureStorage.internalSetItem': ({ prefixedKey, data }) => void secrets.set(prefixedKey, data),
      'SecureStorage.internalGetItem': ({ prefixedKey }) => ({ data: secrets.get(prefixedKey) ?? null }),
      'Network.getStatus': () => ({ connected: true, connectionType: 'wifi' }),
      'CapacitorHttp.request': async ({ url, method, headers, data }) => {
        const reply = await fetch(url, { method, headers, body: data && JSON.stringify(data) });
        return { status: reply.status, data: await reply.text() };
      },
    } satisfies Record<string, Answer>);
    await this.page.exposeFunction('callPhone', (call: string) => this.take(JSON.parse(call) as Call));
    await this.page.addInitScript(`
      window.androidBridge = { postMessage: (call) => window.callPhone(call) };
      window.Capacitor = { PluginHeaders: ${JSON.stringify(plugins())} };
      ${readFileSync(join(framework, 'assets/native-bridge.js'), 'utf8')}`);
  }

  /** An event of a plugin, such as "App.appUrlOpen". It waits for its listener. */
  async emit(event: string, data: unknown): Promise<void> {
    const listener = this.listeners.get(event);
    if (listener) await this.reply(listener, { save: true, success: true, data });
    else this.waiting.set(event, data);
  }

  goBack(): Promise<void> {
    return this.page.evaluate(() => void document.dispatchEvent(new Event('backbutton')));
  }

  /** The system has ended the app, and starts it anew, perhaps with events that only the new one may hear of. */
  async restart(events: Record<string, unknown> = {}): Promise<void> {
    const address = this.page.url();
    await this.page.goto('about:blank');
    this.listeners.clear();
    for (const [event, data] of Object.entries(events)) this.waiting.set(event, data);
    await this.page.goto(address);
  }

  private async take(call: Call): Promise<void> {
    const { pluginId, methodName, options } = call;
    if (methodName === 'addListener') {
      const event = `${pluginId}.${String(options['eventName'])}`;
      this.listeners.set(event, call);
      if (this.waiting.has(event)) await this.emit(event, this.waiting.get(event));
      this.waiting.delete(event);
      return;
    }
    try {
      const data = (await this.answers[`${pluginId}.${methodName}`]?.(options)) ?? {};
      await this.reply(call, { success: true, data });
    } catch (error) {
      await this.reply(call, { success: false, error: { message: (error as Error).message } });
    }
  }

  private async reply({ callbackId, pluginId, methodName }: Call, result: object): Promise<void> {
    const data = JSON.stringify({ callbackId, pluginId, methodName, ...result });
    // The page may have been left meanwhile.
    await this.page
      .evaluate(`window.androidBridge.onmessage({ data: ${JSON.stringify(data)} })`)
      .catch(() => undefined);
  }
}
