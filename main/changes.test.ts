import { setImmediate as nextTurn } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import { Changes } from './changes'

test('all the changes of one turn are told once, and the next turn’s again', async () => {
  const changes = new Changes()
  const listener = vi.fn()
  changes.listen(listener)
  changes.tell()
  changes.tell()
  expect(listener).not.toHaveBeenCalled()
  await nextTurn()
  expect(listener).toHaveBeenCalledTimes(1)
  changes.tell()
  await nextTurn()
  expect(listener).toHaveBeenCalledTimes(2)
})
