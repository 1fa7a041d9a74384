/*
 * Turns the text of a JSON fence into one of several drawings. The text, or a reformatted form of
 * it, is read into a document, from which the schema, table shape and kind signals are taken.
 * These and what the host offers become facts, from which fenceRoute picks the branch to draw. A
 * value drawn as its kind is recorded in DrawnValuesContext, so that a fence inside that drawing
 * can recognise it. The component's hooks all run before the branches, since the route can change
 * while text arrives.
 */
import { type FoundKind, strayKindSlugs } from '@quendal/content-ir/envelope-problems'
import { ShapesGlyph } from '@quendal/icons/glyphs'
import { clientLazy } from '@quendal/kit/lazy'
import { ownValue } from '@quendal/kit/own-value'
import { sharedContext } from '@quendal/kit/shared-context'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { useOpenConvertToShapeWindow } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { JsonViewer } from '@quendal/rich-content/blocks/app-bindings/json-viewer'
import { KindValueFrontDoor, StructuredValueView } from '@quendal/rich-content/blocks/app-bindings/values'
import { BlockLoadingFrame } from '@quendal/rich-content/blocks/failures/block-loading-frame'
import { KindChatHeaderRow, useInKindChat } from '@quendal/rich-content/blocks/kind-chat'
import type { JsonViewerAction } from '@quendal/rich-content/blocks/plain-faces'
import {
  useExplicitKindSource,
  useIsStreaming,
  useUnifiedBlocks,
  useUnifiedBlocksOffInChat,
} from '@quendal/rich-content/contexts'
import { isKindJsonText, isKindPayloadText, valueHasLiveKind } from '@quendal/rich-content/kind-json/kind-signals'
import { use, useCallback, useMemo, useState } from 'react'
import { PaneFallback } from '../../blocks/pane-fallback'
import { useIsTextArriving } from '../../markdown/arriving-text'
import { parseFenceMeta } from '../../source/fence-meta'
import { jsonTextOf, parseWithLongNumbersAsTexts } from '../../source/json-text/format'
import { detectSchemaDocument, type SchemaDocument } from '../schema'
import { JsonDocument } from '../viewer/document'
import { KnownDocumentContext } from '../viewer/known-document'
import { BEGINNING_CHARS } from '../viewer/lines'
import { detectTabular, type TabularShape } from '../viewer/rows'
import { useJsonBlockMenu } from './block-menu'
import { fenceRoute } from './fence-route'
import { JsonKindMarkerNotice } from './kind-marker-notice'
import { OwnBlock } from './own-block'
import { useFenceDocument } from './use-fence-document'

const LazyJsonBlockFrozenCard = clientLazy(async () => (await import('./block-card')).JsonBlockFrozenCard, {
  loading: () => <PaneFallback label="Loading code…" />,
})

/** The compact texts of the values that are being drawn as their kinds further out. */
const DrawnValuesContext = sharedContext<readonly string[]>('@quendal/rich-content/drawn-json-values', [])

const MAX_HEIGHT = 420
const KIND_MIN_HEIGHT = 96

/** The entries of a JSON block's menu that the viewer doesn't have itself. */
const FENCE_VIEWER_MENU_KEYS = new Set([
  'save-to-table',
  'download-ndjson',
  'copy-inner-schema',
  'copy-without-descriptions',
  'copy-as-sent',
  'format-expanded',
  'format-condensed',
  'format-minified',
])

interface FenceContents {
  readonly document: JsonDocument | undefined
  readonly schemaDoc: SchemaDocument | null
  readonly tabular: TabularShape
  readonly hasLiveKind: boolean
  readonly markers: readonly FoundKind[]
}

/**
 * Stands for a text that is unread as well as for one that isn't valid JSON. Being one constant,
 * it keeps its identity between renders, and its missing document is what makes isJson false.
 */
const NO_CONTENTS: FenceContents = {
  document: undefined,
  schemaDoc: null,
  tabular: detectTabular(undefined),
  hasLiveKind: false,
  markers: [],
}

function contentsOf(document: JsonDocument): FenceContents {
  if (!document.isValid) return NO_CONTENTS
  const { value } = document
  return {
    document,
    schemaDoc: detectSchemaDocument(value),
    tabular: detectTabular(value),
    hasLiveKind: valueHasLiveKind(value),
    markers: strayKindSlugs(value, null),
  }
}

/**
 * Beyond BEGINNING_CHARS the text stays as it came, since laying it all out again for each
 * arriving piece would cost more as it grows.
 */
const arrivingLines = (code: string) =>
  code.length > BEGINNING_CHARS ? code : new JsonDocument(code).firstLines(Number.POSITIVE_INFINITY)

