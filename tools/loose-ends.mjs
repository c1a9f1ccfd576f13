// node tools/loose-ends.mjs: wires that end in the air, by name: fields that are read and never written, or written and
// never read, methods that nothing calls, questions of programs that no form answers, pages that nothing opens. Each
// line is a place to look, not a verdict: another app, the cloud or a stored record may hold the other end.
import { readFileSync, readdirSync } from 'node:fs';
import { join, relative } from 'node:path';
import ts from 'typescript';
import { root } from './install.mjs';

/**
 * Tests are left out because a use in them would hide a loose end in the app.
 */
const filesIn = (folder, ending) =>
  readdirSync(join(root, folder), { recursive: true })
    .filter((name) => name.endsWith(ending) && !/\.(spec|fixture)\.ts$|for-tests/.test(name))
    .map((name) => join(root, folder, name));

/**
 * Maps a name to the first place that declares it. Names are all that is compared, so fields of
 * different records with the same name count as one.
 */
const declared = new Map();
const methods = new Map();
/**
 * The third set holds pieces of quoted strings, which may be a read or a write; fields and methods
 * found there are not reported.
 */
const [reads, writes, named] = [new Set(), new Set(), new Set()];
/** Names joined from pieces, such as `${section}_snapshot_taken`. */
const joined = [];

/**
 * TypeScript counts lines from 0, hence the + 1.
 */
const at = (file, node) => {
  const { line } = file.getLineAndCharacterOfPosition(node.getStart(file));
  return `${relative(root, file.fileName)}:${line + 1}`;
};

/**
 * In a.b.c = 1, c is written while b is read, since b's parent is another access and not the
 * assignment.
 */
function isTarget(node) {
  const { parent } = node;
  if (ts.isDeleteExpression(parent) || ts.isPostfixUnaryExpression(parent)) return 'written';
  if (!ts.isBinaryExpression(parent) || parent.left !== node) return 'read';
  const operator = parent.operatorToken.kind;
  if (operator === ts.SyntaxKind.EqualsToken) return 'written';
  // The assignment operators form one unbroken range of kinds, so += and ??= fall inside it; they
  // read the old value as well.
  return operator >= ts.SyntaxKind.FirstAssignment && operator <= ts.SyntaxKind.LastAssignment ? 'both' : 'read';
}
function use(node, name) {
  const how = isTarget(node);
  if (how !== 'written') reads.add(name);
  if (how !== 'read') writes.add(name);
}

/** What stands between the quotes of a page's markup. */
function readMarkup(text) {
  // In open = true the name is written; the lookahead turns down == and =>.
  for (const [, name] of text.matchAll(/(\w+)(?:\)|!)*\s*=\s*(?=[^=>])/g)) writes.add(name);
  // Each word counts as read, even one just written, so markup never leaves a field as written
  // only.
  for (const [, name] of text.matchAll(/(\w+)/g)) reads.add(name);
}

/**
 * Fields are declared only by types in these folders, but their uses are gathered from all the
 * files walked below.
 */
const RECORDS = /providers\/(global-vars|engine\/state)\//;
for (const path of filesIn('src', '.ts')) {
  // The final true sets node.parent, on which isTarget and visit depend.
  const file = ts.createSourceFile(path, readFileSync(path, 'utf8'), ts.ScriptTarget.Latest, true);
  const visit = (node) => {
    if (ts.isPropertySignature(node) && RECORDS.test(path) && !declared.has(node.name.text))
      declared.set(node.name.text, at(file, node));
    if (ts.isMethodDeclaration(node) && ts.isClassDeclaration(node.parent) && node.name.text)
      methods.set(node.name.text, at(file, node));
    // A call such as a.b() passes here too and makes b a read, which is how a method counts as
    // called.
    if (ts.isPropertyAccessExpression(node)) use(node, node.name.text);
    else if (ts.isElementAccessExpression(node) && ts.isStringLiteralLike(node.argumentExpression))
      use(node, node.argumentExpression.text);
    else if (ts.isPropertyAssignment(node) || ts.isShorthandPropertyAssignment(node)) writes.add(node.name.text);
    else if (ts.isBindingElement(node)) reads.add((node.propertyName ?? node.name).text);
    else if (ts.isTemplateExpression(node)) {
      // Each gap becomes .+, so the pieces "" and "_snapshot_taken" give ^.+_snapshot_taken$.
      // Fewer than four fixed characters would match too many names.
      const pieces = [node.head.text, ...node.templateSpans.map((span) => span.literal.text)];
      if (/^[\w.]{4,}$/.test(pieces.join(''))) joined.push(new RegExp(`^${pieces.join('.+').replaceAll('..', '.')}$`));
    } else if (ts.isStringLiteralLike(node) && !ts.isElementAccessExpression(node.parent)) {
      // A string with < in it is taken for a template; from others, "unit.name" names both unit
      // and name.
      if (node.text.includes('<')) readMarkup(node.text);
      else if (!ts.isLiteralTypeNode(node.parent)) for (const step of node.text.split(/[.(]/)) named.add(step);
    }
    ts.forEachChild(node, visit);
  };
  visit(file);
}
for (const path of filesIn('src', '.html')) readMarkup(readFileSync(path, 'utf8'));

const isNamed = (name) => named.has(name) || joined.some((pattern) => pattern.test(name));
function tell(title, found) {
  console.log(`\n${title}: ${found.length}`);
  for (const line of found) console.log(`  ${line}`);
}
const fields = (wanted) =>
  [...declared].filter(([name]) => wanted(name) && !isNamed(name)).map(([name, place]) => `${name}  ${place}`);

tell(
  'Read, never written',
  fields((name) => reads.has(name) && !writes.has(name)),
);
tell(
  'Written, never read',
  fields((name) => writes.has(name) && !reads.has(name)),
);
tell(
  'Neither',
  fields((name) => !writes.has(name) && !reads.has(name)),
);
// Angular itself calls hooks such as ngOnInit, so names of that form are passed over.
tell(
  'Methods that nothing calls',
  [...methods]
    .filter(([name]) => !/^ng[A-Z]/.test(name) && !reads.has(name) && !isNamed(name))
    .map(([name, place]) => `${name}  ${place}`),
);

const questions = new Map();
/**
 * Goes down through nested objects but not into arrays. An entry with both required and type is a
 * question, and its key is the name sought among the writes.
 */
function ask(entry, template) {
  for (const [name, part] of Object.entries(entry))
    if (part && typeof part === 'object' && !Array.isArray(part)) {
      if (part.required && part.type) questions.set(name, [...(questions.get(name) ?? []), template]);
      ask(part, template);
    }
}
for (const path of filesIn('src/assets/project_templates', '.json'))
  ask(JSON.parse(readFileSync(path, 'utf8')), relative(join(root, 'src/assets/project_templates'), path));
tell(
  'Required answers that no form gives',
  [...questions].filter(([name]) => !writes.has(name) && !isNamed(name)).map(([name, from]) => `${name}  ${from[0]}`),
);

/**
 * A page's mention in the list of names or in the pages' own folder does not count as opening it.
 */
const openers = filesIn('src', '.ts')
  .filter((path) => !/page-names\.ts|src\/app\/pages\//.test(path))
  .map((path) => readFileSync(path, 'utf8'))
  .join('\n');
const pages = readFileSync(join(root, 'src/providers/navigation/page-names.ts'), 'utf8').matchAll(/^ {2}'(\w+)'/gm);
tell(
  'Pages that nothing opens',
  [...pages].map(([, name]) => name).filter((name) => !openers.includes(`'${name}'`)),
);
