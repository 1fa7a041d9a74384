import { expect, test } from 'vitest'
import { wholeStart } from './whole-characters'

test.for([
  ['Total 😀', 7, 'Total '],
  ['หมู่บ้าน', 3, 'ห'],
  ['หมู่บ้าน', 4, 'หมู่'],
  ['दिन', 1, ''],
  ['Cafe\u0301s', 4, 'Caf'],
  ['หมู่', 99, 'หมู่'],
] as const)('of %j, the first %d are %j', ([text, longest, start]) => expect(wholeStart(text, longest)).toBe(start))
