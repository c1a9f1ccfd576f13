/*
 * Describes paired manifold hubs and receivers as one `ToolKind` value: the names and pictures to
 * show, the name pattern they announce themselves by, and two calls that pass a device on to the
 * `velnor` driver.
 */
import type { ToolKind } from '../connection/tool-kind';

/** Parts of the names of paired manifold hubs and receivers. */
export const HUB_NAME = /vN|Vn|tK|Tn/;

export const HUB: ToolKind = {
  kind: 'velnor',
  look: { name: 'Velnor', type: 'Velnor', model: 'Velnor', src: 'assets/img/velnor_logo.png' },
  ownName: /./,
  scanType: 'Velnor',
  title: 'Velnor / Tarnic',
  pictogram: 'zv-manifold',
  help: 'Velnor 410M & Tarnic 410C',
  types: ['Velnor', 'Tarnic', 'Velnor Model 410M', 'Tarnic Model 410C'],
  announced: HUB_NAME,
  shortName: 'Velnor/Tarnic',
  active: 'active_velnor_device',
  keepsScanning: true,
  connect: ({ velnor }, device) => velnor.connect(device),
  disconnect: ({ velnor }, device) => velnor.disconnect(device),
};
