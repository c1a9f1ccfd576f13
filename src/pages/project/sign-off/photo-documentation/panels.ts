/*
 * Builds the rows of readings shown with a photo section, out of the snapshot of a saved test.
 * panelOf picks a builder by the section's tag, and the builder returns labels, data keys and
 * display kinds but no values; these are looked up later by key. Some rows also name the source of
 * their reading, and the electrical ones depend on how the unit was wired.
 */
import type { DisplayKind } from '../../../../providers/engine/units/prettify-data';
import type { DataKey } from '../../../../providers/engine/state/keys';
import { AIR_PROBES, THERMOSTAT } from '../../../../providers/engine/state/probe-sources';
import type { ProvenSection } from '../../../../providers/global-vars/fields/sign-off';
import { wiringOf, type Snapshot } from './snapshot';

/** A reading of the snapshot, or without a key the head of a group. */
export interface PanelRow {
  label: string;
  key?: DataKey;
  kind?: DisplayKind;
  /** Where the reading came from; nothing for typed ones and for instruments that the row does not show. */
  source?: string;
}

const CALCULATED = 'Calculated';
const HUBS = ['Velnor Model 410M', 'Tarnic Model 410C'];

/** Only a reading without a source may be derived from others. */
function sourceOf({ data, source }: Snapshot, key: DataKey, known: readonly string[]): string | undefined {
  const label = source?.[key];
  // An empty or null label counts as no source. A label that is set but not in known gives
  // undefined, even if the reading is also marked as calculated.
  if (!label) return data?.calculated?.[key] ? CALCULATED : undefined;
  return known.includes(label) ? label : undefined;
}

function airRows(snapshot: Snapshot): PanelRow[] {
  const { data } = snapshot;
  return (['entering', 'leaving'] as const).flatMap((side): PanelRow[] => {
    const air = side === 'entering' ? 'Return' : 'Supply';
    const [dry, humidity, wet] = [
      `temperature_${side}_dry_bulb`,
      `relative_humidity_${side}`,
      `temperature_${side}_wet_bulb`,
    ] as const;
    // The dry bulb row passes on only the source, so it can't come out as calculated. The wet bulb
    // row does the reverse: it shows 'Calculated' or nothing and ignores any recorded source.
    return [
      {
        label: `${air} Temperature`,
        key: dry,
        kind: 'temperature1',
        source: sourceOf({ source: snapshot.source }, dry, [...AIR_PROBES, THERMOSTAT]),
      },
      { label: `${air} %RH`, key: humidity, kind: '1', source: sourceOf(snapshot, humidity, AIR_PROBES) },
      {
        label: `${air} Wet Bulb`,
        key: wet,
        kind: 'temperature1',
        source: data?.calculated?.[wet] ? CALCULATED : undefined,
      },
    ];
  });
}

function pressureRows({ source }: Snapshot): PanelRow[] {
  return (['return', 'supply', 'total'] as const).map((place) => {
    const key = `pressure_static_${place}_external` as const;
    // No data is passed to sourceOf here, so 'Calculated' appears only when it is itself the
    // recorded source.
    const known = [CALCULATED, 'Testo', ...(place === 'total' ? HUBS : [])];
    return {
      label: `${place[0].toUpperCase()}${place.slice(1)} External Static Pressure`,
      key,
      kind: 'pressurestatic3',
      source: sourceOf({ source }, key, known),
    };
  });
}

type Line = 'l1' | 'l2' | 'l3';
/**
 * Each voltage is keyed by the first line of its pair: voltage_l3 is the one between L3 and L1.
 */
const VOLTAGES: Record<Line, string> = { l1: 'L1 - L2', l2: 'L2 - L3', l3: 'L3 - L1' };

function wireRows(snapshot: Snapshot, unit: '' | '_ahu'): PanelRow[] {
  // Puts the key together from its parts: 'voltage', 'l1' and toGround for '_ahu' give
  // voltage_l1_ahu_ph_to_gnd. The cast hides a wrong combination from the compiler, so the parts
  // must match real data keys.
  const row = (label: string, quantity: 'voltage' | 'amperage', line: Line, toGround = false): PanelRow => ({
    label: `${quantity === 'voltage' ? 'Voltage' : 'Amperage'} ${label}`,
    key: `${quantity}_${line}${unit}${toGround ? '_ph_to_gnd' : ''}` as DataKey,
    kind: '1',
  });
  switch (wiringOf(snapshot, unit)) {
    case 'three phases': {
      const lines = Object.entries(VOLTAGES) as [Line, string][];
      return [
        ...lines.map(([line, label]) => row(label, 'voltage', line)),
        ...lines.map(([line]) => row(line.toUpperCase(), 'amperage', line)),
      ];
    }
    case 'one to neutral':
      return [row('L1 - N', 'voltage', 'l1', true), row('L1', 'amperage', 'l1', true)];
    case 'two to ground':
      return [
        row('L1 - GND', 'voltage', 'l1', true),
        row('L2 - GND', 'voltage', 'l2', true),
        row('L1', 'amperage', 'l1', true),
        row('L2', 'amperage', 'l2', true),
      ];
    case 'across':
      return [row('L1 - L2', 'voltage', 'l1'), row('L1 or L2', 'amperage', 'l1')];
    default:
      return [];
  }
}

/**
 * The two rows without a key are group heads. If the wiring is unknown, wireRows adds nothing, and
 * power factor and power still follow.
 */
const powerRows = (snapshot: Snapshot): PanelRow[] => [
  { label: 'Condensing Unit' },
  ...wireRows(snapshot, ''),
  { label: 'Power Factor', key: 'power_factor', kind: 'ratio' },
  { label: 'Power', key: 'power_condenser', kind: '1' },
  { label: 'Air Handler Unit' },
  ...wireRows(snapshot, '_ahu'),
  { label: 'Power Factor', key: 'power_factor_ahu', kind: 'ratio' },
  { label: 'Power', key: 'power_ahu', kind: '1' },
];

/** The readings that a section's photos are to prove. */
const PANELS: Record<ProvenSection, (snapshot: Snapshot) => PanelRow[]> = {
  photo_bulbs: airRows,
  photo_static_pressure: pressureRows,
  photo_temperature_split: () => [
    { label: 'Temperature Split', key: 'temperature_split', kind: 'temperature_differential' },
  ],
  photo_amp_draws: powerRows,
  photo_subcool_superheat: () => [
    { label: 'Subcool', key: 'subcooling', kind: 'temperature_differential1' },
    { label: 'Superheat', key: 'superheat', kind: 'temperature_differential1' },
  ],
};

/**
 * Users name sections themselves, so a tag may be 'constructor'; hasOwn keeps such inherited names
 * from being taken for a builder.
 */
export const panelOf = (tag: string, snapshot: Snapshot): PanelRow[] =>
  Object.hasOwn(PANELS, tag) ? PANELS[tag as ProvenSection](snapshot) : [];
