import type { PageLoaders } from './page-loader';

export const equipmentPages: PageLoaders = {
  EquipmentModelsSerialsPage: () =>
    import('../../pages/equipment/models-serials/models-serials.page').then((m) => m.EquipmentModelsSerialsPage),
};
