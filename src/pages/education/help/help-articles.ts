/*
 * Finds a help article by its type. The help page looks up the type it was opened with, and links
 * between articles use the same types.
 */
import type { Article } from '../../../components/article/article-text';
import { IMPORTANCE } from './texts/importance';
import { LEAKAGE } from './texts/leakage';
import { NON_INVASIVE } from './texts/non-invasive';
import { PERFORMING } from './texts/performing';
import { PROCESSES } from './texts/processes';
import { QUESTIONS } from './texts/questions';
import { STAGES } from './texts/stages';

/** By the type that the page is opened with. */
const ARTICLES = {
  nist: NON_INVASIVE,
  faq: QUESTIONS,
  processes: PROCESSES,
  leakage: LEAKAGE,
  importance: IMPORTANCE,
  stages: STAGES,
  performing: PERFORMING,
} satisfies Record<string, Article>;

export type HelpType = keyof typeof ARTICLES;

/**
 * The own-key test keeps out names that each object inherits: 'toString' gives undefined and not a
 * function. A missing type gives undefined as well.
 */
export const helpArticle = (type: string | undefined): Article | undefined =>
  type !== undefined && Object.hasOwn(ARTICLES, type) ? ARTICLES[type as HelpType] : undefined;
