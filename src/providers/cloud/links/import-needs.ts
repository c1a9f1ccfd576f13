/*
 * Gathers the services that the link imports share: `ImportConnect` passes one such object on to
 * the job and evacuation imports, so all of them act on the same `vars`.
 */
import type { FileStore } from '../../../platform/file-store/file-store';
import type { AppLinks } from '../../../platform/links/app-links';
import type { Dialogs } from '../../dialogs/dialogs';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { Navigation } from '../../navigation/navigation';
import type { CloudDataCallsProvider } from '../cloud-data-calls';
import type { ThermostatLive } from '../thermostat/thermostat-live';

export interface ImportNeeds {
  links: AppLinks;
  files: Pick<FileStore, 'readText'>;
  /**
   * `appRootChanged` releases the links that waited for the sign-in; the job imports use the other
   * two.
   */
  navigation: Pick<Navigation, 'appRootChanged' | 'closeModals' | 'selectTab'>;
  dialogs: Dialogs;
  vars: GlobalVars;
  engine: RAVAzedavo;
  cloud: CloudDataCallsProvider;
  thermostat: ThermostatLive;
  /** The query of the page's own address: in a browser, the thermostat's vendor answers there. */
  pageQuery: string;
}
