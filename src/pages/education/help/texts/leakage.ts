/*
 * Holds the help article of type 'leakage', which tells a leak from moisture by the shape of the
 * vacuum decay.
 */
import type { Article } from '../../../../components/article/article-text';

/**
 * Each text names its photo by number, so a picture has to stay right after its text and in this
 * order. Both curves start at 250 microns and last 14 minutes; the difference is that one keeps
 * rising and the other levels off.
 */
export const LEAKAGE: Article = {
  title: 'Identifying Leaks Under Vacuum',
  blocks: [
    'Once the system is in a deep vacuum, close the core tools to shut off the pump and hoses. Then watch the vacuum on the Zephlon+ Professional gauge: how it decays tells a leak from moisture.',
    { section: 'Leakage Example' },
    '**Photo 1:** the reading climbs steadily and does not stop. Air is getting in. Find the leak before you go on.',
    {
      picture: 'decay-leaking.jpg',
      shows: 'The vacuum rises from 250 to 1,900 microns in 14 minutes and keeps rising',
    },
    { section: 'Moisture Example' },
    '**Photo 2:** the reading climbs, then levels off. The system is tight, but water in it still turns to vapor. Go on evacuating, or break the vacuum with dry nitrogen and start again.',
    { picture: 'decay-moisture.jpg', shows: 'The vacuum rises from 250 to 1,400 microns in 14 minutes and levels off' },
  ],
};
