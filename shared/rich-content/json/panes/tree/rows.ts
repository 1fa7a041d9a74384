import type { JsonText } from '../../../source/json-text/format'
import type { TreeFinds } from './find'
import { isOpener, JsonNode, tokenText, wordsOfString } from './node'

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

interface TreeRowsOptions {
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

interface OpenContainer {
  readonly token: number
  readonly row: number
  readonly isList: boolean
  readonly opened?: Branch<boolean>
  readonly shown?: Branch<number>
  place: number
  /** Where the next child begins, in the list of tokens. */
  next: number
}

/** What a row is, in the lowest two bits of its code. Above them stands the token of its node. */
enum RowCode {
  Closed,
  Open,
  More,
  End,
}
const CODES = 4

const ROWS_OF_A_BLOCK = 4096
const NUMBERS_OF_A_ROW = 3

/**
 * The rows of a tree. There may be a million, of which a few are drawn: of the others only numbers are kept, so that a
 * press on one node doesn't keep the page waiting for all.
 */
export class TreeRows {
  length = 0
  readonly #json: JsonText
  /**
   * For each row its code, the place of its node among the children of the parent (or how many children show before it),
   * and the row of the parent (or that of its own node). Small blocks, since one long list is copied whenever it grows.
   */
  readonly #blocks: Uint32Array[] = []
  readonly #nodes = new Map<number, JsonNode>()
  readonly #made = new Map<number, TreeRow>()

  constructor(json: JsonText) {
    this.#json = json
  }

  /** Answers which row it is. */
  add(code: RowCode, token: number, place: number, holder: number): number {
    const row = this.length++
    const at = row % ROWS_OF_A_BLOCK
    if (at === 0) this.#blocks.push(new Uint32Array(ROWS_OF_A_BLOCK * NUMBERS_OF_A_ROW))
    this.#blocks.at(-1)?.set([token * CODES + code, place, holder], at * NUMBERS_OF_A_ROW)
    return row
  }

  #number(row: number, which: 0 | 1 | 2): number {
    const block = this.#blocks[Math.floor(row / ROWS_OF_A_BLOCK)]
    return block?.[(row % ROWS_OF_A_BLOCK) * NUMBERS_OF_A_ROW + which] ?? 0
  }

  /** The same record each time, so that a row that stays in view isn't drawn again. */
  row(index: number): TreeRow | undefined {
    if (index < 0 || index >= this.length) return undefined
    const row = this.#made.get(index) ?? this.#make(index)
    this.#made.set(index, row)
    return row
  }

  #make(index: number): TreeRow {
    const code: RowCode = this.#number(index, 0) % CODES
    if (code === RowCode.Closed || code === RowCode.Open) {
      return { type: 'value', node: this.#node(index), isOpen: code === RowCode.Open }
    }
    const node = this.#node(this.#number(index, 2))
    if (code === RowCode.End) return { type: 'end', node }
    const shown = this.#number(index, 1)
    return { type: 'more', node, shown, left: node.childCount - shown }
  }

  #node(index: number): JsonNode {
    const above: number[] = []
    let row = index
    for (; row > 0 && !this.#nodes.has(row); row = this.#number(row, 2)) above.push(row)
    let node = this.#nodes.get(row) ?? new JsonNode(this.#json, 0)
    this.#nodes.set(row, node)
    for (row of above.reverse()) {
      node = node.childAt(Math.floor(this.#number(row, 0) / CODES), this.#number(row, 1))
      this.#nodes.set(row, node)
    }
    return node
  }

  /** What tells a row from others, whatever is opened or closed. */
  keyAt(index: number): number {
    const code = this.#number(index, 0)
    return code % CODES === RowCode.Open ? code - RowCode.Open : code
  }

  /** Where the same row stands that another list of the same text has; -1 where it is out of sight. */
  indexOf({ type, node }: Pick<TreeRow, 'type' | 'node'>): number {
    const key = node.token * CODES + { value: RowCode.Closed, more: RowCode.More, end: RowCode.End }[type]
    for (let index = 0; index < this.length; index++) if (this.keyAt(index) === key) return index
    return -1
  }
}

/** All rows of a tree as it is opened now, from the top down. */
export function treeRows(json: JsonText, options: TreeRowsOptions): TreeRows {
  const { level, finds, childPage = Number.POSITIVE_INFINITY, hasEnds = false } = options
  const { text, starts, links } = json
  const rows = new TreeRows(json)
  const open: OpenContainer[] = []

  function add(token: number, place: number, holder: number, opened?: Branch<boolean>, shown?: Branch<number>): void {
    const isContainer = isOpener(json, token)
    const isOpen = isContainer && (finds !== undefined || (opened?.value ?? open.length < level))
    const row = rows.add(isOpen ? RowCode.Open : RowCode.Closed, token, place, holder)
    if (isOpen) {
      open.push({ token, row, isList: text[starts[token] ?? 0] === '[', opened, shown, place: 0, next: token + 1 })
    }
  }

  if (json.count === 0 || json.fault || (finds && !finds.visible.has(0))) return rows
  add(0, 0, 0, options.opened.root, options.shown?.root)
  for (let parent = open.at(-1); parent; parent = open.at(-1)) {
    const { token, row, isList, opened, shown } = parent
    const hasMore = parent.next < (links[token] ?? 0)
    const most = finds ? Number.POSITIVE_INFINITY : (shown?.value ?? childPage)
    if (hasMore && parent.place < most) {
      // A member's name stands before its value.
      const child = isList ? parent.next : parent.next + 1
      const place = parent.place++
      parent.next = (isOpener(json, child) ? (links[child] ?? child) : child) + 1
      if (finds && !finds.visible.has(child)) continue
      // Names cost time, and are only asked for where something was chosen for one of them.
      const hasChoices = opened?.below.size || shown?.below.size
      const key = !hasChoices ? '' : isList ? place : wordsOfString(tokenText(json, child - 1))
      add(child, place, row, opened?.below.get(key), shown?.below.get(key))
      continue
    }
    if (hasMore) rows.add(RowCode.More, token, parent.place, row)
    if (hasEnds) rows.add(RowCode.End, token, 0, row)
    open.pop()
  }
  return rows
}
