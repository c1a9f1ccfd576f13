/*
 * Pins the wording of explainFault for a system with a TXV: in cooling and in heating, the easy
 * checks must be named, in some texts ahead of a replacement.
 */
import { expect, it } from 'vitest';
import { explainFault } from './fault-texts';

const heating = (fault: string) => explainFault(fault, { data: {}, metering_device: 'TXV', heats: true });
const cooling = (fault: string) => explainFault(fault, { data: {}, metering_device: 'TXV' });

it('a technician tries what is easy before he replaces anything', () => {
  expect(cooling('compressor_bad_valves_open_bypass')).toMatch(/\bruns?\b.*replace/is);
  expect(heating('low_airflow')).toMatch(/strips.*blower speed/is);
  expect(heating('low_airflow_evaporator_frozen')).toContain('Wait until a defrost is over');
  // The lookaheads ask for each word in any order, whereas the pattern for bad valves wants
  // running before replacing.
  expect(cooling('reversing_valve_bypassing')).toMatch(/^(?=.*compressor)(?=.*strips)(?=.*probes)(?=.*heating)/is);
  expect(cooling('check_liquid_line_probe_placement')).toMatch(/^(?=.*gauge)(?=.*probe)(?=.*refrigerant)/is);
});

it('in winter hot gas in the suction line is not put down to a hot house', () => {
  expect(heating('suction_line_temp_high')).not.toMatch(/house is still hot|attic/i);
});
