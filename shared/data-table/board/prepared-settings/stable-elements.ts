// A host draws its toolbar anew with every draw, mostly with the same elements and new functions in them. Where only
// the functions differ the former elements stay, and React draws nothing of them again.

import { isPlainRecord } from '@quendal/kit/unknown-value'
import { cloneElement, isValidElement } from 'react'

type AnyFunction = (...args: unknown[]) => unknown

/** The functions of a tree, by their places: the names and positions on the way to them. */
type PlacedHandlers = ReadonlyMap<string, AnyFunction>

/** What lies deeper is taken as it is. */
const DEEPEST = 12

const isHandlerName = (name: string) => /^on[A-Z]/.test(name)
const placeIn = (place: string, name: string | number) => `${place}/${name}`

interface Place {
  readonly path: string
  /** The last step of the path. */
  readonly name: string
  readonly depth: number
}

const ROOT: Place = { path: '', name: '', depth: 0 }
const below = ({ path, depth }: Place, name: string | number): Place => ({
  path: placeIn(path, name),
  name: String(name),
  depth: depth + 1,
})

/** The tree with functions in the places of its handlers that call whatever `handlers` holds by then. */
export function stabilizeElementOptions<Tree>(tree: Tree, handlers: Map<string, AnyFunction>): Tree {
  function member(value: unknown, place: Place): unknown {
    if (typeof value === 'function' && isHandlerName(place.name)) {
      handlers.set(place.path, value as AnyFunction)
      return (...args: unknown[]) => handlers.get(place.path)?.(...args)
    }
    if (place.depth >= DEEPEST) return value
    if (isValidElement<Record<string, unknown>>(value)) {
      const props = record(value.props, place)
      return props === value.props ? value : cloneElement(value, props)
    }
    if (Array.isArray(value)) {
      const items = value.map((item, index) => member(item, below(place, index)))
      return items.every((item, index) => item === value[index]) ? value : items
    }
    return isPlainRecord(value) ? record(value, place) : value
  }
  function record(value: Record<string, unknown>, place: Place): Record<string, unknown> {
    const entries = Object.entries(value).map(([name, part]) => [name, member(part, below(place, name))] as const)
    return entries.every(([name, part]) => part === value[name]) ? value : Object.fromEntries(entries)
  }
  return member(tree, ROOT) as Tree
}

/** The later tree's handlers where it is the same but for them; nothing where anything else differs. */
export function sameElementOptions(one: unknown, other: unknown): PlacedHandlers | undefined {
  const handlers = new Map<string, AnyFunction>()
  const isSameRecord = (a: Record<string, unknown>, b: Record<string, unknown>, place: Place): boolean => {
    const names = Object.keys(a)
    return (
      names.length === Object.keys(b).length &&
      names.every((name) => Object.hasOwn(b, name) && isSame(a[name], b[name], below(place, name)))
    )
  }
  function isSame(a: unknown, b: unknown, place: Place): boolean {
    if (typeof a === 'function' && typeof b === 'function' && isHandlerName(place.name)) {
      handlers.set(place.path, b as AnyFunction)
      return true
    }
    if (Object.is(a, b)) return true
    if (place.name === 'ref' || place.depth >= DEEPEST) return false
    if (isValidElement<Record<string, unknown>>(a)) {
      return (
        isValidElement<Record<string, unknown>>(b) &&
        a.type === b.type &&
        a.key === b.key &&
        isSameRecord(a.props, b.props, place)
      )
    }
    if (Array.isArray(a)) {
      return (
        Array.isArray(b) &&
        a.length === b.length &&
        a.every((item, index) => isSame(item, b[index], below(place, index)))
      )
    }
    return isPlainRecord(a) && isPlainRecord(b) && !isValidElement(b) && isSameRecord(a, b, place)
  }
  return isSame(one, other, ROOT) ? handlers : undefined
}
