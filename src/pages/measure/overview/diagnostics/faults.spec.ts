/*
 * Checks how faults are marked and explained, and that a finding leads to the right card. The
 * first two groups mostly feed small hand-made records to the marks and texts. The last group runs
 * whole engines and follows each finding as the page does: `cellOfFinding` gives a position and a
 * view, `detailCard` builds the card there, and its name and verdict are compared with the
 * finding. Its long loop gathers contradictions in a set instead of stopping at the first, so one
 * failing run names them all.
 */
import { describe, expect, it } from 'vitest';
import refrigerants from '../../../../assets/json/refrigerants.json' with { type: 'json' };
import { createEngine } from '../../../../providers/engine/create-engine';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { takeRefrigerantTable } from '../../../../providers/engine/system/refrigerant-choice';
import { FAULT_CHECKS } from '../../../../providers/engine/diagnostics/fault-checks';
import { getDiagnosticsTitle } from '../../../../providers/engine/diagnostics/titles';
import {
  COMMON_VOTES,
  EXPANSION_VALVE_VOTES,
  OTHER_DEVICE_VOTES,
} from '../../../../providers/engine/diagnostics/votes';
import { systemOnTarget } from '../../../../providers/engine/fixtures/on-target.fixture';
import { SYSTEM_FAULTS, type DataKey, type SystemFault } from '../../../../providers/engine/state/keys';
import type { AnalysisItem } from '../../../../providers/engine/state/families';
import { engineWith } from '../../../../providers/engine/fixtures/engine.fixture';
import { GENERAL_RANGE } from '../cards/card-row';
import { detailCard } from '../cards/detail-card';
import { cardLines } from '../modal/card-lines';
import { detailsFlag, faultMarks } from '../../../../components/faults/fault-marks';
import { explainFault } from '../../../../components/faults/fault-texts';
import { cellOfFinding } from './finding-cells';

describe('marks of a fault', () => {
  // Each expected string joins up to three parts: `clear` if the fault may be cleared, the score
  // if it is shown, and the mark. A low airflow with score 1 gives `clear 1` because it has no
  // mark, and rows with format 1 show no score.
  it.each<[AnalysisItem['type'], number, 0 | 1, string]>([
    ['key_factors', 5, 0, '5 red'],
    ['low_airflow', 4, 0, 'clear 4 red'],
    ['low_airflow', 1, 0, 'clear 1'],
    ['high_airflow', 4, 0, '4 red'],
    ['high_airflow', 5, 0, 'clear 5 red'],
    ['low_airflow', 10, 0, '10 yellow'],
    ['low_airflow', 14, 0, 'yellow'],
    ['suction_line_temp_high', 20, 0, 'black'],
    ['stability', 20, 1, 'clear unstable'],
    ['liquid_line_below_ambient', 14, 1, 'caution'],
    ['low_evaporator_load', 14, 1, 'clear caution'],
  ])('%s with score %i, format %i: %s', (type, score, format, expected) => {
    const marks = faultMarks({ title: '', type, score, format }, false);
    // The filter drops absent parts, so a row proves their absence as well as their presence.
    expect([marks.canClear && 'clear', marks.score, marks.mark].filter(Boolean).join(' ')).toBe(expected);
    // With the second argument true nothing may be cleared, not even in the rows that begin with
    // `clear`.
    expect(faultMarks({ title: '', type, score, format }, true).canClear).toBe(false);
  });

  // The rows without a score match the page, which opens `key_factors` and `stability` from a
  // finding without passing one.
  it.each([
    ['stability', undefined, 'yellow'],
    ['stability', 20, 'black'],
    ['low_evaporator_load', 14, 'yellow'],
    ['suction_line_temp_high', 20, 'black'],
    ['key_factors', undefined, 'red'],
  ] as const)('the details of %s with score %s show %s', (type, score, flag) => {
    expect(detailsFlag(type, score)).toBe(flag);
  });
});

