/*
 * Draws a JSON value as a tree under a bar that sets the open levels, wrapping and search. Level,
 * choices made by hand, pages shown and search results all go into `treeRows`, and `TreeList` asks
 * `drawRow` for what each row looks like. Clicks and keys come back through `open`, `press` and
 * `select`: the first two write into the kept choices, from which the rows are made anew, while
 * `select` tells the host. Nodes are compared by their token, since node objects are made afresh.
 */
import { cn } from '@quendal/design-system/cn'
import { Field } from '@quendal/design-system/fields'
import { CopyGlyph, Link2Glyph, SearchGlyph, WrapTextGlyph } from '@quendal/icons/glyphs'
import { useCallback, useMemo, useState } from 'react'
import { bodyStyle, JsonSubbar, SubbarButton, SubbarDivider } from '../../viewer/bars'
import { JSON_TOKEN_COLORS } from '../../viewer/colours'
import type { JsonViewContext } from '../../viewer/context'
import { READ_AT_ONCE_CHARS } from '../../viewer/document'
import { JSON_MONO_CLASS } from '../../viewer/mono'
import { pluralCount } from '../../viewer/plural-count'
import { JsonViewModes } from '../../viewer/view-modes'
import { RowCopyButton } from '../copy-button'
import { cutText, cutWords, LONGEST_ROW, LONGEST_WRAPPED } from '../cut-text'
import { useSliced } from '../use-sliced'
import { findInJsonTree, TREE_FIND_MIN_CHARS } from './find'
import { JsonNode, nodeAtKeys } from './node'
import { copyOfNode, pathTip, spokenNode } from './node-texts'
import { TreeIndent, TreeMoreButton, TreeToggle } from './row-parts'
import { ChoicesByNode, type TreeRow, treeRows } from './rows'
import { TreeList } from './tree-list'

/**
 * A level counts the containers opened from the root down: 1 shows the root's members closed, 2
 * shows their members too. Infinity is above every depth, so it needs no case of its own.
 */
const LEVELS = [
  { level: 1, label: '1', title: 'Open 1 level' },
  { level: 2, label: '2', title: 'Open 2 levels' },
  { level: 3, label: '3', title: 'Open 3 levels' },
  { level: Number.POSITIVE_INFINITY, label: 'All', title: 'Open every level' },
]

/**
 * A container first shows 100 children and each press on its last row adds 500, so the count goes
 * 100, 600, 1,100.
 */
const TREE_CHILD_PAGE = 100
const NEXT_CHILD_PAGE = 500

