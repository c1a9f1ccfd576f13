import type { PageLoaders } from './page-loader';

export const equipmentPages: PageLoaders = {
  EquipmentSystemProfileModal: () =>
    import('../../pages/equipment/system-profile/system-profile.page').then((m) => m.EquipmentSystemProfileModal),
  EquipmentTitle24Modal: () =>
    import('../../pages/equipment/title24/equipment-title24.page').then((m) => m.EquipmentTitle24Modal),
  EquipmentModelsSerialsPage: () =>
    import('../../pages/equipment/models-serials/models-serials.page').then((m) => m.EquipmentModelsSerialsPage),
};