describe('explanations of faults', () => {
  // Returns the inner text of each list item. The lazy pattern ends at the nearest closing tag, so
  // neighbouring items stay apart, and the dot does not cross a line break, so an item must stand
  // on one line.
  const listed = (markup: string): string[] => [...markup.matchAll(/<li>(.*?)<\/li>/g)].map(([, item]) => item);

  it.each([
    ['Piston', ['Superheat']],
    ['TXV', []],
  ])('name what still moves on a %s system', (metering_device, expected) => {
    // Superheat is the one value still moving. A piston system names it, while a valve system
    // gives an empty list from the same data.
    const stable = { temperature_split: true, temperature_liquid_line: true, superheat: false };
    expect(listed(explainFault('stability', { metering_device, stable, data: {} }))).toEqual(expected);
  });

  it('count a reading of 0 as entered', () => {
    // The superheat of 0 must count as a reading and the null must not, which leaves subcooling as
    // the one item asked for.
    const data = {
      temperature_suction_line_condenser: 50,
      temperature_liquid_line: 90,
      superheat: 0,
      subcooling: null,
    };
    expect(listed(explainFault('key_factors', { data }))).toEqual(['Subcooling']);
    // Once both air temperatures are known, the outdoor temperature is asked for too; the check
    // above shows that it is not named without them.
    const air = { temperature_entering_dry_bulb: 75, temperature_leaving_dry_bulb: 55 };
    const withoutOutdoor = { ...data, ...air, subcooling: 10 };
    expect(listed(explainFault('key_factors', { data: withoutOutdoor }))).toEqual(['Outdoor Air Temperature']);
  });

  it.each([
    ['a piston', { metering_device: 'Piston' }, ['Return Air Humidity']],
    ['a piston that heats', { metering_device: 'Piston', heats: true }, []],
    ['a capillary tube in a cooler', { metering_device: 'Cap. Tube', refrigerates: true }, []],
    ['a valve', { metering_device: 'TXV' }, []],
  ])('ask for the humidity where a chart needs it: %s', (_, system, expected) => {
    // Each name gets the prefix `temperature_` and a reading of 70. With superheat and subcooling
    // filled as well, humidity is the one thing left to ask for, so an empty list means that the
    // system does not need it.
    const readings = [
      'suction_line_condenser',
      'liquid_line',
      'outdoor_dry_bulb',
      'entering_dry_bulb',
      'leaving_dry_bulb',
    ];
    const data = {
      ...Object.fromEntries(readings.map((name) => [`temperature_${name}`, 70])),
      superheat: 9,
      subcooling: 9,
    };
    expect(listed(explainFault('key_factors', { ...system, data }))).toEqual(expected);
  });

  it.each([
    ['EXV', 3],
    ['Piston', 1],
    [undefined, 1],
  ])('fit the metering device %s', (metering_device, paragraphs) => {
    // Splitting at the opening tag yields one piece more than there are paragraphs: two tags make
    // three pieces, hence the subtraction. An unknown device gets the single paragraph of a
    // piston.
    const text = explainFault('refrigerant_overcharge', { metering_device, data: {} });
    expect(text.split('<p>').length - 1).toBe(paragraphs);
  });

  // The limits are compared as markup, entities included, with both units rounded as the text
  // shows them: 65 - 32 = 33, and 33 / 1.8 gives 18.3.
  it.each([
    ['check_liquid_line_probe_placement', 'more than 135&deg;F (57&deg;C)'],
    ['low_evaporator_load', 'return air is below 68&deg;F (20&deg;C), or its wet bulb is below 55&deg;F (12.8&deg;C)'],
    ['inadequate_compressor_cooling', 'above 65&deg;F (18.3&deg;C)'],
    ['temperature_discharge_line_temp', 'Above 225&deg;F (107&deg;C)'],
    ['voltage_imbalance_condenser', 'Less than 2% between the legs'],
    ['airflow_measured_vs_estimated_low', 'more than 10% apart'],
  ])('name where the fault begins: %s', (fault, limit) => {
    expect(explainFault(fault, { data: {} })).toContain(limit);
  });

  it('look indoors for the condenser of a heat pump that heats', () => {
    expect(explainFault('dirty_condenser', { data: {}, heats: true })).toContain('the indoor coil is the condenser');
  });

  // Patterns with `.*` also fix the order: the head pressure has to be mentioned before the sight
  // glass or the solenoid valve, on the same line.
  it.each<[SystemFault, RegExp]>([
    ['low_airflow', /defrost heater/],
    ['dirty_condenser', /condenser fans/],
    ['refrigerant_undercharge', /head pressure first.*sight glass/],
    ['liquid_line_restriction', /head pressure first.*solenoid valve/],
  ])('fit a cold box: %s', (fault, advice) => {
    const text = explainFault(fault, { metering_device: 'TXV', data: {}, refrigerates: true });
    expect(text).toMatch(advice);
    expect(text).not.toMatch(/furnace|heat exchanger|register|house/);
  });

  it('and a title belong to each fault that is found, but for five that say it all in their title', () => {
    // A fault counts as found if it has a check of its own or if some reading above, inside or
    // below its range votes for it. Effects may be missing, so they add an empty list.
    const votes = [...OTHER_DEVICE_VOTES, ...EXPANSION_VALVE_VOTES, ...COMMON_VOTES]
      .flatMap(({ above, inside, below }) => [above, inside, below])
      .flatMap((effect) => effect?.votes ?? []);
    const found = SYSTEM_FAULTS.filter((fault) => fault in FAULT_CHECKS || votes.includes(fault));
    expect(found.filter((fault) => !getDiagnosticsTitle(fault))).toEqual([]);
    // The comparison is exact, so a new fault without an explanation fails here, and so does an
    // explanation added for one of these five. The order is that of `SYSTEM_FAULTS`.
    expect(found.filter((fault) => !explainFault(fault, { data: {} }))).toEqual([
      'power_factor_compressor_low',
      'nist_suction_line',
      'nist_liquid_line',
      'sensible_capacity_low',
      'sensible_capacity_low_85',
    ]);
  });
});

/**
 * The readings that the last test throws off one at a time.
 */
