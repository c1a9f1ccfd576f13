/*
 * Builds the pins for the map of all projects, each carrying its project's key as id, so that the
 * map's view and delete events can name the project.
 */
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import { MARKERS, type MapPin } from '../../../providers/map-state/map-pin';
import { isOnEarth, positionOf } from '../../../providers/global-vars/positions';

type Records = Pick<GlobalVars, 'projects' | 'activeProject' | 'equipmentOf' | 'siteOf'>;

/** A pin for each project that stands somewhere: where its system is, else its site, else the project itself. */
export function projectPins(vars: Records): MapPin[] {
  const pins: MapPin[] = [];
  for (const [key, project] of Object.entries(vars.projects)) {
    const place = positionOf(vars.equipmentOf(key)) ?? positionOf(vars.siteOf(key)) ?? positionOf(project);
    // Tests only the place already chosen: one that isn't on earth isn't replaced by the next
    // record's.
    if (!place || !isOnEarth(place)) continue;
    // The active project's pin offers no deletion, in keeping with deleteOne on the projects page.
    const active = key === vars.activeProject;
    pins.push({
      id: key,
      ...place,
      markerIcon: active ? MARKERS.blue : MARKERS.red,
      toolTipHeader: 'Project',
      infoText: project.name,
      hasContinue: true,
      labelContinue: 'View',
      hasDelete: !active,
      labelDelete: 'Delete',
    });
  }
  return pins;
}
