/*
 * Plays a chat at random against an agent service in the same process and reports what became of
 * each message. One seed gives the actions, faults, delays and pauses. After the steps the network
 * is mended and the chat gets time to come to rest; then what was written is compared with what
 * the service saved and what the two windows show. The caller has to fake the timers, since play
 * advances them itself.
 */
import type { ExecutorSlot } from '@quendal/intelligence/tool-calls/delegated-call'
import { nap } from '@quendal/kit/nap'
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import type { Fault } from '@quendal/local-platform/control/contract'
import type { StreamFaultKind } from '@quendal/local-platform/control/stream-faults'
import { vi } from 'vitest'
import type { KeptMessage } from '../kept-words'
import { openWindow, PERSON, TestWindows } from './open-window'

/** Numbers from 0 to 1, always the same for a seed. */
function randomFrom(seed: number) {
  let state = seed
  return () => {
    // Math.imul keeps the low 32 bits exactly, which a plain product could lose. The number
    // returned stays below 1, so `among` never picks past the end of its items.
    state = (Math.imul(state, 1664525) + 1013904223) | 0
    return (state >>> 0) / 2 ** 32
  }
}

const STREAM_FAULTS: readonly StreamFaultKind[] = [
  'cut',
  'cut-in-line',
  'cut-in-character',
  'end',
  'silence',
  'twice',
  'swapped',
  'noise',
]

/** The first word of a message chooses the script that answers it. */
const KINDS = ['plain', 'plain', 'plain', 'plain', 'page-write', 'page', 'question', 'failure', 'limit']
const REST_SECONDS = 60
/**
 * Shorter than the 30 seconds waited at the end of a play, so a request that is still held back
 * then goes out before the counting.
 */
const LONGEST_DELAY_MS = 15_000

/** The tools of a page that takes a moment for each. */
const executors: ExecutorSlot = {
  ownerOf: ({ toolName }) => ({
    id: toolName,
    async load() {
      return async (_call, { signal }) => {
        await nap(2000, signal)
        return { output: { ok: true } }
      }
    },
  }),
}

