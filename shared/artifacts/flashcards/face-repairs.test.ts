/*
 * Pins down how the text of a card's side is rewritten before it is read as Markdown, and which
 * texts, such as code and formulas, must come through unchanged.
 */
import { expect, test } from 'vitest'
import { repairFace } from './face-repairs'

/**
 * One blank line becomes a paragraph with a no-break space; in the last row, two blank lines give
 * two of them.
 */
const GAP = '\n\n&nbsp;\n\n'

test.for([
  ['a <b>bold</b> word<br/>', 'a &lt;b&gt;bold&lt;/b&gt; word&lt;br/&gt;'],
  ['1 < 2 and 3 > 2, <https://orvek.test>', '1 < 2 and 3 > 2, <https://orvek.test>'],
  ['`<br>` and $a<b>c$', '`<br>` and $a<b>c$'],
  ['```html\n  <br>\n\n\n* x\n```', '```html\n  <br>\n\n\n* x\n```'],
  ['  two blanks', '\u00a0\u00a0\u00a0\u00a0two blanks'],
  ['see [https://orvek.test]', 'see [https://orvek.test](https://orvek.test)'],
  ['[https://orvek.test](https://a.test)', '[https://orvek.test](https://a.test)'],
  ['* one\n* two', '- one\n- two'],
  ['- one\nwords', '- one\n\nwords'],
  ['1. one\n2. two\nwords', '1. one\n2. two\n\nwords'],
  ['**Bold**\nwords', '**Bold**\n\nwords'],
  ['words\n---', 'words\n\n---'],
  ['one\n\ntwo', `one${GAP}two`],
  ['one\r\n\r\n\r\ntwo', `one${GAP}&nbsp;\n\ntwo`],
] as const)('%j reads as %j', ([written, repaired]) => {
  expect(repairFace(written).text).toBe(repaired)
})
