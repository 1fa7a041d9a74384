/*
 * Sets up an agent service in memory and a run engine whose transport calls it directly, so that
 * tests exercise the real request and stream code without a network. A test sends a text, lets
 * fake time pass, and then looks at the run's stores, at what the service has saved, or at the
 * requests it received.
 */
import { createOrvekTransport } from '@quendal/backend/transport'
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import type { Lives } from '@quendal/local-platform/lives'
import { vi } from 'vitest'
import { createRunEngine } from '../engine'
import type { RunEngineOptions } from '../engine/options'
import type { SendRequest } from '../engine/send-request'
import { createRunStore } from '../run'
import { requestAgentJson } from '../streams'
import { createTurnStore, turnVisibleText } from '../turn'

/** The agent service within this process, and an engine that talks to it for Ada. */
export function engineFor(options: Partial<RunEngineOptions> = {}, lives: Partial<Lives> = {}) {
  // Whatever the caller gives in `lives` comes last and so replaces the default.
  const service = agentsInProcess({ answerLine: 0.5, ...lives })
  const credentials = { kind: 'scoped', token: 'ada' } as const
  // `fetchImpl` is the service's own handler, so the base URL only has to be well formed.
  const transport = createOrvekTransport({ baseUrl: 'https://agents.test', credentials, fetchImpl: service.fetch })
  const engine = createRunEngine({
    transport,
    context: () => ({ userId: 'ada', organizationId: 'aaaaaaaa-0000-4000-8000-000000000001' }),
    followDrops: {},
    ...options,
  })

  function send(text: string, request: Partial<SendRequest> = {}) {
    // Each send gets fresh stores, so several sends within one engine do not mix their snapshots.
    const [runStore, messageStore] = [createRunStore(), createTurnStore()]
    const sent = { conversationId: 'c', agent: 'demo', text, runStore, messageStore, ...request }
    const outcome = engine.send(sent)
    // Stays undefined until the send has settled. A test can thus check without awaiting that a
    // run is still going, which matters when time moves only by `passTime`.
    const told = { outcome: undefined as Awaited<typeof outcome> | undefined }
    outcome.then((ended) => {
      told.outcome = ended
    })
    return {
      run: runStore,
      told,
      outcome,
      phase: () => runStore.getSnapshot().phase,
      problem: () => runStore.getSnapshot().problem,
      text: () => turnVisibleText(messageStore.getSnapshot()),
    }
  }

  // Reads the conversation back through the service, and so shows what was stored and not what the
  // page draws.
  async function saved(conversationId = 'c'): Promise<string[]> {
    const path = `/cx/conversations/${conversationId}`
    const { messages } = (await requestAgentJson(transport, path)) as { messages: { role: string; text: string }[] }
    return messages.map(({ role, text }) => `${role}: ${text}`)
  }

  // Timing reports are posted too, and would upset a count of the messages sent.
  const posts = (path = '/ai') =>
    service.traffic.requests({ path, method: 'POST' }).filter((request) => !request.path.includes('latency'))

  return { ...service, engine, transport, send, saved, posts }
}

/** Lets so many seconds pass, or fewer when the work is done before. */
export async function passTime(seconds: number, isDone: () => boolean = () => false): Promise<void> {
  // Needs vitest's fake timers. Time moves in steps of 250 ms with `isDone` asked before each, so
  // 1 second takes up to four steps, and 0.3 seconds is rounded up to two.
  for (let passed = 0; passed < seconds && !isDone(); passed += 0.25) await vi.advanceTimersByTimeAsync(250)
}
