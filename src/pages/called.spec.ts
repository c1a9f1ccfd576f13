/*
 * Reads the sources as plain text and checks with regular expressions that the members of classes
 * are used and that project pages are opened with a project. The texts are loaded once, cut into
 * declarations, and joined into families of a class and what stands above it; both tests work on
 * these shared tables. Nothing is compiled, so the patterns rely on the formatting: two spaces
 * before a member, and a closing brace alone on its line.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { expect, it } from 'vitest';

const SRC = join(import.meta.dirname, '..');
const files = readdirSync(SRC, { recursive: true, encoding: 'utf8' });
const texts = new Map(
  files
    .filter((file) => /(?<!\.spec|\.fixture)\.ts$|\.html$/.test(file))
    .map((file) => [file, readFileSync(join(SRC, file), 'utf8')]),
);

/** What the markup calls: in bindings, between braces and in conditions. */
const IN_MARKUP = /[\])]="([^"]*)"|[\])]': '([^']*)'|{{([^}]*)}}|@([^{]*)/g;
/**
 * Three ways to use a member: through this or super, by taking it out of this, and by declaring it
 * abstract, which counts as a call of the subclass's implementation.
 */
const IN_CLASS = /\b(?:this|super)\.(\w+)|{([^{}]*)} = this;|^ {2}(?:protected )?abstract (.*);$/gm;
const ALL = /(\w+)/g;
/** Methods, outputs, and whatever else only the markup can see. */
const MEMBERS =
  /^ {2}(?:(?:override|async|get|readonly) )*(?:protected (?:(?:override|async|[gs]et|readonly|abstract) )*(\w+)|(\w+)(?=\(| = output\b))/gm;

/**
 * Groups that took no part join as empty text, so one match may yield no names or several: { a, b
 * } = this; gives a and b.
 */
const names = (text: string, pattern: RegExp): string[] =>
  [...text.matchAll(pattern)].flatMap((found) => found.slice(1).join(' ').match(ALL) ?? []);

/** A class, or an interface by which others call a class without knowing it. */
function declaredIn(text: string, file: string) {
  const [head, kind, name, above] = /^(?:export )?(?:abstract )?(class|interface) (\w+)([^]*?) {$/m.exec(text) ?? [];
  if (!head) return [];
  const code = text.slice(text.indexOf(head));
  // Without a templateUrl the path is the folder itself, which is no key of texts, so the page
  // stays empty.
  const page = texts.get(join(dirname(file), /templateUrl: '(.*)'/.exec(text)?.[1] ?? '')) ?? '';
  // Markup is searched in the whole file, because an inline template stands before the class
  // header, where code begins. For an interface every word counts as a call.
  const calls =
    kind === 'class' ? [...names(texts.get(file) + page, IN_MARKUP), ...names(code, IN_CLASS)] : names(code, ALL);
  const members = kind === 'class' ? names(code, MEMBERS) : [];
  const isPage = text.includes('selector: ');
  const ofProject = /^ {2}project = ''/m.test(code);
  return [{ name, above: names(above, ALL), members, calls: new Set(calls), isPage, ofProject }];
}
const declared = [...texts]
  .filter(([file]) => /^(pages|components|providers\/navigation)\b.*\.ts$/.test(file))
  .flatMap(([file, text]) => text.split(/^}$/m).flatMap((part) => declaredIn(part, file)));

type Declared = (typeof declared)[number];
/**
 * The class itself comes first, and both tests rely on that. Skipping its own name prevents
 * endless recursion when that name also stands in its header, say as a type argument.
 */
const withAbove = (one: Declared): Declared[] => [
  one,
  ...declared.filter(({ name }) => name !== one.name && one.above.includes(name)).flatMap(withAbove),
];
const families = declared.map(withAbove);

it('each method of a page is called by a class or by markup: otherwise its button is missing, or it can go', () => {
  const uncalled = declared.flatMap((one) => {
    // The families of this class and of all that descend from it, so a call in a subclass or in an
    // interface above one counts too.
    const own = families.filter((family) => family.includes(one));
    // A page's members can be called only where it is imported, those of its parts anywhere.
    const knows = new RegExp(own.some(([{ isPage }]) => isPage) ? `^import [^;]*\\b${one.name}\\b` : '', 'm');
    // Angular calls the ng hooks and new calls the constructor, so neither needs a caller in the
    // texts.
    const isCalled = (name: string): boolean =>
      /^(constructor$|ng[A-Z])/.test(name) ||
      own.flat().some(({ calls }) => calls.has(name)) ||
      [...texts.values()].some((text) => new RegExp(`\\.${name}\\b`).test(text) && knows.test(text));
    return one.members.filter((name) => !isCalled(name)).map((name) => `${one.name}.${name}`);
  });
  expect(uncalled).toEqual([]);
});

it('a page about one project is never opened without the project’s key', () => {
  const pages = families.filter((family) => family.some(({ ofProject }) => ofProject)).map(([{ name }]) => name);
  // The parameters end at the first closing parenthesis. In .push('X', { project: key }) they
  // contain the word project, so the call passes.
  const without = [...texts].flatMap(([file, text]) =>
    [...text.matchAll(/\.(?:push|modal)(?:<[^(]*>)?\(\s*'(\w+)'([^;]*?)\)/g)]
      .filter(([, page, params]) => pages.includes(page) && !/\bproject\b/.test(params))
      .map(([, page]) => `${basename(file)} opens ${page}`),
  );
  // The tests in the older lists belong to no project.
  expect(without).toEqual(['record.page.ts opens VOZTestPage']);
});
