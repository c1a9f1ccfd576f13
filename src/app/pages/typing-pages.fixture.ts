/*
 * Builds a catalogue of pages that take typed readings, with the mode, system and parameters each
 * is opened with and with functions that type a number into one entry. The catalogue is built when
 * the module loads, but an entries function needs an opened page, because it finds its rows,
 * engine or form there. A typing function takes the value and writes it through the page, the
 * form's answers or the engine. Entries are keyed by label and pages by name, so a repeated key
 * replaces the earlier one.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { ask, type FormServices } from '../../components/form/form';
import { captureTypes } from '../../pages/measure/electrical/configuration';
import { lineLabel, SECTIONS, wiringOf, type Section } from '../../pages/measure/electrical/electrical-lines';
import { lineReading, powerFactorReading, writeReading } from '../../pages/measure/electrical/readings';
import { sectionRows } from '../../pages/measure/electrical/section-rows';
import { ELECTRICAL_ROWS } from '../../pages/measure/furnace/readings/electrical-rows';
import { PHASES, voltagesFor } from '../../pages/measure/shared/phase-choices';
import type { ReadingRow } from '../../pages/measure/shared/reading-row';
import { SYSTEM_INFORMATION_FORM } from '../../pages/measure/system-info/system-information-form';
import { EngineAnswers } from '../../providers/engine/engine-answers';
import type { StageSuffix } from '../../providers/engine/state/heating-keys';
import type { CircuitNumber } from '../../providers/engine/state/keys';
import type { EquipmentRecord, TestMode } from '../../providers/global-vars/records';
import type { PageName } from '../../providers/navigation/page-names';
import type { openPage } from './open-page.fixture';

type Opened = Awaited<ReturnType<typeof openPage>>;

/** The entries of a page by their labels: what happens when a number is typed there. */
export type Entries = Record<string, (value: number) => unknown>;

/** A page into which readings are typed, in a mode and for a system that decide which entries it has. */
export interface TypingPage {
  page: PageName;
  params?: object;
  mode: TestMode;
  system?: EquipmentRecord;
  circuit?: CircuitNumber;
  /**
   * A key suffix that picks one firing stage or cell, such as _low_fire or _cell_3.
   */
  stage?: StageSuffix;
  /** Asked once the page is open. */
  entries(opened: Opened): Entries;
  /** "Save Snapshot", unless the page saves a test of its own. */
  save?(opened: Opened): unknown;
}

/**
 * Read-only rows are left out, as nothing can be typed there. Typing is saveData followed by
 * leave, in that order, like a user who enters a value and then leaves the field.
 */
const entriesOf = (rows: readonly ReadingRow<never>[]): Entries =>
  Object.fromEntries(
    rows
      .filter(({ readOnly }) => !readOnly)
      .map((row) => [row.look.label, (value: number) => (row.saveData(value), row.leave())]),
  );

const HEAT_PUMP = { heat_type: 'Heat Pump' };

function coolingPages(): Record<string, TypingPage> {
  const outdoor = {
    page: 'VozModalSubpageOutdoorMeasurementsPage',
    entries: ({ page }: Opened) => entriesOf(page.rows),
  } as const;
  // The rows of air and main pressures are joined by an Airflow entry, which has no row here and
  // goes to the engine's first grill.
  const indoor = {
    page: 'VozModalSubpageIndoorMeasurementsPage',
    entries: ({ page, engine }: Opened) => ({
      ...entriesOf([...page.air, ...page.pressures.main]),
      Airflow: (value: number) => page.grills.saveGrill(engine.grills[0], value),
    }),
  } as const;
  return {
    'Outdoor Measurements': { ...outdoor, mode: 'efficiency' },
    'Outdoor Measurements, second circuit': { ...outdoor, mode: 'efficiency', circuit: 2 },
    'Outdoor Measurements without gauges': { ...outdoor, mode: 'nist-efficiency' },
    'Outdoor Measurements of a heat pump in winter': { ...outdoor, mode: 'Heat Pump', system: HEAT_PUMP },
    'Outdoor Measurements of a cold box': { ...outdoor, mode: 'Refrigeration' },
    'Indoor Measurements': { ...indoor, mode: 'efficiency' },
    'Case Measurements': { ...indoor, mode: 'Refrigeration' },
  };
}

/** Each component of the system, wired and measured in each way that has entries of its own. */
function electricalPages(): Record<string, TypingPage> {
  // The name holds title, capture type and number of readings, but neither phase nor voltage.
  // Wirings that agree in all three share a key and the last one stays, so there is one page for
  // each distinct way instead of one for each combination.
  const pages: Record<string, TypingPage> = {};
  for (const section of SECTIONS)
    for (const phase of PHASES)
      for (const { value: volts } of voltagesFor(phase, section.side === 'ahu'))
        for (const { value: captureType } of captureTypes({ phase, volts: Number(volts), captureType: '' })) {
          const wiring = { phase, volts: Number(volts), captureType };
          const rows = captureType === 'Power' ? [] : sectionRows(wiring, { isGuided: false, isViewing: false });
          // With four rows this ends in "4 readings"; with none the 0 is filtered out and the
          // capture type stands alone.
          const way = [captureType, rows.length && `${rows.length} readings`].filter(Boolean).join(', ');
          pages[`${section.title}, ${way}`] = electricalPage(section, wiring, rows);
        }
  return pages;
}

