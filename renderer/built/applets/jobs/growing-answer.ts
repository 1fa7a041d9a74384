import { applyRunFrame, initialFrameState } from '@quendal/intelligence/frames'
import type { RunStreamEnvelope } from '@quendal/intelligence/streams'
import { createTurnStore, type TurnEvent, turnVisibleText } from '@quendal/intelligence/turn'
import { endsInBegunName } from '@quendal/rich-content/thinking/split'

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
  /** The end of the text that may still become a thinking tag. */
  #held = ''
  #end = ''

  /** Nothing for a line that has come before. */
  take(envelope: RunStreamEnvelope): Growth | undefined {
    const { state, message } = applyRunFrame(this.#frames, envelope)
    if (state === this.#frames) return undefined
    this.#frames = state
    if (message.length === 0) return NOTHING
    for (const event of message) this.#turn.apply(event)
    const text = textOf(message)
    // Reading the whole answer for each of its words would take ever longer.
    const passed = this.#flows && text !== undefined ? this.#pass(text) : undefined
    return passed === undefined ? this.#readAll(text) : { delta: passed, isAnew: false }
  }

  /** Nothing when the whole answer has to be read to know what is visible. */
  #pass(text: string): string | undefined {
    const fresh = this.#held + text
    const end = this.#end + fresh
    // Of many line breaks in a row only two are shown.
    if (THINKING_TAG.test(end) || end.includes('\n\n\n')) return undefined
    const delta = endsInBegunName(fresh) ? fresh.slice(0, fresh.lastIndexOf('<')) : fresh
    this.#held = fresh.slice(delta.length)
    this.#end = (this.#end + delta).slice(-LONGEST_TAG_START)
    this.#visible += delta
    return delta
  }

  #readAll(text: string | undefined): Growth {
    const visible = turnVisibleText(this.#turn.getSnapshot())
    const isAnew = !visible.startsWith(this.#visible)
    const delta = isAnew ? visible : visible.slice(this.#visible.length)
    // Of two "<" in a row the first appears only now, while the second is held back. The two look the same.
    const isWhole = text !== undefined && delta === this.#held + text && !endsInBegunName(visible)
    this.#flows = isWhole && !THINKING_TAG.test(visible)
    this.#visible = visible
    this.#end = visible.slice(-LONGEST_TAG_START)
    this.#held = ''
    return { delta, isAnew }
  }

  /** The answer is whole. Answers what was held back because more might have come. */
  finish(): string {
    this.#turn.apply({ type: 'complete' })
    const visible = turnVisibleText(this.#turn.getSnapshot())
    return visible.startsWith(this.#visible) ? visible.slice(this.#visible.length) : ''
  }
}
