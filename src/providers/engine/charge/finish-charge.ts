import type { GlobalVars } from '../../global-vars/global-vars';
import { isPartnerType } from '../../global-vars/project-types';
import type { ProjectRecord } from '../../global-vars/records';
import type { EngineGlobals } from '../state/collaborators';
import { hasReading } from '../formulas/presence';
import { partnerReadings, placePartnerTest } from '../programs/partner-work';
import type { RecordsState } from '../saved-tests/records-state';
import { startSnapshot } from '../saved-tests/snapshots';
import { initChargeAirflow } from '../state/charge-reset';
import { asCheckEnded } from './end-of-check';

/**
 * Writes into the project what left the refrigerant tank, in pounds. During a demo it writes nothing: the charge before
 * it has not been finished.
 */
function noteCharge({ data, demo }: RecordsState, project: ProjectRecord): void {
  if (demo) return;
  delete project.guided_charge;
  const log = data.refrigerant_charge_log ?? [];
  if (!log.length) return;
  const onScale = log.reduce((sum, { value }) => sum + Number(value), 0);
  project.lbsAdjustment = (0 - onScale).toFixed(2);
}

/** How the system runs with its new charge; the snapshot empties the readings. */
function noteForPartner(engine: RecordsState, project: ProjectRecord): void {
  const readings = partnerReadings(engine, 'after');
  if (Object.values(readings).some(hasReading)) Object.assign((project.sarnell ??= {}), readings);
}

function submitToPartner(globals: EngineGlobals & Partial<Pick<GlobalVars, 'sarnell_charge_observable'>>): void {
  const record = globals.projectOf()?.sarnell;
  if (typeof record === 'object' && record !== null) Object.assign(record, { charge_submitted: true });
  void globals.storeProjectStructure();
  globals.sarnell_charge_observable?.next(true);
}

/** Saves what was read when the check of the charge ended, if it has: the instruments may be off the system by now. */
function takeTest(engine: RecordsState, tested: () => RecordsState): boolean {
  engine.stateToSave = tested;
  try {
    return startSnapshot(engine);
  } finally {
    // In the next turn, as the test itself where there was no project yet.
    setTimeout(() => (engine.stateToSave = undefined));
  }
}

/**
 * Keeps the result of a guided charge, then starts the procedure over, which empties the charge log. Not every kind of
 * project takes a snapshot now, so the project itself is stored first. False when none was taken.
 */
export function finishCharge(engine: RecordsState): boolean {
  const { charge_airflow_end: end, demo, globalVars } = engine;
  const tested = (): RecordsState => (end && !demo ? asCheckEnded(engine, end) : engine);
  const project = globalVars.projectOf();
  if (project) {
    noteCharge(engine, project);
    const isPartners = isPartnerType(project.specialProjectType);
    if (isPartners) noteForPartner(tested(), project);
    void globalVars.storeProjectStructure();
    // Something else may have been saved since the baseline, or an earlier charge.
    const isSaved = takeTest(engine, tested);
    if (isSaved && isPartners) placePartnerTest(project, 'tuned');
    initChargeAirflow(engine);
    if (isPartners) submitToPartner(globalVars);
    return isSaved;
  }
  // The snapshot makes a project and is taken in the next turn: the log must last until then.
  const isSaved = takeTest(engine, tested);
  const made = globalVars.projectOf();
  if (made) {
    noteCharge(engine, made);
    void globalVars.storeProjectStructure();
  }
  setTimeout(() => initChargeAirflow(engine));
  return isSaved;
}
