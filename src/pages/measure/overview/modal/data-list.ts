/*
 * Decides which pages the overview's list offers for the system under test, and finds an entry
 * again by its key. Furnaces have a fixed list of their own; other modes filter the common list
 * through small predicates on the engine. A key chosen from `listEntries` goes back through
 * `entryOf`, which yields the page to open and, for furnace readings, the type to hand over.
 */
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import type { PageName } from '../../../../providers/navigation/page-names';

export interface ListEntry {
  key: string;
  label: string;
  icon: string;
  page: PageName;
  /** Which readings of a furnace the page is for. */
  type?: string;
}

type Engine = Pick<RAVAzedavo, 'mode' | 'title24' | 'globalVars'>;
interface Entry extends ListEntry {
  /**
   * An entry without this test is offered in each mode that uses the common list.
   */
  isShown?(engine: Engine): boolean;
}

/**
 * In 'evacuation' mode this hides each entry that has a test, which leaves only the models and the
 * system information.
 */
const measures = ({ globalVars }: Engine): boolean => globalVars.mode !== 'evacuation';
const hasTitle24Mode = ({ globalVars }: Engine): boolean => globalVars.mode === 'title24';
/** Also true of the energy code's projects, which are measured in the mode of their system. */
const isTitle24 = (engine: Engine): boolean =>
  hasTitle24Mode(engine) || (measures(engine) && engine.globalVars.projectIsT24());
/**
 * In the 'title24' mode the calculations, weather and diagnostics give way to the test results. An
 * energy code project measured in another mode gets both.
 */
const evaluates = (engine: Engine): boolean => measures(engine) && !hasTitle24Mode(engine);
/**
 * Converting first lets 1, '1' and true all pass; missing project information becomes NaN and
 * fails.
 */
const hasDuctTest = ({ title24 }: Engine): boolean => Number(title24.project_information?.['duct_test']) === 1;

const ENTRIES: readonly Entry[] = [
  {
    key: 'modelsAndSerials',
    label: 'Model & Serial #s',
    icon: 'barcode',
    page: 'VozModalSubpageModelAndSerialsPage',
  },
  {
    key: 'systemInformation',
    label: 'System Information',
    icon: 'information-circle',
    page: 'VozModalSubpageSystemInformationPage',
  },
  {
    key: 'list-outdoor',
    label: 'Outdoor Measurements',
    icon: 'sunny',
    page: 'VozModalSubpageOutdoorMeasurementsPage',
    isShown: measures,
  },
  {
    key: 'list-indoor',
    label: 'Indoor Measurements',
    icon: 'home',
    page: 'VozModalSubpageIndoorMeasurementsPage',
    isShown: measures,
  },
  {
    key: 'list-electrical',
    label: 'Electrical Measurements',
    icon: 'flash',
    page: 'VozModalSubpageElectricalMeasurementsPage',
    isShown: measures,
  },
  {
    key: 'duct-test',
    label: 'Duct Test',
    icon: 'document',
    page: 'VozModalSubpageDuctTestPage',
    isShown: (engine) => isTitle24(engine) && hasDuctTest(engine),
  },
  {
    key: 'list-results',
    label: 'Test Results',
    icon: 'clipboard',
    page: 'VozModalSubpageResultsPage',
    isShown: isTitle24,
  },
  {
    key: 'performance',
    label: 'Performance Calculations',
    icon: 'analytics',
    page: 'VozModalSubpagePerformanceCalculationsPage',
    isShown: evaluates,
  },
  {
    key: 'list-environment',
    label: 'Weather Conditions',
    icon: 'partly-sunny',
    page: 'VozModalSubpageWeatherConditionsPage',
    isShown: evaluates,
  },
  {
    key: 'diagnostics',
    label: 'Diagnostics',
    icon: 'flag-outline',
    page: 'VozModalSubpageDiagnosticsPage',
    isShown: evaluates,
  },
];

/**
 * These entries share one page, so `type` tells it which readings to show; the same text serves as
 * the label.
 */
const readings = (key: string, type: string, icon: string): ListEntry => ({
  key,
  label: type,
  icon,
  page: 'VozModalSubpageTemperaturePressurePage',
  type,
});
const FURNACE_ENTRIES: readonly ListEntry[] = [
  readings('list-ambient-co', 'Ambient CO', 'warning'),
  { key: 'list-combustion', label: 'Combustion', icon: 'flame', page: 'VozModalSubpageCombustionPage' },
  { key: 'list-input', label: 'Clock Meter', icon: 'timer', page: 'VozModalSubpageClockMeterPage' },
  readings('list-temperatures', 'Temperatures', 'thermometer'),
  readings('list-pressures', 'Pressures', 'speedometer'),
  readings('list-electrical-gas', 'Electrical', 'flash'),
];

/** The pages that the test mode offers. */
export function listEntries(engine: Engine): readonly ListEntry[] {
  // Two modes are in play: the furnace and the predicates go by the one in `globalVars`, the
  // relabelling below by the engine's own.
  if (engine.globalVars.mode === 'Gas Furnace') return FURNACE_ENTRIES;
  // The relabelled entry is a copy, because changing the shared constant would keep 'Case
  // Measurements' for later systems of another mode.
  return ENTRIES.filter(({ isShown }) => isShown?.(engine) ?? true).map((entry) =>
    entry.key === 'list-indoor' && engine.mode === 'Refrigeration' ? { ...entry, label: 'Case Measurements' } : entry,
  );
}

/**
 * Searches both lists whatever the mode is, and the first match wins, so a key must be unique
 * across the two. The label found is the original one, without the relabelling for refrigeration.
 */
export const entryOf = (key: string): ListEntry | undefined =>
  [...ENTRIES, ...FURNACE_ENTRIES].find((entry) => entry.key === key);
