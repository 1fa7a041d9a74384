import { atOnce, jsonTextOf, type Slices } from '../../source/json-text/format'
import { type Container, DEEPEST_PATH, isContainer, keyNameOf, memberPath, shownPath } from './paths'

export interface FieldEntry {
  /** Unlike the path's text, no two fields of a value share it. */
  readonly id: string
  readonly path: readonly string[]
  readonly pathStr: string
  readonly keyName: string
  readonly type: 'string' | 'array' | 'object'
  /** Characters, items or keys. */
  readonly size: number
  /** Of a string its length, of a container that of its JSON. */
  readonly charCount: number
  readonly value: unknown
}

/** Each takes far longer than a token that is only read. */
const MEMBERS_OF_A_SLICE = 1000

/** An array of any length. */
export interface ListEntry {
  readonly pathStr: string
  readonly size: number
}

export interface FoundFields {
  readonly fields: readonly FieldEntry[]
  readonly lists: readonly ListEntry[]
  /** Of the whole value's JSON. */
  readonly length: number
}

export const CONTAINER_LIST_MIN_CHARS = 100

export const jsonLength = (value: unknown): number => jsonTextOf(value).length

interface Place {
  readonly id: string
  readonly path: readonly string[]
  readonly text: string
}

const ROOT_PLACE: Place = { id: '', path: [], text: '' }

interface OpenContainer {
  readonly value: Container
  readonly members: readonly (readonly [string, unknown])[]
  /** Nothing below the deepest path. */
  readonly place?: Place
  /** Where it stands in the list. Whether it stays there is known at its end. */
  readonly index: number
  at: number
  length: number
}

function entryOf(value: unknown, { id, path, text }: Place, size: number, charCount: number): FieldEntry {
  const type = typeof value === 'string' ? 'string' : Array.isArray(value) ? 'array' : 'object'
  return { id, path, pathStr: shownPath(text, path.length), keyName: keyNameOf(path), type, size, charCount, value }
}

const memberPlace = (parent: Place | undefined, key: string): Place | undefined =>
  parent && parent.path.length < DEEPEST_PATH
    ? { id: `${parent.id}${JSON.stringify(key)}`, path: [...parent.path, key], text: memberPath(parent.text, key) }
    : undefined

/** The strings and large containers of a parsed value, a container before its members. Each length is counted once. */
export const listFields = (root: unknown): readonly FieldEntry[] => atOnce(findFields(root)).fields

/** The same with all lists, in pieces of a few milliseconds. */
export function* findFields(root: unknown): Slices<FoundFields> {
  const listed: (FieldEntry | undefined)[] = []
  const lists: ListEntry[] = []
  const open: OpenContainer[] = []

  /** Answers the length of a single value. That of a container comes with its members. */
  function visit(value: unknown, placeOf: () => Place | undefined): number {
    if (isContainer(value)) {
      const place = placeOf()
      const members = Object.entries(value)
      const commas = Math.max(0, members.length - 1)
      if (place && Array.isArray(value))
        lists.push({ pathStr: shownPath(place.text, place.path.length), size: value.length })
      open.push({ value, members, place, index: listed.length, at: 0, length: 2 + commas })
      listed.push(undefined)
      return 0
    }
    if (typeof value !== 'string') return jsonTextOf(value).length
    const place = placeOf()
    if (place) listed.push(entryOf(value, place, value.length, value.length))
    return JSON.stringify(value).length
  }

  let length = visit(root, () => ROOT_PLACE)
  let steps = 0
  for (let container = open.at(-1); container; container = open.at(-1)) {
    if (++steps % MEMBERS_OF_A_SLICE === 0) yield
    const { value, members, place, index } = container
    const member = members[container.at++]
    if (member) {
      const [key, child] = member
      const prefix = Array.isArray(value) ? 0 : JSON.stringify(key).length + 1
      container.length += prefix + visit(child, () => memberPlace(place, key))
      continue
    }
    open.pop()
    const parent = open.at(-1)
    if (parent) parent.length += container.length
    else length = container.length
    // An object at the root is the value itself, and no field of it.
    const isField = place && (Array.isArray(value) || place.path.length > 0)
    if (isField && container.length > CONTAINER_LIST_MIN_CHARS)
      listed[index] = entryOf(value, place, members.length, container.length)
  }
  return { fields: listed.filter((field) => field !== undefined), lists, length }
}
