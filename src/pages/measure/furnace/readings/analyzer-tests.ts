import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { CaldrixConnect } from '../../../../providers/instruments/meters/analyzer/caldrix-connect';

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
    private readonly engine: Pick<RAVAzedavo, 'active_heating_mode'>,
  ) {}

  get connected(): boolean {
    return this.analyzer.connected;
  }

  isRunning(test: AnalyzerTest): boolean {
    return this.engine.active_heating_mode === test;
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
