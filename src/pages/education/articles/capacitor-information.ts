/*
 * Holds the text on run and start capacitors as data: strings are paragraphs, and section blocks
 * head the ones that follow. The order of the blocks is the reading order, so a heading moves
 * together with its text.
 */
import type { Article } from '../../../components/article/article-text';

/**
 * The test steps carry their numbers inside the strings, so a new step means renumbering the later
 * ones by hand. The factor 2,652 is a million divided by 2π × 60, so it holds for 60 Hz alone.
 * With 5 A and 370 V it gives 2,652 × 5 ÷ 370, about 35.8 µF; on a label of 35 µF with 5 percent,
 * 33.25 to 36.75 µF, that passes.
 */
export const CAPACITORS: Article = {
  title: 'Capacitor Information',
  blocks: [
    'A single-phase motor cannot start by itself. A capacitor shifts the current in its second winding, and that makes the motor turn.',
    { section: 'Run Capacitors' },
    'They stay in the circuit while the motor runs. A dual run capacitor serves two motors: the compressor between C and HERM, the fan between C and FAN.',
    'A weak one makes the motor run hot, draw more current and start badly. It is one of the most common faults on a hot day.',
    { section: 'Start Capacitors' },
    'They are much larger and stay in the circuit for less than a second. A relay takes them out when the motor has reached its speed. If it fails, the capacitor bursts or the start winding burns.',
    { section: 'Testing' },
    '1) Switch off, lock the disconnect and prove that the power is off.',
    '2) Discharge the capacitor through a resistor, and measure that no voltage is left.',
    '3) Note which wire goes where, and take them off.',
    '4) Measure the capacitance between C and each of the other terminals.',
    '5) Compare it with the label. The tolerance stands there too, usually 5 or 6 percent. Replace a capacitor that reads lower, or whose case bulges or leaks.',
    { section: 'Testing Under Load' },
    'With the compressor running at 60 Hz, measure the current in the wire to its start winding, and the voltage between C and HERM. Then µF = 2,652 × amps ÷ volts.',
    { section: 'Replacing' },
    'Take the same capacitance as on the label of the motor. The voltage rating must be the same or higher, never lower.',
  ],
};
