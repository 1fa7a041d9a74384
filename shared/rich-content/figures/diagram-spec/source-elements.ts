// How the boxes and lines of a source are read, whoever wrote them.
import { fieldOf, stringOrEmpty } from '@quendal/kit/unknown-value'

export const isOneOf = <Word extends string>(value: unknown, words: readonly Word[]): value is Word =>
  typeof value === 'string' && (words as readonly string[]).includes(value)

/** Models write `7` as well as `"7"`. Both mean the same box. */
export const idText = (id: unknown): unknown => (typeof id === 'number' ? String(id) : id)

/** What a line connects. Some sources write `from` and `to`. */
export function edgeEndpoints(edge: unknown): { readonly source: unknown; readonly target: unknown } {
  return {
    source: idText(fieldOf(edge, 'source') || fieldOf(edge, 'from')),
    target: idText(fieldOf(edge, 'target') || fieldOf(edge, 'to')),
  }
}

/** What a box is called; empty when nothing names it. */
export function nodeText(node: unknown): string {
  const names = ['label', 'title', 'id'].map((field) => stringOrEmpty(fieldOf(node, field)).trim())
  return names.find(Boolean) ?? ''
}
