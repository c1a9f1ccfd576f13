/*
 * Describes what a start capacitor with a relay does for a compressor, where it helps, where it
 * does not, and how to choose one.
 */
import type { Article } from '../../../components/article/article-text';

/**
 * Each section block heads the list or paragraphs after it. CORRECT_VOLTAGE also says that a kit
 * does not correct a low supply voltage and that its maker must approve it, so a change to either
 * statement concerns both articles.
 */
export const HARD_STARTS: Article = {
  title: 'Benefits of A/C Hard Starts',
  blocks: [
    'A hard start kit is a start capacitor with a relay. For a fraction of a second it gives a single-phase compressor more torque.',
    { section: 'What It Does' },
    {
      points: [
        'The compressor reaches its speed sooner',
        'Its windings stay cooler',
        'Lights dim for a shorter time',
        'It can start against pressures that have not yet equalized',
      ],
    },
    { section: 'Where It Helps' },
    {
      points: [
        'Reciprocating compressors with a TXV that closes when the system stops',
        'Long line sets',
        'Older compressors that start slowly',
        'Supplies that sag a little at every start, such as a generator',
      ],
    },
    { section: 'Where It Does Not' },
    'It does not cure a low supply voltage, a weak run capacitor, burnt contacts or a worn compressor. Check these first. Three-phase compressors need no kit.',
    { section: 'Choosing One' },
    'Use the kit that the compressor’s maker names. Its relay must match the compressor, so that the capacitor leaves the circuit in time.',
  ],
};
