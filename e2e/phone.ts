/*
 * Plays the native side of an Android phone for an app that runs in a browser page. On loading,
 * the module gathers the plugin methods from the Android sources of the installed packages.
 * `connect` puts that list and Capacitor's own bridge into the pages; a call from the app then
 * reaches `take`, which looks up an answer and returns it through `reply`. Files, database and
 * secrets live in the Node process, so they outlast the page that `restart` throws away. `connect`
 * must run before the app is loaded, because init scripts affect only later loads.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import type { BrowserContext, Page } from '@playwright/test';

/**
 * The part of sql.js that is used here. `exec` gives one result for each statement that returns
 * rows, and none for a statement that finds nothing.
 */
interface Database {
  run(statement: string, values?: unknown[]): void;
  exec(statement: string, values?: unknown[]): { columns: string[]; values: unknown[][] }[];
}
/**
 * One message from the bridge. `callbackId` must go back unchanged, as the bridge finds the
 * waiting caller by it. `page` is not in the message: it is added on arrival, so that the reply
 * goes to the page that asked.
 */
interface Call {
  page: Page;
  callbackId: string;
  pluginId: string;
  methodName: string;
  options: Options;
}
/**
 * A value of type `never` fits every other type, so the answers can take options apart and pass
 * them on without casts.
 */
type Options = Record<string, never>;
type Answer = (options: Options, page: Page) => unknown;

const packages = join(import.meta.dirname, '../node_modules');
const framework = join(packages, '@capacitor/android/capacitor/src/main');
const { dependencies } = JSON.parse(readFileSync(join(packages, '../package.json'), 'utf8')) as {
  dependencies: object;
};
/**
 * An ES module has no `require` of its own, so one is created to load this package.
 */
const startSqlite = createRequire(import.meta.url)('sql.js') as () => Promise<{ Database: new () => Database }>;

