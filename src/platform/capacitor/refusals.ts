/*
 * Builds the refusals for a permission withheld or a location switched off: a title, a text that
 * says what to do, and a function that opens the matching settings. That function runs later, if
 * at all, so building a refusal loads no plugin.
 */
import type { DeviceKind } from '../device-kind';
import { Refusal } from '../refusal';

/**
 * The Bluetooth plugin serves here for its way into the settings, for the camera and the photos
 * too.
 */
const settings = () => import('@capacitor-community/bluetooth-le').then((m) => m.BleClient);
/** The app's own page in the phone's settings. */
const openAppSettings = async () => (await settings()).openAppSettings();

/**
 * Every system but Android gets the second wording.
 */
export const bluetoothRefused = ({ system }: DeviceKind): Refusal =>
  new Refusal(
    'Bluetooth Not Allowed',
    system === 'android'
      ? 'Zelvora cannot reach your instruments. Open its settings, then "Permissions", and allow "Nearby devices", or "Location" on an older phone.'
      : 'Zelvora cannot reach your instruments. Open its settings, and switch "Bluetooth" on.',
    openAppSettings,
  );

export const cameraRefused = (): Refusal =>
  new Refusal(
    'Camera Not Allowed',
    'Zelvora cannot take photos or scan codes. Open its settings, and allow the camera.',
    openAppSettings,
  );

export const libraryRefused = (): Refusal =>
  new Refusal(
    'Photos Not Allowed',
    'Zelvora cannot show your photo library. Open its settings, and allow the photos.',
    openAppSettings,
  );

export const positionRefused = (): Refusal =>
  new Refusal(
    'Location Not Allowed',
    'Zelvora cannot find sites near you, nor the weather and the altitude of a test. Open its settings, and allow the location.',
    openAppSettings,
  );

/**
 * The message must end on the location, since "Switch it on" follows it directly.
 */
const positionIsOff = (message: string): Refusal =>
  new Refusal('Location Is Off', `${message} Switch it on, then try again.`, async () => {
    // If the location page does not open, the app's own page does. A plugin that fails to load
    // rejects before that fallback.
    const phone = await settings();
    // An iPhone lets no app open that page.
    await phone.openLocationSettings().catch(openAppSettings);
  });

export const noPosition = (): Refusal => positionIsOff('The weather and the altitude need the location of your phone.');

/** Up to Android 11. */
export const noScanWithoutPosition = (): Refusal =>
  positionIsOff('This phone finds Bluetooth instruments only while its location is on.');
