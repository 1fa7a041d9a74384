/*
 * Decides which entries a press on a box, frame, line or empty canvas offers. `graphMenuSections`
 * has the entries built for the kind of target, then joins them with the sections that the host
 * adds. The builders write each optional entry as a condition followed by the entry, and `isEntry`
 * drops what came to nothing. What an entry does goes through the host's verbs or through `live`,
 * the canvas's shared state, which also supplies the tools and the selection.
 */
import { formatTapShortcut } from '@quendal/design-system/input-mode'
import {
  CopyGlyph,
  CornerDownLeftGlyph,
  CornerDownRightGlyph,
  ExternalLinkGlyph,
  Link2Glyph,
  Maximize2Glyph,
  NetworkGlyph,
  PencilGlyph,
  SquareCheckGlyph,
  SquareGlyph,
  StickyNoteGlyph,
  Trash2Glyph,
} from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { isScriptAddress } from '@quendal/kit/outbound'
import { webAddressOf } from '@quendal/records/entity-refs'
import type { Edge, Node } from '@xyflow/react'
import type { CanvasLive } from '../canvas/live'
import { requestInfoEdit } from '../information/edit-request'
import { lineUpSubmenu } from './line-up'
import type { GraphDetails, GraphVerbs, MenuEntry, MenuSection, MenuTarget } from './menu'
import { isNote, nameOf } from './names'
import { toolbarMenuEntries } from './toolbar-entries'

const ICON = { size: 16 }

interface Menu {
  readonly live: CanvasLive
  readonly details: GraphDetails
  /**
   * Empty on a read-only canvas, whatever `details.verbs` holds. The builders test for the single
   * verb, so entries that edit through the host vanish without a check of their own.
   */
  readonly verbs: GraphVerbs
  readonly readOnly: boolean
}

/** All that can be done with what was pressed. */
export function graphMenuSections(
  target: MenuTarget,
  live: CanvasLive,
  details: GraphDetails = {},
  readOnly = false,
): readonly MenuSection[] {
  const own = ownEntries(target, { live, details, readOnly, verbs: readOnly ? {} : (details.verbs ?? {}) })
  const hosts = details.contextItems?.(target) ?? []
  if (target.kind === 'canvas') {
    // With no entries of the canvas's own, a section for them would be a bare title.
    if (own.length === 0) return hosts
    return [{ id: 'graph:canvas', label: 'Canvas', primary: true, items: own }, ...hosts]
  }
  // The first host section takes in the canvas's own entries and keeps its id and label; the
  // others follow unchanged.
  const [first, ...others] = hosts
  if (!first) return own.length === 0 ? [] : [{ id: `graph:${target.kind}`, primary: true, items: own }]
  // The line stands between two groups, so it needs entries on both sides.
  const between: MenuEntry[] =
    own.length > 0 && first.items.length > 0 ? [{ kind: 'separator', id: 'graph:own:sep' }] : []
  const items = [...own, ...between, ...first.items]
  // A first section left with no entries is dropped. A host that set `primary` itself, even to
  // false, keeps its choice.
  return [...(items.length === 0 ? [] : [{ ...first, primary: first.primary ?? true, items }]), ...others]
}

function ownEntries(target: MenuTarget, menu: Menu): readonly MenuEntry[] {
  switch (target.kind) {
    case 'node':
      return nodeEntries(target.node, menu)
    case 'frame':
      return frameEntries(target.node, menu)
    case 'edge':
      return edgeEntries(target.edge, menu)
    case 'canvas':
      // Without a known pointer position, a new note or frame goes to the origin of the canvas.
      return canvasEntries(target.at ?? { x: 0, y: 0 }, menu)
  }
}

/**
 * What `condition && entry` can leave behind. The empty string comes from an empty name, which is
 * falsy and so drops its entry too.
 */
type MaybeEntry = MenuEntry | false | undefined | ''

const isEntry = (entry: MaybeEntry): entry is MenuEntry => Boolean(entry)

/** An address of the platform, or one that a page may lead to. */
function addressOf(node: Node, details: GraphDetails): string | undefined {
  const address = details.addressOf?.(node)
  // An address that would run a script gives undefined, so neither the link nor "Copy link" is
  // offered for it.
  return address && !isScriptAddress(address) ? webAddressOf(address) : undefined
}

/**
 * The pressed box counts even when it isn't selected, and hidden boxes don't: with b and c
 * selected, a press on a gives all three. Without a pressed box, the selection alone remains.
 */
