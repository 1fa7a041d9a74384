// The events of all runs of a page. Whoever comes late gets all that has happened.
import type { JobRunEvent } from '@quendal/applets/contract'
import { getOrMake } from '@quendal/data/remember'
import { listen, tellEach } from '@quendal/kit/listeners'

export const MOST_EVENTS = 5000

/** Tells the events of one run, until somebody else begins to. */
export interface RunVoice {
  tell(event: JobRunEvent): void
  /** Aborted when somebody else tells this run. */
  readonly signal: AbortSignal
}

interface Stream {
  history: JobRunEvent[]
  readonly listeners: Set<(event: JobRunEvent) => void>
  speaker: AbortController
}

const complaintOf = (name: string) => `[applets] a listener of "${name}" threw`

/** Texts that follow one another are one. So an answer of many thousand words stays whole, and short. */
function note(history: JobRunEvent[], event: JobRunEvent): void {
  const last = history.at(-1)
  if (event.type === 'text' && last?.type === 'text') {
    history[history.length - 1] = { type: 'text', delta: last.delta + event.delta }
  } else history.push(event)
}

/** Leaves out the older half of what only says how far the run was. */
function shortened(history: readonly JobRunEvent[]): JobRunEvent[] {
  const shorter: JobRunEvent[] = []
  const isOld = (at: number) => at < history.length / 2
  for (const [at, event] of history.entries()) {
    if (event.type !== 'status' || event.status === 'rejoined' || !isOld(at)) note(shorter, event)
  }
  return shorter
}

export class RunEvents {
  readonly #streams = new Map<string, Stream>()

  #stream(name: string): Stream {
    return getOrMake(this.#streams, name, () => ({
      history: [],
      listeners: new Set(),
      speaker: new AbortController(),
    }))
  }

  readonly on = (name: string, listener: (event: JobRunEvent) => void): (() => void) => {
    const { history, listeners } = this.#stream(name)
    const leave = listen(listeners, listener)
    for (const event of [...history]) tellEach([listener], complaintOf(name), (hear) => hear(event))
    return leave
  }

  /** Two who tell one run would tell everything twice, so the one before falls silent. With `anew`, its history goes. */
  speak(name: string, { anew }: { readonly anew: boolean }): RunVoice {
    const stream = this.#stream(name)
    stream.speaker.abort()
    const speaker = new AbortController()
    stream.speaker = speaker
    if (anew) stream.history = []
    return {
      signal: speaker.signal,
      tell: (event) => {
        if (speaker.signal.aborted) return
        note(stream.history, event)
        if (stream.history.length > MOST_EVENTS) stream.history = shortened(stream.history)
        tellEach(stream.listeners, complaintOf(name), (hear) => hear(event))
      },
    }
  }
}
