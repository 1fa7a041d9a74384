/*
 * Checks the edge measurement and the mask built from it in one go, with the same numbers for both
 * axes.
 */
import { expect, test } from 'vitest'
import { edgeFadeMask, scrollEdgesOf } from './scroll-edges'

// A length of 300 in a box of 100 hides 200. An offset of 1 is within the tolerance, so the start
// stays black; at 199 the end does, since 199 is not below 200 - 1.
test.for([
  [0, 100, undefined],
  [1, 300, 'black 0, black calc(100% - 28px), transparent 100%'],
  [2, 300, 'transparent 0, black 28px, black calc(100% - 28px), transparent 100%'],
  [199, 300, 'transparent 0, black 28px, black 100%'],
] as const)('a box of 100, scrolled by %d through %d', ([offset, length, stops]) => {
  // Sideways it is scrolled from right to left.
  const box = {
    scrollTop: offset,
    scrollLeft: -offset,
    scrollHeight: length,
    scrollWidth: length,
    clientHeight: 100,
    clientWidth: 100,
  }
  expect(edgeFadeMask(scrollEdgesOf(box, 'vertical'), 'vertical', 28)).toBe(
    stops && `linear-gradient(to bottom, ${stops})`,
  )
  expect(edgeFadeMask(scrollEdgesOf(box, 'horizontal'), 'horizontal', 28)).toBe(
    stops && `linear-gradient(to right, ${stops})`,
  )
})
