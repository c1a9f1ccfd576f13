/*
 * Holds the list of tools on offer and builds the note about buying through affiliates; the page
 * of each entry is worked out by shopPage once, while the module loads, not when an entry is
 * tapped.
 */
import { shopPage } from '../../start/update/notes';

/** What can be bought for use with the app. */
export const SHOP_ENTRIES = [
  {
    title: 'Dezorad iDVM550',
    line: 'Bluetooth-enabled power clamp meter',
    word: 'BUY NOW',
    icon: 'zv-clamp-meter',
    page: shopPage('/Dezorad-iDVM-550-Wireless-Power-Clamp-Meter'),
  },
  {
    title: 'ZV Printer',
    line: 'Print test data from Zelvora apps',
    word: 'BUY NOW',
    icon: 'zv-printer',
    page: shopPage('/ZV-Printer'),
  },
  {
    title: 'Caldrix Combustion Analyzer',
    line: 'Bluetooth-enabled combustion analyzer',
    word: 'BUY NOW',
    icon: 'zv-instrument',
    page: shopPage('/Caldrix-Combustion-Analyzer'),
  },
  {
    title: 'View all supported tools',
    line: 'All tools are available for purchase',
    word: 'OPEN',
    icon: 'construct',
    page: shopPage('/zelvora'),
  },
];

/**
 * The result is markup and has to be rendered as such. The contact goes in twice, as the mailto
 * target and as the visible text of the link.
 */
export const shopNote = (contact: string): string =>
  `<p>Help Support Zelvora by purchasing your tools through ZV affiliates at no additional charge through the ZV app or the ZV website. If you are a wholesaler or tool manufacturer interested in “Marketing through ZV” please contact us at <a href="mailto:${contact}">${contact}</a> for details.</p>`;
