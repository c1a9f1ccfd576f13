/** Every child element and every attribute is a list, even when it occurs once; one with only text is that text. */
export type XmlItem = string | { [name: string]: XmlItem[] };

export interface XmlReader {
  /** Keyed by the root element's name; null for what is no sound XML. */
  parse(text: string): Record<string, XmlItem> | null;
}
