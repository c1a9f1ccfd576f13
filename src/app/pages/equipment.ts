/*
 * Loads the equipment pages on demand: each entry is a function that imports one module when it is
 * called and picks the page class out of it.
 */
import type { PageLoaders } from './page-loader';

/**
 * The keys are the page names used for navigation, and they stay visible in the type because of
 * `satisfies`; an annotation with PageLoaders would hide which pages are here. An entry that is
 * removed can then be noticed where the tables are joined.
 */
export const equipmentPages = {
  EquipmentPage: () => import('../../pages/equipment/equipment/equipment.page').then((m) => m.EquipmentPage),
  EquipmentSelectPage: () =>
    import('../../pages/equipment/select/equipment-select.page').then((m) => m.EquipmentSelectPage),
  EquipmentInstallModal: () =>
    import('../../pages/equipment/installation/equipment-install.page').then((m) => m.EquipmentInstallModal),
  BeltSizeCalculatorModal: () =>
    import('../../pages/equipment/belt/belt-size.page').then((m) => m.BeltSizeCalculatorModal),
  EquipmentElectricModal: () =>
    import('../../pages/equipment/electrical/equipment-electric.page').then((m) => m.EquipmentElectricModal),
  EquipmentCurrentModal: () =>
    import('../../pages/equipment/condition/equipment-current.page').then((m) => m.EquipmentCurrentModal),
  EquipmentSystemProfileModal: () =>
    import('../../pages/equipment/system-profile/system-profile.page').then((m) => m.EquipmentSystemProfileModal),
  EquipmentTitle24Modal: () =>
    import('../../pages/equipment/title24/equipment-title24.page').then((m) => m.EquipmentTitle24Modal),
  EquipmentModelsSerialsPage: () =>
    import('../../pages/equipment/models-serials/models-serials.page').then((m) => m.EquipmentModelsSerialsPage),
} satisfies PageLoaders;
