import { nap } from '@quendal/kit/nap'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { engineFor, passTime } from '../testing/service'
import type { ExecutorSlot } from '../tool-calls/delegated-call'
// Loaded ahead, since time flies while a test waits for them.
import '../start'
import '../tool-calls/resume'
import '../tool-calls/router'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const TOOL_MS = 20_000

const executors: ExecutorSlot = {
  ownerOf: () => ({
    id: 'slow',
    load: async () => async () => {
      await nap(TOOL_MS)
      return { output: { ok: true } }
    },
  }),
}

test('a message that is written while a page runs a tool waits, and the job goes on', async () => {
  const service = engineFor({ executors }, { answerLine: 0.01 })
  const job = service.send('page-write', { conversationId: null, newConversationId: 'c' })
  await passTime(5)
  const request = { initiation: 'user', surfaceKey: 'test', conversationId: 'c', input: { text: 'Thanks' } } as const
  const started = await service.engine.start({ ...request, queue: 'after-current' })
  expect(started.kind).toBe('queued')
  await passTime(60, () => job.told.outcome !== undefined)
  expect(await service.saved()).toEqual([
    'user: page-write',
    expect.stringContaining('I put it on your list.'),
    expect.stringContaining('It is there now.'),
    'user: Thanks',
    'assistant: Thanks',
  ])
})
