/*
 * Checks the MathML reader with a well-formed formula, whose whole tree is compared, and with
 * markup that is empty or closes more than it opened.
 */
import { expect, test } from 'vitest'
import { mathNodeText, parseMathML } from './mathml-tree'

const leaf = (tag: string, text: string, attrs = {}) => ({ tag, attrs, children: [], text })

test('a formula is read with its attributes, its references and the blanks that count', () => {
  const markup = `<m:math display="block" title="a &quot;b&quot;">
    <m:mo>\uE429</m:mo><m:mtext> </m:mtext><m:mi>&#x3C0;&#960;&amp;&other;</m:mi><m:mspace width="1em"/>
  </m:math>`
  expect(parseMathML(markup)).toEqual({
    tag: 'math',
    attrs: { display: 'block', title: 'a "b"' },
    children: [leaf('mo', '→'), leaf('mtext', ' '), leaf('mi', 'ππ&&other;'), leaf('mspace', '', { width: '1em' })],
    text: '',
  })
})

test('markup that is none, or closes too much, still gives a tree', () => {
  // Without an element the reader hands back its own root, which is empty here.
  expect(parseMathML('')).toEqual(leaf('#root', ''))
  // The leading closing tag meets only the root and is ignored. After x one tag closes the element
  // and the other two are ignored as well.
  expect(parseMathML('</mi><mi>x</mi></mi></mi>')).toEqual(leaf('mi', 'x'))
  expect(mathNodeText(parseMathML('<mfrac><mn>1</mn><mn>2</mn></mfrac>'))).toBe('12')
})
