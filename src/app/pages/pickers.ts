/*
 * Maps the names of picker pages to loaders. A page's module is imported only when its loader is
 * called, and the promise resolves to the page class exported under the same name as the key.
 */
import type { PageLoaders } from './page-loader';

/**
 * With `satisfies`, keys are checked against PageName and loaders against PageLoader, while the
 * type keeps exactly these keys. An annotation with PageLoaders would make each lookup possibly
 * undefined.
 */
export const pickersPages = {
  VozModalSubpageRefrigerantsPage: () =>
    import('../../pages/pickers/refrigerant/refrigerants.page').then((m) => m.VozModalSubpageRefrigerantsPage),
  EquipmentRefrigerantsPage: () =>
    import('../../pages/pickers/refrigerant/equipment-refrigerants.page').then((m) => m.EquipmentRefrigerantsPage),
  VozModalSubpageNominalAirflowPage: () =>
    import('../../pages/pickers/airflow/nominal-airflow.page').then((m) => m.VozModalSubpageNominalAirflowPage),
  EquipmentNominalAirflowPage: () =>
    import('../../pages/pickers/airflow/equipment-nominal-airflow.page').then((m) => m.EquipmentNominalAirflowPage),
  VozModalSubpageMeteringDevicePage: () =>
    import('../../pages/pickers/metering-device/metering-device.page').then((m) => m.VozModalSubpageMeteringDevicePage),
  EquipmentMeteringDevicePage: () =>
    import('../../pages/pickers/metering-device/equipment-metering-device.page').then(
      (m) => m.EquipmentMeteringDevicePage,
    ),
  VozModalSubpageEfficiencyPage: () =>
    import('../../pages/pickers/efficiency/efficiency.page').then((m) => m.VozModalSubpageEfficiencyPage),
  EquipmentEfficiencyPage: () =>
    import('../../pages/pickers/efficiency/equipment-efficiency.page').then((m) => m.EquipmentEfficiencyPage),
} satisfies PageLoaders;
