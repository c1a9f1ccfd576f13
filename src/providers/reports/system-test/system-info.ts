/*
 * Draws the panel with a system's nominal data, its head pressure controls and the weather at the
 * site. The nominal lines come with fixed heights, while the controls and the site's lines are
 * stacked by `placed` below them. `systemInfoSection` joins both into one list, skips the lines
 * that are null and has `rowMarks` turn the rest into marks. Whether the test is one of
 * refrigeration decides in all three groups which lines there are.
 */
import { readingOrNaN } from '../../engine/formulas/loose-numbers';
import { hasReading, isEntered, isSet, type Loose } from '../../engine/formulas/presence';
import { rangeOrOwn } from '../../engine/units/energy-ratings';
import { fixedDecimals } from '../../engine/units/number-text';
import { NO_VALUE, prettifyData, type DisplayKind } from '../../engine/units/prettify-data';
import type { DisplaySettings } from '../../engine/units/unit-scales';
import type { TargetKey } from '../../engine/state/target-keys';
import { knownTonnage } from '../../global-vars/record-defaults';
import type { Mark } from '../paper/drawing';
import type { SavedTest } from '../report-records';
import { REPORT_LISTS, stabilityVerdict } from '../stability-verdict';
import { onScreen, storedText, valueText } from '../values';
import {
  firstColumn,
  heading,
  isRefrigeration,
  pair,
  panel,
  placed,
  rowMarks,
  sectionPicture,
  TOP_HEADING,
  type PlacedRow,
  type Report,
  type Row,
  type Slot,
} from './section';

/**
 * In inches, the same distance as between the fixed heights in `AT`, so that both groups look like
 * one list. `placed` goes below it where the panel has too little room.
 */
const STEP = 0.2;

/** Airflow per ton: the rated one where the test holds it, else the nominal one. */
function airflowRow({ test, settings }: Report): Row {
  const inUnits = (cfm: Loose): number => Number(prettifyData(cfm, 'airflow0', settings, true));
  // The rated airflow is that of the whole system, so it needs a known tonnage to be brought to
  // one ton: 1200 with 3 tons gives 400. Without either of them the nominal airflow is printed as
  // it is, for it is per ton already. The label below follows the same flag.
  const perTon = isEntered(test.airflow_rated) && isEntered(knownTonnage(test.tonnage_nominal));
  const value = perTon
    ? inUnits(test.airflow_rated) / readingOrNaN(test.tonnage_nominal)
    : inUnits(test.airflow_nominal);
  return {
    label: `${perTon ? 'Rated' : 'Nom.'} Airflow ({AF³}/Ton):`,
    value: isEntered(value) ? fixedDecimals(value, 0) : NO_VALUE,
  };
}

/** The nominal data stand at fixed heights, so that one that is missing leaves its line empty. */
const AT = { first: 1.55, tonnage: 1.75, refrigerant: 1.95, air: 2.15, rating: 2.35, device: 2.55 };

/** How efficient the system is meant to be. */
export const ratedEfficiency = ({ test, equipment }: Pick<Report, 'test' | 'equipment'>): Loose =>
  test.targets?.efficiency_seasonal || equipment?.targets?.efficiency_seasonal;

/** How far the condenser of a refrigeration system is meant to be above the outdoor air. */
export const condenserDifferenceText = (
  { efficiency_seasonal, targets }: Pick<SavedTest, 'efficiency_seasonal' | 'targets'>,
  settings: DisplaySettings,
): string =>
  onScreen(
    rangeOrOwn(efficiency_seasonal, targets?.temperature_difference_condenser),
    'energy_ratings_ctoa2',
    settings,
  );

/**
 * Every line brings its own height, so the order of the list has no effect on where a line stands.
 * The special lines of both kinds of system share the heights `first`, `air` and `rating`; only
 * one kind is made per report.
 */
