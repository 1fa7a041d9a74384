/*
 * Shows a JSON value as a tree whose containers open and close, with an optional header that
 * copies the whole text. The value becomes a document, and its JSON is turned into a list of rows
 * by the choices made so far, which the tree list draws. Opening or closing a node, by a click or
 * through the tree list, records a choice and makes the rows anew. A container shows a short
 * summary, and a scalar its source text.
 */
import { cn } from '@quendal/design-system/cn'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { TreeDisclosure, treeIndentStyle } from '@quendal/design-system/disclosure'
import { BracesGlyph, BracketsGlyph, CopyGlyph } from '@quendal/icons/glyphs'
import { useClipboard } from '@quendal/kit/clipboard'
import { useMemo, useState } from 'react'
import { JsonIconButton } from '../viewer/bars'
import { JSON_TOKEN_COLORS } from '../viewer/colours'
import { notifyJsonCopy } from '../viewer/host'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { KindDataGateSlot } from '../viewer/slots'
import { useGivenDocument } from '../viewer/use-document'
import { cutText, cutWords } from './cut-text'
import type { JsonNode } from './tree/node'
import { spokenNode } from './tree/node-texts'
import { ChoicesByNode, type TreeRow, treeRows } from './tree/rows'
import { TreeList } from './tree/tree-list'

interface JsonTreeViewerProps {
  data: unknown
  showSource?: boolean
  header?: boolean
}

/** Any JSON value as a tree, of which two levels are open at first. */
export const JsonTreeViewer = ({ data, showSource = false, header = true }: JsonTreeViewerProps) => (
  <KindDataGateSlot component="JsonTreeViewer" data={data} showSource={showSource}>
    <JsonTreeBody data={data} header={header} />
  </KindDataGateSlot>
)

const LEVELS_OPEN_AT_FIRST = 2

function JsonTreeBody({ data, header }: Pick<JsonTreeViewerProps, 'data' | 'header'>) {
  const document = useGivenDocument(undefined, data)
  const { json } = document
  // The choices are changed in place, so they sit in a wrapper whose identity can change. The
  // initializer function creates them only once.
  const [opened, setOpened] = useState(() => ({ choices: new ChoicesByNode<boolean>() }))
  // Depends on the wrapper and not on the choices themselves, which stay the same object through
  // each press.
  const rows = useMemo(() => treeRows(json, { level: LEVELS_OPEN_AT_FIRST, opened: opened.choices }), [json, opened])

  function open(node: JsonNode, isOpen: boolean): void {
    opened.choices.set(node, isOpen)
    // A new object around the same choices makes React draw the tree.
    setOpened({ ...opened })
  }
  const press = (row: TreeRow) => {
    // Only a row of type value carries isOpen, and a scalar has nothing to open, so a press on
    // other rows does nothing.
    if (row.type === 'value' && row.node.isContainer) open(row.node, !row.isOpen)
  }
  return (
    <div className="flex h-full min-h-0 flex-col">
      {header && (
        <div className="flex shrink-0 items-center justify-between border-border border-b px-3 py-1 text-callout">
          JSON Explorer
          <CopyJsonButton text={() => document.prettyText} />
        </div>
      )}
      <TreeList
        label="JSON Explorer"
        rows={rows}
        drawRow={(row) => <ViewerRow row={row} onPress={() => press(row)} />}
        nameOf={spoken}
        onOpen={open}
        onPress={press}
        // Where nothing around it has a height, it would draw all its rows.
        className={cn('max-h-dvh min-h-0 flex-1', JSON_MONO_CLASS)}
      />
    </div>
  )
}

const COPIED_MS = 2_000

function CopyJsonButton({ text }: { text(): string }) {
  const { copyText } = useClipboard({ notify: notifyJsonCopy })
  const { copied, copies, flash } = useCopyFlash(COPIED_MS)
  return (
    <JsonIconButton
      Icon={CopyGlyph}
      title={copied ? 'Copied' : 'Copy JSON'}
      {...(copied && { icon: <CopiedCheck copies={copies} className="text-success-ink" /> })}
      onClick={async () => {
        // The text is asked for on the press and not while drawing. The check mark flashes only if
        // copying succeeded.
        if (await copyText(text())) flash()
      }}
    />
  )
}

/**
 * The click is bound only for containers. Presses that come through the tree list end in the same
 * function, so both ways open a node alike.
 */
function ViewerRow({ row, onPress }: { row: TreeRow; onPress(): void }) {
  const { node } = row
  const { key, depth, isContainer, isList } = node
  const Glyph = isList ? BracketsGlyph : BracesGlyph
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the tree around takes the keys.
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same.
    <div
      style={treeIndentStyle(depth)}
      className={cn('flex min-h-7 items-start gap-1.5 py-1 pe-2', isContainer && 'cursor-pointer')}
      onClick={isContainer ? onPress : undefined}
    >
      <span className="flex h-[1lh] w-4 shrink-0 items-center text-muted-foreground">
        {isContainer && <Glyph className="size-4" />}
      </span>
      {/* Short of room its words wrap, and deep in the tree it scrolls sideways: nothing is cut. */}
      <span className="wrap-anywhere min-w-40">
        {key !== undefined && <span className="text-destructive-ink">{`"${cutText(String(key))}":`}</span>}{' '}
        {isContainer ? (
          <span className="text-muted-foreground">{summaryOf(node)}</span>
        ) : (
          <ScalarText source={node.source} />
        )}
      </span>
      <TreeDisclosure expandable={isContainer} expanded={row.type === 'value' && row.isOpen} className="h-[1lh]" />
    </div>
  )
}

/**
 * The first character is enough to tell a string, and what is none of null, true or false is a
 * number. Numbers are shown as written, so their digits aren't rounded. For a string, cutWords
 * reads the escapes and drops the quotes, which are therefore put back here.
 */
const ScalarText = ({ source }: { source: string }) =>
  source[0] === '"' ? (
    <span style={{ color: JSON_TOKEN_COLORS.string }}>{`"${cutWords(source)}"`}</span>
  ) : source === 'null' ? (
    <span className="text-muted-foreground">null</span>
  ) : (
    <span style={{ color: JSON_TOKEN_COLORS[source === 'true' || source === 'false' ? 'key' : 'literal'] }}>
      {cutText(source)}
    </span>
  )

/**
 * Names a container by its key and summary, such as users: Array(3), and one without a key by the
 * summary alone. Only undefined is filtered out, so a key of 0 stays.
 */
const spoken = (node: JsonNode) =>
  node.isContainer ? [node.key, summaryOf(node)].filter((words) => words !== undefined).join(': ') : spokenNode(node)

const KEYS_IN_SUMMARY = 3

/**
 * Stops at the fourth child, so an object of many keys needs no longer walk than a small one. Keys
 * id, name, tags and size give {id, name, tags, ...}; with only the first three the loop ends
 * before the dots, and an empty object gives {}.
 */
function summaryOf(node: JsonNode): string {
  if (node.isList) return `Array(${node.childCount})`
  const keys: string[] = []
  for (let token = node.childAfter(); token !== undefined; token = node.childAfter(token)) {
    if (keys.length === KEYS_IN_SUMMARY) {
      keys.push('...')
      break
    }
    keys.push(String(node.childAt(token, 0).key))
  }
  // Even three keys can be very long, so the whole is cut once more.
  return cutText(`{${keys.join(', ')}}`)
}
