import { copyToChosen } from './chosen-record';
import {
  findRefrigerant,
  readRefrigerant,
  readRefrigerantTable,
  type RefrigerantRecord,
  type Side,
} from '../formulas/refrigerant-table';
import { gaugeBounds } from '../formulas/saturation';
import { readingOf } from '../formulas/amounts';
import { workingPressure } from '../state/mode-and-device';
import type { EngineState } from '../state/engine-state';

/** Where a gauge's saturation scale starts, °F. */
export const getRefrigerantTemperatureBounds = (
  refrigerant: RefrigerantRecord,
  side: Side,
): { lower: number | undefined } => ({ lower: gaugeBounds(refrigerant)[`${side}_saturation_lower_bounds`] });

/** Turns the needles of the two pressure gauges. */
function showPressures(engine: EngineState): void {
  const { screen } = engine;
  for (const [gauge, side] of [
    ['gauge1', 'evaporator'],
    ['gauge2', 'condenser'],
  ] as const) {
    const pressure = readingOf(workingPressure(engine, side));
    screen.updatePoint(gauge, pressure === undefined ? undefined : screen.getRefrigerantPressureRatio(pressure, side));
  }
}

/** Says which refrigerant the gauges go by in place of one that nobody knows. */
export function tellOfUnknownRefrigerant({ collaborators }: EngineState, unknown: string, taken: string): void {
  const text = `"${unknown}" is not among the app's refrigerants. The gauges use ${taken} until you choose another one.`;
  void collaborators.dialogs.tell('Check the Refrigerant', text, 'OK');
}

/** Takes the refrigerant of that name; the first of the table when there is none, and the bare name without a table. */
export function makeRefrigerantActive(engine: EngineState, name: string): void {
  const { refrigerants, globalVars, screen } = engine;
  const refrigerant = findRefrigerant(refrigerants, name);
  if (!refrigerant) {
    engine.refrigerant = { name, hex: engine.refrigerant.name === name ? engine.refrigerant.hex : '#777' };
    return;
  }
  if (name && !readRefrigerant(refrigerants, name)) tellOfUnknownRefrigerant(engine, name, refrigerant.name);
  engine.refrigerant = refrigerant;
  Object.assign(refrigerant, gaugeBounds(refrigerant));
  copyToChosen(globalVars, 'active_refrigerant', refrigerant);
  screen.updateRefrigerantPlotBand(refrigerant.hex);
  showPressures(engine);
}

/** Takes a parsed table, and from it the refrigerant whose name the engine holds by now; false when it is none. */
export function takeRefrigerantTable(engine: EngineState, json: unknown): boolean {
  const table = readRefrigerantTable(json);
  if (!table) return false;
  engine.refrigerants = table;
  makeRefrigerantActive(engine, engine.refrigerant.name);
  return true;
}

/** How long the table may take before the user hears of it, ms. */
const PATIENCE = 10_000;

/** Reads the table that ships with the app; the list is empty when that fails. */
export async function loadRefrigerants(engine: EngineState): Promise<RefrigerantRecord[]> {
  const { collaborators } = engine;
  const alarm = setTimeout(
    () =>
      void collaborators.dialogs.tell(
        'Refrigerants Error',
        'Error in refrigerant data, please restart app.',
        'Dismiss',
        {
          in: 'subtitle',
        },
      ),
    PATIENCE,
  );
  const json = await collaborators.refrigerantData().catch(() => undefined);
  if (takeRefrigerantTable(engine, json)) clearTimeout(alarm);
  return engine.refrigerants;
}
