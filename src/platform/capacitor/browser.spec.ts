/*
 * Checks which way out of the app `DeviceBrowser` picks for an address: the browser plugin, the
 * app's own plugin or the web view's `location`. All three are mocked and report to one spy, so a
 * test reads route and address from a single list of calls.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { DeviceBrowser } from './browser';

/**
 * Hoisted along with the mocks, which vitest lifts above the imports.
 */
const opened = vi.hoisted(() => vi.fn());
vi.mock('@capacitor/inappbrowser', () => ({
  InAppBrowser: {
    openInExternalBrowser: async ({ url }: { url: string }) => {
      if (!/^https?:/.test(url)) throw new Error('The URL provided must begin with either http:// or https://.');
      opened('plugin', url);
    },
  },
}));
vi.mock('@capacitor/core', () => ({
  registerPlugin: () => ({ open: async ({ address }: { address: string }) => opened('own plugin', address) }),
}));
vi.stubGlobal('location', { assign: (address: string) => opened('web view', address) });
// A reset drops the throwing implementation of the last test too, not just the recorded calls.
afterEach(() => void opened.mockReset());

/**
 * Not reset between tests: the last one can count from zero because the addresses before it either
 * open or reject to the caller.
 */
const cannotOpen = vi.fn();
const browser = (system: 'android' | 'ios') => new DeviceBrowser({ onDevice: true, system }, cannotOpen);

/**
 * 19 characters and 600,000 more make 600,019, over Android's limit of 500,000.
 */
const LONG = `tolvane://data?pdf=${'A'.repeat(600_000)}`;

it.each([
  { address: 'https://example.com/a', system: 'ios', by: 'plugin' },
  { address: 'tolvane://data?source=zv&json=e30,', system: 'ios', by: 'web view' },
  { address: 'testot420://start?bundleid=zv', system: 'android', by: 'web view' },
  { address: LONG, system: 'ios', by: 'web view' },
  { address: 'tol_vane://data?source=zv', system: 'android', by: 'own plugin' },
  { address: 'mailto:?body=https://example.com', system: 'android', by: 'own plugin' },
  { address: 'mailto:?body=https://example.com', system: 'ios', by: 'web view' },
] as const)('hands an address to the part that opens it: $by, $system', async ({ address, system, by }) => {
  await browser(system).outside(address);
  expect(opened.mock.calls).toEqual([[by, address]]);
});

// The first has no scheme before its slash, so `new URL` throws without a base. The second is
// trimmed and lowercased by `URL`, and so is still found as `javascript:`.
it.each([
  { what: 'would lead to a page of the app', address: 'results/tol_vane://data' },
  { what: 'would run in the app', address: ' JavaScript:alert(1)' },
  { what: 'Android can’t hand over', address: LONG },
])('leaves out an address that $what', async ({ address }) => {
  await expect(browser('android').outside(address)).rejects.toThrow();
  expect(opened).not.toHaveBeenCalled();
});

it('tells the user if no app takes a mail or a page, but only the caller if a partner’s app is missing', async () => {
  opened.mockImplementation(() => {
    throw new Error('No app opens this address');
  });
  for (const address of ['https://example.com', 'mailto:a@example.com']) await browser('android').outside(address);
  expect(cannotOpen).toHaveBeenCalledTimes(2);
  await expect(browser('android').outside('tol_vane://data')).rejects.toThrow();
  expect(cannotOpen).toHaveBeenCalledTimes(2);
});
