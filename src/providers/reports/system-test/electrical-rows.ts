/*
 * Builds the voltage, amperage, power factor and power rows for one side of a system, for both the
 * outdoor and the indoor section. The side selects field names and label words from one table, and
 * the system type then picks the split or the package wording. Voltage and amperage become null
 * without a text, while the rows for power factor and power are returned in either case.
 */
import { isEntered } from '../../engine/formulas/presence';
import { isSplit } from '../../engine/state/system-type';
import { electricalTexts, isPowerCaptured, powerFactorOf, type ElectricalSide } from '../electrical-texts';
import { valueText } from '../values';
import { CALCULATED, METER } from './badges';
import { sourceBadge, type Report, type Row } from './section';

const SIDES = {
  '': { factor: 'power_factor', power: 'power_condenser', split: 'Condenser ', package: '' },
  _ahu: { factor: 'power_factor_ahu', power: 'power_ahu', split: 'AHU ', package: 'Indoor Fan ' },
} as const;

/** What the outdoor unit or the air handler draws. */
export function electricalRows(report: Report, side: ElectricalSide): (Row | null)[] {
  const { test, settings } = report;
  const { factor, power, ...words } = SIDES[side];
  const prefix = isSplit(test.system_type) ? words.split : words.package;
  const { voltage, voltageKey, amperage, amperageKey } = electricalTexts(test, side, true);
  const watts = test.data?.[power];
  const isCaptured = isPowerCaptured(test, side);
  // Power that is present but was not captured counts as calculated. A badge for a recorded source
  // still goes before this one, through the `??` below.
  const computed = !isCaptured && isEntered(watts) ? CALCULATED : null;
  return [
    voltage ? { label: `${prefix}Voltage:`, value: voltage, badge: sourceBadge(report, voltageKey, METER) } : null,
    amperage ? { label: `${prefix}Amperage:`, value: amperage, badge: sourceBadge(report, amperageKey, METER) } : null,
    {
      label: `${prefix}Power Factor:`,
      value: valueText(powerFactorOf(test, side), 2, settings),
      range: factor,
      badge: sourceBadge(report, factor, ['DozidadUzede', 'iDVM550']),
    },
    {
      label: `${prefix}Power (W):`,
      value: valueText(watts, '0', settings, isCaptured ? 'kept' : 'missing'),
      range: power,
      badge: sourceBadge(report, power, ['Testo', 'iDVM550']) ?? computed,
    },
  ];
}
