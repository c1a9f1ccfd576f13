/*
 * Checks which texts and icons `systemReport` puts on a page, by reading its marks and not a
 * finished document. A case takes a saved test, changes it in place, builds the report through
 * `report` and looks up a line by its printed label. The helpers rely on the order in which
 * `rowMarks` gives its marks: label, value, range icon, badge. The last group is about layout: it
 * measures the texts with the same typeface the report was built with and looks for collisions.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import { UNIT_CHOICES, type UnitSettings } from '../../global-vars/unit-settings';
import type { Page, TextMark } from '../paper/drawing';
import { textWidth, type Typeface } from '../paper/typeface';
import { writerForTests } from '../paper/writer.fixture';
import type { TestRecords } from '../report-records';
import type { ReportTemplate } from '../report-template';
import { SAVED_TESTS, templateFor, usersUnits } from '../saved-tests.fixture';
import { placed, readSlot, type Row } from './section';
import { systemReport } from './system-report';

/**
 * Set once before the tests run. The tables of `it.each` are read earlier than that, so they must
 * not use it; `report` and `collisions` may, as they are called from within a test.
 */
let face: Typeface;
beforeAll(async () => void ({ face } = await writerForTests()));

/**
 * What a case wants other than the defaults: some of the user's units, and some fields of the
 * template, such as what a section shows.
 */
interface Wanted {
  units?: Partial<UnitSettings>;
  choices?: Partial<ReportTemplate>;
}

/**
 * The template is picked by the kind of test, so a case that changes `specialTestType` has to do
 * so before it calls this.
 */
const report = (records: TestRecords, { units, choices }: Wanted = {}) => {
  const template = templateFor(records.test.specialTestType, choices);
  return systemReport({ ...records, template, settings: usersUnits(units), face });
};

/**
 * Keeps the order of the marks. With boxes and pictures gone, a label and its value are
 * neighbours.
 */
const textsOf = (page: Page): TextMark[] => page.marks.filter((mark) => mark.what === 'text');

/** Each label with the value that stands in its line. */
function linesOf(page: Page): Record<string, string> {
  // Two texts in a row belong together if they have the very same baseline. A label that is not on
  // the page has no entry, which is how a case can ask for `undefined`. Where a label stands
  // twice, the later line counts.
  const texts = textsOf(page);
  return Object.fromEntries(
    texts.flatMap(({ text, y }, at) => (texts[at + 1]?.y === y ? [[text, texts[at + 1].text]] : [])),
  );
}

/** A test of one kind with some of its values set anew. */
const changed = (kind: keyof typeof SAVED_TESTS, change: (records: TestRecords) => void): TestRecords => {
  // The change is made in place, so this counts on `SAVED_TESTS` to hand out records of their own
  // at each call.
  const records = SAVED_TESTS[kind]();
  change(records);
  return records;
};
/**
 * A key given as null or undefined replaces the saved reading too; that is how a case takes a
 * reading away.
 */
const withData = (kind: keyof typeof SAVED_TESTS, data: TestRecords['test']['data']): TestRecords =>
  changed(kind, ({ test }) => Object.assign(test.data!, data));

/**
 * Takes away both measured pressures and both estimated ones. Cases that need estimates put them
 * after this, since the later value of a key wins.
 */
const NO_GAUGES = {
  pressure_evaporator: null,
  pressure_condenser: null,
  // As the engine notes them.
  pressure_evaporator_ghost: 0,
  pressure_condenser_ghost: 0,
};

