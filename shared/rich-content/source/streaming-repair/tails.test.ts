/*
 * Pins how unfinished ends of a text are read, with `undefined` where there is nothing to cut or
 * find, and how full reference links are replaced.
 */
import { expect, test } from 'vitest'
import { rewriteFullReferenceLinks, stripPendingHeadingId, trailingBracketTail, trailingHeadingId } from './tails'

// In `# {#x` trimming leaves 1 character, but the cut stops at the text's start, 2, so the blank
// that makes it a heading stays.
test.for([
  ['## Title {#sec-1', '## Title'],
  ['## Title {#sec-1}', undefined],
  ['#Title {#x', undefined],
  ['# {#x', '# '],
] as const)('the heading %j ends as %j', ([line, cut]) => {
  expect(stripPendingHeadingId(line)).toBe(cut)
})

test.for([
  ['Intro {#a.b:c}', { index: 5, id: 'a.b:c' }],
  ['Intro {#a b}', undefined],
  ['Intro', undefined],
] as const)('%j has the id %j', ([heading, id]) => {
  expect(trailingHeadingId(heading)).toEqual(id)
})

test.for([
  ['text [label]', { index: 5, whole: '[label]', bang: '', label: 'label' }],
  ['text ![alt][ref', { index: 5, whole: '![alt][ref', bang: '!', label: 'alt', reference: '[ref' }],
  ['text [a] more', undefined],
] as const)('%j ends with %j', ([text, tail]) => {
  expect(trailingBracketTail(text)).toEqual(tail)
})

test('full references are rewritten, collapsed ones are not', () => {
  const text = 'See [docs][ref] and ![img][pic], not [a][] nor [b\n][c]'
  const rewritten = rewriteFullReferenceLinks(text, ({ bang, label, reference, start }) =>
    JSON.stringify([bang, label, reference, start]),
  )
  // Starts count in the text as given, 20 being the `!`; a label broken over lines is left alone.
  expect(rewritten).toBe('See ["","docs","ref",4] and ["!","img","pic",20], not [a][] nor [b\n][c]')
})
