/*
 * Maps the name of a measuring page to a function that imports the page's module and resolves to
 * its component class. The code of a page is fetched when its function is called, not when this
 * table is read. A second call gets the same module again, since the module loader keeps what it
 * has evaluated. A key and the class it leads to have the same name, so a renamed class has to be
 * changed here in both places.
 */
import type { PageLoaders } from './page-loader';

/**
 * The paths are written out because a bundler can split off a page only if it can read the path in
 * `import()`. `satisfies` checks the entries against `PageLoaders` and still keeps their exact
 * names in the type; with an annotation, the table would have just the type `PageLoaders`.
 */
export const measurePages = {
  VozModalSubpageElectricalMeasurementsPage: () =>
    import('../../pages/measure/electrical/electrical-measurements.page').then(
      (m) => m.VozModalSubpageElectricalMeasurementsPage,
    ),
  VozModalSubpageIndoorMeasurementsPage: () =>
    import('../../pages/measure/cooling/indoor/indoor-measurements.page').then(
      (m) => m.VozModalSubpageIndoorMeasurementsPage,
    ),
  VozModalSubpageOutdoorMeasurementsPage: () =>
    import('../../pages/measure/cooling/outdoor/outdoor-measurements.page').then(
      (m) => m.VozModalSubpageOutdoorMeasurementsPage,
    ),
  VozModalSubpageTemperaturePressurePage: () =>
    import('../../pages/measure/furnace/readings/furnace-readings.page').then(
      (m) => m.VozModalSubpageTemperaturePressurePage,
    ),
  VozModalSubpageCombustionPage: () =>
    import('../../pages/measure/furnace/combustion/combustion.page').then((m) => m.VozModalSubpageCombustionPage),
  VozModalSubpageClockMeterPage: () =>
    import('../../pages/measure/furnace/clock-meter/clock-meter.page').then((m) => m.VozModalSubpageClockMeterPage),
  VozModalSubpageDuctTestPage: () =>
    import('../../pages/measure/ducts/duct-test/duct-test.page').then((m) => m.VozModalSubpageDuctTestPage),
  VozModalSubpageDuctLeakagePage: () =>
    import('../../pages/measure/ducts/return-leakage/return-leakage.page').then(
      (m) => m.VozModalSubpageDuctLeakagePage,
    ),
  VOZModal: () => import('../../pages/measure/overview/modal/modal.page').then((m) => m.VOZModal),
  VozModalSubpageDiagnosticsPage: () =>
    import('../../pages/measure/overview/diagnostics/diagnostics.page').then((m) => m.VozModalSubpageDiagnosticsPage),
  VozModalSubpageModelAndSerialsPage: () =>
    import('../../pages/measure/system-info/model-and-serials/model-and-serials.page').then(
      (m) => m.VozModalSubpageModelAndSerialsPage,
    ),
  VozModalSubpageSystemInformationPage: () =>
    import('../../pages/measure/system-info/system-information.page').then(
      (m) => m.VozModalSubpageSystemInformationPage,
    ),
  VozModalSubpagePerformanceCalculationsPage: () =>
    import('../../pages/measure/overview/performance/performance.page').then(
      (m) => m.VozModalSubpagePerformanceCalculationsPage,
    ),
  VozModalSubpageWeatherConditionsPage: () =>
    import('../../pages/measure/overview/weather/weather.page').then((m) => m.VozModalSubpageWeatherConditionsPage),
  VozModalSubpageResultsPage: () =>
    import('../../pages/measure/overview/results/results.page').then((m) => m.VozModalSubpageResultsPage),
} satisfies PageLoaders;
