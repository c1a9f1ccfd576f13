import { keepNewerFurnaceReadings } from '../saved-tests/test-in-hand';
import type { RecordsState } from '../saved-tests/records-state';
import { USUAL_INPUTS } from '../formulas/gas-rating';
import type { EngineState } from '../state/engine-state';
import { SCANNED_COMBUSTION, stageKey, type HeatingKey } from '../state/heating-keys';
import type { Reading } from '../state/keys';
import { takeResult } from '../state/live-readings';
import { recalculateHeating } from '../pass/recalculate';
import { isNumber, type AnalyzerTest } from './analyzer-code';
import { forgetFlueGas } from './flue-gas';

/** Takes a scanned value, even over a captured one: the scan is the newer test. */
export const setSourceAndValue = (engine: EngineState, key: HeatingKey, value: Reading): void =>
  takeResult(engine, 'heating', key, 'Bacharach', value);

/** Takes a scanned flue-gas test for the firing stage or cell on the screen. */
export function decodedDataController(engine: RecordsState, test: AnalyzerTest | null): void {
  if (!test) {
    const { dialogs } = engine.collaborators;
    void dialogs.tell('Scan QR Code', 'This code holds no combustion readings.', 'Dismiss');
    return;
  }
  forgetFlueGas(engine);
  for (const quantity of SCANNED_COMBUSTION)
    if (isNumber(test[quantity]))
      setSourceAndValue(engine, stageKey(quantity, engine.active_heating_stage_or_cell), test[quantity]);
  keepNewerFurnaceReadings(engine);
  recalculateHeating(engine);
}

/** Despite its name true for the standard gas inputs, Btu/h. */
export const isGasInputCustom = ({ globalVars }: EngineState): boolean =>
  USUAL_INPUTS.includes(String(globalVars.equipmentOf()?.gas_input_rated));
