/*
 * Draws the indoor panel, which is titled for a refrigerated case when the test is of
 * refrigeration. Rules for return and supply air, airflow and static pressure become rows through
 * `ruledRow`, and the air handler's electrical rows follow them. The whole list is then spread
 * down the slot and drawn in the first column.
 */
import { hasReading, isEntered } from '../../engine/formulas/presence';
import type { Mark } from '../paper/drawing';
import { AIR, CALCULATED, HUMIDITY } from './badges';
import { electricalRows } from './electrical-rows';
import { ruledRow, type RowRule } from './row-rule';
import {
  firstColumn,
  heading,
  isRefrigeration,
  panel,
  placed,
  rowMarks,
  sectionPicture,
  sourceBadge,
  TOP_HEADING,
  type Report,
  type Slot,
} from './section';

const STEP = 0.2;
const TOP = 1.55;

/** Humidity and wet bulb say the same: one of them is measured, the other follows from it. */
function airRules(name: 'Return' | 'Supply', place: 'entering' | 'leaving'): RowRule[] {
  // `as const` keeps the literal type, so that 'relative_humidity_entering' is accepted as a key
  // of the test data.
  const humidity = `relative_humidity_${place}` as const;
  const wetBulb = `temperature_${place}_wet_bulb` as const;
  return [
    { label: `${name} Temp ({°T}):`, key: `temperature_${place}_dry_bulb`, as: 'temperature1', from: AIR },
    {
      label: `${name} %RH:`,
      key: humidity,
      as: 1,
      // The calculated flag is asked first, so a derived humidity does not show the badge of an
      // instrument.
      from: (report) =>
        report.test.data?.calculated?.[humidity] ? CALCULATED : sourceBadge(report, humidity, HUMIDITY),
    },
    {
      label: `${name} Wet Bulb ({°T}):`,
      key: wetBulb,
      as: 'temperature1',
      // Without a `calculated` record, a wet bulb that is there counts as calculated. Once the
      // record exists its own flag decides, so an empty record gives no badge.
      from: ({ test: { data } }) =>
        hasReading(data?.[wetBulb]) && (!data?.calculated || data.calculated[wetBulb]) ? CALCULATED : null,
    },
  ];
}

/**
 * Both airflows and the static pressure depend on this, so a refrigeration test goes without them.
 */
const cools = ({ test }: Report): boolean => !isRefrigeration(test);

const RULES: RowRule[] = [
  ...airRules('Return', 'entering'),
  ...airRules('Supply', 'leaving'),
  {
    label: 'Airflow, Estimated ({AF}):',
    key: 'airflow_estimated',
    as: 'airflow0',
    from: 'calculated',
    printed: cools,
  },
  {
    label: 'Airflow, Measured ({AF³}):',
    key: 'airflow',
    as: 'airflow0',
    from: ['Testo'],
    printed: (report) => cools(report) && isEntered(report.test.data?.airflow),
  },
  {
    label: 'Total External Static Pres ({SP}):',
    key: 'pressure_static_total_external',
    as: 'pressurestatic2',
    // A blower that stands still builds none.
    zero: 'kept',
    from: ['Testo'],
    printed: cools,
  },
];

export function indoorSection(report: Report, slot: Slot): Mark[] {
  const rows = [...RULES.map((rule) => ruledRow(report, rule)), ...electricalRows(report, '_ahu')];
  const place = isRefrigeration(report.test) ? 'Refrigerated Case' : 'Indoor';
  return [
    panel(slot),
    sectionPicture(slot, 'house.jpg'),
    heading(slot, TOP_HEADING, `${place} Measurements`),
    ...placed(slot, rows, TOP, STEP).flatMap((row) => rowMarks(report, firstColumn(slot), row)),
  ];
}
