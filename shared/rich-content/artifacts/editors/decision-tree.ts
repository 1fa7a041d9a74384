/*
 * Turns a yes/no decision tree kept as plain JSON into form fields and writes the edited fields
 * back into that text. Reading walks the tree from its root and numbers the nodes; the model then
 * shows them as flat rows, each with its branches as child rows. Saving reads the text again and
 * recurses from the root, building a node's text around the finished texts of its branches. Node
 * rows find their node by place and branch rows find theirs by index, so the model must come from
 * the same text that it is written to.
 */
import {
  type ControlField,
  type ControlModel,
  type ControlRefusal,
  type ControlRow,
  controlThatReads,
  filled,
  rowsAt,
  sourceOf,
  textAt,
} from './definition'
import {
  applySplices,
  applySplicesWithin,
  editJsonMembers,
  findJsonMember,
  type JsonChange,
  type JsonObject,
  keySeparatorOf,
  parsePositionedJson,
  type Splice,
  shownMember,
} from './positioned-json'

const NOT_PLAIN: ControlRefusal = { error: 'Only a plain JSON decision tree can be edited with controls.' }

const SIDES = ['yes', 'no'] as const
type Side = (typeof SIDES)[number]

const ANSWERS = [
  { value: 'yes', label: 'Yes' },
  { value: 'no', label: 'No' },
]
const PRIORITIES = [
  { value: 'none', label: 'None' },
  { value: 'low', label: 'Low' },
  { value: 'medium', label: 'Medium' },
  { value: 'high', label: 'High' },
]

/** The optional fields of a node, and what they are called in the text. */
const NOTES = [
  ['note', 'description'],
  ['category', 'category'],
  ['time', 'estimatedTime'],
] as const

interface Branch {
  readonly side: Side
  readonly node: TreeNode
}

interface TreeNode {
  /** Its place in the tree's order, a node before its branches. */
  readonly place: number
  readonly object: JsonObject
  /**
   * At most two, yes before no. A branch row carries its index in this list as its source, not the
   * place of the node.
   */
  readonly branches: readonly Branch[]
}

interface ReadTree {
  readonly holder: JsonObject
  readonly root: TreeNode
  readonly nodes: readonly TreeNode[]
}

/**
 * Numbers the nodes depth first. If yes leads to Y, no leads to N and Y has a yes Z, the places
 * are root 0, Y 1, Z 2, N 3. A yes or no that holds no object is passed over and gets no row.
 */
function readTree(source: string): ReadTree | ControlRefusal {
  const holder = parsePositionedJson(source)
  const root = findJsonMember(holder ?? undefined, 'root')?.value
  if (holder?.kind !== 'object' || root?.kind !== 'object') return NOT_PLAIN
  const nodes: TreeNode[] = []
  const walk = (object: JsonObject): TreeNode => {
    const branches: Branch[] = []
    const node = { place: nodes.length, object, branches }
    // Has to come before the loop: the place was taken from the list's length, so a child pushed
    // first would shift the numbers.
    nodes.push(node)
    for (const side of SIDES) {
      const child = findJsonMember(object, side)?.value
      if (child?.kind === 'object') branches.push({ side, node: walk(child) })
    }
    return node
  }
  return { holder, root: walk(root), nodes }
}

const textMemberOf = (object: JsonObject) => (findJsonMember(object, 'question') ? 'question' : 'action')

const nodeTextIn = (source: string, { object }: TreeNode) => shownMember(source, object, textMemberOf(object))

/**
 * A priority outside the list shows as none. #noteChanges compares with this same reading, so such
 * a value stays in the text until another choice is picked.
 */
function priorityIn(source: string, object: JsonObject): string {
  const priority = shownMember(source, object, 'priority')
  return PRIORITIES.some(({ value }) => value === priority) ? priority : 'none'
}

function modelOf(source: string, { holder, nodes }: ReadTree): ControlModel {
  return {
    title: shownMember(source, holder, 'title'),
    description: shownMember(source, holder, 'description'),
    hasDescription: findJsonMember(holder, 'description') !== undefined,
    nodes: nodes.map((node) => ({
      source: node.place,
      text: nodeTextIn(source, node),
      ...Object.fromEntries(NOTES.map(([key, member]) => [key, shownMember(source, node.object, member)])),
      priority: priorityIn(source, node.object),
      branches: node.branches.map((branch, index) => ({
        source: index,
        side: branch.side,
        text: nodeTextIn(source, branch.node),
      })),
    })),
  }
}

