import { inject, Injector, NgZone, provideZoneChangeDetection, type Provider, type ProviderToken } from '@angular/core';
import { bootstrapApplication, REMOVE_STYLES_ON_COMPONENT_DESTROY } from '@angular/platform-browser';
import { debounceTime, delay, filter, first, fromEvent, merge } from 'rxjs';
import { writePlainNumber } from '../components/entries/decimal-sign';
import { finishEntry, saveEntry } from '../components/entries/finish-entry';
import { selectNumbers } from '../components/entries/select-number';
import { providePlatform } from '../platform/provide-platform';
import { followTextSize } from '../platform/text-size';
import {
  APP_LIFECYCLE,
  CAMERA,
  DEVICE_KIND,
  KEY_VALUE_STORE,
  KEYBOARD,
  LIVE_UPDATE,
  NETWORK_STATUS,
  ONLY_WINDOW,
  SCREEN_FRAME,
} from '../platform/tokens';
import { AuthProvider } from '../providers/cloud/auth';
import { CloudDataCallsProvider } from '../providers/cloud/cloud-data-calls';
import { provideCloud } from '../providers/cloud/cloud.provider';
import { Dialogs } from '../providers/dialogs/dialogs';
import { explainRefusal } from '../providers/dialogs/explain-refusal';
import { RAVAzedavo } from '../providers/engine/ravazedavo';
import { provideEngine } from '../providers/engine/ravazedavo.provider';
import { GlobalVars } from '../providers/global-vars/global-vars';
import { provideGlobalVars, RESTORED_ENGINE } from '../providers/global-vars/global-vars.provider';
import { Restoring } from '../providers/global-vars/restoring';
import { provideInstruments } from '../providers/instruments/instruments.provider';
import type { PageName } from '../providers/navigation/page-names';
import { takeLatePhoto } from '../providers/photos/late-photo';
import { PHOTO_MANAGER } from '../providers/photos/photo-manager.provider';
import type { AppSettings } from '../providers/settings/app-settings';
import { APP_SETTINGS } from '../providers/settings/app-settings.provider';
import { AppDialogs, loadDialogs } from './app-dialogs';
import { provideIonic } from './ionic';
import { AppNavigation } from './navigation/app-navigation';
import { provideNavigation } from './navigation/navigation.provider';
import { loadModals } from './navigation/page-modals';
import { loadAhead } from './pages/load-ahead';
import { RootComponent } from './root.component';
import { StartUp } from './startup';
import { dropStrayTaps } from './stray-taps';
import { followTyping } from './typing';

/** For services that are made while others are still being made. */
function onDemand<T>(service: ProviderToken<T>): () => T {
  const services = inject(Injector);
  return () => services.get(service);
}

/** A photo whose taking ended the app comes with the next start, and belongs into records that are there by now. */
const takeLatePhotos = (services: Injector): void =>
  void services.get(CAMERA).late.subscribe(({ address, purpose }) => {
    const { files: upload, logo } = services.get(CloudDataCallsProvider);
    const needs = { vars: services.get(GlobalVars), photos: services.get(PHOTO_MANAGER), upload };
    takeLatePhoto({ ...needs, replaceLogo: (chosen) => logo.replace(chosen) }, address, purpose).catch(
      (error: unknown) => console.warn('A late photo:', String(error)),
    );
  });

/** ms after the last letter or tick. */
const ENTRY_PAUSE = 600;

/** A form writes its entries into the records, and stores them when it is left: a phone may break down before. */
function storeEntries(services: Injector): void {
  const store = () => {
    saveEntry();
    const vars = services.get(GlobalVars);
    void vars.storeProjectStructure();
    // Readings are kept apart from the records. Behind the sign-in page there are none.
    if (vars.username) services.get(RAVAzedavo).typedReadings.keep();
  };
  // A choice from a sheet, or between buttons, is no input to the browser.
  const taps = fromEvent(document, 'click').pipe(
    filter(({ target }) => target instanceof Element && !!target.closest('.zv-form, ion-action-sheet')),
  );
  merge(fromEvent(document, 'input'), taps)
    .pipe(debounceTime(ENTRY_PAUSE))
    .subscribe(() => services.get(NgZone).run(store));
}

