/*
 * Checks both readings of the same children: icon without words, and plain text.
 */
import { createElement, type ReactNode } from 'react'
import { expect, test } from 'vitest'
import { isIconOnly, plainTextOf } from './children'

const glyph = createElement('svg')

// Zero is drawn, so it counts as text; null and false are dropped, which leaves ' Page ' and 0 to
// join and trim to 'Page 0'.
test.for<[string, ReactNode, iconOnly: boolean, plainText: string | undefined]>([
  ['a glyph', glyph, true, undefined],
  ['a glyph and blanks', [glyph, '  '], true, undefined],
  ['a glyph and a number', [glyph, 0], false, undefined],
  ['a glyph and a text inside an element', [glyph, createElement('b', null, 'Save')], false, undefined],
  ['texts, numbers and nothing', [' Page ', 0, null, false], false, 'Page 0'],
  ['nothing', null, false, undefined],
])('%s', ([, children, iconOnly, plainText]) => {
  expect([isIconOnly(children), plainTextOf(children)]).toEqual([iconOnly, plainText])
})
