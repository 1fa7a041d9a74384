/*
 * Shares one following among many listeners: numbered events are kept and replayed to whoever
 * joins, while a mode is told to a listener only when it differs from the last one told. Functions
 * are held by identity with a count, so one that joined twice stays until it has left twice.
 * Closing tells 'idle' first and then empties everything.
 */
import { tellEach } from '@quendal/kit/listeners'
import type { ServerRecord } from '../turn/state'
import type { EventVia, FollowMode, OnWorkflowEvent, WorkflowFollowOptions } from './follow'

type OnMode = (mode: FollowMode) => void
export type Listeners = Pick<WorkflowFollowOptions, 'onEvent' | 'onMode'>

const EVENT_COMPLAINT = "intelligence: a followed workflow run's onEvent threw; the others were still told"
const MODE_COMPLAINT = "intelligence: a followed workflow run's onMode threw; the others were still told"

interface ModeListener {
  holders: number
  /**
   * Undefined until a first mode is told, so even a first 'idle' gets through.
   */
  told: FollowMode | undefined
}

/** Hands what one following brings to all who follow. Whoever joins late hears the numbered events from the first. */
export class FollowerHub {
  #events: [event: ServerRecord, seq: number, from: { readonly via: EventVia }][] = []
  readonly #onEvents = new Map<OnWorkflowEvent, number>()
  readonly #onModes = new Map<OnMode, ModeListener>()
  #mode: FollowMode | undefined
  #isClosed = false

  hand: OnWorkflowEvent = (event, seq, from) => {
    if (this.#isClosed) return
    if (seq !== null) this.#events.push([event, seq, from])
    tellEach(this.#onEvents.keys(), EVENT_COMPLAINT, (listener) => listener(event, seq, from))
  }

  mode = (mode: FollowMode): void => {
    this.#mode = mode
    // Copied, since a listener may join or leave while being told; `#tell` looks each one up again
    // and skips those gone.
    for (const listener of [...this.#onModes.keys()]) this.#tell(listener, mode)
  }

  #tell(listener: OnMode, mode: FollowMode) {
    const known = this.#onModes.get(listener)
    if (!known || known.told === mode) return
    // Noted before the call, so that setting the same mode from inside the listener doesn't tell
    // it again.
    known.told = mode
    tellEach([listener], MODE_COMPLAINT, (listener) => listener(mode))
  }

  join({ onEvent, onMode }: Listeners): void {
    if (this.#isClosed) return
    if (onEvent) {
      for (const event of this.#events) tellEach([onEvent], EVENT_COMPLAINT, (listener) => listener(...event))
      this.#onEvents.set(onEvent, (this.#onEvents.get(onEvent) ?? 0) + 1)
    }
    if (!onMode) return
    const known = this.#onModes.get(onMode)
    if (known) known.holders += 1
    else this.#onModes.set(onMode, { holders: 1, told: undefined })
    if (this.#mode) this.#tell(onMode, this.#mode)
  }

  leave({ onEvent, onMode }: Listeners): void {
    // From 2 holders 1 is left and the function stays; from 1 it is deleted.
    const left = onEvent ? (this.#onEvents.get(onEvent) ?? 0) - 1 : 0
    if (onEvent && left > 0) this.#onEvents.set(onEvent, left)
    else if (onEvent) this.#onEvents.delete(onEvent)
    const known = onMode && this.#onModes.get(onMode)
    if (!onMode || !known) return
    known.holders -= 1
    if (known.holders > 0) return
    // Has to come before the delete, because `#tell` reaches only listeners still in the map.
    this.#tell(onMode, 'idle')
    this.#onModes.delete(onMode)
  }

  /** Nothing more is handed out, and nothing kept. */
  close(): void {
    this.#isClosed = true
    this.mode('idle')
    this.#events = []
    this.#onEvents.clear()
    this.#onModes.clear()
  }
}
