import { expect, test } from 'vitest'
import { wholeRowHeight } from './whole-rows'

test.for([
  [
    { height: 400, frame: 0, header: 40, row: 36 },
    { maxHeight: 400, headerHeight: 40 },
  ],
  [
    { height: 430, frame: 2, header: 40.4, row: 36 },
    { maxHeight: 403, headerHeight: 40 },
  ],
  [{ height: 60, frame: 0, header: 40, row: 36 }, undefined],
  [{ height: 400, frame: 0, header: 40, row: 0 }, undefined],
] as const)('a box of %j', ([box, fit]) => {
  expect(wholeRowHeight(box)).toEqual(fit)
})