/** What a tap on the measuring screen opens first. */
const SOON_OPENED: readonly PageName[] = [
  'VOZModal',
  'VozModalSubpageRefrigerantsPage',
  'VozModalSubpageSystemInformationPage',
  'VozModalSubpageOutdoorMeasurementsPage',
  'VozModalSubpageIndoorMeasurementsPage',
  'VOZSettingsPage',
];
/** ms until the dials and the other tabs have been drawn. */
const SETTLED = 2000;

/**
 * Starts the app with the given settings; further providers take the place of the usual ones.
 * Gives access to its services.
 */
export async function startApp(settings: AppSettings, ...others: Provider[]): Promise<Injector> {
  followTextSize();
  dropStrayTaps(document);
  document.addEventListener('beforeinput', writePlainNumber);
  selectNumbers(document);
  followTyping(document);
  // The phone may end an app that nobody sees. Registered first: other listeners then store the finished entry.
  document.addEventListener('visibilitychange', () => document.hidden && finishEntry());
  const { injector } = await bootstrapApplication(RootComponent, {
    providers: [
      provideZoneChangeDetection({ eventCoalescing: true }),
      // Each removed style sheet makes the browser look at the whole document, and the next page brings it back.
      { provide: REMOVE_STYLES_ON_COMPONENT_DESTROY, useValue: false },
      // Messages are markup for Ionic, so texts from elsewhere must be escaped before they are shown.
      provideIonic({ mode: 'ios', hardwareBackButton: true, innerHTMLTemplatesEnabled: true }),
      provideNavigation(),
      { provide: Dialogs, useClass: AppDialogs },
      { provide: APP_SETTINGS, useValue: settings },
      providePlatform(
        () => {
          const dialogs = inject(Dialogs);
          return (refusal) => void explainRefusal(dialogs, refusal);
        },
        () => {
          const dialogs = inject(Dialogs);
          return () =>
            void dialogs.tell(
              'Cannot Open',
              'Install an app for it, or free some storage on this device. Then try again.',
              'OK',
            );
        },
      ),
      provideGlobalVars(),
      provideEngine(() => inject(PHOTO_MANAGER)),
      provideInstruments(),
      provideCloud(),
      { provide: RESTORED_ENGINE, useFactory: () => onDemand(RAVAzedavo) },
      {
        provide: StartUp,
        useFactory: () =>
          new StartUp({
            device: inject(DEVICE_KIND),
            store: inject(KEY_VALUE_STORE),
            lifecycle: inject(APP_LIFECYCLE),
            screen: inject(SCREEN_FRAME),
            keyboard: inject(KEYBOARD),
            network: inject(NETWORK_STATUS),
            window: inject(ONLY_WINDOW),
            update: inject(LIVE_UPDATE),
            liveUpdateAppId: settings.liveUpdateAppId,
            dialogs: inject(Dialogs),
            navigation: inject(AppNavigation),
            vars: inject(GlobalVars),
            restore: inject(Restoring),
            auth: onDemand(AuthProvider),
            engine: onDemand(RAVAzedavo),
          }),
      },
      ...others,
    ],
  });
  storeEntries(injector);
  const { appRootChanged } = injector.get(AppNavigation);
  appRootChanged.pipe(first(), delay(SETTLED)).subscribe(() => void Promise.allSettled([loadModals(), loadDialogs()]));
  appRootChanged
    .pipe(
      first((page) => page === 'TabsPage'),
      delay(SETTLED),
    )
    .subscribe(() => {
      void loadAhead(...SOON_OPENED);
      takeLatePhotos(injector);
    });
  return injector;
}
