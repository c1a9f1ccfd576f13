import { afterEach, describe, expect, it, vi } from 'vitest';
import { breathe } from '../../platform/breathe';
import { MemoryStore } from '../../platform/storage/memory-store';
import { globalVarsForTests } from './for-tests';

afterEach(() => vi.restoreAllMocks());

/** Keeps every text that lay under "project_list", and makes each record cost more than a slice of time. */
function slowApp() {
  const written: string[] = [];
  const texts = new (class extends Map<string, string> {
    override set(key: string, text: string) {
      if (key === 'project_list') written.push(text);
      return super.set(key, text);
    }
  })();
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => (now += 100));
  const { globals, paused } = globalVarsForTests({ store: new MemoryStore(texts) });
  globals.recordKeeper.release();
  globals.projects = { a: { tests: [{ id: 1 }] }, b: { tests: [] }, c: {} };
  return { globals, paused, texts, written };
}

describe('a store that takes more than one slice of time', () => {
  it('lets others work meanwhile, and never writes half of what they changed', async () => {
    const { globals, written } = slowApp();
    const first = globals.storeProjectStructure();
    await breathe();
    expect(written).toEqual([]);
    globals.projects['b'].tests = globals.projects['a'].tests;
    globals.projects['a'].tests = [];
    await Promise.all([first, globals.storeProjectStructure()]);
    expect(written).toEqual(['{"a":{"tests":[]},"b":{"tests":[{"id":1}]},"c":{}}']);
  });

  it('writes what a project says and which tests it has as they were at one moment', async () => {
    const { globals, written } = slowApp();
    const job = (globals.projects['job'] = { name: 'old', tests: [{ id: 1 }, { id: 2 }] });
    globals.projects = { job };
    const stored = globals.storeProjectStructure();
    await breathe();
    job.name = 'new';
    job.tests.pop();
    expect(await stored).toBe(true);
    expect(JSON.parse(written[0])).toEqual({ job: { name: 'old', tests: [{ id: 1 }, { id: 2 }] } });
  });

  it('is done at once when the app is paused', async () => {
    const { globals, paused, texts } = slowApp();
    paused.next();
    globals.projects = {};
    await vi.waitFor(() =>
      expect(Object.keys(JSON.parse(texts.get('project_list') ?? '{}') as object)).toHaveLength(3),
    );
  });
});

it('never says that sites are stored when their write has failed', async () => {
  const texts = new Map<string, string>();
  const store = new (class extends MemoryStore {
    private fails = 1;
    override set(key: string, value: unknown): Promise<void> {
      if (key === 'site_list_secure' && this.fails-- > 0) return Promise.reject(new Error('No space left'));
      return super.set(key, value);
    }
  })(texts);
  const { globals } = globalVarsForTests({ store });
  globals.recordKeeper.release();
  globals.sites = { a: { site_name: 'Mill Street' } };
  const stores = [globals.recordKeeper.store(), globals.recordKeeper.store()];
  expect(await Promise.all(stores)).toEqual([false, true]);
  expect(await globals.lookingglass(await store.get('site_list_secure'))).toEqual(globals.sites);
});
