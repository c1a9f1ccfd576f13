/*
 * Holds the news of each site and the article on videos in the form that the article pages draw.
 * All of it ships with the app, so nothing is loaded when a page opens.
 */
import type { Article } from '../../../components/article/article-text';
import { FEATURES } from '../../start/update/notes';

/** Whose news a page shows. */
export type Site = 'dezorad' | 'zelvora';

/**
 * The list of new features is shared with the update notes, so an edit there changes this article
 * too.
 */
export const NEWS: Readonly<Record<Site, Article>> = {
  dezorad: {
    title: 'Dezorad News',
    blocks: [
      { section: 'iDVM550 Wireless Power Clamp Meter' },
      'It measures true power and the power factor. Zelvora calculates the efficiency of the system from them.',
      { section: 'iDVM510 Clamp Meter' },
      'Its readings reach the app over Bluetooth. Connect it on the Toolbox tab.',
    ],
  },
  zelvora: {
    title: 'Zelvora News',
    blocks: [{ section: 'New in This Version' }, { points: FEATURES }],
  },
};

/**
 * Its link is a name, 'training', that whoever shows the article has to resolve.
 */
export const VIDEOS: Article = {
  title: 'Videos',
  blocks: [
    'No videos ship with the app, so that it stays small and works without a network.',
    'Look for them on the [training site](training).',
  ],
};
