/*
 * Builds the title and text that describe whichever tool is in use. Connected single tools are
 * looked for first, then probe families that are switched on, and null means that neither was
 * found. Most tools get a fixed sentence, while a manifold hub gets its probe mapping and the
 * details it reported. The title is left as plain text, and the hub's text is markup with reported
 * values escaped.
 */
import { escapeMarkup } from '../../../providers/engine/units/number-text';
import type { BluetoothConnect } from '../../../providers/instruments/toolbox/bluetooth-connect';
import type { SavedDevice } from '../../../providers/instruments/connection/saved-device';
import { familyOf, TOOL_FAMILIES } from '../../../providers/instruments/toolbox/tool-families';
import { TOOL_KINDS } from '../../../providers/instruments/toolbox/tool-kinds';
import { HUB } from '../../../providers/instruments/hub/velnor';

export interface ToolInformation {
  /** Plain text. */
  title: string;
  /** Markup; what comes from the instrument is escaped. */
  text: string;
}

const DIRECT = 'View measurements directly via Bluetooth LE.';

/** Described in this order where several are on. Scans look for them in another one. */
const FAMILIES = [familyOf('fp'), familyOf('uei'), ...TOOL_FAMILIES];

/**
 * The keys are compared with the reported model letter for letter, so they must not be reworded.
 * The first line of each mapping is its heading.
 */
const MAPPINGS = {
  'Tarnic Model 410C': [
    'Tarnic 410C Mapping:',
    'SLT = Low Pressure Probe T1 (closest to top fitting)',
    'ODA = Low Pressure Probe T2',
    'LLT = High Pressure Probe T1 (closest to top fitting)',
    'DLT = High Pressure Probe T2',
  ],
  'Velnor Model 410M': ['Velnor 410M Mapping:', 'SLT = T1', 'LLT = T2', 'DLT = T3', 'ODA = T4'],
};

/**
 * Works on runs of non-blank characters, so `word[0]` exists for each match; "serial number"
 * becomes "Serial Number".
 */
const toProperCase = (text: string): string =>
  text.replace(/\S+/g, (word) => word[0].toUpperCase() + word.slice(1).toLowerCase());

/** "serial_number" as "Serial Number", its value at the right. */
const printDeviceInfo = (reported: Record<string, string | undefined>): string =>
  Object.entries(reported)
    .map(([field, value = '']) => [toProperCase(field.replace('_', ' ')), String(value)].map(escapeMarkup))
    .map(([name, value]) => `<dt>${name}:</dt><dd>${value}</dd>`)
    .join('');

function hubInformation(entry: SavedDevice['device_info'], hub: SavedDevice['device_info']): ToolInformation {
  // `||` lets an empty model in the row fall through to the one the hub reported.
  const model = entry?.['model'] || hub?.['model'];
  const title = model || HUB.help;
  const isModel = (name: string): boolean => entry?.['model'] === name || hub?.['model'] === name;
  const { 'Velnor Model 410M': of410M, 'Tarnic Model 410C': of410C } = MAPPINGS;
  // A model other than the two known ones, or none, gets both mappings.
  const mappings = isModel('Velnor Model 410M') ? [of410M] : isModel('Tarnic Model 410C') ? [of410C] : [of410C, of410M];
  const lines = [
    `View measurements directly from ${escapeMarkup(title)} systems via Bluetooth.`,
    '',
    '<i>Note: No data from Velnor systems are transmitted or accessible by Zelvora.</i>',
    '',
    ...mappings.flatMap((mapping) => [...mapping, '']),
    'Make sure to power ON all wireless probes before connecting.',
    ...(model ? ['', `<b>Device Information</b><dl>${printDeviceInfo(entry ?? hub ?? {})}</dl>`] : []),
  ];
  return { title, text: lines.join('\n') };
}

/** Describes the first engaged tool, whatever row was asked. */
export function toolInformation(bluetooth: BluetoothConnect, row: SavedDevice): ToolInformation | null {
  // The order of TOOL_KINDS decides when several slots are filled. Kinds without a slot are
  // skipped.
  const tool = TOOL_KINDS.find(({ active }) => active && bluetooth[active].id);
  if (tool === HUB) return hubInformation(row.device_info, bluetooth.velnor.deviceInfo);
  const engaged = tool ?? FAMILIES.find(({ driver }) => bluetooth.isOn(driver));
  return engaged ? { title: engaged.help, text: DIRECT } : null;
}
