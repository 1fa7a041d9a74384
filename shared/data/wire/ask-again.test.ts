import { expect, test } from 'vitest'
import type { WireError } from '../rest/answer'
import { wireAnswer, wireError } from '../testing/scripted-db'
import { askAgainIfRolledBack } from './ask-again'
import { type CaptureFilter, keepFailure, SET_CAPTURE_FILTER } from './capture-filter'

async function alwaysFailing(fields: Partial<WireError>, random = 0, keep?: CaptureFilter) {
  const error = wireError(fields)
  const waits: number[] = []
  const filed: boolean[] = []
  const ask = () =>
    Object.assign(Promise.resolve(wireAnswer({ error })), {
      [SET_CAPTURE_FILTER]: (filter: CaptureFilter) => filed.push(filter(error)),
    })
  const answer = await askAgainIfRolledBack(ask, {
    sleep: async (ms) => void waits.push(ms),
    random: () => random,
    keep,
  })
  expect(answer.error).toBe(error)
  return { waits, filed }
}

const FOUR = [375, 750, 1500, 3000]

test.for([
  [{ code: '40001' }, FOUR],
  [{ code: '40P01' }, FOUR],
  [{ code: '55P03' }, FOUR],
  [{ code: '57014' }, [375]],
  [{ code: 'custody_unavailable' }, FOUR],
  [{ code: '', message: 'Error: session custody accessToken: unavailable (no answer yet)' }, FOUR],
  [{ code: '', message: 'TypeError: Load failed' }, []],
  [{ code: '23505' }, []],
] as const)('%j waits %j, and only its last failure is filed', async ([fields, waits]) => {
  expect(await alwaysFailing(fields)).toEqual({ waits, filed: [...waits.map(() => false), true] })
})

test('the jitter reaches a quarter more', async () => {
  expect((await alwaysFailing({ code: '40001' }, 0.999_999)).waits).toEqual([625, 1250, 2500, 5000])
})

test('what the caller expects is not recorded as a failure', async () => {
  const keep = keepFailure({ absentDoorOk: true, refusalIsAnswer: ({ code }) => code === '42501' })
  const filed = ['PGRST202', '42883', '42501', '23505'].map(
    async (code) => (await alwaysFailing({ code }, 0, keep)).filed,
  )
  expect(await Promise.all(filed)).toEqual([[false], [false], [false], [true]])
})

test('an abort ends the wait at once', async () => {
  const controller = new AbortController()
  const asking = askAgainIfRolledBack(async () => wireAnswer({ error: wireError({ code: '40001' }) }), {
    delays: [3_600_000],
    signal: controller.signal,
    onRetry: () => queueMicrotask(() => controller.abort('left')),
  })
  await expect(asking).rejects.toBe('left')
})
