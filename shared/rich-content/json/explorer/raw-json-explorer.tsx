import { Select } from '@quendal/design-system/control-select'
import { EyeOffGlyph } from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import { useBlockMenuRowsOnRef } from '@quendal/rich-content/blocks/menu/scope'
import { type ReactNode, useMemo, useRef, useState } from 'react'
import { cutText } from '../panes/cut-text'
import { JsonNode, nodeAtKeys } from '../panes/tree/node'
import { JsonSubbar } from '../viewer/bars'
import { JsonCodeView } from '../viewer/code-view'
import { JsonDocument } from '../viewer/document'
import { copyFromJsonViewer, type JsonPathBookmark, jsonViewerHost, notifyJsonCopy } from '../viewer/host'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { JsonContextMenuSlot, KindDataGateSlot } from '../viewer/slots'
import { useGivenDocument, useLaidOutText } from '../viewer/use-document'
import { hiddenEntry, maskHidden } from './hidden-parts'
import { deepestLabelledList, listLabelKeys, valueAboveRow } from './key-labels'
import { KeyChips, KeySelect } from './key-rows'
import { ALL, accessPathText, hasKeys, itemOfKey, keyOfSegment, valueAtPath } from './paths'
import {
  changeSavedPaths,
  exportBookmarks,
  makeJsonPathBookmark,
  replaceSavedPath,
  rereadSavedPaths,
  segmentsOfBookmark,
  useSavedPaths,
  valueAtBookmark,
} from './saved-paths'
import { type ExplorerDialog, ExplorerToolbar } from './toolbar'

const SavePathDialog = clientLazy(async () => (await import('./path-dialogs')).SavePathDialog)
const SavedPathsDialog = clientLazy(async () => (await import('./path-dialogs')).SavedPathsDialog)
const CopyPathObjectDialog = clientLazy(async () => (await import('./path-dialogs')).CopyPathObjectDialog)
const OwnBookmarkManager = clientLazy(async () => (await import('./bookmark-manager')).BookmarkManager)

export interface RawJsonExplorerProps {
  pageData?: unknown
  /** The text that the value was read from, where the caller has it. */
  document?: JsonDocument
  showSource?: boolean
  /** What "Ignore prefix" holds at first. */
  ignorePrefix?: string
  /** False shows all keys of a level beside each other. */
  withSelect?: boolean
  /** Told the access path that was copied. */
  onPathCopy?(path: string): void
  /** Stands at the end of the bar. */
  rowEnd?: ReactNode
}

/** Leads into a JSON value level by level, and names, copies and saves the way there. */
export function RawJsonExplorer(props: RawJsonExplorerProps) {
  const { pageData, showSource } = props
  if (!pageData) return <p className="px-3 py-2 text-muted-foreground">No raw data available</p>
  return (
    <KindDataGateSlot component="RawJsonExplorer" data={pageData} showSource={showSource}>
      <RawJsonExplorerBody {...props} />
    </KindDataGateSlot>
  )
}

const AT_TOP: readonly string[] = [ALL]

/** A level below the last one can be chosen from as soon as there is one. */
function withNextRow(root: unknown, keys: readonly string[]): readonly string[] {
  if (keys.length === 0) return AT_TOP
  const isOpen = keys.at(-1) !== ALL && hasKeys(valueAtPath(root, keys))
  return isOpen ? [...keys, ALL] : keys
}

interface Place {
  /** The key of each row. */
  readonly keys: readonly string[]
  /** What a saved path led to. It may lie inside a text, where no key leads. */
  readonly jumpedTo?: { readonly value: unknown }
}

