// What the app needs as soon as its first page stands: one script, read while the records are being restored.
import { inject, type Provider } from '@angular/core';
import { provideCloud } from '../providers/cloud/cloud.provider';
import { provideEngine } from '../providers/engine/ravazedavo.provider';
import { provideInstruments } from '../providers/instruments/instruments.provider';
import { PHOTO_MANAGER } from '../providers/photos/photo-manager.provider';

/** A message may have to say that the network is gone. */
export { AlertController } from '@ionic/angular/alert-controller';
export { TabsPage } from '../pages/start/tabs/tabs.page';
export { VOZPage } from '../pages/home/measuring/measuring.page';

/** What measures, and what reaches the cloud. */
export const laterProviders = (): Provider[] => [
  ...provideEngine(() => inject(PHOTO_MANAGER)),
  ...provideInstruments(),
  ...provideCloud(),
];
