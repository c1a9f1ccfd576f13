/*
 * Checks with the real parser what shape a message takes and which texts give null.
 */
import { expect, it } from 'vitest';
import { loadXmlReader } from './load-xml-reader';

const { parse } = await loadXmlReader();

it('gives children and attributes alike as lists in document order, and text as it stands', () => {
  const text = '<?xml version="1.0"?><a n="007"> <b> 1.50 </b><b x="&lt;"><c/></b><d>A &amp; B</d>\r\n</a>';
  // The round trip through JSON turns the items, which have no prototype, into plain objects.
  expect(JSON.parse(JSON.stringify(parse(text)))).toEqual({
    a: { n: ['007'], b: ['1.50', { x: ['<'], c: [''] }], d: ['A & B'] },
  });
});

// The last text is well-formed and is refused for its document type alone.
it.each([
  ['a cut message', '<Vn><LoP>118</LoP><T1>1'],
  ['a message with a piece missing', '<Vn><LoP>11<T1>11</T1></Vn>'],
  ['two roots', '<Vn></Vn><Vn></Vn>'],
  ['no element', '<?xml version="1.0"?>'],
  ['a document type', '<!DOCTYPE a [<!ENTITY b "bb">]><a>&b;</a>'],
])('refuses %s', (_, text) => expect(parse(text)).toBeNull());
