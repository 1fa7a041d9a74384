/*
 * Plays random sequences of sending, stopping, network faults and reopened windows against agents
 * in the same process, and checks where each message ended up. `play` draws its choices from one
 * seeded generator, so the seed in a failed comparison leads back to the same draws. After the
 * last step it lifts the faults, lets the chat come to rest and counts. The clock is fake, so
 * minutes of waiting cost little.
 */
import { agentsInProcess } from '@quendal/local-platform/agents/in-process'
import type { Fault } from '@quendal/local-platform/control/contract'
import type { StreamFaultKind } from '@quendal/local-platform/control/stream-faults'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { SavedMessage } from './chat'
import { openWindow, PERSON } from './testing/open-window'
// Loaded ahead, since time flies while a test waits for them.
import '@quendal/intelligence/outcome/read-outcome'
import '@quendal/intelligence/start'

beforeEach(() => {
  vi.useFakeTimers()
  for (const name of ['error', 'warn'] as const) vi.spyOn(console, name).mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/** Numbers from 0 to 1, always the same for a seed. */
function randomFrom(seed: number) {
  let state = seed
  return () => {
    // `Math.imul` and `| 0` keep the state within 32 bits. Read as unsigned and divided by 2 ** 32
    // it stays below 1, so `among` never reaches past the end of its list. Seed 1 gives
    // 1015568748, which is about 0.236.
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
  'noise',
]

async function play(seed: number, steps: number) {
  const random = randomFrom(seed)
  const among = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)] as Item
  const service = agentsInProcess({ answerLine: 0.3 })
  const { traffic, agents } = service
  // Belongs to the play and not to a window, so a window opened anew finds what the closed one had
  // stored.
  const storage = new Map<string, string>()
  const told: string[] = []
  const written: string[] = []
  let window = openWindow(service, storage)
  // Faults make this work fail as a matter of course. What counts is where the words are at the
  // end.
  const run = (work: Promise<unknown>) => void work.catch(() => {})

  const faultOf = (): Fault => {
    const method = among(['GET', 'POST', 'DELETE'])
    // One draw picks the kind of fault: 40 in 100 disturb a stream, 15 hang, 10 answer with an
    // error status, and the remaining 35 cut the connection. A draw of 0.6 gives an error status.
    const kind = random()
    const skip = Math.floor(random() * 2)
    if (kind < 0.4)
      return {
        path: '/ai',
        method: 'POST',
        answer: { kind: 'stream', fault: among(STREAM_FAULTS), after: 3 + Math.floor(random() * 12) },
      }
    if (kind < 0.55)
      return { method: 'POST', path: '/ai/agents', answer: { kind: 'hang', when: among(['before', 'after']) } }
    if (kind < 0.65) return { method, skip, answer: { kind: 'status', status: among([500, 503]), body: {} } }
    return {
      method,
      skip,
      answer: { kind: 'cut', when: among(['before', 'after']) },
      times: 1 + Math.floor(random() * 3),
    }
  }

  const actions: readonly (readonly [string, number, () => void])[] = [
    [
      'write and send',
      5,
      () => {
        // The number in front makes each text unique, such as `m3 word word`, so the count at the
        // end can't mix up two messages.
        const words = `m${written.length} ${'word '.repeat(1 + Math.floor(random() * 12))}`.trim()
        written.push(words)
        const { draft } = window.chat.getSnapshot()
        // Words that came back into the field stay and are sent along, so one message may carry
        // several written lines.
        window.chat.write(draft === '' ? words : `${draft}\n${words}`)
        run(window.chat.send(among(['after-current', 'steer'])))
      },
    ],
    ['stop', 2, () => run(window.chat.stop())],
    ['take back', 1, () => run(window.chat.takeBack(window.chat.getSnapshot().waiting.slice(0, 1)))],
    ['fault', 4, () => traffic.addFault(faultOf())],
    ['release', 2, () => traffic.release(among(['go-on', 'cut']))],
    ['sleep', 1, () => vi.setSystemTime(Date.now() + 60_000 * random())],
    [
      'open the window anew',
      2,
      () => {
        window.close()
        window = openWindow(service, storage)
      },
    ],
  ]
  // Repeats each action as often as its weight says. The weights add up to 17, so `write and send`
  // comes up in about 5 of 17 steps.
  const weighted = actions.flatMap(([name, weight, act]) => Array.from({ length: weight }, () => [name, act] as const))

  for (let step = 0; step < steps; step += 1) {
    const [name, act] = among(weighted)
    told.push(name)
    act()
    // Short pauses let the next action fall into the middle of a request, long ones let answers
    // get further.
    await vi.advanceTimersByTimeAsync(random() < 0.5 ? 100 * random() : 8000 * random())
  }
  // Has to come before the waiting, as a request that is still held could keep the chat from ever
  // coming to rest.
  traffic.clearFaults()
  traffic.release('go-on')
  const isQuiet = () => {
    const { answer, waiting, isRead } = window.chat.getSnapshot()
    return (
      isRead &&
      answer === null &&
      waiting.length === 0 &&
      !JSON.parse([...storage.values()][0] ?? '{"sent":[]}').sent.length
    )
  }
  // Waits for up to 20 minutes of fake time. A play that isn't quiet by then still goes on to the
  // comparison, where a remaining answer or waiting message shows.
  for (let second = 0; second < 1200 && !isQuiet(); second += 1) await vi.advanceTimersByTimeAsync(1000)

  const { draft, messages, answer, waiting } = window.chat.getSnapshot()
  const saved = agents.conversation('c', PERSON)?.messages ?? []
  const isSaid = (words: string) => (message: Pick<SavedMessage, 'role' | 'text'>) =>
    message.role === 'user' && message.text.split('\n').includes(words)
  // Counts by line, in the saved messages and in the draft. One is right, 0 means that the words
  // were lost, and 2 that they were sent twice or are both sent and back in the field.
  const places = written.map((words) => [
    words.split(' ')[0],
    saved.filter(isSaid(words)).length + draft.split('\n').filter((line) => line === words).length,
  ])
  window.close()
  return { told, shown: messages, saved, places, answer, waiting }
}

const PLAYS = 100

test('whatever happens, each message is with the service once or in the field, and what shows was saved', async () => {
  // One play after the other, since they share the fake clock.
  for (let seed = 1; seed <= PLAYS; seed += 1) {
    const { told, shown, saved, places, answer, waiting } = await play(seed, 40)
    const wrong = places.filter(([, count]) => count !== 1)
    const end = { seed, wrong, answer, waiting, shown, told: wrong.length > 0 ? told : [] }
    expect(end).toEqual({ seed, wrong: [], answer: null, waiting: [], shown: saved, told: [] })
  }
})
