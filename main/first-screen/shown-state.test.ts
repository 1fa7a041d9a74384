import { setImmediate as nextTurn } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import { Changes } from '../changes'
import { ShownState } from './shown-state'

test('the page is told of each change that its state lacks, and of none that came before that was made', async () => {
  const changes = new Changes()
  const askAgain = vi.fn()
  const state = new ShownState(changes, askAgain)
  changes.listen(() => state.changed())
  const given = await state.give(
    async () => {
      changes.tell()
      await nextTurn()
      changes.tell()
    },
    () => 'made',
  )
  await nextTurn()
  expect({ given, asks: askAgain.mock.calls.length }).toEqual({ given: 'made', asks: 0 })
  changes.tell()
  await nextTurn()
  expect(askAgain).toHaveBeenCalledTimes(1)
})
