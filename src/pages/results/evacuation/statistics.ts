import { NO_VALUE } from '../../../providers/engine/units/prettify-data';
import {
  average,
  last,
  minimum,
  msToHMS,
  oneDecimal,
  timeOfMinimum,
  type EvacuationTest,
} from '../../../providers/reports/evacuation/evacuation-test';

export interface Statistic {
  label: string;
  value: string;
  /** Stands smaller behind the value. */
  unit?: string;
  verdict?: 'PASS' | 'FAIL';
}

const microns = (label: string, value: string): Statistic => ({
  label,
  value,
  unit: value === NO_VALUE ? undefined : 'Microns',
});

/** Whether the vacuum held, or how deep it went if that wasn't judged. An unknown verdict shows nothing. */
function outcome({ decay_test_result: verdict, vacuum_readings }: EvacuationTest): Statistic {
  if (!verdict) return microns('Ultimate Pull Down', minimum(vacuum_readings));
  if (verdict === 'PASS' || verdict === 'FAIL') return { label: 'Decay Test Result', value: verdict, verdict };
  return { label: '', value: '' };
}

/** The six figures below the chart, in two lines of three. */
export function statistics(test: EvacuationTest): Statistic[] {
  const ambient = oneDecimal(average(test.temperature_ambient_readings));
  return [
    { label: 'Total Elapsed Time', value: msToHMS(test.timestamps?.at(-1)) },
    outcome(test),
    microns('Final Vacuum', last(test.vacuum_readings)),
    { label: 'Time to Ultimate Pull Down', value: msToHMS(timeOfMinimum(test)) },
    { label: 'Avg. Ambient Temp', value: ambient === NO_VALUE ? ambient : `${ambient}°F` },
    { label: 'Device Name', value: test.device_name || NO_VALUE },
  ];
}
