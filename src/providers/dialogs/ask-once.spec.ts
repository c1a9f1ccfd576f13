/*
 * Checks that a question which is open isn't shown again, and that an answer or a failure frees it
 * for the next call.
 */
import { expect, it } from 'vitest';
import { AskOnce } from './ask-once';

it('shows a question once for two quick taps, and again after it was answered', async () => {
  const questions = new AskOnce();
  const answers: ((answer: string) => void)[] = [];
  const tap = () => questions.ask('Logout?', () => new Promise<string>((answer) => answers.push(answer)));

  // Both calls run before any answer, so the second finds the question open and gets null.
  const taps = [tap(), tap()];
  expect(answers).toHaveLength(1);
  answers[0]('Yes');
  expect(await Promise.all(taps)).toEqual(['Yes', null]);

  const later = tap();
  answers[1]('No');
  expect(await later).toBe('No');
});

it('can ask again after a question could not be shown', async () => {
  const questions = new AskOnce();
  await expect(questions.ask('Logout?', () => Promise.reject(new Error('No screen')))).rejects.toThrow('No screen');
  expect(await questions.ask('Logout?', async () => 'Yes')).toBe('Yes');
});