function RawJsonExplorerBody({ pageData, withSelect = true, onPathCopy, rowEnd, ...props }: RawJsonExplorerProps) {
  const ownDocument = useGivenDocument(undefined, props.document ? undefined : pageData)
  const document = props.document ?? ownDocument
  const root = document.value
  const [{ keys, jumpedTo }, setPlace] = useState<Place>({ keys: AT_TOP })
  const [labelKeys, setLabelKeys] = useState<Readonly<Record<number, string>>>({})
  const [hidden, setHidden] = useState<readonly string[]>([])
  const [focused, setFocused] = useState<string>()
  const [ignorePrefix, setIgnorePrefix] = useState(props.ignorePrefix ?? '')
  const [openDialog, setOpenDialog] = useState<ExplorerDialog>()
  /** Those whose code was needed so far. */
  const [usedDialogs, setUsedDialogs] = useState<readonly ExplorerDialog[]>([])
  const [name, setName] = useState('')
  const [description, setDescription] = useState('')
  const savedPaths = useSavedPaths()

  // Another value is walked from its top.
  const [walked, setWalked] = useState(document)
  if (walked !== document) {
    setWalked(document)
    setPlace({ keys: AT_TOP })
    setLabelKeys({})
  }
  const [rowCount, setRowCount] = useState(keys.length)
  if (rowCount !== keys.length) {
    setRowCount(keys.length)
    setHidden([])
  }

  const goTo = (next: readonly string[], jump?: Place['jumpedTo']) =>
    setPlace({ keys: withNextRow(root, next), jumpedTo: jump })
  const choose = (row: number, key: string) => goTo([...keys.slice(0, row), key])

  const path = accessPathText(keys)
  const isAtTop = path === 'data'
  const place = useMemo(
    () => (jumpedTo ? JsonDocument.ofValue(jumpedTo.value) : placeInDocument(document, keys)),
    [document, keys, jumpedTo],
  )
  const shown = useMemo(
    () => (hidden.length > 0 ? new JsonDocument(maskHidden(place.json, hidden)) : place),
    [place, hidden],
  )
  const preview = useLaidOutText(shown)

  const rowsBox = useRef<HTMLDivElement>(null)
  const isFocusedHidden = focused !== undefined && hidden.includes(focused)
  useBlockMenuRowsOnRef(rowsBox, [
    focused !== undefined && {
      id: 'hide',
      icon: EyeOffGlyph,
      label: isFocusedHidden ? 'Show content' : 'Hide content',
      run: () => setHidden(isFocusedHidden ? hidden.filter((entry) => entry !== focused) : [...hidden, focused]),
    },
  ])
  const keyAround = (target: EventTarget | null) =>
    target instanceof Element ? target.closest<HTMLElement>('[data-json-key]')?.dataset.jsonKey : undefined
  function focusKey({ target }: { readonly target: EventTarget | null }): void {
    // The menus of the rows lie elsewhere in the page, and leave the focused entry as it is.
    if (target instanceof Node && !rowsBox.current?.contains(target)) return
    const key = keyAround(target)
    setFocused(key === undefined ? undefined : hiddenEntry(key))
  }

  function open(dialog: ExplorerDialog): void {
    rereadSavedPaths()
    setOpenDialog(dialog)
    setUsedDialogs([...usedDialogs, dialog])
  }
  const dialogProps = (dialog: ExplorerDialog) => ({
    open: openDialog === dialog,
    onOpenChange: (isOpen: boolean) => setOpenDialog(isOpen ? dialog : undefined),
  })

  function save(): void {
    // The second half of a double press may still reach the dialog while it closes.
    if (openDialog !== 'save') return
    changeSavedPaths((list) => [
      ...list,
      makeJsonPathBookmark(path, name || `Bookmark ${list.length + 1}`, description),
    ])
    setName('')
    setDescription('')
    setOpenDialog(undefined)
  }
  function jumpTo(bookmark: JsonPathBookmark): void {
    const value = valueAtBookmark(root, bookmark)
    const next = segmentsOfBookmark(bookmark).map(keyOfSegment)
    if (value !== undefined) goTo(next, valueAtPath(root, next) === value ? undefined : { value })
    setOpenDialog(undefined)
  }

  const labelKeyOf = (row: number): string | undefined => {
    const key = labelKeys[row]
    return key !== undefined && listLabelKeys(valueAboveRow(root, keys, row)).includes(key) ? key : undefined
  }
  const KeyRow = withSelect ? KeySelect : KeyChips
  const rows = keys.map((chosen, row) => (
    <KeyRow
      // biome-ignore lint/suspicious/noArrayIndexKey: a row is its level.
      key={row}
      value={valueAboveRow(root, keys, row)}
      chosen={chosen}
      labelKey={labelKeyOf(row)}
      isHidden={(key) => hidden.includes(hiddenEntry(key))}
      onChoose={(key) => choose(row, key)}
    />
  ))
  const labelled = deepestLabelledList(root, keys)
  const listBy = labelled && (
    <ListBySelect
      labels={labelled.labels}
      value={labelKeyOf(labelled.row)}
      onChange={(key) =>
        setLabelKeys(
          key === ''
            ? Object.fromEntries(Object.entries(labelKeys).filter(([row]) => row !== String(labelled.row)))
            : { ...labelKeys, [labelled.row]: key },
        )
      }
    />
  )

  const BookmarkManager = jsonViewerHost().BookmarkManager ?? OwnBookmarkManager
  return (
    <div className="flex h-full min-h-0 flex-1 flex-col">
      <JsonSubbar>
        <span title={cutText(path)} className={`min-w-24 flex-1 truncate ${JSON_MONO_CLASS}`}>
          {cutText(path)}
        </span>
        <ExplorerToolbar
          ignorePrefix={ignorePrefix}
          onIgnorePrefix={setIgnorePrefix}
          isAtTop={isAtTop}
          hasSavedPaths={savedPaths.length > 0}
          open={open}
          copyPath={async () => {
            if (await copyFromJsonViewer(path)) onPathCopy?.(path)
          }}
          copyJson={() => void copyFromJsonViewer(place.prettyText)}
          exportSavedPaths={async () => {
            const isCopied = await copyFromJsonViewer(exportBookmarks(savedPaths))
            if (isCopied) notifyJsonCopy('Bookmarks copied to clipboard as JSON')
          }}
          reset={() => setPlace({ keys: AT_TOP })}
        />
        {rowEnd}
      </JsonSubbar>
      <JsonContextMenuSlot
        sourceFeature="content-extractor"
        resolveContextData={(target: EventTarget | null) => {
          focusKey({ target })
          const content = keyAround(target)
          return content === undefined ? null : { content }
        }}
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it only follows what is pressed inside. */}
        <div ref={rowsBox} onPointerDown={focusKey} onFocus={focusKey} onContextMenu={focusKey}>
          {withSelect ? (
            <JsonSubbar className="min-h-8 gap-1 py-0.5">
              {rows}
              {listBy}
            </JsonSubbar>
          ) : (
            <JsonSubbar className="flex-col items-start gap-0.5 py-0.5">
              {listBy}
              {rows}
            </JsonSubbar>
          )}
        </div>
      </JsonContextMenuSlot>
      <JsonContextMenuSlot
        sourceFeature="content-extractor"
        contentSource={{ type: 'raw' }}
        contextData={{ content: preview }}
      >
        <JsonCodeView text={preview} className="max-h-dvh min-h-0 flex-1" />
      </JsonContextMenuSlot>
      {usedDialogs.includes('save') && (
        <SavePathDialog
          {...dialogProps('save')}
          currentPath={keys}
          bookmarkName={name}
          setBookmarkName={setName}
          bookmarkDescription={description}
          setBookmarkDescription={setDescription}
          onSave={save}
        />
      )}
      {usedDialogs.includes('saved') && (
        <SavedPathsDialog
          {...dialogProps('saved')}
          bookmarks={savedPaths}
          onJumpToBookmark={jumpTo}
          onDeleteBookmark={(position) => {
            const record = savedPaths[position]
            if (record) replaceSavedPath({ record, position })
          }}
        />
      )}
      {usedDialogs.includes('object') && (
        <CopyPathObjectDialog {...dialogProps('object')} currentPath={keys} ignorePrefix={ignorePrefix} />
      )}
      {openDialog === 'manage' && <BookmarkManager {...dialogProps('manage')} />}
    </div>
  )
}

/** The place's own text. It is taken from the whole one, and so keeps its digits and the order of members. */
function placeInDocument(document: JsonDocument, keys: readonly string[]): JsonDocument {
  const steps = keys.filter((key) => key !== ALL).map((key) => itemOfKey(key) ?? key)
  if (steps.length === 0) return document
  const node = nodeAtKeys(new JsonNode(document.json, 0), steps)
  return node ? new JsonDocument(node.source) : JsonDocument.ofValue(null)
}

interface ListBySelectProps {
  labels: readonly string[]
  value: string | undefined
  onChange(key: string): void
}

const ListBySelect = ({ labels, value = '', onChange }: ListBySelectProps) => (
  <span className="flex min-w-0 items-center gap-1">
    List by
    <Select
      aria-label="List by"
      className="max-w-40"
      value={value}
      options={[{ value: '', label: 'Index' }, ...labels.map((key) => ({ value: key, label: cutText(key) }))]}
      onValueChange={onChange}
    />
  </span>
)
