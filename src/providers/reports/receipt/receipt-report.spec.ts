import { describe, expect, it } from 'vitest';
import type { UnitSettings } from '../../global-vars/unit-settings';
import type { TestRecords } from '../report-records';
import { SAVED_TESTS, usersUnits } from '../saved-tests.fixture';
import { receiptReport } from './receipt-report';

/** The receipt line by line; a heading stands in brackets. */
const printed = (records: TestRecords, units: Partial<UnitSettings> = {}): string[] =>
  receiptReport(records, usersUnits(units)).map(({ type, label, value = '' }) =>
    type === 'header' ? `[${value}]` : type ? '' : label ? `${label} ${value}` : value,
  );

const changed = (kind: keyof typeof SAVED_TESTS, change: (records: TestRecords) => void): TestRecords => {
  const records = SAVED_TESTS[kind]();
  change(records);
  return records;
};

const CLIENT = { project_information: { client_name: 'Ann Lee', client_phone: '555' } };
const OWNER = { property_owner_first_name: 'Lou', property_owner_last_name: 'Rent', property_owner_phone: '777' };

it.each([
  ['furnace', undefined, 'Ring twice', 'Ring twice'],
  ['cooling', 'Coil washed', ' ', 'Coil washed'],
  ['cooling', 'Coil washed', 'Ring twice', 'Coil washed\nRing twice'],
  ['cooling', 'Coil washed\nRing twice', 'Ring twice', 'Coil washed\nRing twice'],
  ['cooling', 'Ring twice', 'Ring twice\nBeware of the dog', 'Ring twice\nBeware of the dog'],
  // Of another unit the same may be said.
  ['cooling', 'Coil washed', 'Attic:\nCoil washed', 'Coil washed\nAttic:\nCoil washed'],
  ['cooling', 'Ring twice a day', 'Ring twice', 'Ring twice a day\nRing twice'],
  ['cooling', '', '', undefined],
] as const)("a %s's test with the notes %j in a project with %j says %j", (kind, ofTest, ofProject, notes) => {
  const records = changed(kind, ({ test, project }) => {
    test.notes = ofTest;
    project.notes = ofProject;
  });
  expect(printed(records).find((line) => line.startsWith('Notes:'))).toBe(notes && `Notes: ${notes}`);
});

it.each<[type: string, site: TestRecords['site'], said: string[]]>([
  ['Title 24 - AOR', { title24: CLIENT, customer: { phone: '1', email: 'a@b.de' } }, ['Ann Lee', 'a@b.de', '555']],
  ['Title 24 - RNC', { title24: CLIENT, customer: { first_name: 'Jo' } }, ['Ann Lee', '555']],
  ['Title 24 - RNC', { customer: { first_name: 'Jo', phone: '1' } }, ['Jo', '1']],
  ['efficiency', { title24: CLIENT, customer: { first_name: 'Jo' } }, ['Jo']],
  ['VUZO IEMF', { customer: OWNER }, ['Lou Rent', '777']],
  ['VUZO IEMF', { customer: { ...OWNER, first_name: 'Jo' } }, ['Jo']],
  ['RAZ', { customer: OWNER }, []],
])('names whom the forms of "%s" ask for: %j', (specialProjectType, site, said) => {
  const lines = printed(
    changed('cooling', (records) => Object.assign(records, { site, project: { specialProjectType } })),
  );
  const from = lines.indexOf('[Customer:]') + 1;
  expect(lines.slice(from, lines.indexOf('', from))).toEqual(said);
});

it('begins with the customer and the machines', () => {
  const lines = printed(
    changed('cooling', ({ test, site, equipment }) => {
      Object.assign(test, { notes: 'Filter replaced', timestamp_created: undefined });
      site!.location!.zip = '';
      Object.assign(equipment!, { ah_make: '', evaporator_serial: '' });
    }),
  );
  expect(lines.slice(0, lines.indexOf('[System Info & Weather Data]'))).toEqual([
    '[Title: A/C System Overview Report]',
    'Coordinates: 41.7508, -88.1535',
    '',
    'Notes: Filter replaced',
    '',
    '[Customer:]',
    'Maria Delgado',
    '418 Alder Lane',
    'maria.delgado@example.com',
    '(630) 555-0142',
    '',
    '[System ID:]',
    'Barcode: ZV-2114-07731',
    'Coords: 41.7508, -88.1535',
    'Condenser: ',
    'Make: Northfield',
    'Model: AC16-036-230',
    'S/N: 2114E07731',
    '',
    'Air Handler: ',
    'Model: AHV-36-B',
    'S/N: 2109K11482',
    '',
    'Evaporator: ',
    'Make: Northfield',
    'Model: CPL-3642',
    '',
  ]);
});

