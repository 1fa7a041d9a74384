import { registerToast } from '@quendal/kit/notify'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createSavedNotice } from './saved-notice'

test('saved changes are told at once after a press, else when nobody has typed for a moment', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const told: unknown[] = []
  onTestFinished(registerToast({ success: (title) => void told.push(title), dismiss() {} }))
  const notice = createSavedNotice()
  const passes = (ms: number) => {
    vi.advanceTimersByTime(ms)
    return told.splice(0)
  }

  notice.tell('Changes saved', false)
  expect(passes(0)).toEqual(['Changes saved'])

  notice.tell('Change saved', true)
  expect(passes(500)).toEqual([])
  const close = notice.noteOpened()
  notice.tell('Change saved', true)
  expect(passes(10_000)).toEqual([])
  close()
  expect(passes(500)).toEqual([])
  expect(passes(10_000)).toEqual(['Change saved'])

  notice.noteOpened()()
  expect(passes(10_000)).toEqual([])
})
