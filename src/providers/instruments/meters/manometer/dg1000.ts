/*
 * Describes the DG-1000 for the list of tools; its `kind` is also the service that the driver
 * reads from.
 */
import type { ToolKind } from '../../connection/tool-kind';

export const DG1000: ToolKind = {
  kind: '3c24a00d-8bf2-4792-bbba-6871185f02a5',
  look: { name: 'TEC DG-1000', type: 'DG-1000', model: 'DG-1000', src: 'assets/img/dg-1000.png' },
  ownName: /./,
  scanType: 'DG-1000',
  title: 'TEC DG-1000',
  pictogram: 'zv-instrument',
  help: 'TEC DG-1000',
  types: ['DG-1000'],
  announced: /DG/,
  shortName: 'DG-1000',
  active: 'active_dg1000_device',
  // Goes through `scan` rather than `connect`, so that the time limit of the search applies.
  connect: ({ tec }, device) => tec.scan(device),
  disconnect: ({ tec }, device) => tec.disconnect(device),
};
