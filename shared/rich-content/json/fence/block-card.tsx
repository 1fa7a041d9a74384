/*
 * Draws a JSON block in the view that the reader picks and decides where an edit goes. The picked
 * view is state held here, but code takes its place while the text has no parsed document. Code
 * goes to the shared code block, which takes the switches and menu entries through its slots; the
 * other views get a frame and a header built here. A report from the schema view goes up into
 * state and comes back down as one more menu entry.
 */
import type { FoundKind } from '@quendal/content-ir/envelope-problems'
import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { cn } from '@quendal/design-system/cn'
import { useCopyFlash } from '@quendal/design-system/copy-flash'
import { IconButton } from '@quendal/design-system/icon-button'
import { CheckGlyph, CopyGlyph, EllipsisGlyph, FileBracesGlyph } from '@quendal/icons/glyphs'
import { useClipboard } from '@quendal/kit/clipboard'
import { clientLazy } from '@quendal/kit/lazy'
import type { AttachedCodeBlockProps, MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { CodeBlockWithContextAttach } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { AdvancedMenu, useAdvancedMenu } from '@quendal/rich-content/blocks/app-bindings/menus'
import { JsonTreeViewer, RawJsonExplorer } from '@quendal/rich-content/blocks/app-bindings/values'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { type ReactNode, useRef, useState } from 'react'
import { PaneFallback } from '../../blocks/pane-fallback'
import { writeJsonForm } from '../../source/json-text/format'
import type { SchemaDocument } from '../schema'
import type { JsonDocument } from '../viewer/document'
import type { TabularShape } from '../viewer/rows'
import { formOf, tellCopied, useJsonBlockMenu } from './block-menu'
import { JsonKindMarkerNotice } from './kind-marker-notice'
import { OwnBlock } from './own-block'
import type { ProviderCheckReport } from './provider-check'
import { type JsonCardView, JsonViewSwitch } from './view-switch'

/**
 * Loaded when first drawn, like the two views below, so a block that never needs them doesn't pay
 * for their code.
 */
const SourceFormSwitch = clientLazy(async () => (await import('./source-form-switch')).JsonSourceFormSwitch)
const SchemaView = clientLazy(async () => (await import('./schema-view')).JsonSchemaView, {
  loading: () => <PaneFallback label="Loading schema…" />,
})
const TableView = clientLazy(async () => (await import('../panes/json-table-view')).JsonTableView, {
  loading: () => <PaneFallback label="Loading table…" />,
})

interface JsonBlockFrozenCardProps
  extends Pick<AttachedCodeBlockProps, 'meta' | 'allowEdit' | 'isStreamActive' | 'className' | 'onCodeChange'> {
  /** The block's text as it came, or as somebody changed it. */
  effectiveContent: string
  /** Of the text in force. Nothing while it is no JSON. */
  document: JsonDocument | undefined
  /**
   * Null when the JSON is no schema, which also takes the schema view off the switch.
   */
  schemaDoc: SchemaDocument | null
  tabular: TabularShape
  /**
   * An empty list shows no notice. In the code layout the notice also waits for a parsed document.
   */
  kindMarkers: readonly FoundKind[]
  /** The code is the source of a kind, and stays text. */
  cardShowsSource: boolean
  /**
   * A text that stands in for the one that came. Null while there is none.
   */
  formatOverride: string | null
  setFormatOverride(text: string | null): void
  applyFormat(text: string): void
  allowConvertToShape: boolean
  /**
   * Read by the framed layout only. 'flush' drops border and rounding, 'card' adds a margin, and
   * leaving it out gives the border without the margin.
   */
  framing?: 'card' | 'flush'
}

/**
 * Adds an s for every count but 1, so 0 gives "0 rows" and 1 gives "1 row".
 */
const plural = (count: number, word: string) => `${count} ${word}${count === 1 ? '' : 's'}`

/** Shows a JSON block as code, schema, tree, table or by its paths. */
export function JsonBlockFrozenCard(props: JsonBlockFrozenCardProps) {
  const { effectiveContent, document, schemaDoc, tabular, applyFormat } = props
  // Outlives a text that stops being JSON. Someone who breaks the text while editing falls back to
  // code, and returns to the chosen view once it parses again.
  const [chosen, setChosen] = useState<JsonCardView>('code')
  // Stays null until the schema view reports, so the entry for the schema as sent can't appear
  // before that view was opened.
  const [report, setReport] = useState<ProviderCheckReport | null>(null)
  const view = document ? chosen : 'code'
  const menuItems = useJsonBlockMenu({ ...props, portableSchema: report?.portable_schema })
  // The code layout uses neither the actions nor the selection mark from here, so they are asked
  // for only when the framed layout is drawn.
  const host = useBlockActions(view !== 'code')

  // Built once and handed to whichever layout is drawn. The form switch is left out of the tree,
  // table and path views, which show the value and not its spelling. For a long text formOf gives
  // nothing, and then no form counts as the current one.
  const toggle = (
    <span className="flex flex-wrap items-center gap-1">
      <JsonViewSwitch
        mode={view}
        onChange={setChosen}
        inspectAvailable={document !== undefined}
        tabularAvailable={tabular.isTabular}
        schemaAvailable={schemaDoc !== null}
      />
      {(view === 'code' || view === 'schema') && (
        <SourceFormSwitch
          current={formOf(document)}
          disabled={!document}
          onChoose={(form) => document && applyFormat(writeJsonForm(document.json, form))}
        />
      )}
    </span>
  )

  // With an owner listening, the override is dropped before the new text is passed on, since an
  // old override would otherwise still stand in front of it. With no owner, the override is the
  // only place that can keep the edit.
  function change(text: string): void {
    if (!props.onCodeChange) {
      props.setFormatOverride(text)
      return
    }
    if (props.formatOverride !== null) props.setFormatOverride(null)
    props.onCodeChange(text)
  }

  // Without a document the view is 'code' already. The first test is there for the compiler, which
  // then knows below that the document exists.
  if (!document || view === 'code') {
    return (
      <OwnBlock>
        {document && props.kindMarkers.length > 0 && <JsonKindMarkerNotice markers={props.kindMarkers} />}
        <CodeBlockWithContextAttach
          // Also while it is half typed and no JSON: the text that came would take its place.
          code={effectiveContent}
          language="json"
          meta={props.meta}
          className={props.className}
          showSource={props.cardShowsSource}
          isStreamActive={props.isStreamActive}
          allowEdit={props.allowEdit}
          onCodeChange={change}
          headerLeftSlot={toggle}
          extraMenuItems={menuItems}
        />
      </OwnBlock>
    )
  }

  const { rows, columns, isTabular } = tabular
  // Two rows with three columns read "2 rows × 3 cols". The other views give an empty caption,
  // which the header leaves out.
  const caption =
    view === 'table' && isTabular ? `${plural(rows.length, 'row')} × ${plural(columns.length, 'col')}` : ''
  // The chosen view can outlast the text it was chosen for, so schema and table check for their
  // data again before they draw.
  return (
    <OwnBlock>
      {props.kindMarkers.length > 0 && <JsonKindMarkerNotice markers={props.kindMarkers} />}
      <div
        className={cn(
          'overflow-hidden bg-background',
          props.framing !== 'flush' && 'rounded-group border border-border',
          props.framing === 'card' && 'my-3',
          host.selected && 'border-primary',
        )}
      >
        <JsonCardHeader
          toggle={toggle}
          menuItems={menuItems}
          caption={caption}
          content={effectiveContent}
          label={view === 'schema' ? 'SCHEMA' : 'JSON'}
          hostActions={host.actions}
        />
        {view === 'schema' && schemaDoc && (
          <ChatClamp maxHeight={520}>
            <SchemaView doc={schemaDoc} isStreamActive={props.isStreamActive} onProviderReport={setReport} />
          </ChatClamp>
        )}
        {view === 'tree' && (
          <ChatClamp>
            <JsonTreeViewer data={document.value} />
          </ChatClamp>
        )}
        {view === 'table' && isTabular && <TableView rows={rows} columns={columns} caption={caption} />}
        {view === 'explorer' && (
          <ChatClamp>
            <RawJsonExplorer pageData={document.value} />
          </ChatClamp>
        )}
      </div>
    </OwnBlock>
  )
}

interface JsonCardHeaderProps {
  toggle: ReactNode
  menuItems: readonly MenuItem[]
  caption: string
  /**
   * The text that gets copied, exactly as it stands in the block and not rewritten in a form.
   */
  content: string
  label?: string
  hostActions: ReactNode
}

/**
 * Used by the framed layout alone, since the code block has a header of its own. The button and
 * the first menu entry share one copy function, so both give the same notice and the same flash.
 */
function JsonCardHeader({ toggle, menuItems, caption, content, label = 'JSON', hostActions }: JsonCardHeaderProps) {
  const { copyText } = useClipboard({ notify: tellCopied })
  const { copied, flash } = useCopyFlash()
  const menu = useAdvancedMenu()
  // The menu is anchored to this span around the button, and reads it at the press, when it is
  // mounted.
  const menuPlace = useRef<HTMLSpanElement>(null)
  // The check mark shows only after the clipboard has taken the text. A failed copy leaves the
  // icon as it was.
  const copy = async () => {
    if (await copyText(content, 'Copied JSON to clipboard')) flash()
  }
  const copyItem: MenuItem = {
    key: 'copy-json',
    icon: CopyGlyph,
    label: 'Copy JSON',
    category: 'Copy',
    showToast: false,
    action: copy,
  }
  return (
    <div className="flex flex-wrap items-center gap-1.5 border-border border-b px-3 py-1">
      <FileBracesGlyph className="size-3.5 text-warning-ink" />
      <span className="font-mono text-footnote uppercase">{label}</span>
      {toggle}
      {caption !== '' && <span className="text-footnote text-muted-foreground tabular-nums">{caption}</span>}
      <span className="ms-auto flex items-center gap-0.5">
        <IconButton
          icon={copied ? CheckGlyph : CopyGlyph}
          tooltip={copied ? 'Copied!' : 'Copy JSON'}
          placement="cell-glyph"
          onClick={copy}
        />
        <span ref={menuPlace}>
          <IconButton
            icon={EllipsisGlyph}
            tooltip="More actions"
            placement="cell-glyph"
            onClick={() => menu.open(menuPlace.current)}
          />
        </span>
        <AdvancedMenu
          {...menu.menuProps}
          anchorElement={menu.anchorElement}
          items={[copyItem, ...menuItems]}
          title="JSON actions"
          position="bottom-right"
          width="260px"
          maxWidth="300px"
        />
        {hostActions}
      </span>
    </div>
  )
}