describe('the lines of a report', () => {
  // `records` is a function, so that the data are made when the test runs. A label in `lines` is
  // written as printed, with the units already filled in, and `undefined` means that the line must
  // not be there.
  it.each<{ of: string; records: () => TestRecords; wanted?: Wanted; lines: Record<string, string | undefined> }>([
    {
      of: 'a gauge and a thermometer that read 0',
      // The other gauge still shows a pressure, so this 0 is a reading and is printed as such.
      records: () => withData('cooling', { pressure_evaporator: 0, temperature_outdoor_dry_bulb: 0 }),
      lines: { 'Low Pressure (PSIG/°F):': '0.0 / 39.6', 'Outdoor Air Temp (°F):': '0.0' },
    },
    {
      of: 'gauges that nobody has connected',
      // With 0 on both gauges the same reading counts as missing. The temperature beside it was
      // not changed and stays.
      records: () => withData('cooling', { pressure_evaporator: 0, pressure_condenser: 0 }),
      lines: { 'Low Pressure (PSIG/°F):': '-- / 39.6' },
    },
    {
      of: 'an empty system',
      // No superheat or subcooling at all is a finding of its own here, so 0 must not turn into
      // "--".
      records: () => withData('cooling', { superheat: 0, subcooling: 0 }),
      lines: { 'Superheat (°F):': '0.0', 'Subcooling (°F):': '0.0' },
    },
    {
      of: 'an older test without gauges',
      // The same subcooling of 0 as in the case before, but with pressures that are only
      // estimated: now it counts as missing.
      records: () =>
        withData('cooling', {
          ...NO_GAUGES,
          pressure_evaporator_ghost: 118,
          pressure_condenser_ghost: 350,
          subcooling: 0,
        }),
      lines: { 'Subcooling (°F):': '--' },
    },
    {
      of: 'a heat pump in winter, judged without gauges',
      // The counterpart for heating: here a superheat of 0 is kept although no gauge was
      // connected.
      records: () =>
        changed('heatPump', ({ test }) => {
          test.specialTestType = 'Non-Invasive Heat Pump: Heating Snapshot';
          const expected = { pressure_evaporator_ghost: 60, pressure_condenser_ghost: 350 };
          // The order matters: `expected` has to come after `NO_GAUGES`, whose zeros it replaces.
          Object.assign(test.data!, NO_GAUGES, expected, { superheat: 0 });
        }),
      lines: { 'Superheat (°F):': '0.0' },
    },
    {
      of: 'estimated pressures',
      // Estimates are printed in place of measured pressures and the superheat stays, but no
      // compression ratio is shown for them.
      records: () =>
        withData('cooling', { ...NO_GAUGES, pressure_evaporator_ghost: 118, pressure_condenser_ghost: 350 }),
      lines: {
        'High Pressure (PSIG/°F):': '350.0 / 106.7',
        'Superheat (°F):': '10.3',
        'Compression Ratio:': undefined,
      },
    },
    {
      of: 'one gauge, at the liquid line',
      // What a single gauge cannot tell is left out, while the target of the missing superheat is
      // still printed.
      records: () => withData('cooling', { ...NO_GAUGES, pressure_condenser: 350, superheat: undefined }),
      lines: { 'Subcooling (°F):': '11.6', 'Superheat (°F):': undefined, 'Superheat Target (°F):': '10.0' },
    },
    {
      of: 'a static pressure with its second decimal',
      records: () => withData('cooling', { pressure_static_total_external: 0.54 }),
      lines: { 'Total External Static Pres (inH2O):': '0.54' },
    },
    {
      of: 'a "Split System"',
      // This type of system has its two voltages named after the condenser and the AHU; the
      // package unit further down has other labels for them.
      records: () => changed('cooling', ({ test }) => (test.system_type = 'Split System')),
      lines: { 'Condenser Voltage:': '220.0', 'AHU Voltage:': '110.0' },
    },
    {
      of: 'no pressure at all',
      // Without even an estimate the pressure line changes its label, and the superheat is left
      // out although the saved test holds one. The targets do not depend on pressures and stay.
      records: () => withData('cooling', NO_GAUGES),
      lines: { 'Low Pressure (Non-Invasive):': '--', 'Superheat (°F):': undefined, 'Subcooling Target (°F):': '10.0' },
    },
    {
      of: 'a unit measured from phase to ground',
      // With `voltage_l1` gone, the two values to ground are printed as a pair, and the amperages
      // likewise.
      records: () =>
        withData('cooling', {
          voltage_l1: null,
          voltage_l1_ph_to_gnd: 119,
          voltage_l2_ph_to_gnd: 121,
          amperage_l1_ph_to_gnd: 7,
          amperage_l2_ph_to_gnd: 7.2,
        }),
      lines: { 'Condenser Voltage:': '119.0 / 121.0', 'Condenser Amperage:': '7.0 / 7.2' },
    },
    {
      of: 'three phases of which one is missing, in a package unit',
      records: () =>
        changed('cooling', ({ test }) => {
          Object.assign(test, { phase: 'Three', system_type: 'Package' });
          // The missing phase keeps its place as "--", so that the other two can still be told
          // apart by their position.
          test.data!.voltage_l3 = null;
        }),
      lines: { 'Voltage:': '220.0 / 110.0 / --', 'Power Factor:': '0.95', 'Indoor Fan Voltage:': '110.0' },
    },
    {
      of: 'metric units',
      records: SAVED_TESTS.cooling,
      wanted: { units: { temperature: 'C', airflow_units: 'm3/h', pressurece_units: 'Bar' } },
      lines: {
        'Suction Line Temp (°C):': '10.0',
        'Superheat (K):': '5.7',
        'Airflow, Estimated (m3/h):': '1,288',
        'Nom. Airflow (m³/h/Ton):': '680',
        'Atmospheric Pressure (Bar):': '0.990',
      },
    },
    {
      of: 'a furnace in metric units',
      records: SAVED_TESTS.furnace,
      wanted: { units: { static_pressure_units: 'Pa', capacity_units: 'kWh', pressurece_units: 'Bar' } },
      lines: { 'Manifold Press.:': '418 / 881', 'Meter Input:': '15.06 / 26.30', 'ATM (psia):': '14.402' },
    },
    {
      of: "a metric user's quick tests, which are kept in °F, psig and ft",
      // Shows that the quick tests are converted from fixed units: 50.1 °F is 10.06 °C and 391.9
      // psig is 27.02 bar. Numbers kept as text have to work as well. An end pressure of 0 drops
      // its line, and the length stays in feet.
      records: () =>
        changed('cooling', ({ project }) =>
          Object.assign(project, {
            temperature_start: '50.1',
            pressure_start: '391.9',
            pressure_end: 0,
            duct_attic_run_length: 24.9356,
          }),
        ),
      wanted: { units: { temperature: 'C', pressurece_units: 'Bar' }, choices: { section5: 'Pressure/Duct' } },
      lines: {
        'Start Temperature': '10.1 °C',
        'Start Pressure': '27.02 Bar',
        'End Pressure': undefined,
        'Length of Run': '24.9 ft.',
      },
    },
    {
      of: 'an older test, which keeps the fan efficacy per m³/h',
      // One CFM is about 1.699 m³/h, so 0.17 per m³/h makes 0.29 per CFM.
      records: () => withData('cooling', { power_fan_draw_ahu: 0.17 }),
      lines: { 'Fan Efficacy:': '0.29 W/SCFM' },
    },
    {
      of: 'a heat pump in winter',
      records: SAVED_TESTS.heatPump,
      lines: { 'Vapor Line Temp (°F):': '155.0', 'COP:': '4.82', 'EER:': undefined, 'Dehumidification:': undefined },
    },
    {
      of: 'a freezer at 0 °F',
      // A case temperature of 0 has to be printed as a reading, and "None" has to drop the other
      // lines of the head pressure controls.
      records: () =>
        changed('refrigeration', ({ equipment }) =>
          Object.assign(equipment!.targets!, { box_temperature: 0, head_pressure_controls: 'None' }),
        ),
      lines: {
        'Case Temp (°F) / DTD (°F):': '0.0 / 9.0',
        'Head Pres Ctrls:': 'None',
        'Min Cond Temp (°F):': undefined,
        'Humidity (%):': undefined,
        'Airflow, Estimated (SCFM):': undefined,
      },
    },
    {
      of: "a cold box with a condenser difference of the user's own",
      records: () =>
        changed('refrigeration', ({ test }) => {
          test.efficiency_seasonal = 'Custom';
          // A difference is converted without the offset of 32: 18 °F are 10 K.
          test.targets!.temperature_difference_condenser = 18;
        }),
      wanted: { units: { temperature: 'C' } },
      lines: { 'CTOA (K):': '10.0' },
    },
    {
      of: 'air that takes up water',
      // A negative value is printed without its sign, under the opposite label.
      records: () => withData('cooling', { dehumidification: -1.26, dehumidification_alt: -0.15 }),
      lines: { 'Humidification:': '1.3 lb/hr' },
    },
    {
      of: 'a furnace with two stages',
      // An oxygen reading of 0 prints "--" in its half of the line only, while a missing CAZ
      // pressure drops the whole line.
      records: () => withData('furnace', { o2: 0, pressure_caz: null }),
      lines: {
        'Ambient CO (ppm):': '0',
        'CO (ppm):': '12 / 23',
        'O2 (%):': '9 / --',
        'CAZ Pressure:': undefined,
        'Temp Rise:': '38.2 / 48.6°F',
      },
    },
    {
      of: 'a furnace whose gas valve was left as it was',
      records: () =>
        changed('furnace', ({ test, equipment }) => {
          // With one stage the lines hold a single value instead of a pair.
          equipment!.multi_stage_heat_system = false;
          Object.assign(test.data!, { pressure_manifold_after: null, pressure_manifold: 3.4 });
        }),
      lines: { 'Manifold Press.:': '3.40', 'Heat Output:': '82,553' },
    },
    {
      of: 'a system whose targets go by another rating than it has now',
      records: () =>
        changed('cooling', ({ test }) => {
          test.efficiency_seasonal = '10-12';
          // The rating in the targets goes before the one in the test: 14.5 divided by 3.412 is
          // 4.2, whereas 10 to 12 would have given about 2.9 to 3.5.
          test.targets!.efficiency_seasonal = 14.5;
        }),
      wanted: { units: { energy_ratings_units: 'SCOP' } },
      lines: { 'SCOP:': '4.2' },
    },
    {
      of: 'a boiler with three cells',
      records: () =>
        changed('furnace', ({ test, equipment }) => {
          // The number of cells is kept as text. The second cell has no reading but still holds
          // its place between the other two.
          Object.assign(equipment!, { heat_type: '70+ Boiler', num_of_cells: '3' });
          test.data!.temperature_stack_cell_3 = 388.4;
        }),
      lines: { 'Stack (°F):': '102.0 / -- / 388.4' },
    },
    {
      of: 'a test without any reading',
      records: SAVED_TESTS.empty,
      lines: { 'Normalized:': '-- / --', 'Suction Line Temp (°F):': '--', 'System Stability:': 'Undetermined' },
    },
  ])('of $of', ({ records, wanted, lines }) => {
    const found = linesOf(report(records(), wanted).page);
    // The label is compared along with the value, so that a failure tells which line it is about.
    for (const [label, value] of Object.entries(lines)) expect([label, found[label]]).toEqual([label, value]);
  });

  it('name the instruments whose letters stand on the page, and no others', () => {
    const { page } = report(SAVED_TESTS.cooling());
    const legend = textsOf(page).filter(({ y }) => y === 7.71);
    // The whole legend is compared as one text, so an instrument too many fails just as one too
    // few does.
    expect(legend.map(({ text }) => text).join(' ')).toBe('Te Testo Fi Fieldpiece V iDVM510, volts A iDVM510, amperes');
  });
});

