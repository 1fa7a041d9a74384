/*
 * Checks that a block drawn from an earlier text is found again in the latest one; brackets in the
 * expected strings mark its place.
 */
import { expect, test } from 'vitest'
import { findBlock } from './use-block-controls'

const edit = (source: string, latest: string) => ({ source, latest: () => latest, write: () => {} })

test.for([
  ['the first of two equal blocks', 'a X b X', 'a X b X', 'a [X] b X'],
  ['a block that was written', 'a X b', 'a X and Y b', 'a [X and Y] b'],
  ['a block below other changes', 'a X b', 'aaa X b', 'aaa [X] b'],
  ['a block that has gone', 'a X b', 'aaa bbb', undefined],
  ['a block that isn’t in the drawn text', 'a b', 'a X b', undefined],
  ['a whole text', 'X', 'Y', '[Y]'],
] as const)('%s', ([, source, latest, found]) => {
  const block = findBlock({ edit: edit(source, latest), content: 'X' })
  // A missing block stays undefined instead of becoming a string.
  expect(block && `${block.before}[${block.text}]${block.after}`).toBe(found)
})
