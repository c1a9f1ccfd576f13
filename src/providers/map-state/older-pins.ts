/*
 * Turns equipment records into map pins. Keys of past visits are dropped; the rest go through
 * otherPin or activePin, which add colour, header and buttons to what plainPin gives. Before that,
 * the call may write to the records it was handed: with nothing to show, or no active system, it
 * makes a project, site and system under TEMP and makes that system the active one.
 */
import type { GlobalVars } from '../global-vars/global-vars';
import { isOfPastVisit } from '../global-vars/quick-tests/quick-tests';
import { TEMP, type EquipmentRecord } from '../global-vars/records';
import { addressText } from './address-text';
import { MARKERS, type MapPin } from './map-pin';
import type { Position } from '../global-vars/positions';

type Records = Pick<GlobalVars, 'projects' | 'sites' | 'equipment' | 'activeEquipment'>;

/** The pins of the older layout; the active system's comes last, over the others. */
export function olderPins(vars: Records, centre: Position): MapPin[] {
  const keys = Object.keys(vars.equipment).filter((key) => !isOfPastVisit(key));
  // The keys were listed before this, so TEMP has to be added by hand when the list is empty.
  // Where other systems exist but none is active, TEMP becomes active without joining the list,
  // and gets no pin unless it was listed already.
  if (keys.length === 0 || !vars.activeEquipment) {
    makeScratchRecords(vars, centre);
    if (keys.length === 0) keys.push(TEMP);
  }
  const first = vars.equipment[TEMP];
  // Only a system without a longitude is moved to the centre; one that has its place keeps it. A
  // longitude of 0 counts as none.
  if (keys.length === 1 && first && !first.longitude) Object.assign(first, placeAt(centre));
  const active = vars.activeEquipment ?? '';
  const others = keys.filter((key) => key !== active).map((key) => otherPin(vars, key));
  // An active key outside the list, such as a past visit's, gives no pin. The check also keeps
  // activePin from a key without a record, on which projectOf would throw.
  return [...others, keys.includes(active) ? activePin(vars, active) : null].filter((pin) => pin !== null);
}

const placeAt = ({ latitude, longitude }: Position): Position => ({
  latitude: Number(latitude),
  longitude: Number(longitude),
});

function makeScratchRecords(vars: Records, centre: Position): void {
  vars.projects[TEMP] = { type: '' };
  vars.equipment[TEMP] = { projectKey: TEMP, siteKey: TEMP, ...placeAt(centre) };
  vars.sites[TEMP] = {};
  vars.activeEquipment = TEMP;
}

const projectOf = ({ projects }: Records, { projectKey }: EquipmentRecord) => projects[projectKey ?? ''];

function plainPin({ equipment, sites }: Records, key: string): Omit<MapPin, 'markerIcon'> {
  const { latitude, longitude, siteKey } = equipment[key];
  return {
    id: key,
    latitude,
    longitude,
    infoText: addressText(sites[siteKey ?? '']?.location),
    infoTextIsPinAddress: true,
    hasCopy: true,
    labelCopy: 'Copy',
  };
}

function otherPin(vars: Records, key: string): MapPin | null {
  const project = projectOf(vars, vars.equipment[key]);
  if (!project) return null;
  // A type that is neither of the two, such as the empty one of a scratch project, gives a red pin
  // with "Start".
  const complete = project.type === 'complete';
  const open = project.type === 'open';
  return {
    ...plainPin(vars, key),
    toolTipHeader: complete ? 'Equipment' : 'Open Project',
    markerIcon: complete ? MARKERS.green : open ? MARKERS.yellow : MARKERS.red,
    hasContinue: true,
    labelContinue: complete || open ? 'Activate' : 'Start',
    ...(complete && { hasStart: true, labelStart: 'Start New' }),
    hasDelete: true,
    labelDelete: 'Delete',
  };
}

function activePin(vars: Records, key: string): MapPin | null {
  const project = projectOf(vars, vars.equipment[key]);
  if (!project) return null;
  const complete = project.type === 'complete';
  return {
    ...plainPin(vars, key),
    toolTipHeader: complete ? 'Equipment' : 'Active Project',
    markerIcon: complete ? MARKERS.green : MARKERS.blue,
    ...(complete && { hasContinue: true, labelContinue: 'Activate' }),
    hasStart: true,
    labelStart: 'Start New',
  };
}