export interface ProseJsonFenceProps {
  code: string
  /** What the fence's first line says after the language. */
  meta?: string
  className?: string
}

/** JSON in an answer: drawn as its kind where it names one, and in the viewer elsewhere. */
export default function ProseJsonFence({ code, meta, className }: ProseJsonFenceProps) {
  const isMessageArriving = useIsStreaming()
  // Either signal is enough: the text of this block may be arriving, or the message around it.
  const isStreaming = useIsTextArriving() || isMessageArriving
  const [override, setOverride] = useState<{ readonly of: string; readonly text: string }>()
  // A text in another form is forgotten with the code that it was made from, and doesn't return when that code does.
  const formatOverride = override?.of === code ? override.text : null
  // Setting state while rendering ends after one more pass, because the condition is false once
  // the override is gone. This pass is right already, as formatOverride is null.
  if (override && override.of !== code) setOverride(undefined)
  const text = formatOverride ?? code
  // The new text is tied to the code it was made from, which is how a later change of code is
  // noticed. Null goes back to the code itself.
  const setFormatOverride = useCallback(
    (next: string | null) => setOverride(next === null ? undefined : { of: code, text: next }),
    [code],
  )
  const applyFormat = useCallback(
    (next: string) => {
      // A form equal to the text on show would only add an override that changes nothing.
      if (next !== text) setFormatOverride(next)
    },
    [text, setFormatOverride],
  )

  const canConvert = !useExplicitKindSource()
  const drawnAbove = use(DrawnValuesContext)
  const viewerBound = useHasAppBinding('OrvekJson')
  const isUnified = useUnifiedBlocks()
  const isOffInChat = useUnifiedBlocksOffInChat()
  // Unified blocks put the viewer first in any case. Elsewhere a bound viewer comes first unless
  // unified blocks are off in chat, so bound and off together give false.
  const viewerFirst = isUnified || (viewerBound && !isOffInChat)
  const inKindChat = useInKindChat()

  const { document, isRead } = useFenceDocument(text, isStreaming)
  // Until the document has been read its value isn't looked at, and the block counts as not being
  // JSON.
  const contents = useMemo(() => (isRead ? contentsOf(document) : NO_CONTENTS), [document, isRead])
  const { schemaDoc, hasLiveKind } = contents
  // While text arrives, or where the source of a kind is shown on purpose, a kind left undrawn is
  // expected, so there is nothing to warn of.
  const markers = isStreaming || !canConvert ? [] : contents.markers
  // To be sure whether a text holds a kind, all of it has to be read, which is too much for each piece that arrives.
  const isWhole = !isStreaming || contents.document !== undefined
  const holdsKind = useMemo(() => (isWhole ? isKindPayloadText : isKindJsonText)(text), [text, isWhole])
  // In a kind chat the bare key is enough while text arrives, so the loading frame can show before
  // the kind's name is complete.
  const looksLikeKind = holdsKind || (isStreaming && inKindChat && text.includes('"__kind"'))
  // The compact form makes values comparable whatever their spacing, so a nested fence laid out
  // differently still matches.
  const valueText = useMemo(() => (hasLiveKind ? jsonTextOf(document.value) : ''), [document, hasLiveKind])
  // Handed down only by the answer-value branch. A fence in that drawing that holds the same value
  // finds it here and takes another route; drawing the kind again could nest without end.
  const drawnValues = useMemo(() => [...drawnAbove, valueText], [drawnAbove, valueText])

  // True where conversion is off or nothing hints at a kind. The card uses it directly, the viewer
  // only while there is no finished, valid document.
  const isSource = !canConvert || (!looksLikeKind && !hasLiveKind)
  const label = (meta && parseFenceMeta(meta).title) || undefined
  // In the lines that it will have when it is whole, or the page would jump then.
  const arriving = useMemo(() => (isStreaming ? arrivingLines(code) : code), [isStreaming, code])
  // The document has to come after the spread, as it replaces the one in contents. Leaving it
  // undefined outside unified blocks and during streaming is what gives the viewer no extra
  // actions.
  const moreActions = useMoreActions({
    ...contents,
    document: isUnified && !isStreaming ? contents.document : undefined,
    allowConvertToShape: canConvert,
    applyFormat,
  })
  const viewer = { blockType: 'JSON', label, defaultView: 'code', maxHeight: MAX_HEIGHT } as const

  const route = fenceRoute({
    isStreaming,
    isJson: contents.document !== undefined,
    canConvert,
    isSchema: schemaDoc !== null,
    hasLiveKind,
    looksLikeKind,
    hasKindMarkers: markers.length > 0,
    isDrawnAbove: drawnAbove.includes(valueText),
    inKindChat,
    viewerFirst,
    viewerBound,
  })
  switch (route) {
    case 'loading-kind':
      return <BlockLoadingFrame family="kind" minHeight={KIND_MIN_HEIGHT} marginClassName="" />
    case 'arriving-card':
      return (
        <LazyJsonBlockFrozenCard
          {...contents}
          effectiveContent={text}
          kindMarkers={markers}
          cardShowsSource={isSource}
          formatOverride={formatOverride}
          setFormatOverride={setFormatOverride}
          applyFormat={applyFormat}
          className={className}
          isStreamActive
          allowEdit
          allowConvertToShape={canConvert}
          meta={meta}
          framing="flush"
        />
      )
    // The notice is told that the value is rendered, so it speaks only if the first kind named
    // can't be.
    case 'answer-value':
      return (
        <DrawnValuesContext value={drawnValues}>
          <OwnBlock data-kind-route="answer-value" className={className}>
            {markers.length > 0 && <JsonKindMarkerNotice markers={markers} rendered />}
            <KindValueFrontDoor value={document.plainValue} />
          </OwnBlock>
        </DrawnValuesContext>
      )
    // In a kind chat the notice is left out, and the fields stand alone.
    case 'generic':
      return (
        <OwnBlock data-kind-route="generic-floor" className={className}>
          {markers.length > 0 && !inKindChat && <JsonKindMarkerNotice markers={markers} />}
          <GenericValue document={document} />
        </OwnBlock>
      )
    // One place for both, so that the viewer stays the same one when the text has arrived.
    case 'arriving-viewer':
    // Text that has been read and isn't valid JSON is shown from the code as it came, even if
    // another form was chosen.
    case 'viewer': {
      // A finished, valid document is marked explicit only if conversion is off or it is a schema.
      // A plain object is therefore not marked, though isSource is true for it; arriving or broken
      // text falls back to isSource.
      const isExplicit = contents.document && !isStreaming ? !canConvert || schemaDoc !== null : isSource
      return (
        <OwnBlock data-json-one="" data-kind-source={isExplicit ? 'explicit' : undefined} className={className}>
          <KnownDocumentContext value={document}>
            <JsonViewer
              {...viewer}
              text={isStreaming || (isRead && !contents.document) ? arriving : text}
              readOnly={isStreaming}
              streaming={isStreaming}
              moreActions={isStreaming ? undefined : moreActions}
            />
          </KnownDocumentContext>
        </OwnBlock>
      )
    }
  }
}

