/*
 * Chooses the name of a tool's pictogram and draws pictograms on a small square. The two halves
 * meet only in that name: the component takes it as its input and knows nothing of the tool.
 */
import { Component, input } from '@angular/core';
import { Icon } from '../../components/icons/icon';
import { addOwnIcons } from '../../components/icons/own-icons';
import type { SavedDevice } from '../../providers/instruments/connection/saved-device';
import { TOOL_FAMILIES } from '../../providers/instruments/toolbox/tool-families';
import { toolKind } from '../../providers/instruments/toolbox/tool-kinds';

/** The pictogram of a tool, by its type. */
export function toolPictogram(tool: SavedDevice): string {
  // Without a type, the empty text keeps `startsWith` from failing.
  const { type = '' } = tool;
  const isProbe = TOOL_FAMILIES.some(
    (family) => type.startsWith(family.row) || ('holds' in family && family.holds(type)),
  );
  // The probe families go first, so a tool kind's pictogram counts only for other tools; the last
  // name serves tools without one.
  return isProbe ? 'zv-probe' : (toolKind(tool)?.pictogram ?? 'zv-instrument');
}

/** A tool's pictogram on its own small ground, at the start of a row. */
@Component({
  selector: 'zv-tool-pictogram',
  imports: [Icon],
  template: `<zv-icon [name]="icon()" aria-hidden="true" />`,
  styles: `
    :host {
      flex: none;
      display: grid;
      place-items: center;
      width: 42px;
      height: 42px;
      border-radius: var(--zv-radius-entry);
      background: var(--ion-background-color);
      font-size: 26px;
      color: var(--zv-ink-2);
    }
  `,
})
export class ToolPictogram {
  readonly icon = input.required<string>();

  constructor() {
    addOwnIcons();
  }
}
