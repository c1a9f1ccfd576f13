import { keepMode, noteMode } from '../../engine/pass/test-mode';
import { isNonInvasive } from '../../engine/state/mode-and-device';
import { hasName } from '../../engine/equipment/earlier-unit';
import { copyOfSystem, jsonCopy } from '../../global-vars/copies';
import { systemTests } from '../../engine/completion/required-readings';
import { completeSystem } from '../../global-vars/complete-system';
import { datedName, newProjectRecords, newSystem } from '../../global-vars/new-records';
import { isFurnaceTested, isPartnerType, projectKind, type ProjectType, unitOf } from '../../global-vars/project-types';
import { equipmentPhotoSection } from '../../global-vars/record-defaults';
import { STAGING, type EquipmentRecord, type ProjectRecord, type TestMode } from '../../global-vars/records';
import { emptyPhotoSections } from '../photo-documentation';
import type { TemplateEntry } from '../template-tree';
import { takeSelection, type CloudSelection } from './cloud-selection';
import { followTheme } from './follow-theme';
import { beginProject, claimForCompany, placeSite, R22, recalculateSoon, resetScreen } from './new-project';
import type { StartServices } from './start-services';

/** A heat pump's test is started under a name of its own, but kept as an air conditioner's. */
export type OwnTest = ProjectType | 'efficiency-hp';

interface TestStart {
  name: string;
  mode: TestMode;
  /** Where it is not the same. */
  engineMode?: TestMode;
}

const TESTS: Partial<Record<OwnTest, TestStart>> = {
  efficiency: { name: 'A/C System Test', mode: 'efficiency' },
  'efficiency-hp': { name: 'Heat Pump System Test', mode: 'Heat Pump' },
  'nist-efficiency': { name: 'A/C Non-Invasive System Test', mode: 'nist-efficiency' },
  'nist-efficiency-hp': { name: 'Heat Pump Non-Invasive System Test', mode: 'nist-efficiency-hp' },
  Refrigeration: { name: 'Refrigeration Test', mode: 'Refrigeration' },
  Sarnell: { name: 'Sarnell Test', mode: 'efficiency' },
};

/** Whether `openTest` starts it; all others are programs. */
export const isOwnTest = (type: OwnTest): boolean => type in TESTS || projectKind(type)?.group === 'brandvik';

function startOf(type: OwnTest): TestStart {
  const heats = unitOf(type)?.heats;
  if (heats === 'gas') return { name: 'Brandvik Test', mode: 'Gas Furnace', engineMode: type };
  if (heats) return { name: 'Brandvik Test', mode: 'Heat Pump' };
  return (
    TESTS[type] ?? { name: type, mode: type === 'Gas Furnace Test' ? 'Gas Furnace' : 'efficiency', engineMode: type }
  );
}

/** Projects whose mode the technician chooses by himself. */
export const OF_ANY_MODE = ['efficiency', 'nist-efficiency', 'nist-efficiency-hp', 'Gas Furnace Test', 'DozidadUzede'];

/** Modes that a saved test tells. */
const MODES_OF_TESTS = new Map<string | undefined, TestMode>([
  ['Heat Pump: Heating Snapshot', 'Heat Pump'],
  ['Non-Invasive Heat Pump: Heating Snapshot', 'nist-efficiency-hp'],
  ['Gas Furnace Data', 'Gas Furnace'],
]);

/** Of a test that cools, the kind of its project tells whether gauges were connected. */
const coolingLike = (mode: TestMode): TestMode => (isNonInvasive(mode) ? 'nist-efficiency' : 'efficiency');

/**
 * In which mode a project goes on: the one in which this phone has left it, unless a colleague has tested it since. A
 * contractor's unit has its own, and an ordinary project that was never left here has none.
 */
export function modeOf(project: ProjectRecord): TestMode | undefined {
  const { goes_on_in: left, specialProjectType: type = '' } = project;
  if (!projectKind(type)) return left?.mode;
  const begun = startOf(type as ProjectType).mode;
  if (unitOf(type)) return begun;
  const isOfAnyMode = OF_ANY_MODE.includes(type);
  // The pages of its test would be a furnace's, and offer no other mode.
  if (left?.mode === 'Gas Furnace' && !isOfAnyMode && !isFurnaceTested(project)) return begun;
  const newest = isOfAnyMode ? systemTests(project).at(-1) : undefined;
  if (!newest || (left && left.time >= (newest.timestamp_created ?? 0))) return left?.mode ?? begun;
  return MODES_OF_TESTS.get(newest.type) ?? coolingLike(begun);
}

