// The ways into a JSON value: the keys that a person chooses level by level, and the text that names the place.
import { ownValue } from '@quendal/kit/own-value'
import { isExactNumber, parseExactly, readJsonText } from '../../source/json-text/format'
import { isJsonObject } from '../viewer/tables'

/** Nothing is chosen at this level. */
export const ALL = 'All'

const ITEM_KEY = /^(?:Item|Object) /

/** The place that "Item 3" means; nothing for any other key. */
export const itemOfKey = (key: string): number | undefined =>
  ITEM_KEY.test(key) ? Number.parseInt(key.replace(ITEM_KEY, ''), 10) : undefined

const chosenOf = (keys: readonly string[]) => keys.filter((key) => key !== ALL)

export function valueAtPath(value: unknown, keys: readonly string[]): unknown {
  let current = value
  for (const key of chosenOf(keys)) {
    const item = itemOfKey(key)
    if (item !== undefined) current = Array.isArray(current) ? current[item] : undefined
    else current = isJsonObject(current) ? ownValue(current, key) : undefined
  }
  return current ?? null
}

/** What can be chosen in a value. */
export function keysOf(value: unknown): string[] {
  if (Array.isArray(value)) return [ALL, ...value.map((_, index) => `Item ${index}`)]
  return isJsonObject(value) ? [ALL, ...Object.keys(value)] : [ALL]
}

/** Whether anything can be chosen in a value. */
export function hasKeys(value: unknown): boolean {
  if (Array.isArray(value)) return value.length > 0
  if (isJsonObject(value)) for (const _ in value) return true
  return false
}

export const keysAtPath = (value: unknown, keys: readonly string[]): string[] => keysOf(valueAtPath(value, keys))

/** As in `data["user"][0]["email"]`. Keys are written as JSON strings, so that one with a quote leads to its place. */
export const accessPathText = (keys: readonly string[]): string =>
  `data${chosenOf(keys)
    .map((key) => `[${ITEM_KEY.test(key) ? key.replace(ITEM_KEY, '') : JSON.stringify(key)}]`)
    .join('')}`

export interface PathSegment {
  readonly type: 'key' | 'index'
  /** A place is written as a text too. */
  readonly value: string
}

const withoutData = (path: string) => (path.startsWith('data') ? path.slice('data'.length) : path)

/** Older paths hold their keys as they are, which need not be a JSON string. */
function wordsOfKey(written: string): string {
  try {
    return JSON.parse(written) as string
  } catch {
    return written.slice(1, -1)
  }
}

const SEGMENTS = /\[(?:("[^"\\]*(?:\\.[^"\\]*)*"|"[^"]+")|(\d+))\]/gs

export function parsePathSegments(path: unknown): PathSegment[] {
  if (typeof path !== 'string') return []
  return Array.from(withoutData(path).matchAll(SEGMENTS), ([, key, index = '']) =>
    key === undefined ? { type: 'index', value: String(Number(index)) } : { type: 'key', value: wordsOfKey(key) },
  )
}

export const keyOfSegment = ({ type, value }: PathSegment): string => (type === 'index' ? `Item ${value}` : value)

/** Follows segments into a value, also into JSON that stands in a text named "parsed_content". */
export function valueAtSegments(value: unknown, segments: readonly PathSegment[]): unknown {
  let current = value
  for (const { type, value: key } of segments) {
    if (typeof current !== 'object' || current === null || isExactNumber(current)) return undefined
    current = ownValue(current as Readonly<Record<string, unknown>>, key)
    if (type === 'key' && key === 'parsed_content' && typeof current === 'string') current = parsedContent(current)
  }
  return current
}

function parsedContent(text: string): unknown {
  const json = readJsonText(text)
  return json.fault ? text : parseExactly(json)
}

export const valueAtAccessPath = (value: unknown, path: string): unknown =>
  valueAtSegments(value, parsePathSegments(path))

type PathPart = string | number

const PARTS = /\[("[^"\\]*(?:\\.[^"\\]*)*"|[^\]]+)\]/gs

export function accessPathParts(path: string): PathPart[] {
  // Behind the last closing bracket there is no part, and each opening one would be read on from to the end.
  const closed = withoutData(path).slice(0, withoutData(path).lastIndexOf(']') + 1)
  const parts = Array.from(closed.matchAll(PARTS), ([, group = '']): PathPart => {
    const words = /^".*"$/s.test(group) ? wordsOfKey(group) : /^'.*'$/s.test(group) ? group.slice(1, -1) : group
    return /^\d+$/.test(words) ? Number(words) : words
  })
  return path.startsWith('data') ? ['data', ...parts] : parts
}

/** What "Copy path object" copies. */
interface PathObject {
  readonly name: string
  readonly path: readonly PathPart[]
}

/** Leaves out the prefix where the path begins with it. A "*" in the prefix stands for any part. */
export function buildPathObject(keys: readonly string[], name: string, ignorePrefix = ''): PathObject {
  const path = accessPathParts(accessPathText(keys))
  const prefix = accessPathParts(ignorePrefix)
  const begins = prefix.length <= path.length && prefix.every((part, index) => part === '*' || part === path[index])
  return { name, path: begins ? path.slice(prefix.length) : path }
}
