import type { JsonText } from '../../format'
import type { TreeFinds } from './find'
import { JsonNode } from './node'

/** What a person chose for some nodes of a tree. It goes by their keys, so that it outlives a change of the text. */
export class ChoicesByNode<Value> {
  readonly #root: Branch<Value> = { below: new Map() }

  get root(): Branch<Value> {
    return this.#root
  }

  set(node: JsonNode, value: Value): void {
    let branch = this.#root
    for (const key of node.keys) {
      const next = branch.below.get(key) ?? { below: new Map() }
      branch.below.set(key, next)
      branch = next
    }
    branch.value = value
  }
}

interface Branch<Value> {
  value?: Value
  readonly below: Map<string | number, Branch<Value>>
}

export type TreeRow =
  | { readonly type: 'value'; readonly node: JsonNode; readonly isOpen: boolean }
  /** Shows more children of the node. */
  | { readonly type: 'more'; readonly node: JsonNode; readonly shown: number; readonly left: number }
  /** The node's closing bracket. */
  | { readonly type: 'end'; readonly node: JsonNode }

export interface TreeRowsOptions {
  /** How many levels are open where nobody has chosen otherwise. */
  readonly level: number
  readonly opened: ChoicesByNode<boolean>
  /** How many children of a node show. */
  readonly shown?: ChoicesByNode<number>
  readonly childPage?: number
  /** While something is sought, only what was found shows, and all that holds it is open. */
  readonly finds?: TreeFinds
  readonly hasEnds?: boolean
}

interface OpenNode {
  readonly node: JsonNode
  readonly opened?: Branch<boolean>
  readonly shown?: Branch<number>
  place: number
  /** The last child that was looked at. */
  last?: number
}

/** All rows of a tree as it is opened now, from the top down. */
export function treeRows(json: JsonText, options: TreeRowsOptions): TreeRow[] {
  const { level, finds, childPage = Number.POSITIVE_INFINITY, hasEnds = false } = options
  const rows: TreeRow[] = []
  const open: OpenNode[] = []

  function add(node: JsonNode, opened?: Branch<boolean>, shown?: Branch<number>): void {
    const isOpen = node.isContainer && (finds !== undefined || (opened?.value ?? node.depth < level))
    rows.push({ type: 'value', node, isOpen })
    if (isOpen) open.push({ node, opened, shown, place: 0 })
  }

  if (json.count === 0 || json.fault || (finds && !finds.visible.has(0))) return rows
  add(new JsonNode(json, 0), options.opened.root, options.shown?.root)
  for (let parent = open.at(-1); parent; parent = open.at(-1)) {
    const { node, opened, shown } = parent
    const most = finds ? Number.POSITIVE_INFINITY : (shown?.value ?? childPage)
    const next = parent.place < most ? node.childAfter(parent.last) : undefined
    if (next !== undefined) {
      parent.last = next
      const place = parent.place++
      if (finds && !finds.visible.has(next)) continue
      const child = node.childAt(next, place)
      add(child, opened?.below.get(child.key ?? ''), shown?.below.get(child.key ?? ''))
      continue
    }
    const left = parent.place < most ? 0 : node.childCount - parent.place
    if (left > 0) rows.push({ type: 'more', node, shown: parent.place, left })
    if (hasEnds) rows.push({ type: 'end', node })
    open.pop()
  }
  return rows
}
