/**
 * Lists the demo data sets that the settings offer, each with its look and the name under which
 * the measuring screen knows it. Two rows stand for a playback and a reset instead of a data set.
 * The names differ in style, such as "Heat Pump" and "default-nist-hp", and have to stay exactly
 * as the measuring screen expects them.
 */
export interface DemoRow {
  title: string;
  icon: string;
  /** Where the icon does not bring its own. */
  colour?: string;
  line?: string;
  /** What the measuring screen calls the data set. */
  set: string;
}

const FLAME = '#d9480f';

export const DEMO_ROWS: readonly DemoRow[] = [
  { title: 'A/C Normal Operation', icon: 'zv-flag-green', set: 'default' },
  { title: 'A/C Normal Operation (R22)', icon: 'zv-flag-green', set: 'default-r22' },
  { title: 'A/C Normal Operation, Non-Invasive', icon: 'zv-leaf', set: 'default-nist' },
  { title: 'Heat Pump: Heating', icon: 'zv-heat-pump', set: 'Heat Pump' },
  { title: 'HP: Heating, Non-Invasive', icon: 'zv-leaf', set: 'default-nist-hp' },
  { title: 'Gas Furnace', icon: 'flame', colour: FLAME, set: 'Gas Furnace' },
  { title: 'Refrigeration', icon: 'snow', set: 'Refrigeration' },
  { title: 'A/C Overcharged TXV System', icon: 'zv-flag-red', set: 'overcharged-txv' },
  { title: 'A/C Low AF w/Undercharge (Fixed M/D)', icon: 'zv-flag-red', set: 'low-airflow-fixed' },
  { title: 'Demo playback', icon: 'zv-flag-green', line: 'Plays recorded measurements', set: 'playback' },
  { title: 'Reset Data', icon: 'close-circle-outline', line: 'Reset settings & clear measurements', set: 'reset' },
];
