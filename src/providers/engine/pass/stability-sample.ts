import type { EngineState } from '../state/engine-state';
import type { DataKey } from '../state/keys';
import { AIR_PROBES, REFRIGERANT_PROBES, RETURN_AIR_PROBES, THERMOSTAT } from '../state/probe-sources';
import { keepSteadiness } from '../state/taken-off';
import { runStability } from './stability';
import { isFixedDevice, isNonInvasive } from '../state/mode-and-device';

const REFRIGERANT_LINE = [...REFRIGERANT_PROBES, THERMOSTAT];

/** The instruments whose readings are steady enough to judge the system by. */
const AIR_AND_LIQUID: readonly (readonly [DataKey, readonly string[]])[] = [
  ['temperature_entering_dry_bulb', [...RETURN_AIR_PROBES, THERMOSTAT]],
  ['temperature_leaving_dry_bulb', [...AIR_PROBES, THERMOSTAT]],
  ['temperature_liquid_line', REFRIGERANT_LINE],
];
/** With a fixed metering device the superheat counts as well. */
const SUCTION: typeof AIR_AND_LIQUID = [
  ['temperature_suction_line_condenser', REFRIGERANT_LINE],
  ['pressure_evaporator', REFRIGERANT_PROBES],
];

/** Takes one sample of the stability test, as long as all readings that it rests on come from instruments. */
export function sampleStability(engine: EngineState): void {
  const { source, mode, metering_device } = engine;
  const measured = ([key, instruments]: (typeof AIR_AND_LIQUID)[number]) => instruments.includes(source[key] ?? '');
  const needsSuction = !isNonInvasive(mode) && isFixedDevice(metering_device);

  engine.canRunStability = AIR_AND_LIQUID.every(measured) && (!needsSuction || SUCTION.every(measured));
  if (engine.canRunStability) runStability(engine);
  else engine.stability_data = {};
  keepSteadiness(engine);
}
