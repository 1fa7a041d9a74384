import { expect, test } from 'vitest'
import { glyphPixelSize } from '.'

test.for([
  [20, 20],
  ['24px', 24],
  [0, undefined],
  ['0', undefined],
  ['wide', undefined],
  [null, undefined],
])('%j is %s pixels', ([size, pixels]) => {
  expect(glyphPixelSize(size)).toBe(pixels)
})
