import type { TestMode } from '../../global-vars/records';
import { sensibleHeatRatioTarget } from '../formulas/estimated-airflow';
import type { EngineState } from '../state/engine-state';
import type { DemoName } from '../demo/demo-data';
import { gasFurnaceDemoData, loadDemoSet } from '../demo/demo-sets';
import { beginDemo, stopDemo } from '../equipment/running-demo';
import { kickOffDemo } from '../demo/playback';
import { dropFurnaceReadings } from '../saved-tests/furnace-readings';
import { makeHeatingActive } from '../state/heating-stage';
import { isHeard } from '../state/live-readings';
import { recalculate, recalculateHeating } from '../pass/recalculate';
import { makeRefrigerantActive } from '../system/refrigerant-choice';
import { resetSettings, restartTrend } from '../equipment/resets';
import { setCoilTargets } from '../system/system-choices';

/** The demo data that the toolbox offers, each with the test that it is made for. */
const CHOICES = new Map<string, { mode: TestMode; set: DemoName | 'furnace' }>([
  ['default', { mode: 'efficiency', set: 'normal' }],
  ['default-r22', { mode: 'efficiency', set: 'normalR22' }],
  ['overcharged-txv', { mode: 'efficiency', set: 'overcharged' }],
  ['low-airflow-fixed', { mode: 'efficiency', set: 'lowAirflow' }],
  ['default-nist', { mode: 'nist-efficiency', set: 'nonInvasive' }],
  ['default-nist-hp', { mode: 'nist-efficiency-hp', set: 'nonInvasiveHeatPump' }],
  ['Heat Pump', { mode: 'Heat Pump', set: 'heatPump' }],
  ['Gas Furnace', { mode: 'Gas Furnace', set: 'furnace' }],
  ['Refrigeration', { mode: 'Refrigeration', set: 'refrigeration' }],
]);

const tellOfInstruments = ({ collaborators }: EngineState): void =>
  void collaborators.dialogs.tell(
    'Instruments Connected',
    'A demo is shown only while no instrument sends readings. Deactivate yours in the Toolbox first.',
    'OK',
  );

/** Applies what was chosen in the toolbox. A running playback ends: it would write over whatever comes next. */
function takeToolboxChoice(engine: EngineState): void {
  const { toolboxData } = engine.globalVars;
  stopDemo(engine);
  if (toolboxData === 'reset') {
    dropFurnaceReadings(engine.globalVars.projectOf());
    resetSettings(engine);
    return;
  }
  const choice = CHOICES.get(toolboxData);
  if (!choice && toolboxData !== 'playback') return;
  // A demo would end at once.
  if (isHeard(engine)) return tellOfInstruments(engine);
  if (!choice) {
    beginDemo(engine);
    engine.mode = engine.globalVars.mode = 'efficiency';
    restartTrend(engine);
    kickOffDemo(engine);
    return;
  }
  beginDemo(engine);
  engine.mode = engine.globalVars.mode = choice.mode;
  if (choice.set === 'furnace') gasFurnaceDemoData(engine);
  else loadDemoSet(engine, choice.set);
}

/** Brings the engine up to date whenever the measuring screen comes to the front, or readings are submitted. */
export function functionForDidEnter(engine: EngineState): void {
  const { globalVars } = engine;
  takeToolboxChoice(engine);
  if (typeof globalVars.testoActive === 'boolean') engine.testoActive = globalVars.testoActive;

  if (globalVars.mode === 'Gas Furnace') {
    makeHeatingActive(engine);
    setTimeout(() => recalculateHeating(engine));
  } else {
    makeRefrigerantActive(engine, engine.refrigerant.name);
    // Changes no record: right after the start the stored system is not in the engine yet, and must stay as it is.
    setCoilTargets(engine);
    engine.sensible_heat_ratio = sensibleHeatRatioTarget(engine);
    setTimeout(() => recalculate(engine));
  }
  engine.activated = true;
  globalVars.toolboxData = '';
  globalVars.demoRunning = '';
}
