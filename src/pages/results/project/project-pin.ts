/*
 * Turns a project's key into at most one map pin by trying its linked records in a fixed order and
 * taking the first that has a position.
 */
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { MARKERS, type MapPin } from '../../../providers/map-state/map-pin';
import { positionOf } from '../../../providers/global-vars/positions';

/** The project's one pin: at its system, else at its site, else where the project itself was. */
export function projectPin(vars: GlobalVars, key: string): MapPin | undefined {
  const project = vars.projects[key];
  const [system, site] = [vars.equipmentOf(key), vars.siteOf(key)];
  const markerIcon = key === vars.activeProject ? MARKERS.blue : MARKERS.red;
  const places = [
    { record: system, id: project?.equipmentKey, infoText: system?.name, toolTipHeader: 'Equipment' },
    { record: site, id: project?.siteKey, infoText: site?.site_name, toolTipHeader: 'Site' },
    { record: project, id: key, infoText: project?.name, toolTipHeader: 'Project' },
  ];
  // The order of the list is the order of preference. A missing link key gives the pin an empty
  // id, and without any position the caller gets undefined.
  for (const { record, id = '', ...texts } of places) {
    const place = positionOf(record);
    if (place) return { id, ...place, ...texts, markerIcon };
  }
  return undefined;
}
