import { expect, test } from 'vitest'
import { mergedLines } from './merged-lines'

test.for([
  ['nobody else changed anything', 'a b c', 'a B c', 'a b c', 'a B c'],
  ['the change has arrived already', 'a b c', 'a B c', 'a B c', 'a B c'],
  ['each changed a line', 'a b c', 'a B c', 'a b C', 'a B C'],
  ['both changed one line', 'a b c', 'a B c', 'a x c', 'a B c'],
  ['others added a line', 'a b c', 'a B c', 'n a b c', 'n a B c'],
  ['others removed a line', 'a b c', 'a B c', 'b c', 'B c'],
  ['the person added a line', 'a b c', 'a b c d', 'a B c', 'a B c d'],
  ['both added a line', 'a b', 'a b c', 'a b d', 'a b c'],
  ['others removed the changed line', 'a b c', 'a B c', 'a c', 'a B c'],
  ['the person swapped two lines, and others added one', 'a b', 'b a', 'a b n', 'b a n'],
  ['a line became like one that others removed', 'a b', 'b c', 'a', 'b c'],
  ['others removed one of two equal lines that both changed', 'a a', 'b c', 'a', 'b c'],
  ['others removed a line and added one', 'a b c', 'a B c', 'b c n', 'B c n'],
  ['others swapped two lines', 'a b', 'a B', 'b a', 'B a'],
  ['the person swapped two lines, and others changed one', 'a b', 'b a', 'A b', 'b A'],
  ['each changed one of two equal lines', 'a a c', 'a A c', 'x a c', 'x A c'],
  ['each changed a line beside one that both changed', 'a b c', 'A B c', 'a x C', 'A B C'],
  ['it can’t be told which line it is', 'a a c', 'a A c', 'n a a c', 'a A c'],
] as const)('%s', ([, before, own, others, merged]) => {
  const lines = (text: string) => text.replaceAll(' ', '\n')
  expect(mergedLines(lines(before), lines(own), lines(others))).toBe(lines(merged))
})
