/*
 * Lints the TypeScript and the Angular templates, and adds a rule of its own, zelvora/layers, that
 * keeps imports running downwards. For an import with a relative path, the rule finds the file on
 * disk, cuts both paths into layer, provider and engine room, and compares them with the tables
 * below. Then it follows the imported file's own imports to see whether they lead back. The tables
 * hold the permissions, so a new provider or room is entered there and the rule's code stays as it
 * is.
 */
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join, relative, resolve, sep } from 'node:path';
import tseslint from 'typescript-eslint';
import angular from 'angular-eslint';

const root = import.meta.dirname;

/** What each layer may import, from the top to the bottom. */
const LAYERS = {
  app: ['app', 'pages', 'components', 'providers', 'platform', 'assets'],
  pages: ['pages', 'components', 'providers', 'platform', 'assets'],
  components: ['components', 'providers', 'platform', 'assets'],
  providers: ['providers', 'platform', 'assets'],
  platform: ['platform'],
};
/** Among the providers; those that are not named here serve all of them and import none of these. */
const PROVIDERS = {
  instruments: ['instruments', 'engine', 'global-vars'],
  cloud: ['cloud', 'project-template', 'engine', 'photos', 'location', 'global-vars'],
  reports: ['reports', 'engine', 'photos', 'global-vars'],
  'project-template': ['project-template', 'engine', 'global-vars'],
  'map-state': ['map-state', 'location', 'global-vars'],
  engine: ['engine', 'global-vars'],
  photos: ['photos', 'global-vars'],
  location: ['location', 'global-vars'],
  'global-vars': ['global-vars'],
};

/** Inside the engine, from the top to the bottom: each room imports only what lies below it. */
const ENGINE_ROOMS = [
  'sides',
  'visit',
  'charge',
  'demo',
  'programs',
  'import',
  'equipment',
  'saved-tests',
  'system',
  'display',
  'pass',
  'diagnostics',
  'completion',
  'targets',
  'state',
  'units',
  'formulas',
];
/** The engine's own class stands above all rooms. Tests may look from anywhere. */
const floorOf = (room) => ENGINE_ROOMS.indexOf(room);
/**
 * Frees a file from the order of the engine's rooms alone; the layer, provider and circle checks
 * hold for tests too.
 */
const isTest = (file) => /\.(spec|fixture)\.ts$/.test(file);

const IONIC = {
  name: '@ionic/angular',
  message: "Every element has its own file: '@ionic/angular/ion-button'.",
  allowTypeImports: true,
};

/**
 * src/providers/engine/state/a.ts gives ['providers', 'engine', 'state', 'a.ts']. A file outside
 * src starts with '..', which no table names, so just the circle check applies to it.
 */
const place = (file) => relative(join(root, 'src'), file).split(sep);

/**
 * Gives null for packages and for whatever does not end in an existing .ts or .json file. './auth'
 * is tried as auth.ts, then as auth/index.ts.
 */
function target(from, name) {
  if (!name.startsWith('.')) return null;
  const base = resolve(dirname(from), name);
  return [base, `${base}.ts`, join(base, 'index.ts')].find((f) => /\.(ts|json)$/.test(f) && existsSync(f)) ?? null;
}

/**
 * Kept as long as the process runs, because wayBack comes past the same files for one import after
 * another.
 */
const importCache = new Map();
/** The files that a file imports, also for their types alone. */
function importsOf(file) {
  if (!importCache.has(file)) {
    const text = file.endsWith('.ts') ? readFileSync(file, 'utf8') : '';
    // The part before `from` may span lines, so a long import list is found too; `import()` inside
    // code is not.
    const found = [...text.matchAll(/^(?:import|export)\s+(?:[^'";]*?\sfrom\s+)?'([^']+)'/gm)];
    importCache.set(file, found.map((m) => target(file, m[1])).filter(Boolean));
  }
  return importCache.get(file);
}

/**
 * Searches depth first for a chain of imports from `start` to `from`. If a imports b, b imports c
 * and c imports a, wayBack(a, b) gives [b, c, a]; null means no way back.
 */
function wayBack(from, start) {
  const seen = new Set();
  const walk = (file, path) => {
    if (file === from) return path;
    if (seen.has(file)) return null;
    // Marked before its imports are followed; otherwise a circle that does not contain `from`
    // would never end.
    seen.add(file);
    for (const next of importsOf(file)) {
      const found = walk(next, [...path, next]);
      if (found) return found;
    }
    return null;
  };
  return walk(start, [start]);
}

const layers = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const file = context.filename;
    const [layer, provider, room] = place(file);
    const check = (node) => {
      // An export such as `export const a = 1` has no source and imports nothing.
      if (!node.source) return;
      const other = target(file, node.source.value);
      if (!other) return;
      const [toLayer, toProvider, toRoom] = place(other);
      if (LAYERS[layer] && LAYERS[toLayer] && !LAYERS[layer].includes(toLayer))
        context.report({ node, message: `${layer}/ must not import from ${toLayer}/` });
      else if (layer === 'providers' && toLayer === 'providers' && PROVIDERS[toProvider]) {
        // A provider that the table does not name gets just itself, so importing any named one is
        // reported.
        const allowed = PROVIDERS[provider] ?? [provider];
        if (!allowed.includes(toProvider))
          context.report({ node, message: `providers/${provider} must not import from providers/${toProvider}` });
        else if (provider === 'engine' && toProvider === 'engine' && !isTest(file) && floorOf(toRoom) < floorOf(room))
          context.report({ node, message: `engine/${room} must not import from engine/${toRoom}, which lies above it` });
      }
      const circle = wayBack(file, other);
      if (circle)
        context.report({
          node,
          message: `Imports run in a circle: ${circle.map((f) => place(f).join('/')).join(' → ')}`,
        });
    };
    return { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check };
  },
};

export default tseslint.config(
  { ignores: ['node_modules', 'www', 'www-local', 'android', 'ios', '.angular', 'out-tsc'] },
  {
    files: ['**/*.ts'],
    extends: [tseslint.configs.recommended, angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    plugins: { zelvora: { rules: { layers } } },
    rules: {
      'zelvora/layers': 'error',
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@angular-eslint/component-class-suffix': 'off',
      '@angular-eslint/directive-selector': 'off',
      '@angular-eslint/component-selector': ['error', { type: 'element', prefix: ['zv', 'page'], style: 'kebab-case' }],
    },
  },
  {
    files: ['src/**/*.ts'],
    rules: {
      '@typescript-eslint/no-restricted-imports': ['error', { paths: [IONIC] }],
    },
  },
  { files: ['**/*.html'], extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility] },
);
