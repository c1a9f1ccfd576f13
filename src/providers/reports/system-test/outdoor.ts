/*
 * Draws the outdoor panel: both pressures, the line and air temperatures, superheat and
 * subcooling, the compression ratio and the electrical values. Pressure and charge rows choose
 * between measured, estimated and absent data, and `haveBoth` is the shared test for a usable pair
 * of pressures. The other readings follow fixed rules through `ruledRow`. The list, which may hold
 * nulls, then goes to `placed` and is drawn in the first column.
 */
import type { Side } from '../../engine/formulas/refrigerant-table';
import { hasReading, isEntered } from '../../engine/formulas/presence';
import type { Mark } from '../paper/drawing';
import type { TestKey } from '../report-records';
import { pressureText, valueText, zeroOfCharge } from '../values';
import {
  AIR,
  CALCULATED,
  NON_INVASIVE,
  REFRIGERANT,
  REFRIGERANT_LINE,
  SUBCOOLING_TARGET,
  SUPERHEAT_TARGET,
} from './badges';
import { electricalRows } from './electrical-rows';
import { ruledRow, type RowRule } from './row-rule';
import {
  firstColumn,
  heading,
  isHeating,
  pair,
  panel,
  placed,
  rowMarks,
  sectionPicture,
  sourceBadge,
  TOP_HEADING,
  type Report,
  type Row,
  type Slot,
} from './section';

const RULES: RowRule[] = [
  {
    label: 'Suction Line Temp ({°T}):',
    key: 'temperature_suction_line_condenser',
    as: 'temperature1',
    from: REFRIGERANT_LINE,
  },
  { label: 'Liquid Line Temp ({°T}):', key: 'temperature_liquid_line', as: 'temperature1', from: REFRIGERANT_LINE },
  {
    label: 'Vapor Line Temp ({°T}):',
    key: 'temperature_vapor_line',
    as: 'temperature1',
    from: REFRIGERANT,
    // This condition and the one of the discharge line are opposites, so a test qualifies for one
    // of the two rows and not for both.
    printed: ({ test }) => isHeating(test),
  },
  {
    label: 'Discharge Line Temp ({°T}):',
    key: 'temperature_discharge_line',
    as: 'temperature1',
    from: REFRIGERANT,
    printed: ({ test }) => !isHeating(test),
  },
  { label: 'Outdoor Air Temp ({°T}):', key: 'temperature_outdoor_dry_bulb', as: 'temperature1', from: AIR },
];

const RATIO: RowRule = {
  label: 'Compression Ratio:',
  key: 'compression_ratio',
  as: 1,
  from: 'calculated',
  // Only measured pressures count here; an estimated pair does not bring up the ratio.
  printed: (report) => haveBoth(report, ''),
};

/** Both pressures, as they were measured or as they were estimated. A low side may be at 0 psig; an estimate of 0 is none. */
const haveBoth = ({ test: { data = {} } }: Report, kind: '' | '_ghost'): boolean =>
  (kind ? isEntered : hasReading)(data[`pressure_evaporator${kind}`]) && isEntered(data[`pressure_condenser${kind}`]);

/** The measured pressure of a side, else the one that was estimated from its temperatures, else neither. */
function pressureRow(report: Report, name: string, side: Side): Row {
  const data = report.test.data ?? {};
  // The saturation temperature comes from the same field for a measured and for an estimated
  // pressure. Only the pressure's key changes, and the caller adds the badge that tells them
  // apart.
  const show = (key: TestKey): Row => ({
    label: `${name} ({P}/{°T}):`,
    value: pair(
      pressureText(report.test, data[key], report.settings),
      valueText(data[`temperature_saturation_${side}`], 'temperature1', report.settings),
    ),
    range: key,
  });
  const measured = `pressure_${side}` as const;
  // The measurement is asked first, so an estimate cannot displace it. A measured 0 is printed
  // here on either side, although `haveBoth` does not accept 0 for the condenser.
  if (hasReading(data[measured])) return { ...show(measured), badge: sourceBadge(report, measured, REFRIGERANT) };
  // The engine notes 0 where it has nothing to estimate from.
  if (isEntered(data[`${measured}_ghost`])) return { ...show(`${measured}_ghost`), badge: CALCULATED };
  // With neither pressure the row still stands, with a dash for its value and a label that says
  // why.
  return { label: `${name} (Non-Invasive):`, value: '--', badge: NON_INVASIVE };
}

/** What its own side's pressure tells of the charge; without one the value that it should have. */
function chargeRow(report: Report, name: string, key: 'superheat' | 'subcooling', targetBadge: string): Row | null {
  // Tells whether a 0 is a real value for this test. The same answer goes into the rule below, so
  // the choice of row and its text agree on it.
  const zero = zeroOfCharge(report.test, key);
  // Where zeros are kept, the test's own reading is enough without any pressures: a superheat of 0
  // is then printed. Otherwise a measured or an estimated pair must be there, and the two kinds
  // are not mixed.
  const isMeasured = zero === 'kept' && hasReading(report.test.data?.[key]);
  if (isMeasured || haveBoth(report, '') || haveBoth(report, '_ghost')) {
    const rule = { label: `${name} ({°TD}):`, key, as: 'temperature_differential1', zero, from: 'calculated' } as const;
    return ruledRow(report, rule);
  }
  // The target takes the place of the value under a label of its own, such as 'Superheat Target',
  // but keeps the value's `range` key. Without a target there is no row.
  const target = report.test.targets?.[key];
  if (!hasReading(target)) return null;
  const value = valueText(target, 'temperature_differential1', report.settings);
  return { label: `${name} Target ({°TD}):`, value, range: key, badge: targetBadge };
}

export function outdoorSection(report: Report, slot: Slot): Mark[] {
  const rows = [
    pressureRow(report, 'Low Pressure', 'evaporator'),
    pressureRow(report, 'High Pressure', 'condenser'),
    ...RULES.map((rule) => ruledRow(report, rule)),
    chargeRow(report, 'Superheat', 'superheat', SUPERHEAT_TARGET),
    chargeRow(report, 'Subcooling', 'subcooling', SUBCOOLING_TARGET),
    ruledRow(report, RATIO),
    ...electricalRows(report, ''),
  ];
  return [
    panel(slot),
    sectionPicture(slot, 'dial.jpg'),
    heading(slot, TOP_HEADING, 'Outdoor Measurements'),
    ...placed(slot, rows).flatMap((row) => rowMarks(report, firstColumn(slot), row)),
  ];
}
