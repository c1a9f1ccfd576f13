import { noteMode } from '../../../providers/engine/pass/test-mode';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { TestMode } from '../../../providers/global-vars/records';
import type { Navigation } from '../../../providers/navigation/navigation';
import type { PageName } from '../../../providers/navigation/page-names';

export interface WorkflowRow {
  title: string;
  line: string;
  mode: TestMode;
  modeList: TestMode[];
}

/** What the active project can be worked on with. */
export const WORKFLOWS: readonly WorkflowRow[] = [
  ['A/C System Test', 'Pressures, temperatures & airflow', 'efficiency'],
  ['Non-Invasive A/C Test', 'No hoses, no pressure probes', 'nist-efficiency'],
  ['Non-Invasive Heat Pump Test', 'No hoses, no pressure probes', 'nist-efficiency-hp'],
  ['Title 24', 'HVAC Testing for California', 'title24'],
  ['Energy Star', 'Installation checklist', 'energystar'],
  ['Evacuation', 'Vacuum & decay', 'evacuation'],
  ['Electrical', 'Voltage, current & power', 'electrical'],
].map(([title, line, mode]) => ({
  title,
  line,
  mode,
  modeList: mode === 'evacuation' ? [mode] : [mode, 'evacuation'],
}));

export interface WorkflowPlace {
  vars: GlobalVars;
  engine: RAVAzedavo;
  navigation: Navigation;
  /** The page lies in a modal. */
  modal: boolean;
  /** The modal was opened from the measuring screen, which then stays. */
  voz: boolean;
  /** Only the workflow of the active project is to be chosen. */
  fromProjectInfoSection: boolean;
}

/** Closes the modal, if there is one, and shows the page in the place of the app's, or of this stack's. */
async function openElectrical({ modal, navigation }: WorkflowPlace): Promise<void> {
  if (!modal) return navigation.setRoot('ElectricalPage');
  await navigation.closeModal();
  await navigation.setAppRoot('ElectricalPage');
}

/** The Home tab's root for a mode. */
const HOME_PAGES = new Map<TestMode, PageName>([
  ['nist-efficiency', 'VOZPage'],
  ['nist-efficiency-hp', 'VOZPage'],
  ['efficiency', 'VOZPage'],
  ['title24', 'VOZPage'],
  ['energystar', 'VOZPage'],
  ['evacuation', 'HomePage'],
]);

async function showHome(place: WorkflowPlace, page: PageName, result?: TestMode): Promise<void> {
  const { modal, navigation, vars, voz } = place;
  vars.homePage = page;
  if (modal) {
    await navigation.closeModal(result);
    // The Home tab gets its root page only when the tabs are made.
    if (!(result && voz)) await navigation.setAppRoot('TabsPage');
  } else {
    vars.homePageRefresh = true;
    await navigation.selectTab('home');
  }
}

/** Takes over a workflow, notes it in the active project, and opens its screen unless it was only to be chosen. */
export async function openWorkflow(place: WorkflowPlace, mode: TestMode, modeList: TestMode[]): Promise<void> {
  const { vars, navigation } = place;
  vars.mode = mode;
  vars.modeList = modeList;
  const project = vars.projectOf();
  if (project) project.workflow = { mode, modeList };
  noteMode(place.engine);
  void vars.storeProjectStructure();
  if (place.fromProjectInfoSection) return navigation.leave();
  const home = HOME_PAGES.get(mode);
  if (home) await showHome(place, home, home === 'VOZPage' ? mode : undefined);
  if (mode === 'electrical') await openElectrical(place);
}
