/*
 * Defines the electrical rows and decides what each shows and offers. electricalReading() puts a
 * captured value first, then a live one or the wait for a connected meter, and leaves the row to
 * typing otherwise. The buttons it returns act on the same engine and routing: a capture copies
 * the live value with its meter's name, and clearing empties both. Nothing is cached here, so a
 * row has to be worked out again after each change.
 */
import type { Loose } from '../../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { HeatingKey } from '../../../../providers/engine/state/heating-keys';
import { captureMark } from '../../../../providers/engine/state/keys';
import type { ClampRouting, Meter, Quantity } from './clamp-routing';
import type { RowButton } from './row-buttons';

/** An electrical reading of a furnace, and the meters that can supply it, the preferred one first. */
export interface ElectricalRow {
  key: HeatingKey;
  label: string;
  unit?: string;
  quantity: Quantity;
  /**
   * With nothing measured yet, the first of these that is present is named as the source; if none
   * is present, the row is typed.
   */
  meters: readonly Meter[];
  shownAs: '1' | '2';
}

const row = (
  key: HeatingKey,
  label: string,
  unit: string | undefined,
  quantity: Quantity,
  meters: readonly Meter[] = [550, 510],
): ElectricalRow => ({ key, label, unit, quantity, meters, shownAs: quantity === 'capacitance' ? '2' : '1' });

export const ELECTRICAL_ROWS: readonly ElectricalRow[] = [
  row('voltage_incoming', 'Incoming Voltage', 'V', 'voltage'),
  row('voltage_low', 'Low Voltage', 'V', 'voltage'),
  row('current_flame_rod', 'Flame Rod', '\u00B5A', 'amps_micro', [510]),
  row('thermocouple', 'Thermocouple', 'mV', 'volts_mv'),
  row('polarity', 'Polarity L1-R', 'V', 'voltage'),
  row('mfd_combustion_blower', 'Combustion Blower MFD', '\u00B5F', 'capacitance'),
  row('current_combustion_blower', 'Combustion Blower Amps', 'A', 'amps'),
  row('mfd_indoor_fan', 'Indoor Fan MFD', '\u00B5F', 'capacitance'),
  row('current_indoor_fan', 'Indoor Fan Amps', 'A', 'amps'),
  row('pf_indoor_fan', 'Indoor Fan PF', undefined, 'power_factor', [550]),
  row('watts_indoor_fan', 'Indoor Fan Watts', 'W', 'power', [550]),
];

export interface ElectricalReading {
  value: Loose;
  /** The instrument whose name the row shows. */
  source?: string | null;
  isTyped: boolean;
  buttons: readonly RowButton[];
}

type Engine = Pick<RAVAzedavo, 'data_heating' | 'source_heating'>;

/** The meter that measures the quantity, or else the one that is going to. */
function supplier({ quantity, meters }: ElectricalRow, clamps: ClampRouting): string | undefined {
  // With both connected and only the iDVM510 giving millivolts, the result is 510; before either
  // gives them, it is 550.
  const meter =
    ([550, 510] as const).find((one) => clamps.supplies(one, quantity)) ?? meters.find((one) => clamps.present[one]);
  return meter && `iDVM${meter}`;
}

function captureMeasurementCaptured({ key, quantity }: ElectricalRow, engine: Engine, clamps: ClampRouting): void {
  engine.data_heating[key] = clamps.value(quantity);
  engine.data_heating[captureMark(key)] = true;
  // A current from a clamp also ends up as iDVM510, since that meter then supplies 'volts_mv_ac'
  // and not 'amps'.
  engine.source_heating[key] = clamps.supplies(550, quantity) ? 'iDVM550' : 'iDVM510';
}

function clearMeasurementCaptured({ data_heating, source_heating }: Engine, key: HeatingKey): void {
  // Without its label the row goes back to live values or typing; what was typed before the
  // capture doesn't return.
  data_heating[key] = source_heating[key] = null;
  data_heating[captureMark(key)] = false;
}

/** A clamp on the iDVM510 gives millivolts: how many for an ampere must be told before there is a current. */
const factors = (clamps: ClampRouting): RowButton[] =>
  ([1, 10] as const).map((factor) => {
    const isChosen = clamps.clampFactor === factor;
    // Tapping the chosen factor again takes it back, which leaves the clamp without a current from
    // the next reading on.
    return { text: `${factor} mV/A`, isChosen, act: () => clamps.mVAsAmps(!isChosen, factor) };
  });

function buttonsOf(row: ElectricalRow, engine: Engine, clamps: ClampRouting): RowButton[] {
  // A captured row must be cleared before it can take another value, whatever the meters show by
  // then.
  if (engine.data_heating[captureMark(row.key)])
    return [{ text: 'Clear', act: () => clearMeasurementCaptured(engine, row.key) }];
  const hasClamp = row.quantity === 'amps' && clamps.supplies(510, 'volts_mv_ac');
  // hasValue() refuses a worked-out 0, but with a factor chosen 0 mV / 10 = 0 A can still be
  // captured.
  const canCapture = clamps.hasValue(row.quantity) || (hasClamp && clamps.clampFactor !== null);
  return [
    ...(canCapture ? [{ text: 'Capture', act: () => captureMeasurementCaptured(row, engine, clamps) } as const] : []),
    ...(hasClamp ? factors(clamps) : []),
  ];
}

/** Captured, live, awaited from a meter, or typed. */
export function electricalReading(row: ElectricalRow, engine: Engine, clamps: ClampRouting): ElectricalReading {
  const { key, quantity } = row;
  const buttons = buttonsOf(row, engine, clamps);
  const stored = engine.data_heating[key];
  const label = engine.source_heating[key];
  if (label) return { value: stored, source: label, isTyped: false, buttons };
  const isAwaited = row.meters.some((meter) => clamps.present[meter]);
  // The stored value comes back only here. While a meter is awaited, an earlier entry stays in the
  // engine but isn't shown.
  if (!clamps.hasValue(quantity) && !isAwaited) return { value: stored, isTyped: true, buttons };
  // Of the two currents, only the blower's is shown when it is 0.
  const value = clamps.hasValue(quantity) || key === 'current_combustion_blower' ? clamps.value(quantity) : null;
  return { value, source: supplier(row, clamps), isTyped: false, buttons };
}
