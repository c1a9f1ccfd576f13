// Angular's own build, which also joins the script files that always load together: one with what the start needs, and
// one with what follows at once, which the browser reads while the first page already shows.

// Angular takes this from the environment only, and reads it as soon as it is loaded.
process.env.NG_BUILD_OPTIMIZE_CHUNKS ??= 'true';

const ANGULAR = '../node_modules/@angular/build/src/builders/application';
const AFTER_START = 'src/app/after-start.ts';
/** The files that belong together, by the name of the one that will hold them. */
const groups = { start: new Set(), 'after-start': new Set() };

/** The files that a script waits for, itself among them. */
function needed({ outputs }, isFirst) {
  const files = new Set(Object.keys(outputs).filter(isFirst));
  for (const file of files)
    for (const { path, kind } of outputs[file].imports)
      if (kind === 'import-statement' && outputs[path]) files.add(path);
  return files;
}

// Angular hands no options on to what joins the files.
const joiner = require('rolldown');
const codeSplitting = {
  includeDependenciesRecursively: false,
  groups: Object.entries(groups).map(([name, files]) => ({ name, test: (file) => files.has(file) })),
};
require.cache[require.resolve('rolldown')].exports = {
  ...joiner,
  async rolldown(input) {
    const bundle = await joiner.rolldown({ ...input, preserveEntrySignatures: 'allow-extension' });
    return { generate: (output) => bundle.generate({ ...output, codeSplitting }), close: () => bundle.close() };
  },
};

const optimizer = require(`${ANGULAR}/chunk-optimizer.js`);
const { optimizeChunks } = optimizer;
optimizer.optimizeChunks = async (built, ...options) => {
  if (!built.metafile) return optimizeChunks(built, ...options);
  const isMain = (file) => built.initialFiles.get(file)?.name === 'main';
  const first = needed(built.metafile, isMain);
  for (const file of first) if (!isMain(file)) groups.start.add(file);
  for (const file of needed(built.metafile, (file) => built.metafile.outputs[file].entryPoint === AFTER_START))
    if (!first.has(file)) groups['after-start'].add(file);
  const joined = await optimizeChunks(built, ...options);
  // The page names it to the browser, which would otherwise hear of it from the main file alone.
  for (const file of Object.keys(joined.metafile?.outputs ?? {}))
    if (/^start-.*\.js$/.test(file))
      joined.initialFiles.set(file, {
        type: 'script',
        entrypoint: false,
        external: false,
        serverFile: false,
        depth: 1,
      });
  return joined;
};

module.exports = require(`${ANGULAR}/index.js`);