describe('the signs behind a value', () => {
  /** In the line of a label: how the value stands to its target, and what it was measured with. */
  function signsOf({ marks }: Page, label: string): string[] {
    // Skips the label and its value; the line's icons follow directly. The label has to be on the
    // page, since the place is counted from it.
    const after = marks.slice(marks.findIndex((mark) => mark.what === 'text' && mark.text === label) + 2);
    // The first mark that is no picture belongs to whatever comes after this line.
    const next = after.findIndex(({ what }) => what !== 'picture');
    return after.slice(0, next).flatMap((mark) => (mark.what === 'picture' ? mark.picture.replace(/\.\w+$/, '') : []));
  }
  /** Ideal from 6 to 18. */
  const superheat = { superheat: 10, superheat_ideal_low: 4, superheat_ideal_high: 8 };

  // Both limits belong to the band: with a target of 10, 4 below and 8 above, 5.9 is low by 0.1,
  // while 6 and 18 are normal. Without the lower limit the band is incomplete and there is no
  // verdict. An airflow of 100 lies 1000 under its lower limit of 1100. The badge does not depend
  // on any of this.
  it.each<[data: object, targets: object, label: string, ...signs: string[]]>([
    [{ superheat: 5.9 }, superheat, 'Superheat (°F):', 'low', 'calculated'],
    [{ superheat: 6 }, superheat, 'Superheat (°F):', 'normal', 'calculated'],
    [{ superheat: 18 }, superheat, 'Superheat (°F):', 'normal', 'calculated'],
    [{ superheat: 18.1 }, superheat, 'Superheat (°F):', 'high', 'calculated'],
    [{}, { superheat_ideal_low: undefined }, 'Superheat (°F):', 'calculated'],
    [{ airflow_estimated: 100 }, {}, 'Airflow, Estimated (SCFM):', 'low', 'calculated'],
    // What the system is designed for is no reading.
    [{ airflow_estimated: 100, temperature_split: null }, {}, 'Airflow, Estimated (SCFM):', 'calculated'],
    [{}, {}, 'Condenser Voltage:', 'idvm510-voltage'],
    [{}, {}, 'Condenser Amperage:', 'idvm510-current'],
  ])('of %o with the targets %o, %s', (data, targets, label, ...signs) => {
    const records = changed('cooling', ({ test }) => {
      Object.assign(test.data!, data);
      // The targets of the row come last, so they can replace the saved ones and those of the
      // airflow.
      Object.assign(test.targets!, { airflow_estimated: 1200, airflow_estimated_ideal_low: 100 }, targets);
    });
    expect(signsOf(report(records, { choices: { show_range_indicators: true } }).page, label)).toEqual(signs);
    const verdicts = ['low', 'normal', 'high'];
    const others = signs.filter((sign) => !verdicts.includes(sign));
    // The same records with the indicators switched off: the verdict must go, but the sign of the
    // source must stay.
    expect(signsOf(report(records, { choices: { show_range_indicators: false } }).page, label)).toEqual(others);
  });
});

