import { fieldLabel } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord, isRecord } from '@quendal/kit/unknown-value'
import { parseSoleFence } from '@quendal/rich-content/fenced-texts'
import { parseWithLongNumbersAsTexts, readJsonText } from '@quendal/rich-content/json-text/format'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { isNearlyAllGaps, rowsAndColumns, rowsOf, type TableCandidate, uniqueHeaders } from './candidate'
import { type DateSpan, readLabelledSpan } from './date-spans'

type Item = Readonly<Record<string, unknown>>

const KIND = '__kind'

const itemsOf = (value: unknown): readonly Item[] =>
  Array.isArray(value) && value.length > 0 && value.every(isPlainRecord) ? value : []

function textOfValue(value: unknown): string {
  if (value === null || value === undefined) return ''
  if (typeof value === 'string') return value
  if (typeof value !== 'object') return String(value)
  const isFlat = Array.isArray(value) && value.every((item) => typeof item !== 'object' || item === null)
  return isFlat ? value.map(textOfValue).filter(Boolean).join(', ') : readableJson(value, undefined)
}

/** In the order in which they first come. */
const keysOf = (items: readonly Item[]) => [...new Set(items.flatMap((item) => Object.keys(item)))]

export function candidateFromObjects(
  items: readonly Item[],
  kind: 'rows' | 'kind',
  noun: string,
  name: string,
): TableCandidate | undefined {
  const keys = keysOf(items).filter((key) => key !== KIND)
  if (keys.length === 0) return undefined
  const headers = uniqueHeaders(keys.map((key) => fieldLabel(key)))
  const rows = rowsOf(headers, items, (item) => keys.map((key) => textOfValue(ownValue(item, key))))
  if (!rows || rows.length === 0) return undefined
  return { kind, headers, rows, name, splits: [], said: `${rowsAndColumns({ headers, rows })} from ${noun}` }
}

const PERIOD_KEY = /^(?:period|dates?|when|date_?range|time_?(?:frame|span|line))$/i

/** The columns that take the place of one that holds spans of time; nothing for a column of other things. */
function spanColumns(items: readonly Item[], key: string, label: string): [string, string][][] | undefined {
  const bareYear = PERIOD_KEY.test(key)
  const spans: (DateSpan | undefined)[] = []
  for (const item of items) {
    const value = ownValue(item, key)
    const isEmpty = value === null || value === undefined || value === ''
    const span = typeof value === 'string' ? readLabelledSpan(value, { bareYear }) : undefined
    if (!span && !isEmpty) return undefined
    spans.push(span)
  }
  // A column of single days stays one column.
  if (!spans.some((span) => span && span.start !== span.end)) return undefined
  const hasLabels = spans.some((span) => span?.label)
  return spans.map((span) => [
    ...(hasLabels ? [[label, span?.label ?? ''] as [string, string]] : []),
    [`${label} start`, span?.start ?? ''],
    [`${label} end`, span?.end ?? ''],
  ])
}

/** Lists inside the items become rows of their own: phases with their tasks give a row for each task. */
export function flattenNestedItems(listKey: string, items: readonly Item[]): readonly Item[] {
  const isNested = (key: string) =>
    items.every((item) => {
      const inner = ownValue(item, key)
      return Array.isArray(inner) && inner.every(isPlainRecord)
    })
  const innerOf = (item: Item, key: string) => (ownValue(item, key) ?? []) as readonly Item[]
  const [nested] = Object.keys(items[0] ?? {})
    .filter(isNested)
    .map((key) => ({ key, count: items.reduce((sum, item) => sum + innerOf(item, key).length, 0) }))
    .filter(({ count }) => count > 0)
    .sort((one, other) => other.count - one.count)
  if (!nested) return items

  const [keys, innerKeys] = [keysOf(items), keysOf(items.flatMap((item) => innerOf(item, nested.key)))]
  if (isNearlyAllGaps(keys.length + innerKeys.length, items.length + nested.count)) return items
  const innerNames = new Set(innerKeys.map((key) => fieldLabel(key).toLowerCase()))
  const singular = fieldLabel(listKey).replace(/(?<=[a-z])s$/, '')
  const isFlat = (value: unknown) => !isRecord(value) && !(Array.isArray(value) && value.some(isRecord))
  const outer: [name: string, value: unknown][][] = items.map(() => [])
  for (const key of keys) {
    if (key === KIND || key === nested.key || !items.every((item) => isFlat(ownValue(item, key)))) continue
    const heading = fieldLabel(key)
    const label = innerNames.has(heading.toLowerCase()) ? `${singular} ${heading.toLowerCase()}` : heading
    const spans = spanColumns(items, key, label)
    for (const [index, item] of items.entries()) {
      outer[index]?.push(...(spans?.[index] ?? [[label, ownValue(item, key)] as [string, unknown]]))
    }
  }
  return items.flatMap((item, index) => {
    const around = Object.fromEntries(outer[index] ?? [])
    const inner = innerOf(item, nested.key)
    return (inner.length > 0 ? inner : [{}]).map((one) => ({ ...one, ...around }))
  })
}

/** `directive_v2_cooking_recipe` is "a cooking recipe". */
const kindNoun = (slug: string) =>
  `a ${slug
    .replace(/^directive_v\d*_?/, '')
    .replaceAll('_', ' ')
    .trim()}`

const filled = (...names: readonly unknown[]) =>
  names.map((name) => (typeof name === 'string' ? name.trim() : '')).find(Boolean)

function longestList(value: Item): [key: string, items: readonly Item[]] | undefined {
  let longest: [string, readonly Item[]] | undefined
  for (const [key, member] of Object.entries(value)) {
    const items = itemsOf(member)
    if (items.length > (longest?.[1].length ?? 0)) longest = [key, items]
  }
  return longest
}

/** The JSON in the text, which may stand in a fence. */
function jsonIn(text: string): unknown {
  const fence = parseSoleFence(text)
  const body = (fence && ['', 'json', 'orvek'].includes(fence.lang.toLowerCase()) ? fence.body : text).trim()
  if (!/^[{[]/.test(body)) return undefined
  const json = readJsonText(body)
  return json.fault ? undefined : parseWithLongNumbersAsTexts(json)
}

export function candidateFromJson(given: unknown, name = ''): TableCandidate | undefined {
  const value = typeof given === 'string' ? jsonIn(given) : given
  if (Array.isArray(value)) return candidateFromObjects(itemsOf(value), 'rows', 'JSON rows', name)
  if (!isPlainRecord(value)) return undefined

  const slug = ownValue(value, KIND)
  const isKind = typeof slug === 'string' && slug !== ''
  const [kind, noun] = isKind ? (['kind', kindNoun(slug)] as const) : (['rows', 'JSON rows'] as const)
  const ownItems = isKind ? itemsOf(ownValue(value, 'items')) : []
  const [key, items] = ownItems.length > 0 ? ['items', ownItems] : (longestList(value) ?? ['', []])
  if (items.length > 0) {
    const known = filled(name, ownValue(value, 'title'), ownValue(value, 'name')) ?? fieldLabel(key)
    return candidateFromObjects(flattenNestedItems(key, items), kind, noun, known)
  }
  if (!isKind) return undefined
  const own = Object.entries(value).filter(([, member]) => typeof member !== 'object' || member === null)
  return candidateFromObjects([Object.fromEntries(own)], 'kind', noun, name)
}
