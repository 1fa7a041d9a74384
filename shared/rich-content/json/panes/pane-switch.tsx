/*
 * Picks the pane for a view and hands it the viewer's context. The tree and the table are imported
 * directly, while the other panes with a component of their own load when first drawn. The
 * document, path and shrink views are put together here from bars, frames and their content. For
 * kinds and shrinking, a component of the host goes before the built-in one.
 */
import { clientLazy } from '@quendal/kit/lazy'
import { useMemo } from 'react'
import { parseWithLongNumbersAsTexts } from '../../source/json-text/format'
import { JsonPaneLoading, JsonSubbar } from '../viewer/bars'
import type { JsonViewContext } from '../viewer/context'
import { jsonViewerHost } from '../viewer/host'
import { StructuredValueSlot } from '../viewer/slots'
import { JsonViewModes } from '../viewer/view-modes'
import type { JsonView } from '../viewer/views'
import { PaneFrame, PaneScroll } from './pane-frames'
import { JsonRecordsPane } from './records-pane'
import { JsonTreePane } from './tree/tree-pane'

interface PaneProps {
  ctx: JsonViewContext
}

/**
 * Takes the fill and height of the viewer's body, so that the change to the loaded pane moves the
 * page little.
 */
const PaneLoading = ({ ctx }: PaneProps) => <JsonPaneLoading fill={ctx.fill} height={ctx.bodyHeight} />
const whileLoading = { placeholder: PaneLoading, missing: PaneLoading }

/** With the editor, which the other views don't need. */
const JsonEditPane = clientLazy(async () => (await import('./edit-pane')).JsonEditPane, whileLoading)
/** With the diff engine and its views. */
const JsonComparePane = clientLazy(async () => (await import('./compare-pane')).JsonComparePane, whileLoading)
const JsonSchemaPane = clientLazy(async () => (await import('./schema/schema-pane')).JsonSchemaPane, whileLoading)
const RawJsonExplorer = clientLazy(async () => (await import('../explorer')).RawJsonExplorer)
const JsonKindPane = clientLazy(async () => (await import('../kinds')).JsonKindPane, whileLoading)
const JsonTruncator = clientLazy(() => import('../shrink/truncator'))

export function JsonPaneSwitch({ view, ctx }: PaneProps & { view: JsonView }) {
  switch (view) {
    // Code has no pane here: JsonViewPanes filters it out, and the case is listed because JsonView
    // includes it.
    case 'code':
      return null
    case 'edit':
      return <JsonEditPane ctx={ctx} />
    case 'document':
      return (
        <>
          <JsonSubbar end={ctx.metrics}>
            <span className="px-1">Document</span>
            <JsonViewModes ctx={ctx} />
          </JsonSubbar>
          <PaneScroll ctx={ctx} className="px-3 py-2">
            <DocumentValue ctx={ctx} />
          </PaneScroll>
        </>
      )
    case 'diff':
      return <JsonComparePane ctx={ctx} />
    case 'tree':
      return <JsonTreePane ctx={ctx} />
    case 'table':
      return <JsonRecordsPane ctx={ctx} />
    case 'schema':
      return <JsonSchemaPane ctx={ctx} />
    case 'path':
      // This view has no bar above it, so the view modes go to the explorer as the end of its row.
      return (
        <PaneFrame ctx={ctx} className="overflow-auto">
          <RawJsonExplorer
            pageData={ctx.document.plainValue}
            document={ctx.document}
            showSource
            rowEnd={<JsonViewModes ctx={ctx} />}
          />
        </PaneFrame>
      )
    case 'shrink':
      return <ShrinkPane ctx={ctx} />
    case 'kind':
      return <KindPane ctx={ctx} />
  }
}

/** Views of hosts and kinds know nothing of numbers that the engine can't hold, and show texts as they are. */
function DocumentValue({ ctx }: PaneProps) {
  const { json } = ctx.document
  // Only a document with long numbers is parsed again, so that 12345678901234567890 arrives as a
  // text and not as a rounded number. The memo keeps the value's identity between draws, which
  // spares the view below needless work.
  const value = useMemo(() => (json.hasLongNumbers ? parseWithLongNumbersAsTexts(json) : ctx.data), [json, ctx.data])
  return <StructuredValueSlot value={value} />
}

/** An embedding may have a richer view of kinds, and of shrinking. */
function KindPane({ ctx }: PaneProps) {
  // The host is asked at each draw and not when the module loads, so a view it sets in between
  // still counts.
  const Kind = jsonViewerHost().KindView ?? JsonKindPane
  return <Kind ctx={ctx} />
}

function ShrinkPane({ ctx }: PaneProps) {
  // Whichever component is picked gets the same props, so a host's view has to accept the laid-out
  // text as initialValue along with the tab settings.
  const Shrink = jsonViewerHost().ShrinkView ?? JsonTruncator
  return (
    <>
      <JsonSubbar end={ctx.metrics}>
        <span className="px-1">Shrink for AI</span>
      </JsonSubbar>
      <PaneFrame ctx={ctx}>
        <Shrink initialValue={ctx.prettyText} tabbed defaultTab="fields" allowLayoutToggle />
      </PaneFrame>
    </>
  )
}
