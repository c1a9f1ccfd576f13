import { plainText, richText } from '../../../../components/gauges/view-model/rich-text';

/** A card's title for the bar, which takes no markup. */
export const plainTitle = (markup: string): string => plainText(richText(markup.replaceAll('<sub>2</sub>', '\u2082')));
