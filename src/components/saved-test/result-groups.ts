/*
 * Turns a saved test into titled groups of labelled values for display. A return duct test takes
 * an early exit with a single group; any other test gets four, on capacity, the air side,
 * efficiency and further air properties. Apart from dividing Btu/h into tons, nothing is converted
 * here: each reading goes to the caller's show function together with the kind of quantity it is.
 * Targets and shares come from comparisonOf, which is bound to the same test.
 */
import type { DisplayKind } from '../../providers/engine/units/prettify-data';
import type { UnitSettings } from '../../providers/global-vars/unit-settings';
import { nonZero, readingOf } from '../../providers/engine/formulas/amounts';
import type { SavedTest } from '../../providers/reports/report-records';
import { RETURN_DUCT_TEST } from '../../providers/reports/report-template';
import { comparisonOf, isHeating, isRefrigeration } from '../../providers/reports/system-test/section';

/**
 * Verdicts of a program's tests take this shape too, and then have no share.
 */
export interface ResultRow {
  label: string;
  /** May hold markup. */
  value: string;
  /** Below the value: its share of the target. */
  share?: string;
}

export interface ResultGroup {
  title: string;
  rows: ResultRow[];
}

type Format = (value: unknown, kind: DisplayKind) => string;
type Capacity = 'capacity_total' | 'capacity_sensible' | 'capacity_latent';

/** Btu/h of a ton */
const TON = 12_000;

/** What follows from the readings of a saved test, in the user's units. */
export function resultGroups(
  test: SavedTest,
  { efficiency_units, energy_ratings_units }: Pick<UnitSettings, 'efficiency_units' | 'energy_ratings_units'>,
  show: Format,
  seasonal: DisplayKind = 'energy_ratings_guage1',
): ResultGroup[] {
  // With these defaults a test without data or targets still gets its rows, and show decides what
  // stands for an undefined value. They apply to undefined only, not to null.
  const { tonnage_nominal, capacity_nominal, data = {}, targets = {} } = test;
  const { shareOf, targetOf } = comparisonOf(test);
  const row = (label: string, value: unknown, kind: DisplayKind): ResultRow => ({ label, value: show(value, kind) });
  // Writes one amount in two units: 36000 Btu/h becomes 3 tons, then a slash, then the 36000 as a
  // capacity.
  const capacity = (label: string, btuh: unknown): ResultRow => {
    // An amount without a reading stays undefined, so that the division below can't turn it into
    // NaN. A reading of 0 is kept and gives 0 tons.
    const amount = readingOf(btuh as string | number | undefined);
    const tons = amount === undefined ? undefined : amount / TON;
    return { label, value: `${show(tons, 'tonnage')} / ${show(amount, 'capacity')}` };
  };
  // One key picks both the reading and its share, so a row can't set one capacity against the
  // target of another.
  const ofTarget = (label: string, key: Capacity): ResultRow => ({
    ...capacity(label, data[key]),
    share: `(${show(shareOf(key), 'percent')} Normalized)`,
  });
  // The negated comparison counts a missing amount as drying: Number(undefined) is NaN, and NaN <
  // 0 is false. Only an amount below zero, such as -2, is labelled as humidification.
  const dries = (amount: unknown): boolean => !(Number(amount) < 0);

  if (test.specialTestType === RETURN_DUCT_TEST)
    return [
      {
        title: 'Return Duct',
        rows: [
          row('Capacity Loss:', data.duct_test_capacity_loss, 'percent'),
          row(
            `Estimated Duct Leakage${data.duct_test_duct_leakage_at_25_pa ? ' @ 25 Pa' : ''}:`,
            data.duct_test_duct_leakage,
            'percent',
          ),
        ],
      },
    ];
  // The COP row must not appear twice. A heating test shows it alone, while a refrigeration test
  // shows it after the efficiency and seasonal rows, unless efficiency_units is 'COP' and the
  // first of those already has that label.
  return [
    {
      title: 'Capacity Calculations',
      rows: [
        { label: 'Nominal:', value: `${show(tonnage_nominal, 'tonnage')} / ${show(capacity_nominal, 'capacity')}` },
        capacity('Normalized:', targetOf('capacity_total')),
        ofTarget('Actual:', 'capacity_total'),
        ofTarget('Sensible:', 'capacity_sensible'),
        ofTarget('Latent:', 'capacity_latent'),
        row('Sensible Heat Ratio:', data.sensible_heat_ratio, 'ratio'),
      ],
    },
    {
      title: 'Air-side Performance',
      rows: [
        row('Airflow (estimated):', data.airflow_estimated, 'airflow'),
        row('Airflow (measured):', nonZero(data.airflow), 'airflow'),
        row('Δ Temperature Target:', targets.temperature_split, 'temperature_differential'),
        row('Δ Temperature:', data.temperature_split, 'temperature_differential'),
        dries(data.dehumidification)
          ? row('Dehumidification:', data.dehumidification, 'lbs_per_hour')
          : row('Humidification:', data.dehumidification, 'lbs_per_hour_h'),
        row('', data.dehumidification_alt, dries(data.dehumidification_alt) ? 'gal_per_hour' : 'gal_per_hour_h'),
      ],
    },
    {
      title: 'Energy Efficiency',
      rows: [
        ...(isHeating(test)
          ? []
          : [
              row(`${efficiency_units || 'EER'}:`, data.efficiency, 'efficiency1'),
              row(`Approx. ${energy_ratings_units || 'SEER'}:`, data.efficiency_seasonal, seasonal),
            ]),
        ...(isHeating(test) || (isRefrigeration(test) && efficiency_units !== 'COP')
          ? [row('COP:', data.cop, 'ratio')]
          : []),
      ],
    },
    {
      title: 'Additional Information',
      rows: [
        row('Bypass Factor:', data.bypass_factor, 'ratio'),
        row('Return Enthalpy:', data.enthalpy_entering, 'enthalpy_of_air'),
        row('Supply Enthalpy:', data.enthalpy_leaving, 'enthalpy_of_air'),
        row('Δ Enthalpy:', data.enthalpy_delta, 'enthalpy'),
        row('Return Dew Point:', data.dew_point_entering, 'temperature'),
        row('Supply Dew Point:', data.dew_point_leaving, 'temperature'),
        row('Return Density:', data.density_entering, 'density'),
        row('Supply Density:', data.density_leaving, 'density'),
      ],
    },
  ];
}
