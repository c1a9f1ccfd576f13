/*
 * Holds the help article of type 'processes': three ways to evacuate a system, followed by notes
 * on duration and decay. Each way has a section with its typical time, a paragraph on when it
 * suits, and one on how it is done. The figures are plain text and are not calculated, so a
 * changed rule has to be changed in its example as well.
 */
import type { Article } from '../../../../components/article/article-text';

/**
 * The hold time of the extended process is 15 minutes plus 5 per ton, so 3 tons need 15 + 3 × 5 =
 * 30 minutes, the half hour in the text. The times beside the titles are per ton too: 5-30 minutes
 * make 15 to 90 for the same system. Their asterisk points to the first note at the end, whose
 * list runs from the most important factor down, so its order carries meaning.
 */
export const PROCESSES: Article = {
  title: 'Evacuation Processes',
  blocks: [
    { section: 'Deep Evacuation Process', line: '(5-30 minutes/ton typical*)' },
    'For new installations that are clean and dry. Pull the system down once, to below 500 microns, and end with a decay test. A curve that hardly rises means tight and dry. One that levels off means moisture. One that keeps rising means a leak.',
    'Process: Choose the application in the gauge’s app. It sets the target level and how far the vacuum may decay. When the gauge has reached the target, close the core tools and let the decay test run for 10 minutes.',
    { section: 'Extended Pull Down Evacuation', line: '(15-60 minutes/ton typical*)' },
    'For systems that were brazed without a nitrogen purge, stood open to the air, or may hold moisture or old refrigerant. They stay in a deep vacuum for longer, so that moisture has the time to evaporate.',
    'Process: Before the decay test, hold the vacuum below 500 microns for 15 minutes plus 5 minutes for each ton: half an hour for a 3-ton system. Then close the core tools and let the decay test run for 10 minutes.',
    { section: 'Triple Evacuation Process', line: '(60-240 minutes/ton typical*)' },
    'For systems with much moisture, or with old refrigerant in the oil. Its vapor conducts heat differently from air, so a thermal-conductivity gauge reads it wrong. Dry nitrogen carries both out.',
    'Process: Pull down to 1,500 microns. Break the vacuum with dry nitrogen through a regulator, up to 3 psig, wait 10 minutes and let the nitrogen out. Do this three times. Then pull down to below 500 microns, close the core tools and let the gauge’s app judge the decay.',
    { section: 'Evacuation Notes', colour: 'bar' },
    '* How long it takes depends on these factors, the most important first:',
    {
      points: [
        'How tight the system is',
        'How clean and dry it is',
        'The state of the pump’s oil',
        'How wide and how short the hoses are',
        'Whether the valve cores are removed',
        'Hoses, core tools and fittings that are rated for vacuum',
        'The pump’s capacity, as far as the hoses let it through',
      ],
    },
    '* Notes on vacuum decay (Leak rate indicator)',
    'No system holds a deep vacuum for good. Oil, gaskets and metal keep giving off a little gas, so a small rise that slows down is normal.',
    'The Zephlon+ Professional gauge judges the rate of the decay. A vacuum that rises slowly passes; one that rises too fast fails.',
  ],
};
