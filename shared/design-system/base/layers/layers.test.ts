/*
 * Checks the count of modal layers, the z-index worked out from it, and the escape stack that
 * separately loaded copies of its module share.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { floatingLayerZIndex, isModalLayerOpen, registerModalLayer } from '.'

test('a modal layer released twice takes no other off the count', () => {
  const [first, second] = [registerModalLayer(), registerModalLayer()]
  first()
  // The count goes 2, 1, 1: a repeated release must leave the second layer counted.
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

test('two copies of the module share one escape stack, and one Escape reaches only its top', async () => {
  function loadCopy() {
    // Without the reset the second import would answer the module already loaded.
    vi.resetModules()
    return import('./escape-stack')
  }
  const [one, other] = [await loadCopy(), await loadCopy()]
  expect(one.pushEscapeLayer).not.toBe(other.pushEscapeLayer)
  // Must come before the first push, which puts the listener on the window.
  vi.stubGlobal('window', new EventTarget())
  onTestFinished(() => void vi.unstubAllGlobals())
  const pressEscape = () => window.dispatchEvent(Object.assign(new Event('keydown'), { key: 'Escape' }))

  const heard: string[] = []
  const lower = one.pushEscapeLayer(() => heard.push('lower'))
  const upper = other.pushEscapeLayer(() => heard.push('upper'))
  expect([one.escapeLayerDepth(), other.escapeLayerDepth()]).toEqual([2, 2])
  pressEscape()
  upper.release()
  pressEscape()
  lower.release()
  // `push` answers a number, not "pass", so the first key stops at the upper layer.
  expect(heard).toEqual(['upper', 'lower'])
})
