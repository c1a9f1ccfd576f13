// Angular takes this from the environment only, and reads it as soon as it is loaded.
process.env.NG_BUILD_OPTIMIZE_CHUNKS ??= 'true';
module.exports = require('../node_modules/@angular/build/src/builders/application/index.js');