/** The value as a tree, which opens level by level and can be searched. */
export function JsonTreePane({ ctx }: { ctx: JsonViewContext }) {
  const { document, selectPath, selectedPath } = ctx
  const { json } = document
  const [level, setLevel] = useState(2)
  // Each change is written into the same choices. A new object around them makes React draw the tree.
  const [opened, setOpened] = useState(() => ({ choices: new ChoicesByNode<boolean>() }))
  const [shown, setShown] = useState(() => ({ choices: new ChoicesByNode<number>() }))
  const [wraps, setWraps] = useState(false)
  const [find, setFind] = useState('')

  // Spaces around the words don't count, and spaces alone start no search.
  const sought = find.trim()
  // `useSliced` begins again whenever it gets another function. Without `useCallback` each draw
  // would start the search anew, and on a long text each result would cause the next draw without
  // end.
  const search = useCallback(() => findInJsonTree(json, sought), [json, sought])
  const found = useSliced(
    sought.length >= TREE_FIND_MIN_CHARS ? search : undefined,
    json.text.length > READ_AT_ONCE_CHARS,
  )
  // On a long text the last result stands until the next is ready, and it may belong to an earlier
  // text. Its finds would point into the wrong tokens, so they are dropped until the search of
  // this text ends.
  const finds = found?.json === json ? found : undefined
  // `opened` and `shown` are listed as the objects around the choices. The choices themselves stay
  // the same object when written to, so they would not make this run again.
  const rows = useMemo(
    () =>
      treeRows(json, {
        level,
        opened: opened.choices,
        shown: shown.choices,
        childPage: TREE_CHILD_PAGE,
        finds,
        hasEnds: true,
      }),
    [json, level, opened, shown, finds],
  )
  // The host gives a path of keys, while rows are compared by token, so the path is followed once
  // here and not for each row. A path that leads nowhere selects nothing.
  const selected = useMemo(
    () => (selectedPath && json.count > 0 ? nodeAtKeys(new JsonNode(json, 0), selectedPath)?.token : undefined),
    [json, selectedPath],
  )

  // Choices made by hand outrank the level, so they are thrown away here; otherwise a node closed
  // earlier would stay closed under "All". How many children are shown is kept.
  function chooseLevel(next: number): void {
    setLevel(next)
    setOpened({ choices: new ChoicesByNode() })
  }
  function open(node: JsonNode, isOpen: boolean): void {
    opened.choices.set(node, isOpen)
    setOpened({ ...opened })
  }
  // A press on a row means one of three things: more children, a selection if the host listens for
  // one, or else opening and closing. With a host that listens, a container is opened by its
  // toggle or by the tree's keys. The row of a closing bracket does nothing.
  function press(row: TreeRow): void {
    if (row.type === 'more') {
      shown.choices.set(row.node, row.shown + NEXT_CHILD_PAGE)
      setShown({ ...shown })
    } else if (row.type === 'value') {
      // During a search the finds decide which rows are there, so a press changes no choice.
      if (selectPath) select(row.node)
      else if (row.node.isContainer && !finds) open(row.node, !row.isOpen)
    }
  }
  // List positions are handed over as strings, so the first item of `lines` is `['lines', '0']`.
  // The value is parsed only now, from the node's own part of the text.
  const select = (node: JsonNode) => selectPath?.(node.keys.map(String), JSON.parse(node.source))

  // Only the active row's buttons can be reached with Tab. Otherwise someone at the keyboard would
  // have to pass the buttons of every drawn row to leave the tree.
  function drawRow(row: TreeRow, isActive: boolean) {
    const { node } = row
    // The empty span is as wide as a toggle, so the bracket stands under the name of the container
    // it closes.
    if (row.type === 'end') {
      return (
        <TreeIndent depth={node.depth} className="text-muted-foreground">
          <span className="w-4 shrink-0" />
          {node.isList ? ']' : '}'}
        </TreeIndent>
      )
    }
    if (row.type === 'more') return <TreeMoreButton row={row} isActive={isActive} onPress={() => press(row)} />
    const isSelected = node.token === selected
    const face = <NodeFace node={node} isOpen={row.isOpen} wraps={wraps} />
    return (
      <TreeIndent
        depth={node.depth}
        className={cn(isSelected && 'bg-primary/10 ring-1 ring-primary/40 ring-inset')}
        data-json-tree-path={selectPath && node.path}
        data-selected={isSelected ? '' : undefined}
      >
        {node.isContainer ? (
          <TreeToggle isOpen={row.isOpen} onToggle={() => open(node, !row.isOpen)} />
        ) : (
          <span className="w-4 shrink-0" />
        )}
        {selectPath ? (
          <span className="relative flex min-w-0">
            {face}
            {/* It lies over the words and holds none: the row says what it shows, the button which place it selects. */}
            <button
              type="button"
              tabIndex={isActive ? 0 : -1}
              aria-label={`Select ${pathTip(node)}`}
              aria-pressed={isSelected}
              className="focus-ring absolute inset-0"
              onClick={() => select(node)}
            />
          </span>
        ) : node.isContainer ? (
          <button
            type="button"
            tabIndex={-1}
            className="flex min-w-0 text-start"
            onClick={() => open(node, !row.isOpen)}
          >
            {face}
          </button>
        ) : (
          face
        )}
        {/* Over the row's end: hidden buttons that kept room would leave a narrow row none for its value. */}
        <span className="sticky end-1 ms-auto flex h-[1.55em] w-0 shrink-0 items-center justify-end">
          <span className="pointer-events-none flex shrink-0 rounded bg-background opacity-0 focus-within:pointer-events-auto focus-within:opacity-100 group-hover/row:pointer-events-auto group-hover/row:opacity-100">
            <RowCopyButton
              label="Copy value"
              Icon={CopyGlyph}
              text={() => copyOfNode(node)}
              tabIndex={isActive ? 0 : -1}
            />
            <RowCopyButton
              label="Copy path"
              title={pathTip(node)}
              Icon={Link2Glyph}
              text={() => node.path}
              tabIndex={isActive ? 0 : -1}
            />
          </span>
        </span>
      </TreeIndent>
    )
  }

  // During a search the bar counts matches in place of the metrics, and `onOpen` is withheld so
  // that keys can't open or close what the finds decide. `isSelected` is passed only when the host
  // takes selections.
  return (
    <>
      <JsonSubbar end={finds ? pluralCount(finds.hits, 'match', 'matches') : ctx.metrics}>
        {LEVELS.map(({ level: target, label, title }) => (
          <SubbarButton key={label} title={title} active={level === target} onClick={() => chooseLevel(target)}>
            {label}
          </SubbarButton>
        ))}
        <SubbarDivider />
        <SubbarButton
          aria-label="Wrap long text"
          title="Wrap long text"
          active={wraps}
          onClick={() => setWraps(!wraps)}
        >
          <WrapTextGlyph />
        </SubbarButton>
        <SubbarDivider />
        <Field
          size="strip"
          icon={<SearchGlyph />}
          placeholder="Find key or value"
          aria-label="Find key or value"
          value={find}
          onChange={({ currentTarget }) => setFind(currentTarget.value)}
        />
        <JsonViewModes ctx={ctx} />
      </JsonSubbar>
      {rows.length === 0 ? (
        <p className={cn('px-3 py-2 text-muted-foreground', JSON_MONO_CLASS)}>No match</p>
      ) : (
        <TreeList
          label={ctx.label}
          rows={rows}
          drawRow={drawRow}
          nameOf={spokenNode}
          onOpen={finds ? undefined : open}
          onPress={press}
          isSelected={selectPath && ((node) => node.token === selected)}
          style={bodyStyle({ fill: ctx.fill, maxHeight: ctx.bodyHeight })}
          className={cn(JSON_MONO_CLASS, ctx.fill && 'min-h-0 flex-1')}
        />
      )}
    </>
  )
}

