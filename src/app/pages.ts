/*
 * Gives each page name a function that imports the class of that page on demand. The table of
 * finished pages may have gaps, and PAGES closes them: it walks through PAGE_NAMES and takes the
 * placeholder's loader wherever the table has none. Nothing is imported while the tables are
 * built; that happens when a loader is called, and a repeated call gets the module that is already
 * loaded.
 */
import type { Type } from '@angular/core';
import { PAGE_NAMES, type PageName } from '../providers/navigation/page-names';

/**
 * A function and not a promise, since a promise would start its import as soon as the table is
 * evaluated. A failed import shows as a rejection to whoever calls the loader.
 */
type PageLoader = () => Promise<Type<unknown>>;

/** Stands in for every page that has no class yet. */
export const notBuiltYet: PageLoader = () =>
  import('./not-built-yet/not-built-yet.page').then((m) => m.NotBuiltYetPage);

/** The class of each page, loaded when the page is first opened. */
const built: Partial<Record<PageName, PageLoader>> = {
  // The paths are written out as literals so that the bundler can find each module and split it
  // off; a path put together at run time would defeat that. Since the record is partial, the
  // compiler accepts a page name without an entry here, and that page then shows the placeholder.
  ZVPage: () => import('../pages/start/zv/zv.page').then((m) => m.ZVPage),
  TabsPage: () => import('../pages/start/tabs/tabs.page').then((m) => m.TabsPage),
  LoginPage: () => import('../pages/start/login/login.page').then((m) => m.LoginPage),
  RegisterPage: () => import('../pages/start/register/register.page').then((m) => m.RegisterPage),
  ZVDisclaimerPage: () => import('../pages/start/disclaimer/disclaimer.page').then((m) => m.ZVDisclaimerPage),
  VOZWelcomePage: () => import('../pages/start/welcome/welcome.page').then((m) => m.VOZWelcomePage),
  VOZPage: () => import('../pages/home/measuring/measuring.page').then((m) => m.VOZPage),
  BtScanModalPage: () => import('../pages/toolbox/bt-scan/bt-scan.page').then((m) => m.BtScanModalPage),
  DezoradDisclaimerPage: () =>
    import('../pages/toolbox/dezorad-disclaimer/dezorad-disclaimer.page').then((m) => m.DezoradDisclaimerPage),
  DevicesPage: () => import('../pages/toolbox/devices/devices.page').then((m) => m.DevicesPage),
  NewDevicePage: () => import('../pages/toolbox/new-device/new-device.page').then((m) => m.NewDevicePage),
  ProbeManagerPage: () => import('../pages/toolbox/probe-manager/probe-manager.page').then((m) => m.ProbeManagerPage),
  AboutPage: () => import('../pages/start/about/about.page').then((m) => m.AboutPage),
  VOZUpdatePage: () => import('../pages/start/update/update.page').then((m) => m.VOZUpdatePage),
  VOZSettingsPage: () => import('../pages/home/settings/settings.page').then((m) => m.VOZSettingsPage),
  ActiveModePage: () => import('../pages/home/active-mode/active-mode.page').then((m) => m.ActiveModePage),
  VozModalSubpageIndoorMeasurementsPage: () =>
    import('../pages/measure/cooling/indoor/indoor-measurements.page').then(
      (m) => m.VozModalSubpageIndoorMeasurementsPage,
    ),
  VozModalSubpageOutdoorMeasurementsPage: () =>
    import('../pages/measure/cooling/outdoor/outdoor-measurements.page').then(
      (m) => m.VozModalSubpageOutdoorMeasurementsPage,
    ),
  VOZModal: () => import('../pages/measure/overview/modal/modal.page').then((m) => m.VOZModal),
  VozModalSubpageDiagnosticsPage: () =>
    import('../pages/measure/overview/diagnostics/diagnostics.page').then((m) => m.VozModalSubpageDiagnosticsPage),
  VozModalSubpageModelAndSerialsPage: () =>
    import('../pages/measure/system-info/model-and-serials/model-and-serials.page').then(
      (m) => m.VozModalSubpageModelAndSerialsPage,
    ),
  // A picker within a measurement and its counterpart for equipment are separate classes with a
  // loader each, so a change of path or class name on one side has to be checked on the other.
  VozModalSubpageRefrigerantsPage: () =>
    import('../pages/pickers/refrigerant/refrigerants.page').then((m) => m.VozModalSubpageRefrigerantsPage),
  EquipmentRefrigerantsPage: () =>
    import('../pages/pickers/refrigerant/equipment-refrigerants.page').then((m) => m.EquipmentRefrigerantsPage),
  VozModalSubpageNominalAirflowPage: () =>
    import('../pages/pickers/airflow/nominal-airflow.page').then((m) => m.VozModalSubpageNominalAirflowPage),
  EquipmentNominalAirflowPage: () =>
    import('../pages/pickers/airflow/equipment-nominal-airflow.page').then((m) => m.EquipmentNominalAirflowPage),
  VozModalSubpageMeteringDevicePage: () =>
    import('../pages/pickers/metering-device/metering-device.page').then((m) => m.VozModalSubpageMeteringDevicePage),
  EquipmentMeteringDevicePage: () =>
    import('../pages/pickers/metering-device/equipment-metering-device.page').then(
      (m) => m.EquipmentMeteringDevicePage,
    ),
  VozModalSubpageEfficiencyPage: () =>
    import('../pages/pickers/efficiency/efficiency.page').then((m) => m.VozModalSubpageEfficiencyPage),
  EquipmentEfficiencyPage: () =>
    import('../pages/pickers/efficiency/equipment-efficiency.page').then((m) => m.EquipmentEfficiencyPage),
  EquipmentModelsSerialsPage: () =>
    import('../pages/equipment/models-serials/models-serials.page').then((m) => m.EquipmentModelsSerialsPage),
  VozModalSubpageSystemInformationPage: () =>
    import('../pages/measure/system-info/system-information.page').then((m) => m.VozModalSubpageSystemInformationPage),
  VozModalSubpagePerformanceCalculationsPage: () =>
    import('../pages/measure/overview/performance/performance.page').then(
      (m) => m.VozModalSubpagePerformanceCalculationsPage,
    ),
  VozModalSubpageWeatherConditionsPage: () =>
    import('../pages/measure/overview/weather/weather.page').then((m) => m.VozModalSubpageWeatherConditionsPage),
  VozModalSubpageResultsPage: () =>
    import('../pages/measure/overview/results/results.page').then((m) => m.VozModalSubpageResultsPage),
};

/**
 * PAGE_NAMES decides which keys exist, so each name in it gets a loader. ProjectsPage, for
 * example, has no entry in the table above and gets notBuiltYet. The cast is needed because
 * Object.fromEntries knows its keys only as strings; the compiler therefore checks nothing here,
 * and a name that is in the type but not in the list would yield undefined.
 */
export const PAGES = Object.fromEntries(PAGE_NAMES.map((name) => [name, built[name] ?? notBuiltYet])) as Record<
  PageName,
  PageLoader
>;
