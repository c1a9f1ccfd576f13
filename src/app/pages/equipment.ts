import type { PageLoaders } from './page-loader';

export const equipmentPages: PageLoaders = {
  EquipmentTitle24Modal: () =>
    import('../../pages/equipment/title24/equipment-title24.page').then((m) => m.EquipmentTitle24Modal),
  EquipmentModelsSerialsPage: () =>
    import('../../pages/equipment/models-serials/models-serials.page').then((m) => m.EquipmentModelsSerialsPage),
};