function electricalPage(
  section: Section,
  { phase, volts, captureType }: { phase: string; volts: number; captureType: string },
  rows: ReturnType<typeof sectionRows>,
): TypingPage {
  // The condenser's keys have no suffix; for the side ahu they become phase_ahu and
  // voltage_nominal_ahu.
  const end = section.side === 'condenser' ? '' : `_${section.side}`;
  const wiring = { [`phase${end}`]: phase, [`voltage_nominal${end}`]: volts };
  return {
    page: 'VozModalSubpageElectricalMeasurementsPage',
    mode: 'efficiency',
    system: { heat_type: 'Electric Strip', ...wiring },
    entries({ engine }) {
      // Set before the labels and entries below are worked out, since those are derived from the
      // engine.
      Object.assign(engine, wiring, { [`electrical_capture_type${end}`]: captureType });
      // Returns the typing function for a key. Without a key, or with undefined, it writes to
      // section.power.
      const typed =
        (key = section.power as ReturnType<typeof lineReading>['entry']) =>
        (value: number) =>
          writeReading(section, engine, key!, value);
      if (!rows.length) return { Power: typed() };
      return Object.fromEntries(
        rows.map((row) => {
          // A row is text made of quantity and line; one that matches no line of the section is
          // taken as the power factor.
          const line = section.lines.find((one) => row === `${one.quantity} ${one.line}`);
          return line
            ? [lineLabel(line, wiringOf(engine, section.side)), typed(lineReading(line, engine, false).entry)]
            : ['Power Factor', typed(powerFactorReading(section, engine, false).entry)];
        }),
      );
    },
  };
}

function furnacePages(): Record<string, TypingPage> {
  const firings: Record<string, { system: EquipmentRecord; stage?: StageSuffix }> = {
    'a furnace': { system: { heat_type: '80+ Furnace' } },
    'a furnace at low fire': {
      system: { heat_type: '90+ Furnace', multi_stage_heat_system: true },
      stage: '_low_fire',
    },
    'the third cell of a boiler': {
      system: { heat_type: '70+ Boiler', num_of_cells: '3' },
      stage: '_cell_3',
    },
  };
  // Three firings with four pages each, and one electrical page after them, make 13.
  const pages: Record<string, TypingPage> = {};
  for (const [name, firing] of Object.entries(firings)) {
    const sheet = { ...firing, mode: 'Gas Furnace' } as const;
    for (const type of ['Ambient CO', 'Temperatures', 'Pressures'])
      pages[`${type} of ${name}`] = {
        ...sheet,
        page: 'VozModalSubpageTemperaturePressurePage',
        params: { type },
        // Only readings that the page shows for this firing are offered, so isShown is asked once
        // the page is open.
        entries: ({ page }) =>
          entriesOf(page.readings.flatMap((one: { shown: ReadingRow<never> }) => (page.isShown(one) ? one.shown : []))),
      };
    pages[`Combustion Testing of ${name}`] = {
      ...sheet,
      page: 'VozModalSubpageCombustionPage',
      entries: ({ page }) => entriesOf(page.rows()),
    };
  }
  pages['Electrical of a furnace'] = {
    mode: 'Gas Furnace',
    system: { heat_type: '80+ Furnace' },
    page: 'VozModalSubpageTemperaturePressurePage',
    params: { type: 'Electrical' },
    // These values are put straight into the engine's heating data, without going through the
    // page's rows.
    entries: ({ engine }) =>
      Object.fromEntries(
        ELECTRICAL_ROWS.map(({ key, label }) => [label, (value) => (engine.data_heating[key] = value)]),
      ),
  };
  return pages;
}

/** What is entered about the duct stands in the markup alone. */
const OF_DUCT = /<zv-value-row\s[^>]*?\slabel="([^"]+)"[^>]*?test\.edit\(\{ (\w+): \$event/g;

const returnDuct = (): TypingPage => ({
  page: 'VozModalSubpageDuctLeakagePage',
  mode: 'efficiency',
  // Rows from the page's ROWS go through test.type. The others are found by matching the text of
  // the markup, so a row whose label or edit call is written differently drops out without an
  // error.
  entries({ page }) {
    const folder = join(import.meta.dirname, '../../pages/measure/ducts/return-leakage');
    const markup = readFileSync(join(folder, 'return-leakage.html'), 'utf8');
    return Object.fromEntries([
      ...page.ROWS.map(({ key, label }: Record<string, string>) => [
        label,
        (value: number) => page.test.type(key, value),
      ]),
      ...[...markup.matchAll(OF_DUCT)].map(([, label, field]) => [
        label,
        (value: number) => page.test.edit({ [field!]: value }),
      ]),
    ]);
  },
  save: ({ page }) => page.test.takeSnapshot(),
});

const systemInformation = (): TypingPage => ({
  page: 'VozModalSubpageSystemInformationPage',
  mode: 'efficiency',
  entries({ engine, vars }) {
    const answers = new EngineAnswers(engine);
    // Set before the form is asked, because its blocks and rows are asked with the answers over
    // this engine.
    engine.extended_performance_conditions = 'Custom';
    const services = { vars, engine } as unknown as FormServices;
    // A block without a shown condition counts as shown.
    const rows = ask(SYSTEM_INFORMATION_FORM.blocks, answers)
      .filter(({ shown }) => shown?.(answers, services) ?? true)
      .flatMap(({ rows }) => ask(rows, answers));
    // Only rows for amounts take a number. The answer is written first, so that left, where a row
    // has it, runs with the new value in place.
    return Object.fromEntries(
      rows
        .filter(({ as }) => as === 'amount')
        .map(({ label, field, left }) => [
          ask(label, answers),
          (value: number) => (answers.write(field!, value), left?.(answers, services)),
        ]),
    );
  },
});

/** All pages into which a technician types what he has measured, by names that say what is special about each. */
export const TYPING_PAGES: Readonly<Record<string, TypingPage>> = {
  ...coolingPages(),
  ...electricalPages(),
  ...furnacePages(),
  'Return Duct Leakage': returnDuct(),
  'System Information': systemInformation(),
};