it.each([
  ['cooling', 2, true, 'Circuit: 2'],
  ['cooling', undefined, true, 'Circuit: 1'],
  ['cooling', undefined, undefined, undefined],
  ['furnace', undefined, true, undefined],
] as const)('names the circuit of a %s test: %s, among several: %s', (kind, tested_circuit, multi_circuit, line) => {
  const records = changed(kind, ({ test, equipment }) => {
    Object.assign(test.data!, { tested_circuit });
    Object.assign(equipment!, { multi_circuit });
  });
  expect(printed(records).find((one) => one.startsWith('Circuit'))).toBe(line);
});

it('names the circuit, too, if only the project says that there are several', () => {
  const records = changed('cooling', ({ project }) => void Object.assign(project, { multi_circuit_mode: true }));
  expect(printed(records)).toContain('Circuit: 1');
});

it('names the place of a customer whose country has no states', () => {
  const abroad = changed('cooling', ({ site }) => {
    Object.assign(site!.location!, { city: 'Graz', state: '', zip: '8010' });
  });
  expect(printed(abroad)).toContain('Graz, 8010');
});

it.each([
  ['', 'Ann', 'Lee', 'Ann Lee'],
  ['', '', 'Lee', 'Lee'],
  ['Lee Dairy', 'Ann', 'Lee', 'Lee Dairy'],
])('names the customer "%s", "%s" "%s"', (name, first_name, last_name, shown) => {
  const lines = printed(
    changed('cooling', ({ site }) => Object.assign(site!.customer!, { name, first_name, last_name })),
  );
  expect(lines[lines.indexOf('[Customer:]') + 1]).toBe(shown);
});

