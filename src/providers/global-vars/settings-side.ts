import type { DeviceKind } from '../../platform/device-kind';
import type { Power } from '../../platform/power';
import type { TouchIndicators } from '../../platform/touch-indicators';
import { isRecord } from './records';
import { RecordsSide, type RecordsNeeds } from './records-side';
import { initialUnitSettings, storedUnits, type UnitSettings } from './unit-settings';

export interface SettingsNeeds extends RecordsNeeds {
  device: DeviceKind;
  power: Pick<Power, 'keepScreenOn'>;
  touches: TouchIndicators;
}

/** What the user has chosen. It is kept here, and stored as it changes. */
export abstract class SettingsSide extends RecordsSide {
  touchIndicators?: boolean;
  systemPulsaroDefault?: boolean;
  betterQualityImages?: boolean;
  showPopup?: boolean;
  screenAwake?: boolean;
  seaLevel?: boolean;
  disableAutoMap?: boolean;
  airMoistureIndicators = 'WB';

  units: UnitSettings = initialUnitSettings();
  favRefrigerants: string[] = ['R410A', 'R22', 'R458A', 'R404A'];
  /** Whole entries, as the application list keeps them. */
  favApplications: unknown[] = [];
  popups_do_not_show = { high_glide_refrigerant_popup: false };
  dezoradDisclaimerAccepted?: boolean;

  constructor(protected override readonly needs: SettingsNeeds) {
    super(needs);
  }

  setTouchIndicators(on: unknown): void {
    this.touchIndicators = on === true;
    this.needs.touches.show(this.touchIndicators);
    this.keep('touch_indicators', this.touchIndicators);
  }

  getTouchIndicators(): boolean | undefined {
    return this.touchIndicators;
  }

  setSystemPulsaroDefault(on: boolean): void {
    this.keep('system_pulsaro_default', (this.systemPulsaroDefault = on));
  }

  setBetterQualityImagesSetting(on: boolean): void {
    this.keep('better_quality_images', (this.betterQualityImages = on));
  }

  setShowPopupSetting(on: boolean): void {
    this.keep('show_popup', (this.showPopup = on));
  }

  setScreenAwake(on: boolean): void {
    this.keep('screen_awake', (this.screenAwake = on));
    if (this.needs.device.onDevice) void this.needs.power.keepScreenOn(on).catch(() => undefined);
  }

  getScreenAwake(): boolean | undefined {
    return this.screenAwake;
  }

  setSeaLevel(on: boolean): void {
    this.keep('sea_level', (this.seaLevel = on));
  }

  getSeaLevel(): boolean | undefined {
    return this.seaLevel;
  }

  setDisableAutoMap(on: boolean): void {
    this.keep('disable_auto_map', (this.disableAutoMap = on));
  }

  setAirMoistureIndicators(kind: string): void {
    this.keep('air_moisture_indicators', (this.airMoistureIndicators = kind));
  }

  getAirMoistureIndicators(): string {
    return this.airMoistureIndicators;
  }

  storeUnitSettings(): void {
    this.keep('unit_settings', this.units);
  }

  savePopupSettings(): void {
    this.keep('popups_do_not_show', this.popups_do_not_show);
  }

  saveFavRefrigerants(): void {
    this.keep('favorite_refrigerants', this.favRefrigerants);
  }

  saveFavApplications(): void {
    this.keep('favorite_applications', this.favApplications);
  }

  setDezoradDisclaimerAccepted(): void {
    this.keep('dezoradDisclaimerAccepted', (this.dezoradDisclaimerAccepted = true));
  }

  protected keep(key: SettingKey, value: unknown): void {
    void this.recordKeeper.writer.keep(key, value);
  }

  // The app itself calls none of the following.

  getDisableAutoMap(): boolean | undefined {
    return this.disableAutoMap;
  }

  /** The update channel, read at the next start. */
  setChannel(name: string): void {
    this.keep('channel', name);
  }
}

/** Takes back what was stored; null for a setting that has never been changed. */
type TakeBack = (vars: SettingsSide, stored: unknown) => void;

const isOn = (stored: unknown): boolean => stored === true || stored === 1 || stored === '1';
const isTextList = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((entry) => typeof entry === 'string');

/** How each start takes the settings back, by the keys under which they are stored. `keep` takes no other key. */
export const SETTINGS = {
  touch_indicators: (vars, stored) => vars.setTouchIndicators(isOn(stored)),
  system_pulsaro_default: (vars, stored) => vars.setSystemPulsaroDefault(isOn(stored)),
  better_quality_images: (vars, stored) => vars.setBetterQualityImagesSetting(isOn(stored)),
  show_popup: (vars, stored) => vars.setShowPopupSetting(isOn(stored)),
  screen_awake: (vars, stored) => vars.setScreenAwake(isOn(stored)),
  sea_level: (vars, stored) => vars.setSeaLevel(isOn(stored)),
  disable_auto_map: (vars, stored) => {
    if (isOn(stored) || stored === false) vars.setDisableAutoMap(isOn(stored));
  },
  air_moisture_indicators: (vars, stored) => {
    if (stored) vars.setAirMoistureIndicators(String(stored));
  },
} satisfies Record<string, TakeBack>;

/** Settings that each start takes back only once a user is signed in. */
export const USER_SETTINGS = {
  unit_settings: (vars, stored) => void Object.assign(vars.units, storedUnits(stored)),
  popups_do_not_show: (vars, stored) => {
    const popups: Record<string, boolean> = vars.popups_do_not_show;
    if (isRecord(stored)) for (const name of Object.keys(popups)) if (stored[name] === true) popups[name] = true;
  },
  favorite_refrigerants: (vars, stored) => {
    if (isTextList(stored)) vars.favRefrigerants = stored;
  },
  favorite_applications: (vars, stored) => {
    if (Array.isArray(stored)) vars.favApplications = stored;
  },
  company_logo: (vars, stored) => {
    // The cloud's logo may have come first.
    if (typeof stored === 'string') vars.photo_company_logo ||= stored;
  },
} satisfies Record<string, TakeBack>;

/**
 * Stored marks that are no settings. The start of the app reads the first two by itself, and the About and Settings
 * pages read `channel`; nothing reads the others.
 */
type Note = 'channel' | 'updateNotesVersion' | 'showed_welcome3' | 'dezoradDisclaimerAccepted';

type SettingKey = keyof typeof SETTINGS | keyof typeof USER_SETTINGS | Note;