function nominalRows(report: Report): (PlacedRow | null)[] {
  const { test, equipment, settings } = report;
  const ofSystem = equipment?.targets ?? {};
  // Without a rating its line is left out, and its height stays empty because the other lines do
  // not move up.
  const rating = ratedEfficiency(report);
  // Both have to be there: if one is missing, the line prints no value for either.
  const caseTemperatures = [ofSystem.box_temperature, ofSystem.temperature_difference_evaporator];
  const special: (PlacedRow | null)[] = isRefrigeration(test)
    ? [
        { label: 'Ref. Application:', value: storedText(ofSystem.application), y: AT.first },
        {
          label: 'Case Temp ({°T}) / DTD ({°TD}):',
          // 0 °F is a freezer's temperature.
          value: caseTemperatures.every(hasReading)
            ? pair(
                onScreen(caseTemperatures[0], 'temperature1', settings),
                onScreen(caseTemperatures[1], 'temperature_differential1', settings),
              )
            : pair(NO_VALUE, NO_VALUE),
          y: AT.air,
        },
        {
          label: 'CTOA ({°TD}):',
          value: condenserDifferenceText(test, settings),
          y: AT.rating,
        },
      ]
    : [
        { label: 'System Type:', value: storedText(test.system_type), y: AT.first },
        { ...airflowRow(report), y: AT.air },
        isSet(rating) ? { label: '{ER}:', value: onScreen(rating, 'energy_ratings1', settings), y: AT.rating } : null,
      ];
  return [
    ...special,
    { label: 'Nominal Tonnage:', value: valueText(test.tonnage_nominal, 1, settings), y: AT.tonnage },
    { label: 'Refrigerant:', value: storedText(test.refrigerant?.name), y: AT.refrigerant },
    { label: 'Metering Device:', value: storedText(test.metering_device), y: AT.device },
  ];
}

/** How a refrigeration system holds its head pressure up in the cold. */
function headPressureRows({ test, equipment, settings }: Report): (Row | null)[] {
  const targets = equipment?.targets ?? {};
  const controls = targets.head_pressure_controls;
  // An empty list takes no place in the stack, so the site's lines then begin at its top.
  if (!isRefrigeration(test) || !isSet(controls)) return [];
  const name: Row = { label: 'Head Pres Ctrls:', value: storedText(controls) };
  // "None" is an answer that is worth printing, but it has no temperature or pressures to go with
  // it.
  if (controls === 'None') return [name];
  const shown = (key: TargetKey, kind: DisplayKind): string => valueText(targets[key], kind, settings);
  return [
    name,
    { label: 'Min Cond Temp ({°T}):', value: shown('head_pressure_controls_min_temp', 'temperature1') },
    {
      label: 'Cnd Fan Cut-Out/In ({P}):',
      value: pair(
        shown('head_pressure_controls_pressure_cutoff', 'pressurece1'),
        shown('head_pressure_controls_pressure_cutin', 'pressurece1'),
      ),
    },
  ];
}

function siteRows(report: Report): (Row | null)[] {
  const { test, settings } = report;
  const { data = {}, weather } = test;
  const { temperature, humidity, dewPoint } = weather?.currently ?? {};
  // True for all tests but those of refrigeration, so also for a heat pump that heats.
  const cools = !isRefrigeration(test);
  // Humidity is kept as a fraction: 0.45 is printed as 45 percent. Where no weather is known the
  // lines are still made, with nothing to show as their value.
  return [
    {
      label: 'Atmospheric Pressure ({ATM}):',
      value: valueText(data.pressure_atmospheric, 'pressure_atmospheric3', settings),
    },
    { label: 'Elevation ({ELEV}):', value: valueText(data.elevation, 'elevation', settings) },
    { label: 'Temperature ({°T}):', value: valueText(temperature, 'temperature1', settings) },
    cools ? { label: 'Humidity (%):', value: valueText(readingOrNaN(humidity) * 100, 1, settings) } : null,
    cools ? { label: 'Dew Point ({°T}):', value: valueText(dewPoint, 'temperature1', settings) } : null,
    { label: 'System Stability:', value: stabilityVerdict(test, REPORT_LISTS) },
  ];
}

export function systemInfoSection(report: Report, slot: Slot): Mark[] {
  // The stack starts at 2.75, one step below the last fixed line at 2.55, and not at the slot's
  // own top. A refrigeration system has at most three lines of controls and four of the site,
  // which reach down to 3.95 at the full step.
  const rows = [
    ...nominalRows(report),
    ...placed(slot, [...headPressureRows(report), ...siteRows(report)], 2.75, STEP),
  ];
  return [
    panel(slot),
    sectionPicture(slot, 'weather.jpg'),
    heading(slot, TOP_HEADING, 'System Info & Weather Data'),
    ...rows.flatMap((row) => (row ? rowMarks(report, firstColumn(slot), row) : [])),
  ];
}
