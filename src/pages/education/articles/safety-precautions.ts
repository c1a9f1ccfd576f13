/*
 * Lists the precautions for measuring and repairing electrical equipment, as one introduction that
 * leads into one list of points.
 */
import type { Article } from '../../../components/article/article-text';

/**
 * The order inside an entry matters. The meter is tried on a live source before and after the
 * circuit, because a meter that failed in between would read 0 V on a live circuit too. Likewise a
 * capacitor is discharged first and measured afterwards, which shows whether the discharge worked.
 */
export const SAFETY: Article = {
  title: 'Safety Precautions',
  blocks: [
    'Electricity kills without a warning. Wear safety glasses, insulating gloves that are rated for the voltage, and clothing that does not melt. Take these precautions for every measurement and repair:',
    {
      points: [
        'Work on live parts only when a measurement cannot be made otherwise. For every repair, switch off, lock the disconnect and tag it.',
        'Prove that the power is off: test your meter on a live source, then the circuit, then the live source again.',
        'Use a meter and leads rated at least CAT III for 600 V, and look them over for cracks before each use.',
        'Take off rings, watches and chains.',
        'Stand on dry ground, and never work in the rain or with wet hands.',
        'Keep one hand away from the equipment while you measure, and clip one lead on where you can.',
        'Discharge capacitors through a resistor made for it, never with a screwdriver. Measure that no voltage is left.',
        'Keep hands, leads and sleeves away from fans and belts. They can start at any moment.',
        'Put all covers and ground wires back before you switch on.',
      ],
    },
  ],
};
