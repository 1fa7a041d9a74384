/*
 * Lets a person walk into a JSON value by choosing a key per level, with a toolbar above and the
 * text of the reached place below. Data runs one way: the document gives the place, the place
 * gives the hidden keys, and these give the preview text. A choice in a row changes the place,
 * from which the path, the rows and the preview follow. Toolbar, rows and dialogs share the state
 * that the body's hooks hold.
 */
import { Select } from '@quendal/design-system/control-select'
import { type ReactNode, useState } from 'react'
import { cutText } from '../panes/cut-text'
import { JsonSubbar } from '../viewer/bars'
import { JsonCodeView } from '../viewer/code-view'
import type { JsonDocument } from '../viewer/document'
import { copyFromJsonViewer, notifyJsonCopy } from '../viewer/host'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { JsonContextMenuSlot, KindDataGateSlot } from '../viewer/slots'
import { useGivenDocument, useLaidOutText } from '../viewer/use-document'
import { ExplorerDialogs, useExplorerDialogs } from './explorer-dialogs'
import { KeyChips, KeySelect } from './key-rows'
import { exportBookmarks, useSavedPaths } from './saved-paths'
import { ExplorerToolbar } from './toolbar'
import { keyAround, useHiddenKeys } from './use-hidden-keys'
import { type JsonPlace, useJsonPlace } from './use-json-place'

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
  // Any falsy value ends here, 0, false and an empty text included, even if a document was given.
  // The hooks sit in the body component, so this early return does not change their order.
  if (!pageData) return <p className="px-3 py-2 text-muted-foreground">No raw data available</p>
  return (
    <KindDataGateSlot component="RawJsonExplorer" data={pageData} showSource={showSource}>
      <RawJsonExplorerBody {...props} />
    </KindDataGateSlot>
  )
}

function RawJsonExplorerBody({ pageData, withSelect = true, onPathCopy, rowEnd, ...props }: RawJsonExplorerProps) {
  // A hook can't be called conditionally, so it gets undefined when the caller has a document, and
  // its result then goes unused.
  const ownDocument = useGivenDocument(undefined, props.document ? undefined : pageData)
  const place = useJsonPlace(props.document ?? ownDocument)
  const hiding = useHiddenKeys(place)
  // Only the preview and the menu content below it come from the masked document. Copying JSON
  // reads the place's own document, so hidden content is part of that copy.
  const preview = useLaidOutText(hiding.shown)
  const dialogs = useExplorerDialogs()
  const savedPaths = useSavedPaths()
  // The prop is just the starting value; a later change of it does not replace what was typed.
  const [ignorePrefix, setIgnorePrefix] = useState(props.ignorePrefix ?? '')
  const { path } = place
  return (
    <div className="flex h-full min-h-0 flex-1 flex-col">
      <JsonSubbar>
        <span title={cutText(path)} className={`min-w-24 flex-1 truncate ${JSON_MONO_CLASS}`}>
          {cutText(path)}
        </span>
        <ExplorerToolbar
          ignorePrefix={ignorePrefix}
          onIgnorePrefix={setIgnorePrefix}
          isAtTop={path === 'data'}
          hasSavedPaths={savedPaths.length > 0}
          open={dialogs.open}
          copyPath={async () => {
            // The caller hears of the path only after the copy has reported success.
            if (await copyFromJsonViewer(path)) onPathCopy?.(path)
          }}
          copyJson={() => void copyFromJsonViewer(place.document.prettyText)}
          exportSavedPaths={async () => {
            const isCopied = await copyFromJsonViewer(exportBookmarks(savedPaths))
            if (isCopied) notifyJsonCopy('Bookmarks copied to clipboard as JSON')
          }}
          reset={place.reset}
        />
        {rowEnd}
      </JsonSubbar>
      <KeyRows place={place} hiding={hiding} withSelect={withSelect} />
      <JsonContextMenuSlot
        sourceFeature="content-extractor"
        contentSource={{ type: 'raw' }}
        contextData={{ content: preview }}
      >
        <JsonCodeView text={preview} className="max-h-dvh min-h-0 flex-1" />
      </JsonContextMenuSlot>
      <ExplorerDialogs dialogs={dialogs} place={place} savedPaths={savedPaths} ignorePrefix={ignorePrefix} />
    </div>
  )
}

interface KeyRowsProps {
  place: JsonPlace
  hiding: ReturnType<typeof useHiddenKeys>
  withSelect: boolean
}

/** The keys of each level on the way to the place. */
function KeyRows({ place, hiding, withSelect }: KeyRowsProps) {
  const { box, isHidden, focusKey } = hiding
  // Changing withSelect swaps the component type, so React mounts the rows anew and a typed query
  // or a raised number of chips is lost.
  const KeyRow = withSelect ? KeySelect : KeyChips
  // A choice drops the levels below its row: with "user", "Item 0", "All", choosing "name" in the
  // first row leaves "name", followed by a new "All" row if that value has keys. Because a row is
  // keyed by its level, the rows above keep their state.
  const rows = place.rows.map(({ choose, ...row }, level) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a row is its level.
    <KeyRow key={level} {...row} isHidden={isHidden} onChoose={choose} />
  ))
  const listBy = place.listBy && (
    <ListBySelect labels={place.listBy.labels} value={place.listBy.value} onChange={place.listBy.choose} />
  )
  return (
    <JsonContextMenuSlot
      sourceFeature="content-extractor"
      resolveContextData={(target: EventTarget | null) => {
        // Sets the focused key from the element the menu opens on, so that hiding applies to that
        // key and not to one pressed earlier. An element outside any key gives null, thus no
        // content.
        focusKey({ target })
        const content = keyAround(target)
        return content === undefined ? null : { content }
      }}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only follows what is pressed inside. */}
      <div ref={box} onPointerDown={focusKey} onFocus={focusKey} onContextMenu={focusKey}>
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
  )
}

interface ListBySelectProps {
  labels: readonly string[]
  value: string | undefined
  onChange(key: string): void
}

/**
 * The empty text stands for "Index": choosing it makes the place drop the field, and the items
 * show their numbers again. An undefined value therefore selects that option. Fields are cut in
 * the label but handed on in full.
 */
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