const READINGS = [
  'pressure_evaporator',
  'pressure_condenser',
  'temperature_suction_line_condenser',
  'temperature_liquid_line',
  'temperature_leaving_dry_bulb',
  'relative_humidity_leaving',
  'airflow',
  'power_condenser',
  'power_ahu',
  'temperature_discharge_line',
  'pressure_static_total_external',
  'temperature_outdoor_dry_bulb',
] as DataKey[];

describe('a finding opens the card of its quantity', () => {
  const addresses = { trainingURL: '', weatherAttributionURL: '' };
  // A finding without a cell passes an undefined position and an empty view on to `detailCard`, so
  // it shows up as a wrong name instead of an exception.
  const cardOf = (finding: string, engine: RAVAzedavo): string | undefined => {
    const [position, view] = cellOfFinding(finding, engine) ?? [];
    return detailCard(engine, position, view ?? '', addresses).link.name;
  };

  it.each([
    ['refrigerantOverchargeData', 'efficiency', {}],
    ['fixedLowAirflowData', 'efficiency', {}],
    ['defaultHeatPumpData', 'Heat Pump', { temperature_liquid_line: 120 }],
    ['refrigerationDemoData', 'Refrigeration', {}],
  ] as const)('among the readings of %s', (load, mode, changes) => {
    // The mode is set on the engine and on the globals before the readings are loaded, and the
    // changes come after the load so that they win over the loaded values.
    const { engine, globals } = createEngine();
    takeRefrigerantTable(engine, refrigerants);
    engine.mode = globals.mode = mode;
    engine[load]();
    Object.assign(engine.data, changes);
    engine.runCalculations();
    const findings = engine.diagnostics.single_point_analysis?.map(({ type }) => type) ?? [];
    // Without this line, an engine that finds nothing would pass the comparison of two empty
    // lists.
    expect(findings.length).toBeGreaterThan(0);
    expect(findings.map((finding) => cardOf(finding, engine))).toEqual(findings);
  });

  // The two pressures have places of their own during the guided charge; the liquid line has none
  // there and must be found in the later tables.
  it.each(['pressure_evaporator', 'pressure_condenser', 'temperature_liquid_line'])(
    'while the guided charge has the large dials: %s',
    (finding) => {
      const engine = engineWith({ system: { showChargeAirflow: true, metering_device: 'TXV' } });
      expect(cardOf(finding, engine)).toBe(finding);
    },
  );

  // Each mode runs 2 devices x 12 readings x 2 factors x 2 kinds of airflow, which makes 96
  // engines.
  it.each(['efficiency', 'nist-efficiency', 'Heat Pump', 'nist-efficiency-hp', 'Refrigeration'] as const)(
    'which never contradicts it, in mode %s',
    (mode) => {
      const heating = mode === 'Heat Pump' || mode === 'nist-efficiency-hp';
      const contradictions = new Set<string>();
      let findings = 0;
      for (const metering_device of ['TXV', 'Piston'])
        for (const key of READINGS)
          for (const factor of [0.75, 1.3])
            for (const airflow of ['measured', 'estimated']) {
              const outdoor = heating ? 40 : 90;
              // A fresh system on target for each run keeps the scaled reading from mixing with
              // changes of an earlier run.
              const engine = systemOnTarget({ mode, refrigerant: 'R410A', metering_device, outdoor });
              if (!engine) throw new Error('No such system');
              // A missing reading turns into NaN and a zero stays 0; both become undefined here,
              // so the engine sees no reading. An outdoor temperature of 40 becomes 30 or 52.
              engine.data[key] = Number(engine.data[key]) * factor || undefined;
              // This has to follow the scaling, or a scaled airflow would put a measured value
              // back.
              if (airflow === 'estimated') engine.data.airflow = undefined;
              engine.runCalculations();
              for (const { type, title } of engine.diagnostics.single_point_analysis ?? []) {
                findings += 1;
                const [position, view] = cellOfFinding(type, engine) ?? [];
                const { link, description } = detailCard(engine, position, view ?? '', addresses);
                if (heating && /cools|cool down|removes|lowers the air/.test(description ?? ''))
                  contradictions.add(`${title}: speaks of cooling`);
                // The verdict alone is used, so `String` is enough as a formatter.
                const { verdict } = cardLines(link, String);
                // A measured airflow takes the place of the estimate on its card.
                if (type === 'airflow_estimated' && link.name === 'airflow') continue;
                // The fixed superheat target is excused because it shares the cell of the
                // superheat and thus opens a card with another name.
                if (link.name !== type && type !== 'superheat_target_fixed_md')
                  contradictions.add(`${title}: opens the card of ${link.name}`);
                // The target of the superheat may be at its minimum whatever the superheat is.
                const said = title.endsWith('High') ? 'above' : title.endsWith('Low') ? 'below' : verdict;
                // A title that ends in neither word takes over the card's own verdict and cannot
                // contradict it. Cards with a general range are left out because they carry no
                // verdict.
                if (link.target_type !== GENERAL_RANGE && verdict !== said)
                  contradictions.add(`${title}: ${link.name} is ${verdict}`);
              }
            }
      expect([...contradictions]).toEqual([]);
      // Guards against a loop that finds hardly anything and so has nothing to contradict.
      expect(findings).toBeGreaterThan(20);
    },
  );
});
