import { expect, test } from 'vitest'
import { parseXmlTag, XmlDepthTracker } from './xml-tag'

test.for<[string, string[] | null]>([
  ["<a href='b'>c", ["<a href='b'>", 'a', 'href=b']],
  ['<x.y:z-1 a="1"b = "<\n>" / >', ['<x.y:z-1 a="1"b = "<\n>" / >', 'x.y:z-1', 'a=1', 'b=<\n>', 'closes itself']],
  ['</a >', ['</a >', 'a', 'closes']],
  ['</a b="c">', null],
  ['<a b>', null],
  ['<a b=c>', null],
  ['<a b="c>', null],
  ['<a /b>', null],
  ['<a', null],
  ['<1>', null],
  ['a', null],
])('the tag in %j', ([text, parts]) => {
  const tag = parseXmlTag(text, 0)
  const attributes = tag?.attributes.map(({ name, value }) => `${name}=${value}`) ?? []
  const kinds = [...(tag?.isClosing ? ['closes'] : []), ...(tag?.isSelfClosing ? ['closes itself'] : [])]
  expect(tag && [tag.raw, tag.tagName, ...attributes, ...kinds]).toEqual(parts)
})

/** The line and the offset behind the tag that ends the element `a`. */
function endOf(lines: string[]): [number, number] | null {
  const tracker = new XmlDepthTracker('a')
  for (const [index, line] of lines.entries()) {
    const end = tracker.consumeLine(line)
    if (end !== null) return [index, end]
  }
  return null
}

test.for<[string[], [number, number] | null]>([
  [
    ['<a><a>', '</a></A></a>b'],
    [1, 12],
  ],
  [['<a/>'], [0, 4]],
  [
    ['<a>', '```', '</a>', '```', '</a>'],
    [4, 4],
  ],
  [
    ['<a><!-- </a>', '</a> --></a>'],
    [1, 12],
  ],
  [['<a><![CDATA[</a>]]></a>'], [0, 23]],
  [
    ['<a>`</a>', '</a>` \\`</a>'],
    [1, 12],
  ],
  [
    ['<a>``</a>`</a>``', '</a>'],
    [1, 4],
  ],
  [['<a>', 'b'], null],
])('the element in %j ends at %j', ([lines, end]) => {
  expect(endOf(lines)).toEqual(end)
})

test('the depth is told outside code and comments, and the lowest one since it was last asked', () => {
  const tracker = new XmlDepthTracker('a')
  tracker.consumeLine('<a><a><a></a></a><a>')
  expect([tracker.neutralDepth(), tracker.markLowest(), tracker.markLowest()]).toEqual([2, 1, Number.POSITIVE_INFINITY])
  tracker.consumeLine('<!--')
  expect(tracker.neutralDepth()).toBeNull()
})
