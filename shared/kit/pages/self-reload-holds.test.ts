import { expect, test, vi } from 'vitest'
import { holdSelfReload, whenReloadIsFree } from './self-reload-holds'

test('a reload waits for the last hold, and can be called off', () => {
  const [reload, calledOff] = [vi.fn(), vi.fn()]
  const [first, second] = [holdSelfReload(), holdSelfReload()]
  whenReloadIsFree(reload)
  whenReloadIsFree(calledOff)()
  first()
  first()
  expect(reload).not.toHaveBeenCalled()
  second()
  whenReloadIsFree(reload)
  expect([reload.mock.calls.length, calledOff.mock.calls.length]).toEqual([2, 0])
})
