/*
 * Describes the analyzer to the rest of the program: how it looks, which names it goes by, and
 * which driver calls connect and disconnect it.
 */
import type { ToolKind } from '../../connection/tool-kind';

/**
 * `kind` is also the Bluetooth service that `AnalyzerLink` writes to and listens on.
 */
export const CALDRIX: ToolKind = {
  kind: '7c8208b2-94de-11e5-8994-feff819cdc9f',
  look: {
    name: 'Caldrix',
    type: 'Caldrix Combustion Analyzer',
    model: 'Caldrix',
    src: 'assets/img/caldrix.png',
  },
  ownName: /caldrix/i,
  scanType: 'Caldrix',
  title: 'Caldrix Combustion Analyzer',
  pictogram: 'zv-instrument',
  help: 'Orvantec Caldrix',
  types: ['Caldrix Combustion Analyzer'],
  announced: /Caldrix/,
  shortName: 'Caldrix',
  active: 'active_caldrix_device',
  alwaysLeaves: true,
  // Goes through `scan`, which searches before it connects.
  connect: ({ caldrix }, device) => caldrix.scan(device),
  disconnect: ({ caldrix }, device) => caldrix.disconnect(device),
};

/** Parts of the names under which analyzers advertise. */
export const CALDRIX_NAMES = ['caldrix', 'bm+sr', 'delta', 'mru'];
