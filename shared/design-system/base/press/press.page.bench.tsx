import { benchmark } from '@quendal/testing/benchmark'
import { vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { ACTION_LOCK_MAX_MS, useActionClick } from '.'
import { loadPressAnswer } from './load-answer'

const BUTTONS = [...Array(100).keys()]
const PRESSES_EACH = 10

function PressProbe({ fails }: { fails: boolean }) {
  const { onClick } = useActionClick(async () => !fails, { takesEveryPress: true })
  return <button type="button" onClick={onClick} />
}

benchmark('1,000 presses', async (row) => {
  await loadPressAnswer()
  const { container, unmount } = await render(BUTTONS.map((key) => <PressProbe key={key} fails={key % 2 === 0} />))
  const calls = <Owner extends object>(owner: Owner, method: keyof Owner) => vi.spyOn(owner, method as never).mock.calls
  const [observed, disconnected] = [
    calls(MutationObserver.prototype, 'observe'),
    calls(MutationObserver.prototype, 'disconnect'),
  ]
  const [added, removed] = [
    calls(EventTarget.prototype, 'addEventListener'),
    calls(EventTarget.prototype, 'removeEventListener'),
  ]
  vi.useFakeTimers()

  for (let round = 0; round < PRESSES_EACH; round++) {
    for (const button of container.querySelectorAll('button')) button.click()
  }
  // Long enough for every phase, too short for a forgotten lock timer to run out by itself.
  await vi.advanceTimersByTimeAsync(ACTION_LOCK_MAX_MS / 2)
  row('observers started', observed.length)
  row('observers left', observed.length - disconnected.length, 0)
  row('timers left', vi.getTimerCount(), 0)
  row('event listeners left', added.length - removed.length, 0)

  vi.useRealTimers()
  await unmount()
  const { listeners } = Reflect.get(globalThis, Symbol.for('quendal.design-system.open-questions'))
  row('question listeners left once the buttons are gone', listeners.size, 0)
})
