/*
 * Describes, as plain data, the groups of measurements for a cooling test and for a furnace test.
 * Each entry ties a title to the page that shows it and, where the group counts towards the test,
 * to a completion field of the project record. Weather and diagnostics stand in both lists without
 * such a field.
 */
import type { ProjectRecord } from '../../../providers/global-vars/records';
import type { PageName } from '../../../providers/navigation/page-names';

type GroupMark = keyof ProjectRecord & `test_in_${string}_completed`;
/**
 * Takes the middle out of each matching key: 'test_in_outdoor_measurements_completed' gives
 * 'outdoor_measurements'. A `done` without such a key in ProjectRecord does not compile.
 */
type GroupName = GroupMark extends `test_in_${infer Name}_completed` ? Name : never;

export interface MeasurementGroup {
  /**
   * Unique within one list only: 'diagnostics' and 'list-environment' occur in both.
   */
  key: string;
  title: string;
  /** The group's part in the test; what is only looked at has none. */
  done?: GroupName;
  icon?: string;
  page: PageName;
  /** What a page that serves several groups shows. */
  type?: string;
}

/**
 * Both lists hold this same object, so an edit here changes both.
 */
const WEATHER: MeasurementGroup = {
  key: 'list-environment',
  title: 'Weather Conditions',
  icon: 'partly-sunny',
  page: 'VozModalSubpageWeatherConditionsPage',
};
const DIAGNOSTICS: MeasurementGroup = {
  key: 'diagnostics',
  title: 'Diagnostics',
  page: 'VozModalSubpageDiagnosticsPage',
};

export const COOLING_GROUPS: readonly MeasurementGroup[] = [
  {
    key: 'list-outdoor',
    title: 'Outdoor Measurements',
    done: 'outdoor_measurements',
    icon: 'sunny',
    page: 'VozModalSubpageOutdoorMeasurementsPage',
  },
  {
    key: 'list-indoor',
    title: 'Indoor Measurements',
    done: 'indoor_measurements',
    icon: 'home',
    page: 'VozModalSubpageIndoorMeasurementsPage',
  },
  {
    key: 'list-electrical',
    title: 'Electrical Measurements',
    done: 'electrical_measurements',
    icon: 'flash',
    page: 'VozModalSubpageElectricalMeasurementsPage',
  },
  {
    key: 'performance',
    title: 'Performance Calculations',
    done: 'performance_calculations',
    icon: 'analytics',
    page: 'VozModalSubpagePerformanceCalculationsPage',
  },
  DIAGNOSTICS,
  WEATHER,
];

/**
 * Four furnace groups open this page, so each needs its own `type` to tell them apart.
 */
const furnacePage = 'VozModalSubpageTemperaturePressurePage';

/**
 * Electrical readings have another key and `done` here than in the cooling list, which keeps the
 * two completion marks separate. Diagnostics is spread into a copy, so its icon stays out of the
 * cooling list.
 */
export const FURNACE_GROUPS: readonly MeasurementGroup[] = [
  {
    key: 'list-ambient-co',
    title: 'Ambient CO Test & Inspection',
    done: 'ambient_measurements',
    page: furnacePage,
    type: 'Ambient CO',
  },
  {
    key: 'list-pressures',
    title: 'Pressure Measurements',
    done: 'pressure_measurements',
    page: furnacePage,
    type: 'Pressures',
  },
  {
    key: 'list-input',
    title: 'Gas Input & Manifold Pressure',
    done: 'gas_measurements',
    page: 'VozModalSubpageClockMeterPage',
  },
  {
    key: 'list-combustion',
    title: 'Combustion Measurements',
    done: 'combustion_measurements',
    page: 'VozModalSubpageCombustionPage',
  },
  {
    key: 'list-temperatures',
    title: 'Temperature Measurements',
    done: 'temperature_measurements',
    page: furnacePage,
    type: 'Temperatures',
  },
  {
    key: 'list-electrical-gas',
    title: 'Electrical Measurements',
    done: 'electrical_gas_measurements',
    page: furnacePage,
    type: 'Electrical',
  },
  WEATHER,
  { ...DIAGNOSTICS, icon: 'flag-outline' },
];
