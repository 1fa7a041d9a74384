import { applyRunFrame, initialFrameState } from '@quendal/intelligence/frames'
import type { RunStreamEnvelope } from '@quendal/intelligence/streams'
import { createTurnStore, type TurnEvent, turnVisibleText } from '@quendal/intelligence/turn'

export interface Growth {
  /** What people can read now and could not before. */
  readonly delta: string
  /** The answer has begun again, and `delta` is all of it. */
  readonly isAnew: boolean
}

const NOTHING: Growth = { delta: '', isAnew: false }

const THINKING_TAG = /<\/?(?:think|reasoning)/i
const LONGEST_TAG_START = '</reasoning'.length

const textOf = ([event, ...others]: readonly TurnEvent[]) =>
  event?.type === 'text' && others.length === 0 ? event.delta : undefined

/** The visible text of a run's answer as it grows, without the model's thinking. */
export class GrowingAnswer {
  #frames = initialFrameState(null)
  readonly #turn = createTurnStore()
  #visible = ''
  /** The last text appeared as it came, so the next one will too unless it holds something special. */
  #flows = false
  #end = ''
  #mayThink = false

  take(envelope: RunStreamEnvelope): Growth {
    const { state, message } = applyRunFrame(this.#frames, envelope)
    this.#frames = state
    if (message.length === 0) return NOTHING
    for (const event of message) this.#turn.apply(event)
    const text = textOf(message)
    // Reading the whole answer for each of its words would take ever longer.
    if (text !== undefined && this.#passes(text)) {
      this.#visible += text
      return { delta: text, isAnew: false }
    }
    return this.#readAll(text)
  }

  #passes(text: string): boolean {
    const end = this.#end + text
    this.#end = end.slice(-LONGEST_TAG_START)
    this.#mayThink ||= THINKING_TAG.test(end)
    // Of many line breaks in a row only two are shown.
    return this.#flows && !this.#mayThink && !text.includes('<') && !end.includes('\n\n\n')
  }

  #readAll(text: string | undefined): Growth {
    const visible = turnVisibleText(this.#turn.getSnapshot())
    const isAnew = !visible.startsWith(this.#visible)
    const delta = isAnew ? visible : visible.slice(this.#visible.length)
    this.#visible = visible
    this.#flows = delta === text
    return { delta, isAnew }
  }
}
