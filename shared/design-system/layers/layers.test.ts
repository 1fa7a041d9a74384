/*
 * Checks how modal layers are counted and how an open one lifts a floating layer's z-index.
 */
import { expect, test } from 'vitest'
import { floatingLayerZIndex, isModalLayerOpen, registerModalLayer } from '.'

test('a modal layer released twice takes no other off the count', () => {
  const [first, second] = [registerModalLayer(), registerModalLayer()]
  first()
  // The second layer is still open here, so this repeated call must change nothing.
  first()
  expect(isModalLayerOpen()).toBe(true)
  second()
  expect(isModalLayerOpen()).toBe(false)
})

test.for([
  [50, true, 10000],
  [10001, true, 10001],
  [50, false, 50],
] as const)('a floating layer at %i, with a modal layer open: %s, stands at %i', ([own, modalOpen, shown]) => {
  expect(floatingLayerZIndex(own, modalOpen)).toBe(shown)
})
