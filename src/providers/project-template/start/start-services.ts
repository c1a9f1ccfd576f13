import type { KeyValueStore } from '../../../platform/key-value-store';
import type { Busy, Dialogs } from '../../dialogs/dialogs';
import type { ProjectSubmission } from '../../engine/programs/submission';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import type { GlobalVars } from '../../global-vars/global-vars';
import type { SettingsProvider } from '../../global-vars/settings-provider';
import type { ProjectTemplate } from '../project-template';

/** What a start asks of the cloud client. */
export interface StartCloud {
  /** The overlay of the operation in progress; the client closes it when an answer is late. */
  loading?: Busy;
  /** Tells the program's office that a project begins; its number is written into the active project. */
  openProject(code?: number): Promise<void>;
  saveCustomerSiteEquipment(report?: ProjectSubmission, alert?: boolean, projectKey?: string): Promise<unknown>;
}

/** What a new project is built with. */
export interface StartServices {
  vars: GlobalVars;
  engine: RAVAzedavo;
  template: ProjectTemplate;
  theme: SettingsProvider;
  store: KeyValueStore;
  dialogs: Dialogs;
  cloud: StartCloud;
  /** Where the phone is; undefined when it does not know. */
  position(): Promise<{ latitude: number; longitude: number } | undefined>;
}
