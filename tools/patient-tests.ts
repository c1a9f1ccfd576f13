// How long unit tests wait, and where they log; vitest reads it before each of their files.
import { Console } from 'node:console';
import { afterAll, vi } from 'vitest';

/** What a test waits for may take a while on a machine that does much else. */
const PATIENCE = 30_000;

const { waitFor } = vi;
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === 'number' ? options : { timeout: PATIENCE, ...options });

// Work that goes on behind the last test may still log. Vitest's own console would lose its connection meanwhile, which
// fails the whole run.
afterAll(() => void (globalThis.console = new Console(process.stdout, process.stderr)));
