/*
 * Lists the vacuum gauges as tool kinds built by one helper, so that each entry gives just a name
 * and an identifier.
 */
import type { ToolKind } from '../connection/tool-kind';

/** The app does not read the vacuum gauges over Bluetooth. */
const gauge = (name: string, kind: string): ToolKind => ({
  kind,
  look: { name, type: name, model: name, src: 'assets/img/zephlon+pro.jpg' },
  ownName: /./,
  title: name,
  pictogram: 'zv-instrument',
  help: name,
  types: [name],
});

/**
 * The first entry alone adds an announced pattern, which matches any name that contains Zephlon.
 */
export const ZEPHLON_GAUGES: readonly ToolKind[] = [
  { ...gauge('Zephlon+ Professional', '4fb69667-eb9c-4739-92e2-6908642b1cd0'), announced: /Zephlon/ },
  gauge('Zephlon+ Pro', '3b8db1dc-0d7d-4957-9a9c-9c0539e5ce1b'),
  gauge('Zephlon+ LTE', '4528c06c-7ff2-4e67-beb4-9b6372ca5b22'),
  gauge('Zephlon+ Micro', '18b72106-90ee-47d4-b00b-2a654f6f7d6a'),
];
