import type { JobRunEvent } from '@quendal/applets/contract'
import { createOrvekTransport } from '@quendal/backend/transport'
import { createTurnStore } from '@quendal/intelligence/turn'
import { expect, onTestFinished, test, vi } from 'vitest'
import { FollowedRun } from './followed-run'

test('words that come together are told together, the newest with them', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const message = createTurnStore()
  const told: JobRunEvent[] = []
  const credentials = { kind: 'scoped', token: 'ada' } as const
  const transport = createOrvekTransport({ baseUrl: 'https://agents.test', credentials })
  const voice = { tell: (event: JobRunEvent) => void told.push(event), signal: new AbortController().signal }
  void new FollowedRun(transport).follow({ requestId: 'r', message, result: new Promise(() => {}) }, voice)
  for (let word = 0; word < 1000; word += 1) message.apply({ type: 'text', delta: 'word ' })
  await vi.advanceTimersByTimeAsync(100)
  expect(told).toEqual([{ type: 'text', delta: 'word '.repeat(1000) }])
})