function fieldsOf({ hasDescription }: ControlModel): ControlField[] {
  return [
    { kind: 'text', key: 'title', label: 'Title', inline: true },
    ...(hasDescription ? [{ kind: 'text', key: 'description', label: 'About' } as const] : []),
    {
      kind: 'rows',
      key: 'nodes',
      label: 'Nodes',
      fixed: true,
      columns: [
        { kind: 'text', key: 'text', label: 'Question / action' },
        { kind: 'text', key: 'note', label: 'Note' },
        { kind: 'text', key: 'category', label: 'Category' },
        { kind: 'text', key: 'time', label: 'Time' },
        { kind: 'choice', key: 'priority', label: 'Priority', options: PRIORITIES },
      ],
      children: {
        key: 'branches',
        label: 'Branches',
        addLabel: 'Add branch',
        maxRows: 2,
        columns: [
          { kind: 'choice', key: 'side', label: 'Answer', options: ANSWERS },
          { kind: 'text', key: 'text', label: 'Leads to' },
        ],
        newRow: (branches) => ({ side: branches.some(({ side }) => side === 'yes') ? 'no' : 'yes', text: 'New step' }),
      },
    },
  ]
}

interface PlacedBranch {
  readonly side: Side
  readonly row: ControlRow
  /** The branch that it was; nothing for a new one. */
  readonly kept?: Branch
}

const otherSide = (side: Side): Side => (side === 'yes' ? 'no' : 'yes')

/** Gives each branch a side of its own. */
function placeBranches(current: readonly Branch[], rows: readonly ControlRow[]): PlacedBranch[] {
  // Rows past the second are dropped. A source that matches no current branch leaves `kept` empty,
  // and the row counts as new.
  const placed = rows.slice(0, SIDES.length).map((row, index): PlacedBranch => {
    const source = sourceOf(row)
    const side = SIDES.find((one) => one === row.side) ?? SIDES[index] ?? 'yes'
    return { side, row, kept: source === undefined ? undefined : current[source] }
  })
  const [first, second] = placed
  if (!first || !second) return placed
  // Two kept rows in reverse order mean a reorder, and position then decides the answers. With yes
  // to A and no to B, the rows B, A make B the yes and A the no, whatever sides the rows still
  // carry.
  const isSwapped = first.kept && second.kept && current.indexOf(first.kept) > current.indexOf(second.kept)
  if (!isSwapped && first.side !== second.side) return placed
  // The branch whose answer was just changed keeps it, and the other one gives way.
  const isMoved = ({ kept, side }: PlacedBranch) => kept !== undefined && kept.side !== side
  // With yes to A and no to B, setting A to no gives two rows with no: A has moved and keeps it,
  // so B gets yes. If the rows don't differ in having moved, as with a new branch beside an
  // untouched one, the first becomes yes.
  const firstSide =
    isSwapped || isMoved(first) === isMoved(second) ? 'yes' : isMoved(first) ? first.side : otherSide(second.side)
  return [
    { ...first, side: firstSide },
    { ...second, side: otherSide(firstSide) },
  ]
}

/** Writes a tree anew from its leaves up, so that a changed node and a branch that moves with it both arrive. */
class TreeWriter {
  readonly #source: string
  readonly #rows: ReadonlyMap<number | undefined, ControlRow>

  constructor(source: string, rows: readonly ControlRow[]) {
    this.#source = source
    this.#rows = new Map(rows.map((row) => [sourceOf(row), row]))
  }