describe('the signs of a furnace', () => {
  /** Between the texts of a label's line: whether its value is good. */
  const signAt = (data: object, label: string, cells = 0, targets = {}): string | undefined => {
    const records = changed('furnace', ({ test, equipment }) => {
      Object.assign(test.data!, data);
      Object.assign(test.targets!, targets);
      // With 0 cells the equipment stays the saved furnace.
      if (cells) Object.assign(equipment!, { heat_type: '70+ Boiler', num_of_cells: String(cells) });
    });
    const { marks } = report(records, { choices: { show_range_indicators: true } }).page;
    // Right behind the label and its value comes the range icon, if there is one, because
    // `rowMarks` adds it before the badge.
    const after = marks[marks.findIndex((mark) => mark.what === 'text' && mark.text === label) + 2];
    return after?.what === 'picture' ? after.picture : undefined;
  };

  // Two printed values share one icon, and the one farthest outside its band decides: 450 after a
  // good 25 makes the line high. A value that is null cannot be placed in a band and is passed
  // over, so the other one decides alone.
  it.each([
    ['Manifold Press.:', { pressure_manifold: 1.7, pressure_manifold_after: 3.5 }, 'normal.png'],
    ['Manifold Press.:', { pressure_manifold: 3.5, pressure_manifold_after: 4.4 }, 'high.png'],
    ['Ambient CO (ppm):', { co_ambient: 9 }, 'normal.png'],
    ['Ambient CO (ppm):', { co_ambient: 70 }, 'high.png'],
    ['COaf (ppm):', { coaf: 25, coaf_low_fire: 450 }, 'high.png'],
    ['CO (ppm):', { co: null, co_low_fire: 450 }, 'high.png'],
    ['CO (ppm):', { co: 25, co_low_fire: null }, 'normal.png'],
    // A sound low fire takes more air.
    ['O2 (%):', { o2: 7.3, o2_low_fire: 13 }, 'normal.png'],
  ])('%s judges what it prints: %o', (label, data, sign) => expect(signAt(data, label)).toBe(sign));

  it('go by the limit of each fire, and in older tests by the one that both had', () => {
    const reading = { co: 25, co_low_fire: 82 };
    // A target of 0 with 63 above it allows up to 63, so a reading of 82 is 19 too high. All three
    // fields are needed, since a band that lacks one gives no verdict.
    const ofLowFire = { co_low_fire: 0, co_low_fire_ideal_low: 0, co_low_fire_ideal_high: 63 };
    expect(signAt(reading, 'CO (ppm):', 0, ofLowFire)).toBe('high.png');
    // Without targets of its own the low fire is judged by the common limit, which 82 still meets.
    expect(signAt(reading, 'CO (ppm):')).toBe('normal.png');
  });

  // Run with two cells, so the third cell and the low fire are not on the page. Their 450 must not
  // mark a line in which the reader sees only good values.
  it.each([
    ['CO (ppm):', { co: 25, co_cell_2: 450 }, 'high.png'],
    ['CO (ppm):', { co: 25, co_cell_2: 30, co_cell_3: 450, co_low_fire: 450 }, 'normal.png'],
    ['O2 (%):', { o2: 0, o2_cell_2: 7.3 }, 'normal.png'],
    ['O2 (%):', { o2: 3.9, o2_cell_2: 15 }, 'high.png'],
  ])('%s judges the worst of two cells, and no value that is not printed: %o', (label, data, sign) =>
    expect(signAt(data, label, 2)).toBe(sign),
  );
});

