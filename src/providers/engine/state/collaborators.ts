import type { KeyValueStore } from '../../../platform/key-value-store';
import type { WebClient } from '../../../platform/web-client';
import type { Dialogs } from '../../dialogs/dialogs';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { AppSettings } from '../../settings/app-settings';

/** What the engine reads and writes of the app's global state. */
export type EngineGlobals = Pick<
  GlobalVars,
  | 'mode'
  | 'airMoistureIndicators'
  | 'units'
  | 'projects'
  | 'equipment'
  | 'sites'
  | 'activeProject'
  | 'activeEquipment'
  | 'recordsReady'
  | 'seaLevel'
  | 'lumetra'
  | 'isInBackground'
  | 'toolboxData'
  | 'demoRunning'
  | 'testoActive'
  | 'isBenchmarked'
  | 'projectIsT24'
  | 'projectIsZUZ'
  | 'projectIsBrandvik'
  | 'projectOf'
  | 'equipmentOf'
  | 'siteOf'
  | 'newKey'
  | 'returnToTestListFunction'
  | 'createProjectFunction'
  | 'storeProjectStructure'
  | 'storeUnitSettings'
  | 'keepTrying'
  | 'app_version'
  | 'recordKeeper'
  | 'setDefaultProject'
  | 'evacuating'
>;

export interface Coordinates {
  latitude: number;
  longitude: number;
  /** Metres. */
  accuracy?: number;
}

export interface Clock {
  /** Milliseconds since 1970. */
  now(): number;
}

/** What the engine works with. In a script plain stand-ins do. */
export interface Collaborators {
  globalVars: EngineGlobals;
  store: KeyValueStore;
  web: WebClient;
  dialogs: Dialogs;
  clock: Clock;
  settings: Pick<AppSettings, 'weatherURL' | 'weatherKey' | 'mapsURL' | 'mapsKey'>;
  onDevice: boolean;
  /**
   * Where the phone is. Rejects when the phone doesn't know, and with `quietly` also when the user would be asked for
   * permission first.
   */
  position(quietly?: boolean): Promise<Coordinates>;
  /** Where a developer's machine takes itself to be. */
  developmentPosition: Coordinates;
  /** Reads the refrigerant table that ships with the app. */
  refrigerantData(): Promise<unknown>;
}
