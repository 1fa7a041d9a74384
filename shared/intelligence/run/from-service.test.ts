import { createOrvekTransport } from '@quendal/backend/transport'
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import { stripThinking } from '@quendal/rich-content/thinking'
import { afterEach, expect, test, vi } from 'vitest'
import { applyRunFrame, initialFrameState } from '../frames'
import { startAgentRun } from '../requests'
import { openRunStream, postForStream, type RunStream, requestAgentJson } from '../streams'
import { createTurnStore, turnVisibleText } from '../turn'
import { createRunStore } from '.'

afterEach(() => void vi.useRealTimers())

/** Reads streams of one run into its stores, as they come. */
function newReader() {
  const [run, message] = [createRunStore(), createTurnStore()]
  let state = initialFrameState(null)
  run.apply({ type: 'start', conversationId: null })
  return {
    run,
    message,
    async read({ events }: RunStream) {
      for await (const envelope of events) {
        const result = applyRunFrame(state, envelope)
        state = result.state
        for (const event of result.message) message.apply(event)
        for (const event of result.run) run.apply(event)
      }
    },
  }
}

function newService() {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const service = agentsInProcess({ answerLine: 0 })
  const credentials = { kind: 'scoped', token: 'ada' } as const
  const transport = createOrvekTransport({ baseUrl: 'https://agents.test', credentials, fetchImpl: service.fetch })
  return { ...service, transport }
}

/** Lets time pass until the work is done, however busy the computer is. */
async function untilDone(work: Promise<unknown>): Promise<void> {
  let isDone = false
  const end = () => {
    isDone = true
  }
  work.then(end, end)
  while (!isDone) await vi.advanceTimersByTimeAsync(1000)
}

async function savedAnswer(transport: ReturnType<typeof newService>['transport'], conversation: string | null) {
  const { messages } = (await requestAgentJson(transport, `/cx/conversations/${conversation}`)) as {
    messages: { role: string; text: string }[]
  }
  return stripThinking(messages.findLast(({ role }) => role === 'assistant')?.text ?? '')
}

test.each<[string, object]>([
  ['Just words', { phase: 'complete', problem: null }],
  ['markdown', { phase: 'complete' }],
  ['thinking', { phase: 'complete' }],
  ['tools', { phase: 'complete' }],
  ['retry', { phase: 'complete', retry: null }],
  ['limit', { phase: 'complete', limitStop: { kind: 'length_limit' } }],
  ['failure', { phase: 'failed', problem: { kind: 'server_error' } }],
  ['question', { phase: 'complete', parkedForInput: { inputs: [{ name: 'city' }] } }],
  ['long', { phase: 'complete' }],
])('what shows of the answer to "%s" is what was saved', async (words, state) => {
  const { transport } = newService()
  const reader = newReader()
  const started = await startAgentRun(transport, 'demo', { user_input: words })
  await untilDone(reader.read(started))
  expect(reader.run.getSnapshot()).toMatchObject({ requestId: started.requestId, ...state })
  reader.message.apply({ type: 'complete' })
  const shown = turnVisibleText(reader.message.getSnapshot())
  expect(shown).toBe(await savedAnswer(transport, started.conversationId))
  expect(shown).not.toBe('')
})

test.each(['cut', 'cut-in-line', 'cut-in-character', 'end', 'twice', 'noise'] as const)(
  'after the fault "%s", the rejoined stream makes the answer whole',
  async (fault) => {
    const { transport, traffic } = newService()
    traffic.addFault({ path: '/ai', answer: { kind: 'stream', fault, after: 12 } })
    const reader = newReader()
    const started = await startAgentRun(transport, 'demo', { user_input: 'thinking' })
    await untilDone(reader.read(started))
    const path = `/runtime/operations/${started.requestId}/rejoin`
    await untilDone(reader.read(openRunStream(await postForStream(transport, path, { body: {} }))))
    reader.message.apply({ type: 'complete' })
    const shown = turnVisibleText(reader.message.getSnapshot())
    expect([shown, reader.run.getSnapshot().phase]).toEqual([
      await savedAnswer(transport, started.conversationId),
      'complete',
    ])
  },
)
