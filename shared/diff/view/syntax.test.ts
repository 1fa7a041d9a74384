/*
 * Checks that a line's syntax tokens are cut at the borders of its changed characters, and that
 * tokens which do not spell the line are refused.
 */
import { expect, test } from 'vitest'
import { diffTokens } from '..'
import { colouredPieces } from './syntax'

const tokens = ['const ', 'tide', ' = ', '4.1'].map((content) => ({ content }))

test('tokens are cut where a change begins and ends', () => {
  const { right } = diffTokens('const time = 4.2', 'const tide = 4.1', 'character')
  const pieces = colouredPieces('const tide = 4.1', tokens, right, 'added')
  expect(pieces?.map(({ text, isChanged }) => (isChanged ? `[${text}]` : text))).toEqual([
    'const ',
    'ti',
    '[d]',
    'e',
    ' = ',
    '4.',
    '[1]',
  ])
})

test('a line without marks keeps its tokens, and tokens of another text are not used', () => {
  const pieces = colouredPieces('const tide = 4.1', tokens, undefined, 'added')
  expect(pieces?.map(({ text }) => text)).toEqual(['const ', 'tide', ' = ', '4.1'])
  // The tokens join to a text that ends in "4.1", so one more character in the line gives
  // undefined and not a partial colouring.
  expect(colouredPieces('const tide = 4.10', tokens, undefined, 'added')).toBeUndefined()
})