const selectedWith = ({ flow }: CanvasLive, pressed?: Node): readonly Node[] =>
  flow?.getNodes().filter(({ id, selected, hidden }) => !hidden && (selected || id === pressed?.id)) ?? []

function nodeEntries(node: Node, { live, details, verbs }: Menu): readonly MenuEntry[] {
  // Held in a constant, so that the check below still narrows its type inside `onSelect`.
  const { openDetails } = details
  const name = nameOf(node, details)
  const address = addressOf(node, details)
  const edits = editEntries(node, verbs)
  const entries: MaybeEntry[] = [
    openDetails && {
      kind: 'item',
      id: 'open',
      label: 'Open',
      hint: 'Enter',
      icon: <Maximize2Glyph {...ICON} />,
      onSelect: () => openDetails(node),
    },
    address && {
      kind: 'link',
      id: 'open-new-tab',
      label: 'Open in new tab',
      icon: <ExternalLinkGlyph {...ICON} />,
      href: address,
      target: '_blank',
    },
    (openDetails || address) && { kind: 'separator', id: 'sep:open' },
    name && {
      kind: 'item',
      id: 'copy-name',
      label: 'Copy name',
      icon: <CopyGlyph {...ICON} />,
      onSelect: () => void copyWithNotice(name),
    },
    address && {
      kind: 'item',
      id: 'copy-link',
      label: 'Copy link',
      icon: <Link2Glyph {...ICON} />,
      // The address may be relative, such as `/tasks/1`, which is useless once pasted elsewhere.
      // Resolving it against the page's base makes it absolute.
      onSelect: () => void copyWithNotice(new URL(address, document.baseURI).href),
    },
    {
      kind: 'item',
      id: 'focus',
      label: 'Focus',
      icon: <Maximize2Glyph {...ICON} />,
      // `live` is read when the entry is chosen, not when the menu is built, so the `show` held at
      // that moment runs. Without one, nothing happens.
      onSelect: () => live.show?.(node.id),
    },
    {
      kind: 'item',
      id: 'select-connected',
      label: 'Select connected',
      icon: <NetworkGlyph {...ICON} />,
      onSelect: () => selectConnected(node, live),
    },
    lineUpSubmenu(selectedWith(live, node), verbs.lineUp),
    edits.length > 0 && { kind: 'separator', id: 'sep:edit' },
    ...edits,
  ]
  return entries.filter(isEntry)
}

function editEntries(node: Node, { renameNode, duplicateNode, removeNode }: GraphVerbs): readonly MenuEntry[] {
  const entries: MaybeEntry[] = [
    renameNode && {
      kind: 'item',
      id: 'rename',
      label: 'Rename',
      icon: <PencilGlyph {...ICON} />,
      onSelect: () => renameNode(node),
    },
    duplicateNode && {
      kind: 'item',
      id: 'duplicate',
      label: 'Duplicate',
      icon: <CopyGlyph {...ICON} />,
      onSelect: () => duplicateNode(node),
    },
    removeNode && removeEntry(() => removeNode(node)),
  ]
  return entries.filter(isEntry)
}

const removeEntry = (onSelect: () => void): MenuEntry => ({
  kind: 'item',
  id: 'remove',
  label: 'Remove',
  icon: <Trash2Glyph {...ICON} />,
  destructive: true,
  onSelect,
})

function selectConnected({ id }: Node, { flow, select }: CanvasLive): void {
  // Direction doesn't matter: a line counts when either end is the pressed box.
  const lines =
    flow?.getEdges().filter(({ source, target, hidden }) => !hidden && (source === id || target === id)) ?? []
  // The set starts with the pressed box, so a box without lines still selects itself, and a
  // neighbour reached by two lines is listed once.
  const ends = new Set([id, ...lines.flatMap(({ source, target }) => [source, target])])
  select?.(
    [...ends],
    lines.map((line) => line.id),
  )
}

/**
 * The data of a node is untyped, so a callback found there is checked before it is used.
 */
const callable = (value: unknown): (() => void) | undefined =>
  typeof value === 'function' ? (value as () => void) : undefined

