/*
 * Explains how a gas furnace proves its flame with a rod, how the rod fails, and how to measure,
 * clean and replace it. The text is data: strings are paragraphs, and blocks with points, numbered
 * or picture hold lists and images. A string that ends in a colon leads into the block after it,
 * so the two move together. Later parts build on earlier ones: the one-way current explains why
 * the meter is set to DC microamps, and the causes of failure explain what to check when the
 * reading is low.
 */
import type { Article } from '../../../components/article/article-text';

/**
 * Some statements depend on each other and must change together. The words "four ways" count the
 * entries of the list below them, and the summary repeats the order of the steps above: measure,
 * clean, measure again, check the rest. A reading of 3 µA lies within the usual 1 to 6. One of 0.5
 * µA is low: clean the rod, read again, and look at ground, wiring and flame if it has not risen.
 * The meter goes in series because the current has to pass through it. The word publisher is a
 * link's name, which ArticlePage looks up in its links.
 */
export const FLAME_SENSING: Article = {
  title: 'Flame Sensing – The Basics',
  blocks: [
    {
      picture: 'Flame_Sensing_Rod_HVACSCHOOL.jpg',
      shows: 'A flame sensing rod with its ceramic insulator; the rod stands in the burner’s flame',
    },
    'A gas furnace must prove its flame. Gas that flows without burning fills the heat exchanger and explodes when it is lit at last.',
    'So the control board opens the gas valve only for a few seconds. If it sees no flame by then, it shuts the valve, waits and tries again.',
    'Most furnaces look for the flame with a rod:',
    'The rod is a plain piece of heat-resistant metal in a ceramic insulator. It makes no voltage and has no moving parts.',
    'The board puts an AC voltage on it. A flame contains charged particles, so it can carry a current from the rod to the burner, which is grounded.',
    'The burner is much larger than the rod. That is why far more current flows one way than the other: the flame turns AC into a small DC current. This is called flame rectification.',
    'The board looks for this DC current only. A rod that touches metal lets AC through, and the board does not take it for a flame.',
    'The current is tiny. It is measured in microamps (µA), millionths of an amp. Most systems run at 1 to 6 µA, and many boards shut the gas off somewhere below 1 µA. The furnace’s manual gives its limits.',
    'A sensor can fail in four ways:',
    {
      numbered: [
        'The rod is covered with soot, oxide or silica, which insulate it.',
        'The ceramic is cracked, and the current leaks to ground.',
        'The rod is bent: it stands outside the flame, or touches the burner.',
        'The wire or its connector is broken, loose or corroded.',
      ],
    },
    'Some say that rods have a special coating, and that cleaning takes it off.',
    'A common rod is the same metal all through. There is no coating to lose.',
    'Still, be gentle. Deep scratches hold dirt, and sand from sandpaper leaves silica behind. Fine steel wool or a plain abrasive pad is enough. Wipe the rod afterwards, and do not touch it with your fingers.',
    'Test the sensor like this:',
    {
      points: [
        'Switch the furnace off.',
        'Set the meter to DC microamps.',
        'Connect it in series: one lead to the rod, the other to the wire that you took off it.',
        'Switch on and call for heat.',
        'Read the current when the flame has burned steadily for a few seconds.',
        'Compare it with the furnace’s manual, and write it down for the next visit.',
      ],
    },
    'If the reading is low, clean the rod. If it stays low, check these too:',
    {
      points: [
        'The burner and the furnace have a good path to ground.',
        'Line and neutral are not swapped.',
        'The flame covers the rod and burns steadily, at the right gas pressure.',
        'The wire to the rod has no break and no leak to ground.',
      ],
    },
    'Replace the board last. It costs most, and it is seldom the cause.',
    'A warning about your own tools:',
    'Many meters cannot read microamps, and a blown fuse inside makes a good one read 0. Try yours on a furnace that works before you trust it.',
    'Test everything before you replace the board. Replace a rod on suspicion only if:',
    {
      numbered: [
        'it is clean and stands in the flame, and the reading is still low;',
        'ground, wiring and flame are good.',
      ],
    },
    'The quickest proof is a spare rod. Put it in, and read again: if the current rises, the old rod was bad.',
    'One more thing:',
    'A rod that fouls again within weeks is not the fault. Look for what covers it: a dirty burner, a wrong gas pressure, too little combustion air, or dust and fumes from the house.',
    'To sum up:',
    {
      numbered: [
        'Measure the current before you clean.',
        'Clean the rod gently.',
        'Measure again, and note both readings.',
        'If it is still low, check ground, wiring and flame before you replace a part.',
      ],
    },
    'Measured once a year, the current tells you that a rod is going bad before the customer has a cold house.',
    '– The DEVA Durodi editors',
    'Article courtesy of DEVA Durodi ([](publisher))',
  ],
};
