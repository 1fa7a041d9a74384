import { fieldOf, isRecord } from '@quendal/kit/unknown-value'

/** The last word; of an attribute, its name with the beginning of its value. Nobody looks for longer names. */
const LAST_WORD = /[\s"'<]?[^\s"'<=]{0,999}\s*(?:=\s*["']?\s*[^\s"'<]{0,999})?$/

/**
 * What a framed page is told of a run. An answer comes in pieces of some letters, and `inertTexts` has to see the names of handlers
 * whole. So once there is a tag in it, each word is told with the next one.
 */
export function wholeNames() {
  const waiting = new Map<string, string>()

  return function told(subscriptionId: string, payload: unknown): readonly unknown[] {
    const before = waiting.get(subscriptionId)
    const delta = fieldOf(payload, 'type') === 'text' && fieldOf(payload, 'delta')
    if (!isRecord(payload) || typeof delta !== 'string') {
      if (!before) return [payload]
      waiting.set(subscriptionId, '')
      return [{ type: 'text', delta: before }, payload]
    }
    if (before === undefined && !/<(?:[a-z/]|$)/i.test(delta)) return [payload]
    const text = (before ?? '') + delta
    const end = text.search(LAST_WORD)
    waiting.set(subscriptionId, text.slice(end))
    return end > 0 ? [{ ...payload, delta: text.slice(0, end) }] : []
  }
}