function frameEntries(node: Node, { live, verbs, readOnly }: Menu): readonly MenuEntry[] {
  const { renameNode, removeNode } = verbs
  // Applies to the callbacks that the frame carries in its own data. The host's verbs were already
  // withheld if the canvas is read-only.
  const isEditable = !readOnly && node.data.readOnly !== true
  const { element } = live
  // Holds the canvas element itself when all the conditions are met, not just true, since
  // `requestInfoEdit` needs it below. `onChange` is tested but not called here; its presence shows
  // that the text can be changed.
  const editsInPlace = isEditable && node.type === 'info' && callable(node.data.onChange) && element
  const onRemove = isEditable ? callable(node.data.onRemove) : undefined
  // The host's verb comes first, and editing in place is the fallback. With neither, `rename` is
  // falsy and the entry is left out.
  const rename = renameNode
    ? () => renameNode(node)
    : editsInPlace && (() => void requestInfoEdit(editsInPlace, node.id))
  const remove = removeNode ? () => removeNode(node) : onRemove
  const entries: MaybeEntry[] = [
    rename && {
      kind: 'item',
      id: 'rename',
      label: isNote(node) ? 'Edit' : 'Rename',
      icon: <PencilGlyph {...ICON} />,
      onSelect: rename,
    },
    {
      kind: 'item',
      id: 'bring-into-view',
      label: 'Bring into view',
      icon: <Maximize2Glyph {...ICON} />,
      onSelect: () => live.show?.(node.id),
    },
    remove && removeEntry(remove),
  ]
  return entries.filter(isEntry)
}

function edgeEntries(edge: Edge, { live, details, verbs }: Menu): readonly MenuEntry[] {
  // Undefined for a missing box and empty for a nameless one; the labels below then fall back to
  // "source" or "target".
  const nameAt = (id: string) => {
    const node = live.flow?.getNode(id)
    return node && nameOf(node, details)
  }
  const { removeEdge } = verbs
  const entries: MaybeEntry[] = [
    {
      kind: 'item',
      id: 'go-source',
      label: `Go to ${nameAt(edge.source) || 'source'}`,
      icon: <CornerDownLeftGlyph {...ICON} />,
      onSelect: () => live.show?.(edge.source),
    },
    edge.source !== edge.target && {
      kind: 'item',
      id: 'go-target',
      label: `Go to ${nameAt(edge.target) || 'target'}`,
      icon: <CornerDownRightGlyph {...ICON} />,
      onSelect: () => live.show?.(edge.target),
    },
    removeEdge && removeEntry(() => removeEdge(edge)),
  ]
  return entries.filter(isEntry)
}

function canvasEntries(at: { readonly x: number; readonly y: number }, { live, verbs }: Menu): readonly MenuEntry[] {
  const tools = toolbarMenuEntries(live.groups)
  // Tools win over built-in entries with the same label, whatever the case: a tool "Add note"
  // removes the built-in one below. A separator has no label and adds an empty string, which
  // matches none of them.
  const labels = new Set(tools.map((entry) => ('label' in entry ? entry.label.toLowerCase() : '')))
  const { addNote, addFrame } = verbs
  // The label can change with the state of the view, so the check for a matching tool below uses
  // the current one and not a fixed text.
  const { fitLabel = 'Fit to screen' } = live
  const entries: MaybeEntry[] = [
    addNote !== undefined &&
      !labels.has('add note') && {
        kind: 'item',
        id: 'add-note',
        label: 'Add note',
        icon: <StickyNoteGlyph {...ICON} />,
        onSelect: () => addNote(at),
      },
    addFrame !== undefined &&
      !labels.has('add frame') && {
        kind: 'item',
        id: 'add-frame',
        label: 'Add frame',
        icon: <SquareGlyph {...ICON} />,
        onSelect: () => addFrame(at),
      },
    ...tools,
    lineUpSubmenu(selectedWith(live), verbs.lineUp),
    live.fit !== undefined &&
      !labels.has(fitLabel.toLowerCase()) && {
        kind: 'item',
        id: 'fit',
        label: fitLabel,
        icon: <Maximize2Glyph {...ICON} />,
        onSelect: () => live.fit?.(),
      },
    {
      kind: 'item',
      id: 'select-all',
      label: 'Select all',
      icon: <SquareCheckGlyph {...ICON} />,
      hint: formatTapShortcut('mod+a'),
      onSelect: () => selectAll(live),
    },
  ]
  return entries.filter(isEntry)
}

/** Every box that can be selected, and no line. */
export function selectAll({ flow, select }: CanvasLive): void {
  // An unset `selectable` counts as selectable; just an explicit false keeps a box out.
  const nodes = flow?.getNodes().filter(({ selectable, hidden }) => selectable !== false && !hidden) ?? []
  select?.(
    nodes.map(({ id }) => id),
    [],
  )
}