/** Two windows of one chat, a person who presses whatever there is, and a bad network. */
export async function play(seed: number, steps: number) {
  const random = randomFrom(seed)
  const among = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)] as Item
  const service = agentsInProcess({ answerLine: 0.3 })
  const { traffic, agents, lives } = service
  const storage = new Map<string, string>()
  const windows = new TestWindows()
  const told: string[] = []
  const written: string[] = []
  const answers: string[] = []
  let isSlow = false

  /** Some requests arrive late, and behind others that left after them, also when their window is gone. */
  const fetchLate: typeof service.fetch = async (address, options = {}) => {
    if (isSlow && random() < 0.3) await nap(LONGEST_DELAY_MS * random())
    const { signal, ...request } = options
    // If the window closed during the delay, the request goes out without its aborted signal and
    // can still reach the service.
    return service.fetch(address, signal?.aborted ? request : options)
  }
  const network = { ...service, fetch: fetchLate }
  const open = () => openWindow(network, storage, { windows, executors })
  const both = [open(), open()]
  // Actions may fail under these faults, and an unhandled rejection would fail the test run,
  // although only the end state counts.
  const run = (work: Promise<unknown>) => void work.catch(() => {})

  const faultOf = (): Fault => {
    const method = among(['GET', 'POST', 'DELETE'])
    const kind = random()
    const skip = Math.floor(random() * 2)
    // One number chooses the kind: 40% broken streams, 15% hanging requests, 10% error statuses
    // and 35% cut connections.
    if (kind < 0.4) {
      const after = 3 + Math.floor(random() * 12)
      return { path: '/ai', method: 'POST', answer: { kind: 'stream', fault: among(STREAM_FAULTS), after } }
    }
    if (kind < 0.55) {
      return { method: 'POST', path: '/ai/agents', answer: { kind: 'hang', when: among(['before', 'after']) } }
    }
    if (kind < 0.65) return { method, skip, answer: { kind: 'status', status: among([500, 503]), body: {} } }
    const times = 1 + Math.floor(random() * 3)
    return { method, skip, answer: { kind: 'cut', when: among(['before', 'after']) }, times }
  }

  type Window = ReturnType<typeof open>
  const actions: readonly (readonly [string, number, (window: Window, at: number) => void])[] = [
    [
      'write and send',
      6,
      ({ chat }) => {
        // The number makes each text unique, as in "plain m2 word word", so it can be counted
        // exactly at the end.
        const words = `${among(KINDS)} m${written.length} ${'word '.repeat(Math.floor(random() * 12))}`.trim()
        written.push(words)
        const { draft } = chat.getSnapshot()
        chat.write(draft === '' ? words : `${words}\n${draft}`)
        run(chat.send(among(['after-current', 'steer'])))
      },
    ],
    ['send what is there', 1, ({ chat }) => run(chat.send())],
    ['stop', 2, ({ chat }) => run(chat.stop())],
    ['take back', 2, ({ chat }) => run(chat.takeBack(chat.getSnapshot().waiting.slice(0, 1)))],
    [
      'answer the question',
      3,
      ({ chat }) => {
        if (!chat.getSnapshot().asked) return
        // The full stop ends the number: without it, city-1 would also be found in city-10 when
        // the answers are searched for below.
        answers.push(`city-${answers.length}.`)
        run(chat.answer({ city: answers.at(-1) ?? '' }))
        // The same answer is sent again at once, as by a double press; `twice` below shows whether
        // both got through.
        run(chat.answer({ city: answers.at(-1) ?? '' }))
      },
    ],
    ['fault', 4, () => traffic.addFault(faultOf())],
    ['release', 2, () => traffic.release(among(['go-on', 'cut']))],
    [
      'slow network',
      1,
      () => {
        isSlow = !isSlow
      },
    ],
    ['sleep', 1, () => vi.setSystemTime(Date.now() + 60_000 * random())],
    [
      'open the window anew',
      3,
      (window, at) => {
        window.close()
        both[at] = open()
      },
    ],
  ]
  // An action stands in the list as often as its weight says, so "write and send" is drawn 6 times
  // in 25.
  const weighted = actions.flatMap(([name, weight, act]) => Array.from({ length: weight }, () => [name, act] as const))

  for (let step = 0; step < steps; step += 1) {
    const [name, act] = among(weighted)
    const at = random() < 0.6 ? 0 : 1
    told.push(`${Date.now() % 1e7} ${at} ${name}`)
    act(both[at] as Window, at)
    // About half of the pauses are under 100 ms, so that actions can overlap; the others last up
    // to 8 seconds.
    await vi.advanceTimersByTimeAsync(random() < 0.5 ? 100 * random() : 8000 * random())
  }

  traffic.clearFaults()
  traffic.release('go-on')
  isSlow = false
  lives.answerLine = 0.01
  const kept = () => JSON.parse(storage.get('quendal.chat.ada.c') ?? '[]') as KeptMessage[]
  const isOnItsWay = ({ place }: KeptMessage) => place === 'underway' || place === 'returning'
  const isQuiet = () =>
    !kept().some(isOnItsWay) &&
    both.every(({ chat }) => {
      const { answer, waiting, isRead } = chat.getSnapshot()
      return isRead && answer === null && waiting.length === 0
    })
  for (let second = 0; second < REST_SECONDS && !isQuiet(); second += 1) await vi.advanceTimersByTimeAsync(1000)
  // Read before the last wait, so it tells whether rest came within REST_SECONDS.
  const isAtRest = isQuiet()
  // What is still on its way could arrive now.
  await vi.advanceTimersByTimeAsync(30_000)

  const saved = agents.conversation('c', PERSON)?.messages ?? []
  // Texts that left the field together are joined by line breaks, so each line is compared as one
  // written message.
  const said = saved.filter(({ role }) => role === 'user').flatMap(({ text }) => text.split('\n'))
  const shown = both.map(({ chat }) => chat.getSnapshot())
  const count = (lines: readonly string[], words: string) => lines.filter((line) => line === words).length
  const wrong = written.flatMap((words) => {
    const places = shown.map(({ draft }) => count(said, words) + count(draft.split('\n'), words))
    // Each window must account for the text once, in the saved chat or in its own draft: [1, 1] is
    // right, 0 means lost and 2 means doubled. The windows are not added up, since both show the
    // same chat.
    return places.every((one) => one === 1) ? [] : [`${words.slice(0, 14)}: ${places}`]
  })
  const twice = answers.filter((answer) => said.filter((line) => line.includes(answer)).length > 1)
  const areSaved = shown.every(({ messages }) => JSON.stringify(messages) === JSON.stringify(saved))
  for (const window of both) window.close()
  const state = shown.map(({ answer, waiting, unconfirmed, notice }) => ({
    run: answer?.run.getSnapshot().phase,
    waiting: waiting.length,
    unconfirmed,
    notice,
  }))
  return { isAtRest, wrong, twice, areSaved, details: { told, state, kept: kept(), said } }
}
