/*
 * Runs a simulated charge with a piston on fake timers, then prints superheat targets for fixed
 * devices beside the air readings that the run leaves in the engine's data.
 */
import { it, vi } from 'vitest';
import { simulatedCharge } from './charge.fixture';
import { getSuperheatTargetForFixedMeteringDevices as g } from '../../calculations/target-tables';
it('x', () => {
  vi.useFakeTimers();
    const s = simulatedCharge();
    s.engine.metering_device = 'Piston';
    s.run({superheat:30,subcooling:0}, 2);
    const d = s.engine.data;
    console.log(g(85,63), g(85,62.6), d.temperature_outdoor_dry_bulb, d.temperature_entering_wet_bulb, d.relative_humidity_entering, [60,61,62,63,64,65,66].map(w=>g(85,w)), [60,61,62,63,64,65,66].map(w=>g(80,w)));
});
