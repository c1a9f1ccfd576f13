import { setPower } from '../pass/power';
import { keepPower, LOADS, type Load } from '../equipment/electrical-settings';
import { nonZero } from '../formulas/amounts';
import type { EngineState } from '../state/engine-state';
import { takeResult } from '../state/live-readings';
import { recalculate } from '../pass/recalculate';
import type { Channel } from './document';

const WATTS = new Map<string, number>([
  ['W', 1],
  ['KW', 1000],
  ['kW', 1000],
  ['kw', 1000],
]);

function takePower(engine: EngineState, load: Load, watts: number | undefined): void {
  takeResult(engine, 'cooling', load, 'Testo', watts);
  keepPower(engine, load, engine.globalVars.equipmentOf());
}

async function askForLoad(engine: EngineState, watts: number | undefined): Promise<void> {
  const answer = await engine.collaborators.dialogs.ask(
    'Electrical Data Received',
    'Choose where to apply electrical data',
    ['Condenser', 'Air Handler / Fan', 'Dismiss'],
    { in: 'subtitle' },
  );
  if (answer === 'Condenser') takePower(engine, 'power_condenser', watts);
  if (answer === 'Air Handler / Fan') takePower(engine, 'power_ahu', watts);
  recalculate(engine);
}

/** Writes a power where the user started the measurement, or asks him. */
export function takeClampMeter(engine: EngineState, { place = '', unit = '', value }: Channel): void {
  // Some documents name the unit where others say what was measured.
  const factor = WATTS.get(place) ?? WATTS.get(unit);
  if (factor === undefined) return;
  const reading = nonZero(value);
  const watts = reading === undefined ? undefined : reading * factor;
  // From here on both loads are given as powers: what volts and amperes say of the other one stays.
  setPower(engine);
  for (const load of Object.keys(LOADS) as Load[]) keepPower(engine, load, engine.globalVars.equipmentOf());
  if (engine.activeElectricalCapture === 'condenser') takePower(engine, 'power_condenser', watts);
  else if (engine.activeElectricalCapture === 'ahu') takePower(engine, 'power_ahu', watts);
  else void askForLoad(engine, watts);
  engine.activeElectricalCapture = undefined;
  engine.electrical_capture_type = 'Power';
  engine.electrical_capture_type_ahu = 'Power';
}
