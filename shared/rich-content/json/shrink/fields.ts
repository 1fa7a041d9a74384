import { jsonTextOf } from '../format'
import { type Container, DEEPEST_PATH, isContainer, keyNameOf, memberPath, shownPath } from './paths'

export interface FieldEntry {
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

export const CONTAINER_LIST_MIN_CHARS = 100

export const jsonLength = (value: unknown): number => jsonTextOf(value).length

interface Place {
  readonly path: readonly string[]
  readonly text: string
}

const ROOT_PLACE: Place = { path: [], text: '' }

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

function entryOf(value: unknown, { path, text }: Place, size: number, charCount: number): FieldEntry {
  const type = typeof value === 'string' ? 'string' : Array.isArray(value) ? 'array' : 'object'
  return { path, pathStr: shownPath(text, path.length), keyName: keyNameOf(path), type, size, charCount, value }
}

const memberPlace = (parent: Place | undefined, key: string): Place | undefined =>
  parent && parent.path.length < DEEPEST_PATH
    ? { path: [...parent.path, key], text: memberPath(parent.text, key) }
    : undefined

/** The strings and large containers of a parsed value, a container before its members. Each length is counted once. */
export function listFields(root: unknown): FieldEntry[] {
  const listed: (FieldEntry | undefined)[] = []
  const open: OpenContainer[] = []

  /** Answers the length of a single value. That of a container comes with its members. */
  function visit(value: unknown, place: Place | undefined): number {
    if (isContainer(value)) {
      const members = Object.entries(value)
      const commas = Math.max(0, members.length - 1)
      open.push({ value, members, place, index: listed.length, at: 0, length: 2 + commas })
      listed.push(undefined)
      return 0
    }
    if (typeof value === 'string' && place) listed.push(entryOf(value, place, value.length, value.length))
    return jsonTextOf(value).length
  }

  const rootLength = visit(root, ROOT_PLACE)
  if (rootLength > 0) return listed.filter((field) => field !== undefined)
  for (let container = open.at(-1); container; container = open.at(-1)) {
    const { value, members, place, index } = container
    const member = members[container.at++]
    if (member) {
      const [key, child] = member
      const prefix = Array.isArray(value) ? 0 : JSON.stringify(key).length + 1
      container.length += prefix + visit(child, memberPlace(place, key))
      continue
    }
    open.pop()
    const parent = open.at(-1)
    if (parent) parent.length += container.length
    // An object at the root is the value itself, and no field of it.
    const isField = place && (Array.isArray(value) || place.path.length > 0)
    if (isField && container.length > CONTAINER_LIST_MIN_CHARS)
      listed[index] = entryOf(value, place, members.length, container.length)
  }
  return listed.filter((field) => field !== undefined)
}
