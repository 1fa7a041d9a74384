/*
 * Checks the size at the pointer, halfway out, at the end of the reach and infinitely far away.
 */
import { expect, test } from 'vitest'
import { swollenSize } from './swell'

// At -75, half the reach of 150, the size is 40 + 40 × 0.5 = 60.
test.for([
  [40, 2, 0, 80],
  [40, 1.8, 0, 72],
  [20, 2, 0, 40],
  [40, 2, -75, 60],
  [40, 2, 150, 40],
  [40, 2, Number.POSITIVE_INFINITY, 40],
])('%d px that grow by %d are at a distance of %d: %d px', ([base = 0, growth = 0, distance = 0, size]) => {
  expect(swollenSize(base, growth, distance)).toBe(size)
})