/**
 * The quick tests' system as it was set up, without what belongs to that record alone: photos, the cloud's numbers, and a name
 * that nobody has given it.
 */
export function setUpAsQuickTests(
  { visit }: Pick<StartServices['engine'], 'visit'>,
  quickTests: EquipmentRecord,
  type: ProjectType,
): EquipmentRecord {
  const { cloud_id: _id, record_key: _key, ...system } = copyOfSystem(visit.systemFor(quickTests, type));
  if (!hasName(system)) delete system.name;
  // It stands at the quick tests' customer's.
  delete system.latitude;
  delete system.longitude;
  return system;
}

/** The partner's refrigerant replaces this one, unless the chosen system names another. */
function expectR22(services: StartServices, equipment: EquipmentRecord, chosen: EquipmentRecord = {}): void {
  if (chosen.refrigerant) return;
  services.engine.makeRefrigerantActive('R22');
  equipment.refrigerant = { ...R22 };
  equipment.efficiency_seasonal = chosen.efficiency_seasonal || '10-12';
  recalculateSoon(services);
}

/** Starts one of the app's own tests, the partner firm's workflow, or a contractor's unit. Gives the type it is kept as. */
export function openTest(
  services: StartServices,
  type: OwnTest,
  template: TemplateEntry,
  selection?: CloudSelection,
): ProjectType {
  const { vars, engine } = services;
  const stored = type === 'efficiency-hp' ? 'efficiency' : type;
  const kind = projectKind(stored);
  const isMultiCircuit = type === 'efficiency' && engine.multi_circuit_mode;
  const start = startOf(type);
  const now = new Date();
  const iso = now.toISOString();

  const previous = vars.activeProject;
  const key = beginProject(services);
  const project: ProjectRecord = {
    ...jsonCopy(selection?.project),
    title24: { project_information: {} },
    name: datedName(isMultiCircuit ? 'A/C Multi-Circuit' : start.name, now),
    specialProjectType: stored,
    ...(isMultiCircuit && { multi_circuit_mode: true }),
    ...(isPartnerType(type) && { sarnell: {} }),
    created_timestamp_iso: iso,
    updted_timestamp_iso: iso,
  };

  vars.homePage = 'VOZPage';
  vars.mode = start.mode;
  engine.mode = start.engineMode ?? start.mode;
  resetScreen(services, isPartnerType(type) || undefined);
  keepMode(services.engine);

  const quickTests = previous === STAGING ? vars.equipmentOf(STAGING) : undefined;
  if (selection) vars.equipment[(project.equipmentKey = vars.newKey())] = {};
  else if (quickTests) project.equipmentKey = newSystem(vars, setUpAsQuickTests(engine, quickTests, stored));
  const records = newProjectRecords(vars, project, now, key);
  // A heat pump's type does not tell that it heats, and a colleague may have tested the job otherwise.
  if (modeOf(records.project) !== start.mode) noteMode(engine);
  followTheme(services);
  placeSite(services, records);

  takeSelection(vars, records, selection, { name: '', phone: '', email: '' });
  const { equipment } = records;
  // Nobody has entered that: a system from the cloud need not go back for it.
  vars.recordKeeper.records.changeQuietly(vars, 'equipment', records.project.equipmentKey ?? '', () => {
    equipment.photos =
      kind?.group === 'brandvik' ? emptyPhotoSections(template) : { equipment: equipmentPhotoSection() };
    if (unitOf(stored)?.isPackage) equipment.system_type = 'Package';
    if (isPartnerType(type)) expectR22(services, equipment, selection?.equipment);
  });
  if (isMultiCircuit) {
    // A chosen system may have more.
    const { num_of_circuits: known } = equipment;
    Object.assign(equipment, { multi_circuit: true, num_of_circuits: Number(known) > 2 ? known : 2 });
  }
  claimForCompany(services, equipment);
  completeSystem(vars, key);

  void vars.storeProjectStructure();
  engine.setActiveDisplay();
  vars.createProjectFunction();
  return stored;
}
