import { setOwnMember } from '@quendal/content-ir/parser/own-member'

export interface Member {
  /** Empty in a list. */
  readonly key: string
  readonly value: unknown
}

/**
 * A list or record that is still being read. What it held at any earlier point can be made later on, so a value that
 * nobody looks at costs nothing.
 */
export class OpenContainer {
  readonly isList: boolean
  readonly parent: OpenContainer | undefined
  /** How many members the parent had when this one began, and the key of this one in the parent. */
  readonly #before: number
  readonly #ownKey: string
  readonly #keys: string[] = []
  readonly #values: unknown[] = []
  /** The key of the member that comes next. */
  key = ''

  constructor(isList: boolean, parent: OpenContainer | undefined) {
    this.isList = isList
    this.parent = parent
    this.#before = parent?.size ?? 0
    this.#ownKey = parent?.key ?? ''
  }

  get size(): number {
    return this.#values.length
  }

  add(value: unknown): void {
    if (!this.isList) this.#keys.push(this.key)
    this.#values.push(value)
  }

  /** The container with its first members, and perhaps one more. */
  valueWith(size: number, more?: Member): unknown {
    if (this.isList) return more ? [...this.#values.slice(0, size), more.value] : this.#values.slice(0, size)
    const record = {}
    for (let at = 0; at < size; at++) setOwnMember(record, this.#keys[at] ?? '', this.#values[at])
    if (more) setOwnMember(record, more.key, more.value)
    return record
  }

  /** The same value, inside all containers around it. */
  wholeWith(size: number, more?: Member): unknown {
    let value = this.valueWith(size, more)
    for (let inner: OpenContainer = this; inner.parent; inner = inner.parent) {
      value = inner.parent.valueWith(inner.#before, { key: inner.#ownKey, value })
    }
    return value
  }
}
