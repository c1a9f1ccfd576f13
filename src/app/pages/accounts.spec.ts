/*
 * Checks signing in, registering and signing out by calling the page objects directly. Each test
 * compares a log, `went`, with what is expected: dialogs stand there as quoted titles, leaving as
 * 'back', and the stubbed account calls add entries of their own. The order of entries therefore
 * counts as well.
 */
import { expect, it } from 'vitest';
import { AuthProvider } from '../../providers/cloud/auth';
import { Dialogs } from '../../providers/dialogs/dialogs';
import { openPage, standInForBrowser } from './open-page.fixture';

standInForBrowser();

it.each([
  ['ann@example.com', 'secret', ['ann@example.com secret']],
  ['ann@example.com', 'short', ['"Invalid Password"']],
  ['ann@example', 'secret', ['"Invalid Email Address"']],
  ['', 'secret', ['"Invalid Password"']],
])('%s signs in with "%s": %s', async (email, password, expected) => {
  const { page, went } = await openPage('LoginPage', {});
  // Joins the values in the order of the object's keys, so the address has to come before the
  // password.
  page.auth = {
    login: async (typed: { email: string; password: string }) => went.push(Object.values(typed).join(' ')),
  };
  Object.assign(page, { loginEmailAddress: email, loginUserPassword: password });
  await page.login();
  expect(went).toEqual(expected);
});

/**
 * A complete set of valid answers; each case below spoils one point of it, so the dialog can only
 * come from that.
 */
const ANSWERS = {
  regFirstName: 'Ann',
  regLastName: 'Okafor',
  regEmailAddress: 'ann@example.com',
  regUserPassword: 'secret',
  regUserPasswordCon: 'secret',
  regNumTools: '4',
  regNumTechs: '9',
  regToolsReimbursed: 'no',
  regUseVelnor: 'yes',
};

it.each([
  [{}, ['registered']],
  [{ regUserPassword: 'short', regUserPasswordCon: 'short' }, ['"Invalid Password"']],
  [{ regUserPasswordCon: 'secrets' }, ['"Invalid Password"']],
  [{ regFirstName: 'A' }, ['"Invalid Name"']],
  [{ regNumTechs: '' }, ['"Missing Information"']],
])('registers nobody who cannot sign in afterwards: %o', async (answers, expected) => {
  // Reads `went` only when it is called, by which time the next line has assigned it.
  const register = async () => went.push('registered');
  const { page, went } = await openPage('RegisterPage', {}, {}, '', [
    { provide: AuthProvider, useValue: { register } },
  ]);
  Object.assign(page, ANSWERS, answers);
  await page.register();
  expect(went).toEqual(expected);
});

it.each([
  ['Yes', ['"Logout"', 'signed out', 'back']],
  ['No', ['"Logout"']],
])('signs the user out only if he confirms it: %s', async (answer, expected) => {
  const logout = async () => went.push('signed out');
  const { page, went } = await openPage('AboutPage', {}, {}, answer, [{ provide: AuthProvider, useValue: { logout } }]);
  await page.logout();
  expect(went).toEqual(expected);
});

it.each([undefined, 118])('tells before a logout if a typed reading would be lost: %s', async (pressure) => {
  const texts: string[] = [];
  // Resolves to undefined, which confirms nothing, so the same page can be asked to log out a
  // second time.
  const ask = async (_title: string, text: string) => void texts.push(text);
  const { page, engine } = await openPage('AboutPage', {}, {}, '', [{ provide: Dialogs, useValue: { ask } }]);
  const isTold = () => page.logout().then(() => texts.pop()?.includes('are in no saved test yet'));
  engine.data.pressure_evaporator = pressure;
  expect(await isTold()).toBe(pressure !== undefined);
  // The snapshot puts the reading into a saved test, and the warning has to go.
  engine.startSnapshot();
  expect(await isTold()).toBe(false);
});
