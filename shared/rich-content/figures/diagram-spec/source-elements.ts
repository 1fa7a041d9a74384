// How the boxes and lines of a source are read, whoever wrote them.
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'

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
  const names = ['label', 'name', 'title', 'id'].map((field) => textFieldOf(node, field).trim())
  return names.find(Boolean) ?? ''
}

/** Models write of people what they do and where, and of steps who does them and when. */
const SAID_BELOW = ['role', 'title', 'department', 'team', 'owner', 'assignee', 'location', 'email', 'date', 'duration']

/** What stands below a box' name. */
export function nodeDescription(node: unknown): unknown {
  const description = fieldOf(node, 'description')
  if (description !== undefined && description !== '') return description
  const label = nodeText(node)
  const said = SAID_BELOW.map((field) => textFieldOf(node, field).trim()).filter((words) => words && words !== label)
  return [...new Set(said)].join(' · ') || description
}
