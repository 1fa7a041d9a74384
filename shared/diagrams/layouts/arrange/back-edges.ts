/*
 * Walks the lines depth first and collects those that lead to a box whose own walk is still open.
 * The walk keeps its own stack, so its depth isn't bound by the call stack, and the order of the
 * ids settles which child goes first.
 */
import type { Link } from '../graph'
import { childLists, linksWithin, pairOf } from '../links'

/** The pairs (as `pairOf` names them) whose lines close a circle. Without these lines every way has an end. */
export function findBackEdges(ids: readonly string[], edges: readonly Link[]): ReadonlySet<string> {
  const links = linksWithin(ids, edges)
  const order = new Map(ids.map((id, index) => [id, index]))
  const inOrder = (children: readonly string[] = []) =>
    children.toSorted((one, other) => (order.get(one) ?? 0) - (order.get(other) ?? 0))
  const children = childLists(links)
  const entered = new Set(links.map(({ target }) => target))
  // Boxes that no line enters come first. The rest must follow, since a circle that nothing leads
  // into would otherwise never be walked.
  const starts = [...ids.filter((id) => !entered.has(id)), ...ids.filter((id) => entered.has(id))]

  const back = new Set<string>()
  const states = new Map<string, 'open' | 'done'>()
  for (const start of starts) {
    if (states.has(start)) continue
    states.set(start, 'open')
    const underWay = [{ id: start, ahead: inOrder(children.get(start)).values() }]
    for (let box = underWay.at(-1); box; box = underWay.at(-1)) {
      const next = box.ahead.next()
      if (next.done) {
        states.set(box.id, 'done')
        underWay.pop()
      } else if (states.get(next.value) === 'open') {
        back.add(pairOf({ source: box.id, target: next.value }))
      } else if (!states.has(next.value)) {
        states.set(next.value, 'open')
        underWay.push({ id: next.value, ahead: inOrder(children.get(next.value)).values() })
      }
    }
  }
  return back
}