describe('whatever a test holds', () => {
  const LONG = 'Wolfeschlegelsteinhausenbergerdorff of the Northern Valleys';
  // Fills the records with the widest contents a report may have to cope with, and hands back the
  // same object.
  const longest = (records: TestRecords): TestRecords => {
    const { test, site, equipment } = records;
    test.test_name = test.notes = LONG.repeat(12);
    // Only numbers are replaced, so a reading that is missing stays missing. The sign and the many
    // digits make the texts wide.
    for (const key of Object.keys(test.data ?? {}) as (keyof NonNullable<typeof test.data>)[])
      if (typeof test.data![key] === 'number') Object.assign(test.data!, { [key]: -12345.678 });
    // Has to come after the loop above, which would overwrite these. All three legs are filled
    // because the line for three phases prints three values side by side.
    for (const leg of [1, 2, 3])
      Object.assign(test.data ?? {}, { [`voltage_l${leg}`]: 238.64, [`amperage_l${leg}`]: 138.64 });
    Object.assign(test, { phase: 'Three', metering_device: 'Capillary Tube', refrigerant: { name: 'R1234ze(E)' } });
    Object.assign(site?.customer ?? {}, { last_name: LONG, email: `${LONG}@example.com` });
    // Picks the fields that hold free text by their names, and leaves the others, which may decide
    // what is printed, as they are.
    for (const field of Object.keys(equipment ?? {}))
      if (/make|model|serial|name|barcode/.test(field)) Object.assign(equipment!, { [field]: LONG });
    return records;
  };
  // One entry for each choice of each unit, with the other units left at their defaults.
  // Combinations are not tried.
  const units = Object.entries(UNIT_CHOICES).flatMap(([field, choices]) =>
    choices.map((choice) => ({ [field]: choice }) as Partial<UnitSettings>),
  );

  it.each(['cooling', 'heatPump', 'refrigeration', 'furnace', 'empty'] as const)(
    'no text of a report runs into another one or off the page: %s',
    (kind) => {
      for (const records of [SAVED_TESTS[kind](), longest(SAVED_TESTS[kind]())])
        for (const choice of units) {
          const { page } = report(records, { units: choice, choices: { logo_position: 'Header' } });
          // The list is empty if all is well; otherwise it names the texts, and the message tells
          // which unit was chosen.
          expect(collisions(page), JSON.stringify(choice)).toEqual([]);
        }
    },
  );

  it('keeps all lines within their panel, however many there are', () => {
    const slot = readSlot(templateFor('').json.section1!);
    // The contents of the rows do not matter, as `placed` looks only at how many there are.
    const rows = (count: number) => placed(slot, Array<Row>(count).fill({ label: '', value: '' })).map(({ y }) => y);
    // A few lines keep the full step of 0.2.
    expect(rows(3)).toEqual([1.55, 1.75, 1.95]);
    // Thirteen lines still do: twelve steps of 0.2 below 1.55 end at 3.95.
    expect(rows(13).at(-1)).toBeCloseTo(3.95);
    // Sixteen would need 3 inches, more than there is, so they move closer until the last one
    // stands 0.1 above the lower edge.
    expect(rows(16).at(-1)).toBeCloseTo(slot.yOrigin + slot.height - 0.1);
  });

  it('loses no notes where both sections that print them were left out', () => {
    const records = changed('cooling', ({ test }) => (test.notes = 'Coil washed'));
    // Section 4 is set to something without notes, so it depends on section 5 whether they are
    // printed on the page or have to be handed on in `further`.
    const furtherWith = (section5: ReportTemplate['section5']) =>
      report(records, { choices: { section4: 'Pressure/Duct', section5 } }).further;
    expect(furtherWith('Geolocation')).toEqual([{ heading: 'Notes', text: 'Coil washed' }]);
    expect(furtherWith('Performance Calculations')).toEqual([]);
  });

  it('names a customer who has only one of the two names', () => {
    const name = { name: '', first_name: '', last_name: 'Lee' };
    const records = changed('cooling', ({ site }) => Object.assign(site!.customer!, name));
    // Compares whole texts, so a blank left over from the missing first name would fail.
    expect(textsOf(report(records).page).map(({ text }) => text)).toContain('Lee');
  });

  it('prints a long address whole, in letters that can be read', () => {
    const address = '12345 North Martin Luther King Junior Boulevard, Building C, Apartment 1204';
    const records = changed('cooling', ({ site }) => Object.assign(site!.location!, { address }));
    // Picks the customer's block by its left edge and its range of heights on the page.
    const customer = textsOf(report(records).page).filter(({ x, y }) => x === 0.25 && y > 8 && y < 10.5);
    // The address may be broken over several lines, so they are joined again before the search.
    expect(customer.map(({ text }) => text).join(' ')).toContain(address);
    // Rules out that the address was made to fit by shrinking it: no text of the block may be
    // smaller than 8 points.
    expect(Math.min(...customer.map(({ size }) => size))).toBeGreaterThanOrEqual(8);
  });

  /** Texts that touch, and those that leave the printed part of the page. */
  function collisions(page: Page): string[] {
    // Boxes in inches, with `y` growing downwards. A text reaches from its baseline up by 0.7 of
    // its size, at 72 points to the inch: 8 points make 0.078. What hangs below the baseline is
    // not counted, and empty texts take no room.
    const boxes = textsOf(page)
      .filter(({ text }) => text)
      .map((mark) => ({
        text: mark.text,
        left: mark.x,
        right: mark.x + textWidth(face, mark.text, mark),
        top: mark.y - (mark.size * 0.7) / 72,
        bottom: mark.y,
      }));
    const outside = boxes.filter(({ left, right, bottom }) => left < 0.2 || right > 8.3 || bottom > 10.75);
    // Compares each pair once, by looking only at the texts that come later. Two boxes collide if
    // they overlap in both directions; edges that merely meet do not count.
    const touching = boxes.flatMap((one, at) =>
      boxes
        .slice(at + 1)
        .filter(
          (other) =>
            one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom,
        )
        .map((other) => `${one.text} | ${other.text}`),
    );
    return [...outside.map(({ text }) => text), ...touching];
  }
});
