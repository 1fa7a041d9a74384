import type { JsonArray, JsonObject } from './nodes'

const HAS_LINE_BREAK = /[\r\n]/

/** What stands between a key and its value in this object. */
export function keySeparatorOf(text: string, { members: [first] }: JsonObject): string {
  return first ? text.slice(first.keyEnd, first.value.start) : ': '
}

/** What a new member or item is to have before it, so that it stands like the others. */
export function itemSeparatorOf(text: string, node: JsonObject | JsonArray): string {
  const stretches =
    node.kind === 'array' ? node.items : node.members.map(({ start, value }) => ({ start, end: value.end }))
  const [first, second] = stretches
  if (first && second) return text.slice(first.end, second.start)
  const before = first ? text.slice(node.start + 1, first.start) : ''
  return HAS_LINE_BREAK.test(before) ? `,${before}` : ', '
}
