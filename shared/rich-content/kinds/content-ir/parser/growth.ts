import { bisect } from '@quendal/rich-content/code-ranges/positions'
import { setOwnMember } from './own-member'

type Container = unknown[] | Record<string, unknown>

interface Grown {
  /** When each member was put in. */
  readonly times: number[]
  /** The names of an object's members, in the order in which they came. */
  readonly names: string[]
  /** What stood under a name before the same name came again, and until when. */
  readonly replaced: Map<string, { readonly value: unknown; readonly until: number }[]>
  closedAt: number
}

/**
 * Remembers how objects and lists grew while they were parsed. So one can be seen later as it was at some moment, and
 * nobody has to copy it at each moment that may matter.
 */
export class Growth {
  readonly #grown = new WeakMap<object, Grown>()
  #now = 0
  #hasEnded = false

  /** Changes with each member that is put in anywhere. */
  get now(): number {
    return this.#now
  }

  /** Nothing grows any more, so what is asked about this moment needs no copy. */
  end(): void {
    this.#hasEnded = true
  }

  open(container: Container): void {
    this.#grown.set(container, { times: [], names: [], replaced: new Map(), closedAt: Number.POSITIVE_INFINITY })
  }

  close(container: Container): void {
    const grown = this.#grown.get(container)
    if (grown) grown.closedAt = this.#now
  }

  add(list: unknown[], value: unknown): void {
    list.push(value)
    this.#grown.get(list)?.times.push(++this.#now)
  }

  set(object: Record<string, unknown>, name: string, value: unknown): void {
    const grown = this.#grown.get(object)
    this.#now++
    if (grown && Object.hasOwn(object, name)) {
      const earlier = grown.replaced.get(name) ?? []
      earlier.push({ value: object[name], until: this.#now })
      grown.replaced.set(name, earlier)
    }
    setOwnMember(object, name, value)
    grown?.names.push(name)
    grown?.times.push(this.#now)
  }

  /** The value as it was at the time. What hasn't changed since is the value itself. */
  at(value: unknown, time: number): unknown {
    const grown = typeof value === 'object' && value !== null ? this.#grown.get(value) : undefined
    if (!grown || grown.closedAt <= time || (this.#hasEnded && time === this.#now)) return value
    const count = bisect(grown.times.length, (index) => (grown.times[index] ?? 0) <= time)
    if (Array.isArray(value)) {
      const items = value.slice(0, count)
      // All members but the last were closed by then.
      if (count > 0) items[count - 1] = this.at(items[count - 1], time)
      return items
    }
    const object = value as Record<string, unknown>
    const members = grown.names.slice(0, count).map((name, index): [string, unknown] => {
      const earlier = grown.replaced.get(name)?.find(({ until }) => until > time)
      const member = earlier ? earlier.value : object[name]
      return [name, index === count - 1 ? this.at(member, time) : member]
    })
    return Object.fromEntries(members)
  }
}
