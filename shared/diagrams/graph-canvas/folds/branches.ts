import type { Link } from '@quendal/diagrams/layouts/graph'

/** Which boxes hang from which. Boxes are counted by their order, since a graph of thousands is walked very often. */
export class Branches {
  readonly ids: readonly string[]
  readonly #order: ReadonlyMap<string, number>
  readonly #children: readonly (readonly number[])[]
  readonly #parents: readonly (readonly number[])[]

  constructor(nodes: readonly { readonly id: string }[], links: readonly Link[]) {
    this.ids = nodes.map(({ id }) => id)
    this.#order = new Map(this.ids.map((id, at) => [id, at]))
    const children = this.ids.map((): number[] => [])
    const parents = this.ids.map((): number[] => [])
    for (const { source, target } of links) {
      const from = this.#order.get(source)
      const to = this.#order.get(target)
      if (from === undefined || to === undefined || from === to) continue
      children[from]?.push(to)
      parents[to]?.push(from)
    }
    this.#children = children
    this.#parents = parents
  }

  childrenOf(id: string): readonly string[] {
    return this.#named(this.#children, id)
  }

  parentsOf(id: string): readonly string[] {
    return this.#named(this.#parents, id)
  }

  #named(links: readonly (readonly number[])[], id: string): readonly string[] {
    const at = this.#order.get(id)
    return at === undefined ? [] : (links[at] ?? []).flatMap((one) => this.ids[one] ?? [])
  }

  /** The boxes that a walk down from these ones reaches, with themselves. It doesn't go below a box that stops it. */
  reachedFrom(starts: Iterable<string>, stopsAt: (id: string) => boolean = () => false): ReadonlySet<string> {
    const reached = new Set(starts)
    // A set that grows while it is walked is walked to its end.
    for (const id of reached) {
      if (!stopsAt(id)) for (const child of this.childrenOf(id)) reached.add(child)
    }
    return reached
  }

  /** The boxes that lie below one of these, other than themselves. */
  belowAnother(starts: ReadonlySet<string>): ReadonlySet<string> {
    // Two starts are enough to know for each box, since one of them is another box.
    const leadingTo = new Map<string, readonly string[]>()
    const walk = [...starts].map((id) => ({ id, start: id }))
    for (const { id, start } of walk) {
      for (const child of this.childrenOf(id)) {
        const known = leadingTo.get(child) ?? []
        if (known.length === 2 || known.includes(start)) continue
        leadingTo.set(child, [...known, start])
        walk.push({ id: child, start })
      }
    }
    return new Set([...leadingTo].filter(([id, by]) => by.some((start) => start !== id)).map(([id]) => id))
  }

  /** How many other boxes lie below each of these. */
  countsBelow(ids: Iterable<string>): ReadonlyMap<string, number> {
    const seenBy = new Int32Array(this.ids.length)
    const walk = new Int32Array(this.ids.length)
    const counts = new Map<string, number>()
    let turn = 0
    for (const id of ids) {
      const start = this.#order.get(id)
      if (start === undefined) continue
      turn += 1
      seenBy[start] = turn
      walk[0] = start
      let length = 1
      for (let at = 0; at < length; at += 1) {
        for (const child of this.#children[walk[at] ?? 0] ?? []) {
          if (seenBy[child] === turn) continue
          seenBy[child] = turn
          walk[length] = child
          length += 1
        }
      }
      counts.set(id, length - 1)
    }
    return counts
  }
}
