/** An explanation: its bold title, which may be empty, and its paragraphs. Both may hold markup. */
export type Explanation = readonly [title: string, ...paragraphs: string[]];

/** What a card says below, above and inside the band of its quantity. */
export interface Explanations {
  low: Explanation;
  high: Explanation;
  other: Explanation;
  /** What takes their place in a heat pump that heats: its condenser is indoors, and its evaporator outdoors. */
  heating?: Partial<Record<'low' | 'high' | 'other', Explanation>>;
  /** What takes their place in a cooler or freezer, which has a door and ice, but no house around it. */
  coldBox?: Partial<Record<'low' | 'high' | 'other', Explanation>>;
}

export function explanationMarkup([title, ...paragraphs]: Explanation): string {
  const head = title ? `<p><strong>${title}</strong></p>` : '';
  return head + paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join('');
}
