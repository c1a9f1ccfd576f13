/*
 * Holds the help article of type 'importance': what air and moisture do to a system, and how to
 * read its ultimate vacuum.
 */
import type { Article } from '../../../../components/article/article-text';

/**
 * The first block is a single string made of lines, so its bullets are ordinary characters in the
 * text. The other two blocks are paragraphs of their own. The closing note depends on the core
 * tools being shut, as the gauge reads lower while the pump runs.
 */
export const IMPORTANCE: Article = {
  title: 'The Importance of a Proper Evacuation',
  blocks: [
    [
      'Evacuation takes air, nitrogen and moisture out of the system before it is charged. Gases that cannot condense collect in the condenser. They cause:',
      '• High head pressure',
      '• A high compression ratio',
      '• A hot discharge line, where oil breaks down',
      '• More power for less cooling',
      '• Pressures that no longer tell the charge',
    ].join('\n'),
    'Moisture does its damage slowly. Together with oil, refrigerant and heat it forms acid, which attacks the motor windings and the bearings of the compressor. The filter drier is made for traces. What a poor evacuation leaves behind fills it up, and the rest can freeze in the metering device.',
    'Note: Test the system under static conditions. Close the core tools, so that the pump and the hoses are shut off, and let the reading settle. Only this reading is the system’s ultimate vacuum. While the pump runs, the gauge reads lower than the system.',
  ],
};