describe('its readings', () => {
  it.each<{ of: string; records: () => TestRecords; units?: Partial<UnitSettings>; has: string[]; lacks: RegExp }>([
    {
      of: 'a cooling test in °C',
      records: () => changed('cooling', ({ test }) => Object.assign(test.data!, { superheat: 0 })),
      units: { temperature: 'C' },
      has: ['L/P (PSIG/C): 118.0 / 4.2', 'Superheat (K): 0.0', 'Elevation (m): 195.1', 'Temp Split: 11.1 K'],
      lacks: /^COP|Vapor|\{/,
    },
    {
      of: 'an older test with one gauge',
      records: () =>
        changed('cooling', ({ test }) =>
          Object.assign(test.data!, { superheat: 0, subcooling: 0, pressure_condenser: null }),
        ),
      has: ['Superheat (F): 0.0', 'Subcooling (F): --'],
      lacks: /\{/,
    },
    {
      of: 'captured power',
      records: () => changed('cooling', ({ test }) => Object.assign(test, { electrical_capture_type: 'Power' })),
      has: ['Condenser Power Factor: --', 'Condenser Power (W): 1,463', 'AHU Voltage: 110.0', 'AHU Power Factor: 0.95'],
      lacks: /Condenser (Voltage|Amperage)/,
    },
    {
      of: 'a heat pump in winter',
      records: SAVED_TESTS.heatPump,
      has: ['Vapor Line Temp (F): 155.0', 'COP: 4.82'],
      lacks: /umidification|^EER|Discharge/,
    },
    {
      of: "a program's heat pump in winter",
      records: () => changed('heatPump', ({ test }) => Object.assign(test, { specialTestType: 'A/C System Snapshot' })),
      has: ['Vapor Line Temp (F): 155.0', 'COP: 4.82'],
      lacks: /umidification|^EER|Discharge/,
    },
    {
      of: "a program's heat pump whose power nobody has measured",
      records: () =>
        changed('heatPump', ({ test }) => {
          test.specialTestType = 'A/C System Snapshot';
          test.data!.cop = test.data!.power_total = undefined;
        }),
      has: ['Vapor Line Temp (F): 155.0', 'COP: --'],
      lacks: /umidification|^EER|Discharge/,
    },
    {
      of: "a program's air conditioner that warms the air, its power not measured",
      records: () =>
        changed('cooling', ({ test }) =>
          Object.assign(test.data!, {
            temperature_leaving_dry_bulb: 95,
            temperature_split: -20,
            efficiency: undefined,
          }),
        ),
      has: ['EER: --'],
      lacks: /^COP|Vapor/,
    },
    {
      of: "a program's heat pump that doesn't heat",
      records: () =>
        changed('heatPump', ({ test }) => {
          test.specialTestType = 'A/C System Snapshot';
          test.data!.cop = 0;
        }),
      has: ['Vapor Line Temp (F): 155.0', 'COP: 0.00'],
      lacks: /umidification|^EER|Discharge/,
    },
    {
      of: 'a refrigerated case',
      records: SAVED_TESTS.refrigeration,
      has: ['[Case Measurements]', 'Case (F) / DTD (F): 33.0/9.0', 'EER: 6.1', 'COP: 1.80'],
      lacks: /Airflow|TESP|System Type/,
    },
    {
      of: "a refrigerated case with a condenser difference of the user's own",
      records: () =>
        changed('refrigeration', ({ test }) => {
          test.efficiency_seasonal = 'Custom';
          test.targets!.temperature_difference_condenser = 18;
        }),
      has: ['CTOA (F): 18.0'],
      lacks: /^CTOA .*--/,
    },
    {
      of: 'a static pressure with its second decimal, and a "Split System"',
      records: () =>
        changed('cooling', ({ test }) => {
          test.system_type = 'Split System';
          test.data!.pressure_static_total_external = 0.54;
        }),
      has: ['TESP (inH2O): 0.54', 'AHU Voltage: 110.0'],
      lacks: /Indoor Fan/,
    },
    {
      of: 'air that takes up water',
      records: () =>
        changed('cooling', ({ test }) =>
          Object.assign(test.data!, { dehumidification: -1.26, dehumidification_alt: 0.16 }),
        ),
      has: ['Humidification: 1.3 lb/hr', 'Humidification: 0.2 gal/hr'],
      lacks: /Dehumidification/,
    },
    {
      of: 'a furnace with two stages',
      records: () => changed('furnace', ({ test }) => Object.assign(test.data!, { coaf_low_fire: 593 })),
      units: { temperature: 'C', static_pressure_units: 'Pa', capacity_units: 'kWh' },
      has: [
        '[Title: Gas Furnace Report]',
        'Ambient CO (ppm) 0',
        'CO (ppm): 12 / 23',
        'COaf (ppm): 593 / 47',
        'O2 (%) 7.3',
        'ATM (PSIA): 14.402',
        'Manifold Press. (Pa): 418 / 881',
        'Inlet Pressure (Pa): 2,538',
        'Temp Rise: 21.2 / 27.0 K',
        'Rated Input: 15.24 kW / 23.45 kW',
      ],
      lacks: /Gas Leak|Stability|Return %RH/,
    },
    {
      of: 'a boiler whose cells nobody has counted',
      records: () =>
        changed('furnace', ({ test, equipment }) => {
          equipment!.heat_type = '70+ Boiler';
          test.data!.co_cell_3 = 450;
        }),
      has: ['CO (ppm): 23 / -- / 450'],
      lacks: /O2.*\//,
    },
    {
      of: 'a furnace with one electrical reading, which is 0',
      records: () =>
        changed('furnace', ({ test }) => {
          for (const key of Object.keys(test.data!))
            if (/voltage|current_|polarity|mfd_|pf_|watts_/.test(key)) Object.assign(test.data!, { [key]: null });
          Object.assign(test.data!, { voltage_low: 0, thermocouple: null });
        }),
      has: ['[Electrical Measurements]', 'Low Voltage: 0.0'],
      lacks: /Incoming|Flame|Thermocouple/,
    },
    {
      of: 'nothing',
      records: SAVED_TESTS.empty,
      has: ['System Stability: Undetermined', 'Actual: -- / --'],
      lacks: /System ID|undefined|NaN/,
    },
  ])('of $of', ({ records, units, has, lacks }) => {
    const lines = printed(records(), units);
    expect(lines).toEqual(expect.arrayContaining(has));
    expect(lines.filter((line) => lacks.test(line))).toEqual([]);
  });
});
