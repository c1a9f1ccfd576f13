/*
 * Drives the serial link against a fake plugin. Each open puts its callback on a list, and a test
 * plays the phone by calling it: with nothing once the link stands, with a text, or with an error.
 * Calls to the listeners gather in one spy, so their order can be checked too.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { PhoneSerialLink } from './phone-serial-link';

type Tell = (part?: { text: string } | null, error?: Error) => void;

/** What the phone tells of each attempt. */
const attempts = vi.hoisted((): Tell[] => []);
const close = vi.hoisted(() => vi.fn(async () => undefined));
vi.mock('@capacitor/core', () => ({
  registerPlugin: () => ({ open: async (_options: object, tell: Tell) => void attempts.push(tell), close }),
}));

let link: PhoneSerialLink;
const told = vi.fn();
const connect = (name: string) =>
  link.connect(
    'hub',
    () => told(`${name} up`),
    (error) => told(`${name} down`, error?.message),
  );
beforeEach(() => {
  // Emptied in place, since the mocked plugin keeps pushing to this very array.
  attempts.length = 0;
  told.mockClear();
  close.mockClear();
  link = new PhoneSerialLink((work) => work(), { onDevice: true, system: 'android' });
});

it('passes on whole chunks, also of what came before somebody listened', () => {
  connect('hub');
  attempts[0]();
  // Nobody has subscribed yet, so all of it is kept; subscribing passes on "<a/>;" and leaves "<b"
  // for the next text.
  attempts[0]({ text: '<a/>;<b' });
  link.subscribe(';', told);
  attempts[0]({ text: '/>' });
  attempts[0]({ text: ';<c/>;<' });
  expect(told.mock.calls.flat()).toEqual(['hub up', '<a/>;', '<b/>;', '<c/>;']);
});

it('ignores the late reports of an attempt that was given up, also while a newer one is under way', () => {
  connect('first');
  connect('second');
  attempts[1]();
  attempts[0](null, new Error('closed'));
  expect(told.mock.calls).toEqual([['second up']]);
  attempts[1](null, new Error('out of reach'));
  expect(told).toHaveBeenLastCalledWith('second down', 'out of reach');
});

it('ends a link that has not come up yet', async () => {
  connect('hub');
  await link.disconnect();
  // Disconnecting has already reported the end, without an error, so this report finds no link and
  // is dropped.
  attempts[0](null, new Error('closed'));
  expect(close).toHaveBeenCalled();
  expect(told.mock.calls).toEqual([['hub down', undefined]]);
});
