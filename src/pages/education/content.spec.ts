/*
 * Checks that the content of the Education tab holds together: pictures and PDF files exist on
 * disk, and links lead to a known target. The articles are gathered from the help types, the
 * article modules, the news and the videos, and each runs as a test of its own. The last test
 * fixes how marks in a text are split into parts. File paths are relative, so the tests have to
 * start from the root of the project.
 */
import { existsSync } from 'node:fs';
import { expect, it } from 'vitest';
import settings from '../../settings.sample.json';
import { readSpans, type Article } from '../../components/article/article-text';
import * as capacitors from './articles/capacitor-information';
import * as flameSensing from './articles/flame-sensing';
import * as hardStarts from './articles/hard-starts';
import * as safety from './articles/safety-precautions';
import * as thermocouple from './articles/testing-thermocouple';
import * as voltage from './articles/verification-correct-voltage';
import { helpArticle } from './help/help-articles';
import { NEWS, VIDEOS } from './news/news';
import { EDUCATION_GROUPS, type EducationActions } from './tab/groups';

const HELP = ['nist', 'faq', 'processes', 'leakage', 'importance', 'stages', 'performing'];
/**
 * Every export of the listed article modules counts as an article, so a helper exported from one
 * of them would end up in the test too.
 */
const ARTICLES: Article[] = [
  ...HELP.map((type) => helpArticle(type)!),
  ...[capacitors, flameSensing, hardStarts, safety, thermocouple, voltage].flatMap((file) => Object.values(file)),
  ...Object.values(NEWS),
  VIDEOS,
];
/** What stands behind a link that is no page of the settings. */
const OWN_LINKS = ['manual', 'formulas', 'training', ...HELP];

it.each(ARTICLES)('"$title" names pictures and links that exist', ({ blocks }) => {
  // As JSON, pictures are found however deep they sit in a block. The pattern below relies on the
  // compact form, which has no space after the colon.
  const all = JSON.stringify(blocks);
  for (const [, picture] of all.matchAll(/"(?:picture|thumbnail)":"(.+?)"/g))
    expect(existsSync(`src/assets/img/${picture}`), picture).toBe(true);
  // Marks are read from blocks that are plain strings; blocks that are objects add no spans.
  for (const { link } of blocks.flatMap((block) => (typeof block === 'string' ? readSpans(block) : [])))
    if (link && !OWN_LINKS.includes(link)) expect(settings.educationPages).toHaveProperty(link);
});

it('the tab opens documents that ship with the app', () => {
  const documents: string[] = [];
  // Stands in for the tab: it notes the name of each PDF instead of opening it, and a row that
  // opens the manual adds nothing to the list.
  const tab = { loadPDF: (name: string) => documents.push(name), loadManual: () => undefined };
  for (const row of EDUCATION_GROUPS.flatMap(({ rows }) => rows))
    if (row.mark === 'document') row.open(tab as unknown as EducationActions);
  // Guards the loop above, which would also pass with an empty list. A document added to the tab
  // or taken away changes this number.
  expect(documents).toHaveLength(5);
  for (const name of documents) expect(existsSync(`src/assets/pdf/${name}`), name).toBe(true);
});

it('marks in a text become parts, and the rest stays as it is written', () => {
  expect(readSpans('Two **bold words**, __one__ and [a page](publisher).')).toEqual([
    { text: 'Two ' },
    { text: 'bold words', bold: true },
    { text: ', ' },
    { text: 'one', underlined: true },
    { text: ' and ' },
    { text: 'a page', link: 'publisher' },
    { text: '.' },
  ]);
  // Single asterisks and angle brackets are no marks, so the whole text comes back as one part.
  expect(readSpans('2 * 3 * 4 <b>')).toEqual([{ text: '2 * 3 * 4 <b>' }]);
});
