// node tools/check-targets.mjs [refrigerant...]: feeds the engine's own targets back as readings, for every refrigerant,
// test mode, metering device, condenser and outdoor air from 17 to 115 °F, and lists what is found all the same.
import { bundled } from './bundled.mjs';

/**
 * The script is bundled from the project's folder, so its imports reach the app's engine. Every
 * range climbs by 5 °F from its coldest value: 17 to 65 gives ten temperatures that end at 62, and
 * 17 to 115 gives twenty. The five modes make 60 temperatures, and with 6 devices, 4 condensers
 * and both values of `byCharge` that is 2880 systems for each refrigerant. A system without an
 * engine is still counted, but yields no findings and marks its refrigerant as idle.
 */
const { check } = await bundled(`
import { createEngine } from './src/providers/engine/create-engine';
import { findingsOf, systemOnTarget } from './src/providers/engine/fixtures/on-target.fixture';

const MODES = {
  efficiency: [70, 115],
  'nist-efficiency': [70, 115],
  'Heat Pump': [17, 65],
  'nist-efficiency-hp': [17, 65],
  Refrigeration: [17, 115],
};
const DEVICES = ['TXV', 'EXV', 'AXV', 'Fixed Orifice', 'Piston', 'Cap. Tube'];
const CONDENSERS = ['6-9', '10-12', '13-16', '17+'];

export function check(only) {
  const names = createEngine().engine.refrigerants.map(({ name }) => name);
  const found = new Map();
  const idle = new Set();
  let systems = 0;
  for (const refrigerant of only.length ? only : names)
    for (const [mode, [coldest, warmest]] of Object.entries(MODES))
      for (const metering_device of DEVICES)
        for (const efficiency_seasonal of CONDENSERS)
          for (let outdoor = coldest; outdoor <= warmest; outdoor += 5)
            for (const byCharge of [false, true]) {
              const system = { mode, refrigerant, metering_device, efficiency_seasonal, outdoor };
              const engine = systemOnTarget(system, byCharge);
              systems++;
              if (!engine) idle.add(refrigerant);
              for (const finding of engine ? findingsOf(engine) : []) {
                const key = mode + ': ' + finding;
                found.set(key, [...(found.get(key) ?? []), Object.values(system).slice(1).join(', ') + ' °F']);
              }
            }
  return { systems, found, idle };
}
`);

const { systems, found, idle } = check(process.argv.slice(2));
// The mode is part of the key, so one finding in two modes makes two lines, each with the first
// system that showed it.
for (const [finding, where] of found) console.log(`${finding}: ${where.length} times, such as ${where[0]}`);
console.log(
  `${systems} systems on target, ${found.size} kinds of findings; can't work everywhere: ${[...idle].join(' ')}`,
);
// Idle refrigerants are only printed; findings alone make the run fail.
process.exit(found.size ? 1 : 0);