  /** The node's text. Its parent shows what it says too, and may have changed that. */
  nodeText(node: TreeNode, textInParent?: string): string {
    const { object } = node
    const row = this.#rows.get(node.place)
    const changes: JsonChange[] = []
    // The parent's branch row comes first, so its text wins when both rows changed. Blank or
    // unchanged texts are passed over: if the node shows Call, the parent's row says Call and its
    // own row says Email, it becomes Email.
    const text = [textInParent, row && textAt(row, 'text')].find((one) => one?.trim() && one !== this.#shownText(node))
    if (text !== undefined) changes.push({ key: textMemberOf(object), value: text })
    if (row) changes.push(...this.#noteChanges(row, object))
    // rowsAt gives an empty list for a missing entry too, so the array check tells them apart: an
    // empty list removes the branches, a missing one keeps them.
    const rows = row && Array.isArray(row.branches) ? rowsAt(row, 'branches') : undefined
    const branches = rows
      ? placeBranches(node.branches, rows)
      : node.branches.map((kept): PlacedBranch => ({ side: kept.side, row: {}, kept }))
    // Either the lone key is renamed or the sides are written one by one. Doing both would edit
    // the same member twice.
    const renamed = this.#renamed(node, branches)
    if (!renamed) changes.push(...this.#branchChanges(node, branches))
    return applySplicesWithin(this.#source, object, [
      ...editJsonMembers(this.#source, object, changes),
      ...(renamed ?? []),
    ])
  }

  #shownText(node: TreeNode): string {
    return nodeTextIn(this.#source, node)
  }

  #noteChanges(row: ControlRow, object: JsonObject): JsonChange[] {
    const changes: JsonChange[] = []
    for (const [key, member] of NOTES) {
      const note = textAt(row, key)
      if (note === shownMember(this.#source, object, member)) continue
      // A blank note becomes undefined, which takes the member out of the object.
      changes.push({ key: member, value: filled(note) })
    }
    const priority = textAt(row, 'priority')
    if (priority !== priorityIn(this.#source, object)) {
      changes.push({ key: 'priority', value: priority === 'none' ? undefined : priority })
    }
    return changes
  }

  /**
   * The recursion goes down here: a kept branch gives its node's whole text, and the text in the
   * parent's row is passed along.
   */
  #branchText({ object }: TreeNode, { row, kept }: PlacedBranch): string {
    if (kept) return this.nodeText(kept.node, textAt(row, 'text'))
    const text = JSON.stringify(textAt(row, 'text').trim() || 'New step')
    return `{"action"${keySeparatorOf(this.#source, object)}${text}}`
  }

  /** The only branch stays where it is when its answer changes: its key alone is written anew. */
  #renamed(node: TreeNode, [branch, ...others]: readonly PlacedBranch[]): Splice[] | undefined {
    const { object, branches } = node
    if (!branch?.kept || others.length > 0 || branches.length !== 1 || branch.kept.side === branch.side)
      return undefined
    const member = findJsonMember(object, branch.kept.side)
    // The other key may exist without being a branch, as in a no that holds null. Renaming yes
    // would then leave two no keys, so #branchChanges writes the branch under no and drops yes
    // instead.
    if (!member || findJsonMember(object, branch.side)) return undefined
    return [
      { start: member.start, end: member.keyEnd, text: JSON.stringify(branch.side) },
      { start: member.value.start, end: member.value.end, text: this.#branchText(node, branch) },
    ]
  }

  /**
   * A side without a placed branch is removed only if it held one when read. A no that holds a
   * plain string was never shown as a branch, so it stays unless a branch takes that side.
   */
  #branchChanges(node: TreeNode, branches: readonly PlacedBranch[]): JsonChange[] {
    return SIDES.flatMap((side): JsonChange[] => {
      const branch = branches.find((one) => one.side === side)
      if (branch) return [{ key: side, raw: this.#branchText(node, branch) }]
      return node.branches.some((one) => one.side === side) ? [{ key: side }] : []
    })
  }
}

function write(model: ControlModel, source: string, tree: ReadTree): string {
  const { holder, root } = tree
  const before = modelOf(source, tree)
  const changes: JsonChange[] = [{ key: 'root', raw: new TreeWriter(source, rowsAt(model, 'nodes')).nodeText(root) }]
  const title = textAt(model, 'title')
  // A blank title is ignored and the old one stays, whereas a blank description takes its member
  // out.
  if (title.trim() !== '' && title !== before.title) changes.push({ key: 'title', value: title })
  const description = textAt(model, 'description')
  if (before.hasDescription && description !== before.description) {
    changes.push({ key: 'description', value: filled(description) })
  }
  return applySplices(source, editJsonMembers(source, holder, changes))
}

export const decisionTreeControl = controlThatReads({
  type: 'decision_tree',
  read: readTree,
  modelOf,
  fields: fieldsOf,
  write,
})
