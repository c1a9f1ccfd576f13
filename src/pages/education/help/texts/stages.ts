/*
 * Holds the help article of type 'stages', with a section and a thumbnail for each stage of an
 * evacuation.
 */
import type { Article } from '../../../../components/article/article-text';

/**
 * The stages stand in the order in which a system passes through them. Each text describes the
 * system with the pump shut off, since that is the state by which they are told apart.
 */
export const STAGES: Article = {
  title: 'Stages of Evacuation',
  blocks: [
    { section: 'Roughing', light: true },
    {
      thumbnail: 'roughing.png',
      text: 'With the pump shut off, the system stands at or near atmospheric pressure and still holds plenty of air and moisture.',
    },
    { section: 'Dehydrating', light: true },
    {
      thumbnail: 'dehydrating.png',
      text: 'With the pump shut off, most of the air is gone, and what is left of the moisture evaporates, or sublimates where it froze.',
    },
    { section: 'Finishing', light: true },
    {
      thumbnail: 'finishing.png',
      text: 'With the pump shut off, the vacuum holds: air and moisture are out, and the system is ready for its refrigerant charge.',
    },
  ],
};
