/*
 * Finds the row that describes the quantity in one cell, from the cell, the bottom view and the
 * state of the engine. `chooseRow` takes the choice from the fixed table of views or, for the
 * guided charge view, from an order that follows the metering device. A choice is either a
 * finished row or a function of the engine. `findRow` resolves the function on each call, so the
 * row fits the present mode and device.
 */
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { isFixedDevice } from '../../../../providers/engine/state/mode-and-device';
import { CASE_ROWS, INDOOR2_ROWS, INDOOR_ROWS, PERFORMANCE2_ROWS, PERFORMANCE_ROWS, SUPPLY_DRY_BULB } from './air-rows';
import type { BottomCell, CardRow, Cell, RowChoice, ViewRows } from './card-row';
import {
  coaf,
  COMBUSTION2_ROWS,
  COMBUSTION_ROWS,
  ELECTRICAL_ROWS,
  grossEfficiency,
  INPUT_ROWS,
  PRESSURE_ROWS,
  TEMPERATURE_ROWS,
} from './furnace-rows';
import {
  APPROACH,
  condenserSaturation,
  ENVIRONMENT_ROWS,
  evaporatorSaturation,
  LINE_ROWS,
  OUTDOOR2_ROWS,
  OUTDOOR_ROWS,
  subcooling,
  superheat,
} from './refrigerant-rows';

/**
 * The guided view `charge_airflow` is absent because `guidedRow` serves it. An unknown name finds
 * nothing, and its cells then have no card.
 */
const VIEWS = new Map<string, ViewRows>([
  ['indoor', INDOOR_ROWS],
  ['indoor2', INDOOR2_ROWS],
  ['case', CASE_ROWS],
  ['outdoor', OUTDOOR_ROWS],
  ['outdoor2', OUTDOOR2_ROWS],
  ['lines', LINE_ROWS],
  ['performance', PERFORMANCE_ROWS],
  ['performance2', PERFORMANCE2_ROWS],
  ['environment', ENVIRONMENT_ROWS],
  ['combustion', COMBUSTION_ROWS],
  ['combustion2', COMBUSTION2_ROWS],
  ['input', INPUT_ROWS],
  ['t_p', TEMPERATURE_ROWS],
  ['t_p2', PRESSURE_ROWS],
  ['electrical', ELECTRICAL_ROWS],
]);

/**
 * The two outer cells change their meaning with the mode: a furnace shows its combustion there,
 * other modes the saturations.
 */
const lowSide = (engine: RAVAzedavo): CardRow =>
  engine.globalVars.mode === 'Gas Furnace' ? coaf(engine) : evaporatorSaturation(engine);
const highSide = (engine: RAVAzedavo): CardRow =>
  engine.globalVars.mode === 'Gas Furnace' ? grossEfficiency(engine) : condenserSaturation(engine);

/** What the charge goes by comes first, on the large dial; the other two follow in the middle cells. */
function guidedOrder({ metering_device, showChargeAirflowApproach }: RAVAzedavo): RowChoice[] {
  // Tested first, so the approach flag has no effect with a fixed device: superheat leads,
  // whatever the flag says.
  if (isFixedDevice(metering_device)) return [superheat, APPROACH, subcooling];
  return showChargeAirflowApproach ? [APPROACH, superheat, subcooling] : [subcooling, superheat, APPROACH];
}

function guidedRow(engine: RAVAzedavo, cell: Cell): RowChoice {
  const [first, second, third] = guidedOrder(engine);
  // With a fixed device, superheat takes the large dial, the approach `bottom2` and subcooling
  // `bottom3`.
  const cells: Record<Cell, RowChoice> = {
    top1: first,
    top2: SUPPLY_DRY_BULB,
    bottom1: lowSide,
    bottom2: second,
    bottom3: third,
    bottom4: highSide,
  };
  return cells[cell];
}

const isTop = (cell: Cell): cell is Exclude<Cell, BottomCell> => cell === 'top1' || cell === 'top2';

function chooseRow(engine: RAVAzedavo, cell: Cell, view: string): RowChoice | undefined {
  // Without the guided charge display the top cells show the two sides in every view, so this has
  // to precede the test of the view.
  if (isTop(cell) && !engine.showChargeAirflow) return cell === 'top1' ? lowSide : highSide;
  if (view === 'charge_airflow') return guidedRow(engine, cell);
  // Reached by a top cell when the guided display is on but another view is open; it then has no
  // row.
  return isTop(cell) ? undefined : VIEWS.get(view)?.[cell];
}

/** The card of a cell in a bottom view; some cells have none. */
export function findRow(engine: RAVAzedavo, cell: Cell, view: string): CardRow | undefined {
  const choice = chooseRow(engine, cell, view);
  return typeof choice === 'function' ? choice(engine) : choice;
}
