/*
 * Runs eight answers at once in a page against a live agents server and stops one of them. The
 * server is first slowed so that the answers are still running when the Stop goes out, and the
 * shared abort signal later ends the rest.
 */
import { createOrvekTransport } from '@quendal/backend/transport'
import { expect, test } from 'vitest'
import { createRunStore } from '../run'
import { createTurnStore, turnVisibleText } from '../turn'
import { createRunEngine } from '.'

const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'

const setPace = (answerLine: number) =>
  fetch('/agents/control', {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ name: 'setLives', parameters: [{ answerLine }] }),
  })

test('with eight answers running, a Stop works', async () => {
  // Long before the first of these answers ends.
  await setPace(2)
  const engine = createRunEngine({
    transport: createOrvekTransport({
      baseUrl: `${location.origin}/agents`,
      credentials: { kind: 'scoped', token: 'ada' },
    }),
    context: () => ({ userId: 'ada', organizationId: ORG }),
    followDrops: {},
  })
  const reading = new AbortController()
  // Each answer has its own pair of stores, so stopping one can be told apart from the others. The
  // text is 24 × 50 = 1200 characters long.
  const answers = Array.from({ length: 8 }, () => {
    const [runStore, messageStore] = [createRunStore(), createTurnStore()]
    const text = 'One word after another. '.repeat(50)
    const sent = { conversationId: null, agent: 'demo', text, runStore, messageStore, signal: reading.signal }
    return { runStore, messageStore, done: engine.send(sent) }
  })
  const phases = () => answers.map(({ runStore }) => runStore.getSnapshot().phase)
  // The Stop waits until all eight have left 'starting'.
  await expect.poll(() => phases().filter((phase) => phase !== 'starting').length).toBe(8)
  const [first] = answers
  if (!first) throw new Error('nothing was sent')
  await engine.stop(first.runStore)
  await expect.poll(() => phases()[0]).toBe('stopped')
  expect(turnVisibleText(first.messageStore.getSnapshot()).length).toBeLessThan(1000)
  // Lets go of the answers still being read, so that every send can finish.
  reading.abort()
  await Promise.all(answers.map(({ done }) => done))
  // The pace is kept by the server, so it is set back for whatever runs next.
  await setPace(0)
}, 60_000)
