import { expect, onTestFinished, test, vi } from 'vitest'
import { afterMiss } from './after-miss'
import { OUTDATED_PLACE_EVENT } from './moved-places'

test('what moves the page over and over stands still for a moment after a miss, and then goes on in its order', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'performance'] })
  onTestFinished(() => void vi.useRealTimers())
  const shown: string[] = []
  const write = (word: string) => afterMiss(() => shown.push(word))
  write('Once')
  document.body.dispatchEvent(new Event(OUTDATED_PLACE_EVENT, { bubbles: true }))
  write('upon')
  vi.advanceTimersByTime(900)
  write('a')
  expect(shown).toEqual(['Once'])
  vi.advanceTimersByTime(100)
  write('time')
  expect(shown).toEqual(['Once', 'upon', 'a', 'time'])
})
