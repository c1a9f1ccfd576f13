import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { stageKey, type FiringStage, type HeatingKey } from '../../../../providers/engine/state/heating-keys';
import { checkForLowFire } from '../../../../providers/engine/state/heating-stage';
import { ANALYZER } from '../../../../providers/engine/state/live-readings';
import { captureMark } from '../../../../providers/engine/state/keys';
import { CALCULATED } from '../../shared/reading-row';
import type { AnalyzerTest, AnalyzerTests } from './analyzer-tests';

export interface RowButton {
  text: 'Activate' | 'Deactivate' | 'Capture' | 'Clear' | 'Capture from Main Screen' | `${number} mV/A`;
  /** Of a button that stays down. */
  isChosen?: boolean;
  act(): void;
}

export interface ButtonNeeds {
  engine: RAVAzedavo;
  tests: AnalyzerTests;
  /** Where the steps of the manifold adjustment are captured. */
  toMainScreen(): void;
}
/** The buttons below a reading, as they stand at the moment. */
export type RowButtons = (needs: ButtonNeeds) => RowButton[];

const TOTAL = 'pressure_static_total_external';

/** Readings that can be captured and cleared in either firing stage. */
type Staged =
  | 'temperature_supply'
  | 'temperature_return'
  | 'temperature_rise'
  | 'draft'
  | 'draft_induced'
  | 'pressure_caz'
  | `pressure_static_${'return' | 'supply' | 'total'}_external`;

const only = (...buttons: (RowButton | false)[]): RowButton[] => buttons.filter((button) => button !== false);

/** Cells share the readings of the first stage. */
const firingStage = ({ active_heating_stage_or_cell: stage }: RAVAzedavo): FiringStage => checkForLowFire(stage);

/** Clears a reading, but not its capture mark. */
function empty({ data_heating, source_heating }: RAVAzedavo, key: HeatingKey): void {
  data_heating[key] = source_heating[key] = null;
}

/** Whether the analyzer's reading is that of a test which has ended. */
function isLeft({ senders, source_heating }: RAVAzedavo, key: HeatingKey): boolean {
  const sender = senders.heating.get(key);
  return source_heating[key] === ANALYZER && (!sender || !!sender.hasEnded);
}

/** "Clear" for a held reading, "Capture" for one that is live. `first` runs before a capture. */
function pair(engine: RAVAzedavo, key: HeatingKey, first?: () => void, isHeld = false): RowButton {
  if (isHeld || engine.data_heating[captureMark(key)])
    return { text: 'Clear', act: () => engine.clearMeasurement(key, true) };
  return {
    text: 'Capture',
    act: () => {
      first?.();
      engine.captureMeasurement(key, true);
    },
  };
}

const activate = ({ tests }: ButtonNeeds, test: AnalyzerTest): RowButton | false =>
  tests.connected && !tests.isRunning(test) && { text: 'Activate', act: () => tests.activatePressure(test) };

const stop = (tests: AnalyzerTests, text: 'Deactivate' | 'Capture'): RowButton => ({
  text,
  act: () => tests.activatePressure(''),
});

/** A test without a capture mark: the last readings stay as they are when it ends. */
function testButtons(needs: ButtonNeeds, test: AnalyzerTest, filled: readonly HeatingKey[] = []): RowButton[] {
  const { engine, tests } = needs;
  const isRunning = tests.isRunning(test);
  const isFilled = filled.some((key) => engine.source_heating[key]);
  return only(
    activate(needs, test),
    !isRunning && isFilled && { text: 'Clear', act: () => filled.forEach((key) => empty(engine, key)) },
    tests.connected && isRunning && stop(tests, 'Deactivate'),
    isRunning && stop(tests, 'Capture'),
  );
}

export const ambientTest: RowButtons = (needs) => testButtons(needs, 'co', ['co_ambient']);

/** For a reading from a probe. The first stage's source tells in both stages whether there is one. */
export const probeCapture =
  (quantity: Staged, counts: (source: string) => boolean): RowButtons =>
  ({ engine }) => {
    const source = engine.source_heating[quantity];
    return source && counts(source) ? [pair(engine, stageKey(quantity, firingStage(engine)))] : [];
  };

