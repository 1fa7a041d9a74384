import { type FindJsonMember, findJsonMember, type JsonMember, type JsonObject } from './nodes'
import { itemSeparatorOf, keySeparatorOf } from './separators'
import { applySplicesWithin, type Splice } from './splices'
import { jsonTextOf } from './values'

/** Sets or adds a member. Without a value and a text of its own, the member goes. */
export interface JsonChange {
  readonly key: string
  readonly value?: unknown
  /** The JSON to write in the value's place. */
  readonly raw?: string
}

/** Sets a member that counts only as a text, also where a number stands. A blank text removes it. */
export const textChange = (key: string, text: string): JsonChange =>
  text.trim() === '' ? { key } : { key, raw: JSON.stringify(text) }

/** Takes members out, each with the comma that it no longer needs. */
function removals(members: readonly JsonMember[], isRemoved: (member: JsonMember) => boolean): Splice[] {
  const firstKept = members.findIndex((member) => !isRemoved(member))
  return members.flatMap((member, index) => {
    if (!isRemoved(member)) return []
    const start = index < firstKept ? member.start : (members[index - 1]?.value.end ?? member.start)
    const end = index < firstKept ? (members[index + 1]?.start ?? member.value.end) : member.value.end
    return [{ start, end, text: '' }]
  })
}

/** Changes any number of the object's members; the last change of each counts. The splices never overlap. */
export function editJsonMembers(
  text: string,
  object: JsonObject,
  changes: readonly JsonChange[],
  find: FindJsonMember = findJsonMember,
): Splice[] {
  const added: string[] = []
  const changed = new Map<JsonMember, string | undefined>()
  for (const { key, value, raw } of changes) {
    const member = find(object, key)
    const isRemoval = value === undefined && raw === undefined
    const next = isRemoval ? undefined : (raw ?? jsonTextOf(value, member?.value))
    if (member) changed.set(member, next)
    else if (next !== undefined) added.push(JSON.stringify(key) + keySeparatorOf(text, object) + next)
  }
  const removed = new Set([...changed].flatMap(([{ key }, next]) => (next === undefined ? key : [])))
  const splices = [...changed].flatMap(([{ value }, next]): Splice[] =>
    next === undefined || text.slice(value.start, value.end) === next
      ? []
      : [{ start: value.start, end: value.end, text: next }],
  )
  // An earlier member of the same name would show in the place of the last one, so both go.
  const isRemoved = ({ key }: JsonMember) => removed.has(key)
  const separator = itemSeparatorOf(text, object)
  const last = object.members.at(-1)
  if (!last || object.members.every(isRemoved)) {
    const inside = { start: object.start + 1, end: object.end - 1, text: added.join(separator) }
    return removed.size + added.length > 0 ? [inside] : []
  }
  splices.push(...removals(object.members, isRemoved))
  if (added.length > 0) {
    const addition = added.map((member) => separator + member).join('')
    splices.push({ start: last.value.end, end: last.value.end, text: addition })
  }
  return splices
}

/** Sets, adds or removes one member. Nothing when the text stays as it is. */
export function editJsonMember(
  text: string,
  object: JsonObject,
  key: string,
  value: unknown,
  raw?: string,
): Splice | undefined {
  const splices = editJsonMembers(text, object, [{ key, value, raw }])
  if (splices.length < 2) return splices[0]
  const stretch = {
    start: Math.min(...splices.map(({ start }) => start)),
    end: Math.max(...splices.map(({ end }) => end)),
  }
  return { ...stretch, text: applySplicesWithin(text, stretch, splices) }
}
