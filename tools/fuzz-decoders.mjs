// node tools/fuzz-decoders.mjs [packets]: random, cut and damaged packets into every decoder of the probes, a million
// each unless told otherwise. Fails with the first packet from which a decoder makes something unsound.
import { bundled } from './bundled.mjs';

const packets = Number(process.argv[2] ?? 1_000_000);
const { DECODERS, fuzzDecoder, fuzzDrivers } = await bundled(
  `export * from './src/providers/instruments/probes/fuzz.fixture';`,
);

let failed = false;
function report(name, packet) {
  console.log(packet === null ? `${name}: sound` : `${name}: fails at ${packet}`);
  failed ||= packet !== null;
}
for (const [name, decode, shortest] of DECODERS) report(name, fuzzDecoder(decode, shortest, packets));
report('Drivers', fuzzDrivers(packets));
process.exit(failed ? 1 : 0);
