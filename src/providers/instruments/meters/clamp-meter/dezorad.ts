/*
 * Describes the two Dezorad clamp meters for the list of tools: how to recognise, show and connect
 * each. Both lead to the one `dezorad` driver, where the iDVM550 has its own pair of methods. Each
 * `kind` is also the Bluetooth service that the meter's driver uses, so changing it affects both
 * finding and reading.
 */
import type { ToolKind } from '../../connection/tool-kind';

export const IDVM510: ToolKind = {
  kind: '1000eee0-0a12-8b1d-4acc-e552a12edf15',
  look: {
    name: 'Dezorad iDVM510',
    type: 'Dezorad iDVM510',
    model: 'iDVM510',
    src: 'assets/img/idvm-510.png',
  },
  ownName: /./,
  scanType: 'Dezorad510',
  title: 'Dezorad iDVM510',
  pictogram: 'zv-clamp-meter',
  help: 'Dezorad Instruments iDVM510',
  types: ['Dezorad iDVM510', 'Dezorad iDVM-510'],
  shortName: 'iDVM510',
  active: 'active_dezorad_device',
  connect: ({ dezorad }, device) => dezorad.connect(device),
  disconnect: ({ dezorad }, device) => dezorad.disconnect(device),
};

export const IDVM550: ToolKind = {
  kind: 'ffb0',
  // A missing name counts as '' and is refused, as is VOLT-100; every other name passes.
  isFind: ({ name = '' }) => name !== '' && name !== 'VOLT-100',
  look: {
    name: 'Dezorad iDVM550',
    type: 'Dezorad iDVM550',
    model: 'iDVM550',
    src: 'assets/img/idvm-550.png',
  },
  ownName: /./,
  scanType: 'Dezorad550',
  title: 'Dezorad iDVM550',
  pictogram: 'zv-clamp-meter',
  help: 'Dezorad Instruments iDVM550',
  types: ['Dezorad iDVM550'],
  announced: /iDVM550/,
  shortName: 'iDVM550',
  active: 'active_dezorad550_device',
  connect: ({ dezorad }, device) => dezorad.connect550(device),
  disconnect: ({ dezorad }, device) => dezorad.disconnect550(device),
};
