import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { hasReading } from '../../../../providers/engine/formulas/presence';
import { isOfTest } from '../../../../providers/engine/state/left-analyzer';
import type { CaldrixConnect } from '../../../../providers/instruments/meters/analyzer/caldrix-connect';
import { CALDRIX_SOURCE } from '../../../../providers/instruments/meters/analyzer/heating-readings';

/** How the analyzer is asked for each of its tests beside the flue's. */
const STARTS = {
  co: 'startCOTest',
  delta_t: 'startDifferentialTemperatureTest',
  pressure_fuel: 'startFuelPressureTest',
  pressure_manifold: 'startManifoldPressureTest',
  draft: 'startDraftTest',
  draft_induced: 'startInducedDraftPressureTest',
  pressure: 'startPressureTest',
  pressure_differential: 'startDifferentialPressureTest',
} as const;
export type AnalyzerTest = keyof typeof STARTS;
type Analyzer = Pick<CaldrixConnect, 'connected' | 'stopTest' | (typeof STARTS)[AnalyzerTest]>;

/** ms; the analyzer must have stopped before it takes the next test. */
const PAUSE = 1_000;

/** Starts and stops the tests of a combustion analyzer, which measures one thing at a time. */
export class AnalyzerTests {
  constructor(
    private readonly analyzer: Analyzer,
    private readonly engine: RAVAzedavo,
  ) {}

  get connected(): boolean {
    return this.analyzer.connected;
  }

  isRunning(test: AnalyzerTest): boolean {
    return this.engine.active_heating_mode === test;
  }

  /**
   * Ends the running test once it has measured something for that group: the technician submits it, and takes the hose
   * or the probes off.
   */
  endSubmitted(group: string): void {
    const { analyzer, engine } = this;
    const hasMeasured = [...engine.senders.heating].some(
      ([key, { label, hasEnded, outlasts }]) =>
        label === CALDRIX_SOURCE && !hasEnded && !outlasts && hasReading(engine.data_heating[key]),
    );
    if (analyzer.connected && isOfTest(engine, group) && hasMeasured) analyzer.stopTest();
  }

  /** Ends the running test and begins another one, or none. It goes on when the page closes. */
  activatePressure(test: AnalyzerTest | ''): void {
    const { analyzer, engine } = this;
    if (!analyzer.connected) return;
    analyzer.stopTest();
    setTimeout(() => {
      if (test) analyzer[STARTS[test]]();
      else analyzer.stopTest();
      engine.active_heating_mode = test || undefined;
    }, PAUSE);
  }
}
