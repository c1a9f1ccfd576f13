/*
 * Lists the headings, tick boxes and text lines on heating type, air handler, condenser, coil and
 * ducts as one table of fields. Each box or line holds two answers, one read from the records of a
 * saved test and one from the engine; savedField and liveField each keep one side. Building the
 * table reads no records, since the answers are functions called later.
 */
import type { Reading } from '../../../engine/state/keys';
import type { Unit } from '../../report-records';
import { rounded, short, stored, type Live, type Saved, type Title24Field } from './answers';
import { systemAnswers } from './project';

const MARGIN = 0.25;

/** A machine's model with its serial number. */
const modelLine =
  (unit: Unit) =>
  ({ equipment = {} }: Saved): string => {
    // The unit name is also the key prefix, so 'ah' reads ah_model and ah_serial.
    const serial = equipment[`${unit}_serial`];
    // Model X1 with serial A9 gives "X1 / SN: A9"; without a serial just "X1". The live lines show
    // the model alone.
    return stored(equipment[`${unit}_model`]) + (serial ? ` / SN: ${String(serial)}` : '');
  };

/**
 * Having no length is what makes savedField and liveField treat the result as a box.
 */
const choice = (caption: string, x: number, y: number, saved: (r: Saved) => boolean, live: (e: Live) => boolean) =>
  ({ caption, x, y, saved, live }) satisfies Title24Field;
/**
 * Strict comparison with the stored word, so a missing answer ticks neither box of the pair.
 */
const heatedBy = (caption: string, x: number, kind: string): Title24Field =>
  choice(
    caption,
    x,
    1.3,
    (records) => systemAnswers(records).furnace_or_heat_pump === kind,
    ({ title24 }) => title24.system_information.furnace_or_heat_pump === kind,
  );
const built = (type: string, x: number): Title24Field =>
  choice(
    type,
    x,
    1.65,
    ({ equipment }) => equipment?.system_type === type,
    ({ system_type }) => system_type === type,
  );

/**
 * Line is not exported, so it is picked out of the union by its required length.
 */
type Text = Extract<Title24Field, { length: number }>;
/**
 * Size 12 is given twice because liveField ignores the field's own size and would fall back to 18.
 * Moving liveX to the right can shorten the live text: at 1.7 a length of 3.75 becomes 5.3 - 1.7 =
 * 3.6.
 */
const line = (
  caption: string,
  x: number,
  y: number,
  length: number,
  saved: Text['saved'],
  live: (engine: Live) => Reading | boolean,
  liveX = x,
): Title24Field => ({ caption, x, y, length, size: 12, saved, live, liveAt: { x: liveX, size: 12 } });

/**
 * May return undefined, so callers read on with ?.
 */
const ductTest = ({ test }: Saved) => (test.title24 || {}).duct_test;

/**
 * SEER prefers the target kept with the test and falls back to the equipment's, also when the
 * first is 0. EER prints N/A for a missing or zero value on both sides.
 */
export const EQUIPMENT: Title24Field[] = [
  { label: 'Equipment', x: MARGIN, y: 0.9, as: 'heading' },
  heatedBy('Furnace', 2.4, 'furnace'),
  heatedBy('Heat pump', 5, 'heat_pump'),
  built('Package', 2.4),
  built('Split', 5),
  { label: 'Furnace or air handler', x: MARGIN, y: 2.55, as: 'heading' },
  line(
    'Make',
    1.6,
    2.9,
    3.75,
    ({ equipment }) => stored(equipment?.ah_make),
    (engine) => engine.ah_make,
  ),
  line('Model', 1.6, 3.25, 3.75, modelLine('ah'), (engine) => engine.ah_model),
  line(
    'Efficiency (%)',
    1.6,
    3.6,
    3.65,
    (records) => rounded(systemAnswers(records).furnace_efficiency),
    ({ title24 }) => title24.system_information.furnace_efficiency,
  ),
  line(
    'Input (Btu/h)',
    1.9,
    3.95,
    0.9,
    (records) => rounded(systemAnswers(records).furnace_input),
    ({ title24 }) => title24.duct_test.btu_per_hour,
  ),
  line(
    'Output (Btu/h)',
    4.4,
    3.95,
    0.9,
    (records) => rounded(systemAnswers(records).furnace_output),
    () => '',
  ),
  { label: 'Condenser', x: MARGIN, y: 4.3, as: 'heading' },
  line(
    'Make',
    1.6,
    4.65,
    3.75,
    ({ equipment }) => stored(equipment?.condenser_make),
    (engine) => engine.condenser_make,
    1.7,
  ),
  line('Model', 1.6, 5, 3.75, modelLine('condenser'), (engine) => engine.condenser_model, 1.7),
  line(
    'SEER',
    1.7,
    5.35,
    1.6,
    ({ test, equipment }) => stored(test.targets?.efficiency_seasonal || equipment?.targets?.efficiency_seasonal),
    (engine) => engine.efficiency_seasonal,
  ),
  line(
    'EER',
    4.4,
    5.35,
    0.9,
    ({ test }) => (test.efficiency ? short(test.efficiency) : 'N/A'),
    ({ data }) => data.efficiency || 'N/A',
  ),
  line(
    'Tons',
    1.7,
    5.7,
    1.6,
    ({ equipment }) => rounded(equipment?.tonnage_nominal, 1),
    (engine) => engine.tonnage_nominal,
  ),
  { label: 'Coil', x: MARGIN, y: 6.05, as: 'heading' },
  line('Model', 1.8, 6.4, 3.55, modelLine('evaporator'), (engine) => engine.evaporator_model, 1.9),
  { label: 'Ducts', x: MARGIN, y: 7.1, as: 'heading' },
  line(
    'Location',
    1.7,
    7.45,
    3.55,
    (records) => stored(ductTest(records)?.location),
    ({ title24 }) => title24.duct_test.location,
  ),
  line(
    'R-value',
    1.7,
    7.8,
    3.55,
    (records) => stored(ductTest(records)?.r_value),
    ({ title24 }) => title24.duct_test.r_value,
  ),
];