/** The value's fields for people to read, so an id too long for a number is a text. */
function GenericValue({ document: { json } }: { document: JsonDocument }) {
  const value = useMemo(() => parseWithLongNumbersAsTexts(json), [json])
  // Only the value's own text counts as a kind. An array, or a record whose __kind is a number,
  // has none, and the view then gets no kind prop.
  const kind = isRecord(value) ? stringOrEmpty(ownValue(value, '__kind')) : ''
  return (
    <KindChatHeaderRow kind={kind}>
      <StructuredValueView value={value} {...(kind !== '' && { kind })} />
    </KindChatHeaderRow>
  )
}

/** What the block's menu adds to the viewer's own. */
function useMoreActions(block: Parameters<typeof useJsonBlockMenu>[0]): JsonViewerAction[] | undefined {
  const { document, allowConvertToShape } = block
  const openConvert = useOpenConvertToShapeWindow()
  const items = useJsonBlockMenu(block)
  return useMemo(() => {
    // The caller withholds the document to switch the extra actions off. The hooks above still
    // run, which keeps their order the same.
    if (!document) return undefined
    const convert: JsonViewerAction = {
      key: 'convert-to-shape',
      label: 'Convert to Shape…',
      icon: ShapesGlyph,
      onSelect: () => openConvert?.({ initialJsonContent: document.text }),
    }
    const others = items.filter(({ key }) => FENCE_VIEWER_MENU_KEYS.has(key)).map(actionOf)
    // Conversion comes first, and needs both the caller's permission and a host that can open the
    // window.
    const actions = allowConvertToShape && openConvert ? [convert, ...others] : others
    return actions.length > 0 ? actions : undefined
  }, [document, allowConvertToShape, openConvert, items])
}

/**
 * A disabled entry is explained as the form that the text already has. An entry without an action
 * does nothing when selected.
 */
const actionOf = ({ key, label, icon, disabled, action }: MenuItem): JsonViewerAction => ({
  key,
  label,
  icon,
  ...(disabled && { disabled, reason: 'Current form' }),
  onSelect: () => action?.(),
})
