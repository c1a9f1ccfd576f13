// How long unit tests wait; vitest reads it before each of them.
import { vi } from 'vitest';

/** What a test waits for may take a while on a machine that does much else. */
const PATIENCE = 30_000;

const { waitFor } = vi;
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === 'number' ? options : { timeout: PATIENCE, ...options });
