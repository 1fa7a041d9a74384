import type { Link } from './graph'

/** Names the two ends, whatever characters their ids hold. */
export const pairOf = ({ source, target }: Link): string => JSON.stringify([source, target])

/** The lines whose two ends are listed, without those that lead back to their own box. */
export function linksWithin<Line extends Link>(ids: Iterable<string>, links: readonly Line[]): Line[] {
  const known = new Set(ids)
  return links.filter(({ source, target }) => source !== target && known.has(source) && known.has(target))
}

/** The boxes that each box leads to, in the lines' order. */
export function childLists(links: readonly Link[]): ReadonlyMap<string, readonly string[]> {
  const children = new Map<string, string[]>()
  for (const { source, target } of links) {
    const listed = children.get(source)
    if (listed) listed.push(target)
    else children.set(source, [target])
  }
  return children
}

export const parentLists = (links: readonly Link[]): ReadonlyMap<string, readonly string[]> =>
  childLists(links.map(({ source, target }) => ({ source: target, target: source })))

/**
 * The stage of each box: how many lines the longest way to it has. A way that runs in a circle ends where it meets
 * itself. It keeps its own list of boxes under way, since a long chain would exceed the page's stack.
 */
export function layersOf(ids: readonly string[], links: readonly Link[]): ReadonlyMap<string, number> {
  const parents = parentLists(linksWithin(ids, links))
  const layers = new Map<string, number>()
  for (const start of ids) {
    if (layers.has(start)) continue
    const underWay = [{ id: start, asked: 0, layer: 0 }]
    layers.set(start, 0)
    for (let box = underWay.at(-1); box; box = underWay.at(-1)) {
      const parent = parents.get(box.id)?.[box.asked]
      if (parent === undefined) {
        underWay.pop()
        layers.set(box.id, box.layer)
        const child = underWay.at(-1)
        if (child) child.layer = Math.max(child.layer, box.layer + 1)
        continue
      }
      box.asked += 1
      const known = layers.get(parent)
      if (known === undefined) {
        layers.set(parent, 0)
        underWay.push({ id: parent, asked: 0, layer: 0 })
      } else {
        box.layer = Math.max(box.layer, known + 1)
      }
    }
  }
  return layers
}

/** The boxes of each stage, in their order. */
export const stagesOf = <Node extends { readonly id: string }>(
  nodes: readonly Node[],
  layerOf: ReadonlyMap<string, number>,
): readonly (readonly Node[])[] =>
  [...Map.groupBy(nodes, ({ id }) => layerOf.get(id) ?? 0)]
    .toSorted(([one], [other]) => one - other)
    .map(([, stage]) => stage)
