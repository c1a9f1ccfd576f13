/*
 * Maps names to loaders for the toolbox pages; calling one imports the page's module and gives a
 * promise of its class, and an import that fails rejects that promise.
 */
import type { PageLoaders } from './page-loader';

export const toolboxPages = {
  BtScanModalPage: () => import('../../pages/toolbox/bt-scan/bt-scan.page').then((m) => m.BtScanModalPage),
  DezoradDisclaimerPage: () =>
    import('../../pages/toolbox/dezorad-disclaimer/dezorad-disclaimer.page').then((m) => m.DezoradDisclaimerPage),
  DevicesPage: () => import('../../pages/toolbox/devices/devices.page').then((m) => m.DevicesPage),
  NewDevicePage: () => import('../../pages/toolbox/new-device/new-device.page').then((m) => m.NewDevicePage),
  ProbeManagerPage: () =>
    import('../../pages/toolbox/probe-manager/probe-manager.page').then((m) => m.ProbeManagerPage),
} satisfies PageLoaders;