interface NodeFaceProps {
  node: JsonNode
  /**
   * Matters only for a container, as `wraps` does only for a plain value.
   */
  isOpen: boolean
  wraps: boolean
}

/** The name and the value, or what is to be known of a container. */
function NodeFace({ node, isOpen, wraps }: NodeFaceProps) {
  const { key, isContainer, isList, childCount } = node
  // The root has no key. The test is against undefined because the first item of a list has the
  // key 0, which is falsy and must still be drawn.
  const name = key !== undefined && (
    <span className="me-[1ch] shrink-0 whitespace-pre">
      <span
        className={cn(typeof key === 'number' && 'text-muted-foreground')}
        style={typeof key === 'string' ? { color: JSON_TOKEN_COLORS.key } : undefined}
      >
        {cutText(String(key), LONGEST_ROW)}
      </span>
      <span className="text-muted-foreground">:</span>
    </span>
  )
  if (isContainer) {
    // A closed object with two members reads `{…}` and "2 keys". An open one shows only `{`, since
    // its closing bracket has a row of its own.
    const [start, end, word] = isList ? ['[', ']', 'item'] : ['{', '}', 'key']
    return (
      <>
        {name}
        <span className="whitespace-nowrap">
          {isOpen ? start : `${start}…${end}`}
          <span className="ms-[1ch] text-footnote text-muted-foreground">{pluralCount(childCount, word)}</span>
        </span>
      </>
    )
  }
  const { source } = node
  // In JSON only a string begins with a quote; the rest are numbers, true, false and null. The row
  // shows the source itself, so `1.50` keeps its zero, while the tip shows a string's words.
  const isString = source[0] === '"'
  // A row that doesn't wrap shows one line at most, so its text has a limit of its own, apart from
  // that of a wrapped one.
  return (
    <>
      {name}
      <span
        title={isString ? cutWords(source) : undefined}
        className={cn('min-w-0', wraps ? 'whitespace-pre-wrap [overflow-wrap:anywhere]' : 'truncate')}
        style={{ color: JSON_TOKEN_COLORS[isString ? 'string' : 'literal'] }}
      >
        {cutText(source, wraps ? LONGEST_WRAPPED : LONGEST_ROW)}
      </span>
    </>
  )
}
