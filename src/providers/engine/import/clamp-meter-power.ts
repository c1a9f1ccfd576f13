import { nonZero } from '../targets/amounts';
import type { EngineState } from '../state/engine-state';
import { takeResult } from '../state/live-readings';
import type { Channel } from './document';

const WATTS = new Map<string, number>([
  ['W', 1],
  ['KW', 1000],
  ['kW', 1000],
  ['kw', 1000],
]);

type Load = 'power_condenser' | 'power_ahu';

function takePower(engine: EngineState, load: Load, watts: number | undefined): void {
  takeResult(engine, 'cooling', load, 'Testo', watts);
  // With the next load of the system, volts and amperes that nobody has measured would take its place.
  const record = engine.globalVars.equipmentOf();
  if (record) record[load === 'power_ahu' ? 'electrical_capture_type_ahu' : 'electrical_capture_type'] = 'Power';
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
}

/** Writes a power where the user started the measurement, or asks him. */
export function takeClampMeter(engine: EngineState, { unit, value }: Channel): void {
  const factor = WATTS.get(unit ?? '');
  if (factor === undefined) return;
  const reading = nonZero(value);
  const watts = reading === undefined ? undefined : reading * factor;
  if (engine.activeElectricalCapture === 'condenser') takePower(engine, 'power_condenser', watts);
  else if (engine.activeElectricalCapture === 'ahu') takePower(engine, 'power_ahu', watts);
  else void askForLoad(engine, watts);
  engine.activeElectricalCapture = undefined;
  engine.electrical_capture_type = 'Power';
  engine.electrical_capture_type_ahu = 'Power';
}
