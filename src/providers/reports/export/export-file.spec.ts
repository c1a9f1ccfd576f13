/*
 * Drives `ExportFile` with fake needs that note each call in one list, so that a test can compare
 * what happened and in which order. `exporting` makes a new queue, list and step record for each
 * test, and a test replaces single file operations to make them fail. Between them the tests cover
 * a device, a browser, two exports at once and the failures on the way.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { ExportFile, type ExportNeeds, type ExportedDocument } from './export-file';

afterEach(() => vi.restoreAllMocks());

function exporting(others: Partial<ExportNeeds['files']> = {}, onDevice = true) {
  const done: string[] = [];
  const steps: number[] = [];
  const file = new ExportFile({
    device: { onDevice, system: 'android' },
    lifecycle: { ready: async () => undefined },
    files: {
      exists: async () => false,
      makeFolder: async (_place, path) => void done.push(`folder ${path}`),
      write: async (_place, path, content) => void done.push(`${path}: ${await content.text()}`),
      // Answers with the latest entry of the list, so a read that comes after another export's
      // write shows that other document.
      readDataUrl: async () => done.at(-1) ?? '',
      ...others,
    },
    opener: { open: async (_place, path, type) => void done.push(`open ${path} ${type}`) },
    download: (_content, name) => void done.push(`download ${name}`),
    failed: () => void done.push('told'),
  });
  const made = (text: string) => async (): Promise<ExportedDocument> => ({
    content: new Blob([text]),
    extension: 'pdf',
    downloadName: 'table.pdf',
  });
  return { file, done, steps, made, progress: (step: number) => void steps.push(step) };
}

it('writes the document and shows it', async () => {
  const { file, done, steps, made, progress } = exporting();
  expect(await file.export(made('report'), { progress })).toBe(true);
  expect(done).toEqual(['folder exports', 'exports/export.pdf: report', 'open exports/export.pdf application/pdf']);
  // The fake folder does not exist, so the steps go from ready (5) over missing (7) and made (8)
  // to written (10); 6 belongs to a folder that is found.
  expect(steps).toEqual([5, 7, 8, 10]);
});

it('lets each export read back its own file', async () => {
  const { file, made } = exporting();
  const read: string[] = [];
  const handOn = async () => {
    // The pause leaves the second export time to overtake. If the exports did not wait for each
    // other, both would have written by now and both reads would give "second".
    await new Promise((resolve) => setTimeout(resolve, 5));
    read.push(await file.read());
  };
  await Promise.all(['first', 'second'].map((text) => file.export(made(text), { handOn })));
  expect(read).toEqual(['exports/export.pdf: first', 'exports/export.pdf: second']);
});

it('goes on after a failure', async () => {
  const refused = async () => Promise.reject(new Error('full'));
  const { file, steps, progress, done, made } = exporting({ makeFolder: refused });
  vi.spyOn(console, 'warn').mockReturnValue();
  expect(await file.export(refused)).toBe(false);
  // The first export fails while its document is made, this one at the folder. That it gets to
  // step 5 at all shows that a rejected export does not block the queue.
  expect(await file.export(made('report'), { progress })).toBe(false);
  expect(steps).toEqual([5, 7, 9]);
  expect(done).toEqual(['told', 'told']);
});

it('logs why there is no document, but not the link with which it was to be handed on', async () => {
  const log = vi.spyOn(console, 'warn').mockReturnValue();
  const { file, done, made } = exporting();
  const fails = (reason: string) => async () => Promise.reject(new Error(reason));
  await file.export(fails('no typeface'));
  await file.export(made('report'), { handOn: fails('caller://data?json=Ann') });
  expect(done.filter((step) => step === 'told')).toHaveLength(2);
  const logged = log.mock.calls.map((call) => call.join(' '));
  expect(logged).toEqual([expect.stringContaining('no typeface'), expect.not.stringContaining('Ann')]);
});

it('is a download in a browser', async () => {
  const { file, done, made } = exporting({}, false);
  await file.export(made('report'));
  expect(done).toEqual(['download table.pdf']);
});
