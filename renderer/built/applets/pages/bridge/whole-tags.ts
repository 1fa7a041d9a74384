import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import { markupTags } from '@quendal/rich-content/html-text/markup'

/** Where the text goes over into a tag that it doesn't end. */
function openTagIn(text: string): number {
  let end = 0
  for (const tag of markupTags(text)) end = tag.end
  const open = text.slice(end).search(/<(?:[a-z/]|$)/i)
  return open < 0 ? text.length : end + open
}

/**
 * What a framed page is told of a run. An answer comes in pieces of some letters, none of which says what its tag would do in the
 * page. So that is told once it is whole.
 */
export function wholeTags() {
  const waiting = new Map<string, string>()

  return function told(subscriptionId: string, payload: unknown): readonly unknown[] {
    const before = waiting.get(subscriptionId) ?? ''
    waiting.delete(subscriptionId)
    const delta = fieldOf(payload, 'type') === 'text' && fieldOf(payload, 'delta')
    if (!isRecord(payload) || typeof delta !== 'string') {
      return before ? [{ type: 'text', delta: before }, payload] : [payload]
    }
    const text = before + delta
    // Looking through a long one anew with each letter would take for ever.
    const end = /^<[a-z/]/i.test(before) && !delta.includes('>') ? 0 : openTagIn(text)
    if (end < text.length) waiting.set(subscriptionId, text.slice(end))
    return end > 0 ? [{ ...payload, delta: text.slice(0, end) }] : []
  }
}
