import { editJsonMembers, type JsonChange } from './members'
import { type FindJsonMember, findJsonMember, type JsonArray } from './nodes'
import { itemSeparatorOf } from './separators'
import { applySplicesWithin, type Splice } from './splices'
import { sameCellValue } from './values'

export interface RewrittenText {
  /** The place of the item that it was; nothing for a new one. */
  readonly source: number | undefined
  readonly text: string
}

/**
 * Makes these the items of the list. Those that keep their places change alone; else the items move, and what stands
 * between them stays.
 */
export function rewriteTexts(
  text: string,
  { start, end, items }: JsonArray,
  entries: readonly RewrittenText[],
  separator?: string,
): Splice[] {
  if (entries.length === items.length && entries.every(({ source }, index) => source === index)) {
    return items.flatMap((item, index) => {
      const next = entries[index]?.text ?? ''
      return text.slice(item.start, item.end) === next ? [] : [{ start: item.start, end: item.end, text: next }]
    })
  }
  const [first] = items
  const last = items.at(-1)
  if (!first || !last || entries.length === 0) {
    const inside = entries.map((entry) => entry.text).join(separator ?? ', ')
    return [{ start: start + 1, end: end - 1, text: inside }]
  }
  const between = items.slice(1).map((item, index) => text.slice(items[index]?.end, item.start))
  const further = between.at(-1) ?? separator ?? itemSeparatorOf(text, { kind: 'array', start, end, items })
  const joined = entries.map((entry, index) => (index === 0 ? '' : (between[index - 1] ?? further)) + entry.text)
  return [{ start: first.start, end: last.end, text: joined.join('') }]
}

export interface RewrittenObject {
  readonly source: number | undefined
  readonly changes: readonly JsonChange[]
}

/** Makes these the list's objects. A new one is a copy of the last, with its own values put in. */
export function rewriteObjects(
  text: string,
  array: JsonArray,
  rows: readonly RewrittenObject[],
  find: FindJsonMember = findJsonMember,
): Splice[] {
  const entries = rows.map(({ source, changes }): RewrittenText => {
    const item = array.items[source ?? array.items.length - 1]
    if (item?.kind !== 'object') {
      const members = changes.map(({ key, value }) => [key, value ?? null] as const)
      return { source, text: JSON.stringify(Object.fromEntries(members)) }
    }
    const edits = changes.filter(({ key, value }) => {
      const old = find(item, key)?.value
      const isScalar = value === null || ['string', 'number', 'boolean'].includes(typeof value)
      return !(source !== undefined && isScalar && old?.kind === 'scalar' && sameCellValue(old.value, value as string))
    })
    return { source, text: applySplicesWithin(text, item, editJsonMembers(text, item, edits, find)) }
  })
  return rewriteTexts(text, array, entries)
}