/** For a manometer, which may read the ducts at low fire first. */
export const ductCapture =
  (quantity: Staged): RowButtons =>
  ({ engine }) => {
    const key = stageKey(quantity, firingStage(engine));
    const labels = [quantity, key].map((one) => engine.source_heating[one]);
    return labels.some((label) => label && label !== CALCULATED) ? [pair(engine, key)] : [];
  };

/**
 * The first stage's source decides in both, but for the analyzer, whose label stands on the stage that it measures, and
 * for what was calculated there.
 */
function sourceOf(engine: RAVAzedavo, quantity: Staged): string | null | undefined {
  const first = engine.source_heating[quantity];
  const ofStage = engine.source_heating[stageKey(quantity, firingStage(engine))];
  return first === CALCULATED || [first, ofStage].includes(ANALYZER) ? ofStage : first;
}

function analyzerCapture(needs: ButtonNeeds, test: AnalyzerTest, key: HeatingKey, stopsFirst = true): RowButton[] {
  const { engine, tests } = needs;
  const end = (): void => tests.activatePressure('');
  return only(
    pair(engine, key, stopsFirst ? end : undefined, !tests.isRunning(test) && isLeft(engine, key)),
    tests.connected &&
      tests.isRunning(test) && {
        text: 'Deactivate',
        act: () => {
          end();
          engine.clearMeasurement(key, true);
        },
      },
  );
}

/** A pressure that the analyzer starts to measure here. */
export const pressureTest =
  (quantity: Staged, test: AnalyzerTest): RowButtons =>
  (needs) => {
    const { engine } = needs;
    const source = sourceOf(engine, quantity);
    if (!source) return quantity === TOTAL ? testButtons(needs, test) : only(activate(needs, test));
    const stage = firingStage(engine);
    if (quantity === TOTAL && source === CALCULATED) return [];
    const goesOn = quantity === 'pressure_caz' && stage === '_low_fire';
    return analyzerCapture(needs, test, stageKey(quantity, stage), !goesOn);
  };
/** The supply pressure is the same in every stage, and captured at high fire. */
export const inletTest: RowButtons = (needs) => {
  const { engine } = needs;
  if (!engine.source_heating.pressure_fuel) return only(activate(needs, 'pressure_fuel'));
  return firingStage(engine) === '' ? analyzerCapture(needs, 'pressure_fuel', 'pressure_fuel') : [];
};

/** The manifold pressure is captured step by step, on the measuring screen. */
export const manifoldTest: RowButtons = (needs) => {
  const { engine, tests, toMainScreen } = needs;
  if (!engine.source_heating[stageKey('pressure_manifold', firingStage(engine))])
    return only(activate(needs, 'pressure_manifold'));
  const isRunning = tests.isRunning('pressure_manifold');
  return only(
    tests.connected && isRunning && stop(tests, 'Deactivate'),
    isRunning && { text: 'Capture from Main Screen', act: toMainScreen },
  );
};

/** Supply, return and their difference come from one test, which ends with the capture of the difference. */
export const temperatureTest: RowButtons = (needs) => {
  const { engine, tests } = needs;
  const { source_heating: source } = engine;
  const stage = firingStage(engine);
  const [supply, back] = (['temperature_supply', 'temperature_return'] as const).map((quantity) =>
    // What the analyzer has measured at high fire leaves it free for the low fire.
    stage && source[quantity] === ANALYZER ? null : source[quantity],
  );
  const ofStage = (['temperature_rise', 'temperature_supply', 'temperature_return'] as const).map((quantity) =>
    stageKey(quantity, stage),
  );
  if (!supply && !back) return tests.connected ? testButtons(needs, 'delta_t', ofStage) : [];
  if (!supply || !back) return [];

  const [rise, ...ends] = ofStage;
  const stopFirst = (): void => {
    if (tests.isRunning('delta_t')) tests.activatePressure('');
  };
  const isHeld = !tests.isRunning('delta_t') && ends.every((key) => isLeft(engine, key));
  const button = pair(engine, rise, stopFirst, isHeld);
  if (button.text !== 'Clear') return [button];
  const clear = (): void => {
    button.act();
    for (const end of ends) if (source[end] === ANALYZER) engine.clearMeasurement(end, true);
  };
  return [{ text: 'Clear', act: clear }];
};