/** The plugins with their methods, as their own sources declare them. */
function plugins(): { name: string; methods: { name: string; rtype?: string }[] }[] {
  const folders = [
    framework,
    join(packages, '../android/app/src/main'),
    ...Object.keys(dependencies).map((name) => join(packages, name, 'android/src/main')),
  ];
  // Packages without an Android part have no such folder and drop out here.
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

const PLUGINS = JSON.stringify(plugins());
const BRIDGE = readFileSync(join(framework, 'assets/native-bridge.js'), 'utf8');
const PICTURE = readFileSync(join(packages, '../src/images/unit 1.jpg'));

/** An Android phone: the app talks to it through the framework's own bridge, and finds its records after a restart. */
export class Phone {
  /** By "Plugin.method". A call that is not listed succeeds with nothing. */
  readonly answers: Record<string, Answer> = {};
  /** By their addresses, such as "file:///DATA/1.jpg". */
  readonly files = new Map<string, Buffer>();
  /**
   * By "Plugin.event". One listener is kept for an event, and a later registration takes its
   * place.
   */
  private readonly listeners = new Map<string, Call>();
  /**
   * Events that came before their listener, by the same names. Only the latest of a name is kept.
   */
  private readonly waiting = new Map<string, unknown>();

  constructor(private readonly context: BrowserContext) {}

  /** Where the phone is, and whether it has a network, is what the browser is told. */
  async connect(): Promise<void> {
    const { files } = this;
    const { Database } = await startSqlite();
    // Database and secrets are held by the answers below, not by a page. They stay as pages come
    // and go, and another `connect` begins with empty ones.
    const database = new Database();
    const secrets = new Map<string, unknown>();
    const uri = ({ path, directory }: Options) => (directory ? `file:///${directory}/${path}` : path);
    const read = (file: Options) => {
      const content = files.get(uri(file));
      if (!content) throw new Error(`File does not exist: ${uri(file)}`);
      return content;
    };
    const network = async (page: Page) => {
      const connected = await page.evaluate(() => navigator.onLine);
      return { connected, connectionType: connected ? 'wifi' : 'none' };
    };
    const position: Answer = (_options, page) =>
      page.evaluate(
        () =>
          new Promise((found, failed) => {
            // The browser's position error is not an `Error`, so its message is wrapped in one to
            // reach the app as a failed call.
            const fail = ({ message }: GeolocationPositionError) => failed(new Error(message));
            // The position keeps its fields in getters, which would be lost on the way out of the
            // page; `toJSON` gives a plain object.
            navigator.geolocation.getCurrentPosition((it) => found(it.toJSON()), fail);
          }),
      );
    Object.assign(this.answers, {
      'CapacitorSQLite.execute': ({ statements }) => database.run(statements),
      'CapacitorSQLite.executeSet': ({ set }) =>
        (set as { statement: string; values: unknown[] }[]).forEach((it) => database.run(it.statement, it.values)),
      'CapacitorSQLite.query': ({ statement, values }) => {
        // Without rows `found` is undefined and the app gets an empty list. Otherwise cells are
        // paired with their columns: columns id and name with the row [1, 'x'] give { id: 1, name:
        // 'x' }.
        const [found] = database.exec(statement, values);
        const rows = found?.values.map((row) => Object.fromEntries(row.map((cell, i) => [found.columns[i], cell])));
        return { values: rows ?? [] };
      },
      'SecureStorage.internalSetItem': ({ prefixedKey, data }) => void secrets.set(prefixedKey, data),
      'SecureStorage.internalGetItem': ({ prefixedKey }) => ({ data: secrets.get(prefixedKey) ?? null }),
      'SecureStorage.internalRemoveItem': ({ prefixedKey }) => ({ success: secrets.delete(prefixedKey) }),
      'Filesystem.writeFile': (file) => void files.set(uri(file), Buffer.from(file['data'], 'base64')),
      'Filesystem.appendFile': (file) =>
        void files.set(uri(file), Buffer.concat([read(file), Buffer.from(file['data'], 'base64')])),
      'Filesystem.readFile': (file) => ({ data: read(file).toString(file['encoding'] ? 'utf8' : 'base64') }),
      'Filesystem.getUri': (file) => ({ uri: uri(file) }),
      'Filesystem.stat': (file) => ({ size: read(file).length }),
      'Filesystem.deleteFile': (file) => void (read(file), files.delete(uri(file))),
      'Filesystem.copy': ({ from, directory, to, toDirectory }) =>
        void files.set(uri({ path: to, directory: toDirectory }), read({ path: from, directory })),
      'Camera.getPhoto': () => ({ path: this.picture() }),
      'Geolocation.checkPermissions': () => ({ location: 'granted', coarseLocation: 'granted' }),
      'Geolocation.getCurrentPosition': position,
      'Geolocation.watchPosition': position,
      'Network.getStatus': (_options, page) => network(page),
      'Network.change': async (_options, page) => this.emit('Network.networkStatusChange', await network(page)),
      'CapacitorHttp.request': async ({ url, method, headers, data }, page) => {
        // The request below is sent from Node, which does not notice that the browser is offline,
        // so the page is asked first.
        if (!(await network(page)).connected) throw new Error('No network');
        const reply = await fetch(url, { method, headers, body: data && JSON.stringify(data) });
        return { status: reply.status, data: await reply.text() };
      },
    } satisfies Record<string, Answer>);
    await this.context.route('**/_capacitor_file_/**', (route) => {
      const [, path] = decodeURIComponent(route.request().url()).split('_capacitor_file_');
      const body = files.get(`file://${path}`);
      return route.fulfill(body ? { body } : { status: 404 });
    });
    await this.context.exposeBinding('callPhone', ({ page }, call: string) =>
      this.take({ ...(JSON.parse(call) as Call), page }),
    );
    // The bridge comes last, since it must find `androidBridge` and the `Capacitor` object in
    // place when it runs. The network events carry no callback: they only trigger the
    // "Network.change" answer, which tells the app's listener.
    await this.context.addInitScript(`
      window.androidBridge = { postMessage: (call) => window.callPhone(call) };
      for (const event of ['online', 'offline'])
        addEventListener(event, () => window.callPhone('{ "pluginId": "Network", "methodName": "change" }'));
      // The system takes the addresses of other apps.
      navigation.addEventListener('navigate', (event) => {
        if (!event.destination.url.startsWith('http')) event.preventDefault();
      });
      window.Capacitor = { PluginHeaders: ${PLUGINS} };
      ${BRIDGE}`);
  }

  /** The page that was opened last. */
  private get page(): Page {
    return this.context.pages().at(-1)!;
  }

  /** Where the camera, or the library, leaves a new photo for the app. */
  picture(content = PICTURE): string {
    const path = `file:///cache/${this.files.size}.jpg`;
    this.files.set(path, content);
    return path;
  }

  /** From now on the phone denies this to the app. */
  refuse(call: string, message: string, code?: string): void {
    // The rejection is created when the call comes, not here, so no rejected promise lies about
    // unhandled.
    this.answers[call] = () => Promise.reject(Object.assign(new Error(message), { code }));
  }

  /** Resolves once the app has made this call, which gets its answer only when `goOn` is called. */
  asked(call: string): Promise<{ options: Options; goOn: () => void }> {
    // The answer in force now is remembered, so a refusal or a picture meant for this call has to
    // be set before `asked`.
    const answer = this.answers[call];
    return new Promise((tell) => {
      this.answers[call] = async (options, page) => {
        // Put back before the wait, so that only this one call is held and further ones are
        // answered as usual.
        this.answers[call] = answer;
        await new Promise<void>((goOn) => tell({ options, goOn }));
        return answer?.(options, page);
      };
    });
  }

  /** Switches the phone's Bluetooth. Off, it breaks every link. */
  async setBluetooth(on: boolean): Promise<void> {
    await this.page.evaluate((enabled) => void (window.instruments!.world.enabled = enabled), on);
  }

  /** An event of a plugin, such as "App.appUrlOpen". It waits for its listener. */
  async emit(event: string, data: unknown): Promise<void> {
    // `save` tells the bridge to keep the callback after this reply; without it the listener would
    // hear a single event.
    const listener = this.listeners.get(event);
    if (listener) await this.reply(listener, { save: true, success: true, data });
    else this.waiting.set(event, data);
  }

  goBack(): Promise<void> {
    return this.page.evaluate(() => void document.dispatchEvent(new Event('backbutton')));
  }

  /** Ends the app as the system does, and starts it anew, perhaps with events that only the new one may hear of. */
  async restart(events: Record<string, unknown> = {}): Promise<void> {
    // The address is read before the blank page replaces it. The old page must be gone before its
    // listeners are cleared, and the events must be waiting before the app loads, because they are
    // handed over when it registers for them.
    const address = this.page.url();
    await this.page.goto('about:blank');
    this.listeners.clear();
    for (const [event, data] of Object.entries(events)) this.waiting.set(event, data);
    await this.page.goto(address);
  }

  private async take(call: Call): Promise<void> {
    const { pluginId, methodName, options, page } = call;
    if (methodName === 'addListener') {
      const event = `${pluginId}.${String(options['eventName'])}`;
      // A registration gets no reply of its own, since its callback is reserved for events. One
      // that came early is delivered at once and then forgotten, so it is not repeated to a later
      // listener.
      this.listeners.set(event, call);
      if (this.waiting.has(event)) await this.emit(event, this.waiting.get(event));
      this.waiting.delete(event);
      return;
    }
    try {
      const data = (await this.answers[`${pluginId}.${methodName}`]?.(options, page)) ?? {};
      await this.reply(call, { success: true, data });
    } catch (error) {
      // Whatever an answer throws or rejects with becomes a failed call in the app, not an error
      // of the test.
      const { message, code } = error as { message: string; code?: string };
      await this.reply(call, { success: false, error: { message, code } });
    }
  }

  private async reply({ callbackId, pluginId, methodName, page }: Call, result: object): Promise<void> {
    // Encoded here as the text that the bridge parses, and once more below to make that text a
    // valid string literal within the script.
    const data = JSON.stringify({ callbackId, pluginId, methodName, ...result });
    // The page may have been left meanwhile.
    await page.evaluate(`window.androidBridge.onmessage({ data: ${JSON.stringify(data)} })`).catch(() => undefined);
  }
}
