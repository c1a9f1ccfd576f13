import type { XmlItem, XmlReader } from './xml-reader';

const ATTRIBUTES = ':@';
const TEXT = '#text';

/** As the parser gives it: one key with the children in document order, and the attributes beside it. */
type Node = Record<string, unknown>;

const nameOf = (node: Node): string => Object.keys(node).find((key) => key !== ATTRIBUTES) ?? '';

function itemOf(node: Node): XmlItem {
  const children = node[nameOf(node)] as Node[];
  const attributes = Object.entries((node[ATTRIBUTES] ?? {}) as Record<string, string>);
  const elements = children.filter((child) => !(TEXT in child));
  if (elements.length === 0 && attributes.length === 0) return children.map((child) => String(child[TEXT])).join('');
  // Without a prototype: the names come from outside.
  const item = Object.create(null) as Record<string, XmlItem[]>;
  for (const [name, value] of attributes) (item[name] ??= []).push(value);
  for (const child of elements) (item[nameOf(child)] ??= []).push(itemOf(child));
  return item;
}

/** A document type can define entities that grow without end, or that name files. */
const DOCUMENT_TYPE = /<!DOCTYPE/i;

/** Loads the parser when the first message is about to be read. */
export async function loadXmlReader(): Promise<XmlReader> {
  const { XMLParser } = await import('fast-xml-parser');
  const parser = new XMLParser({
    preserveOrder: true,
    ignoreAttributes: false,
    attributeNamePrefix: '',
    parseTagValue: false,
    ignoreDeclaration: true,
    ignorePiTags: true,
  });
  return {
    parse(text) {
      if (DOCUMENT_TYPE.test(text)) return null;
      try {
        const [root] = parser.parse(text, true) as Node[];
        return root ? { [nameOf(root)]: itemOf(root) } : null;
      } catch {
        return null;
      }
    },
  };
}
