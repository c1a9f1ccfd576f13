import type { SavedTest } from '../../providers/reports/report-records';
import type { ResultRow } from './result-groups';

export const resultsOf = (test?: SavedTest) => (test?.title24 || {}).test_results ?? {};

/** Ducts that leak too much may still pass by a smoke test. */
const ductVerdict = (test?: SavedTest): string =>
  (test?.title24 || {}).duct_test?.pass_non_compliant === 'Pass by Smoke'
    ? 'Pass by Smoke'
    : verdict(resultsOf(test).duct_test_pass_non_compliant);

export const verdict = (result: unknown): string => (result === 'Fail' ? 'Non-Compliant' : String(result ?? ''));

/** How a system did in the tests of its program. The duct test stands in its first test. */
export function title24Results(test: SavedTest, first?: SavedTest): ResultRow[] {
  const duct = ductVerdict(first);
  const results = resultsOf(test);
  return [
    ...(duct ? [{ label: 'Duct Test', value: duct }] : []),
    { label: 'Temperature Split Test', value: verdict(results.temp_split_pass_non_compliant) },
    { label: 'Subcooling Test', value: verdict(results.subcool_pass_non_compliant) },
    { label: 'Superheat Test', value: verdict(results.superheat_pass_non_compliant) },
    { label: 'Airflow Verification', value: verdict(results.airflow_pass_non_compliant) },
    { label: 'Fan Watt Draw Test', value: verdict(results.fan_watt_pass_non_compliant) },
  ];
}
