/*
 * Pairs the names of value, artifact, JSON, HTML, React and diagram views with components from
 * this package, through bindHostComponent, and adds a sentence on what a reader gets from each.
 * Values go through one shared component, which tries a view made for the kind, then the generic
 * structured view, then plain text. The heavier viewers load late, with a plainer face named for
 * when they are missing. Nested content asks the host's capabilities directly instead of being
 * bound.
 */
import { clientLazy } from '@quendal/kit/lazy'
import { ContentIrHostBoundary } from '@quendal/rich-content/blocks/kind-views/content-ir-host'
import { ContentIrGenericView } from '@quendal/rich-content/blocks/kind-views/generic-view'
import { useKindFloor } from '@quendal/rich-content/blocks/kind-views/kind-floor'
import { PaneFallback } from '@quendal/rich-content/blocks/pane-fallback'
import { DiagramSource, HtmlSource, PlainJsonExplorer, PlainJsonTree } from '@quendal/rich-content/blocks/plain-faces'
import { StagedTurnHold } from '@quendal/rich-content/blocks/staged-reveal/turn-hold'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import { loadHtmlPreview, loadJsonExplorer, loadJsonTree, loadMermaidBlock } from '@quendal/rich-content/late-parts'
import { BARE_HOST_ATTRS, warnHostMissing } from '../../host/missing'
import { useHostCapability } from '../../host/store'
import type { ValueProps } from './app-record'
import { CodeBlockWithContextAttach } from './artifacts'
import { bindHostComponent } from './bind'

/** What a value shows where the host draws no values. */
function ValueFloor({ value, data, kind, children }: ValueProps) {
  // A null value gives way to data, but 0, false and an empty string stay. With value null and
  // data undefined the children are drawn; with both null, null itself counts as the value.
  const shown = value ?? data
  // Both hooks stand above the first return, because React needs the same hooks in the same order
  // on every draw.
  const floor = useKindFloor(shown, kind)
  const hasContentHost = useHostCapability('contentIrHost') !== undefined
  if (shown === undefined) return <div {...BARE_HOST_ATTRS}>{children}</div>
  if (floor) return floor
  if (hasContentHost) {
    return (
      <div {...BARE_HOST_ATTRS}>
        <ContentIrHostBoundary>
          <ContentIrGenericView content={readableJson(shown)} />
        </ContentIrHostBoundary>
      </div>
    )
  }
  // Reached only when there is a value, no view for its kind and no content host, so a value drawn
  // by its kind's view gives no warning.
  warnHostMissing('contentIrHost', 'values show as plain text')
  return (
    <pre {...BARE_HOST_ATTRS} className="whitespace-pre-wrap font-mono text-code [overflow-wrap:anywhere]">
      {readableJson(shown)}
    </pre>
  )
}

export const ArtifactRender = bindHostComponent(
  'ArtifactRender',
  ValueFloor,
  'artifacts render through the generic structured view',
)
export const StructuredValueView = bindHostComponent(
  'StructuredValueView',
  ValueFloor,
  'values render through the generic structured view',
)
export const KindValueFrontDoor = bindHostComponent(
  'KindValueFrontDoor',
  ValueFloor,
  'kind values render through the generic structured view',
)
export const KindInstanceRender = bindHostComponent(
  'KindInstanceRender',
  ValueFloor,
  'kind instances render through the generic structured view',
)

const waiting = { loading: StagedTurnHold }

const waitingAs = (label: string) => ({
  loading: () => (
    <>
      <StagedTurnHold />
      <PaneFallback label={label} />
    </>
  ),
})

export const JsonTreeViewer = bindHostComponent(
  'JsonTreeViewer',
  clientLazy(loadJsonTree, { ...waitingAs('Loading tree…'), missing: PlainJsonTree }),
  "JSON draws in the package's own tree",
)
export const RawJsonExplorer = bindHostComponent(
  'RawJsonExplorer',
  clientLazy(loadJsonExplorer, { ...waitingAs('Loading explorer…'), missing: PlainJsonExplorer }),
  "JSON draws in the package's own explorer",
)

export const HtmlArtifactPreview = bindHostComponent(
  'HtmlArtifactPreview',
  clientLazy(loadHtmlPreview, { ...waiting, missing: HtmlSource }),
  'html pages draw sandboxed (no scripts), without publish or page actions',
)
export const ReactCodeRunner = bindHostComponent(
  'ReactCodeRunner',
  ({ code }) => <CodeBlockWithContextAttach code={code} language="tsx" showSource />,
  'react components show their source, never run',
)
/**
 * Made once, outside the component below: a lazy component created during a draw would be a new
 * type each time, and React would mount the diagram afresh.
 */
const MermaidBlock = clientLazy(loadMermaidBlock, { ...waiting, missing: DiagramSource })
export const MermaidCanvasWorkbench = bindHostComponent(
  'MermaidCanvasWorkbench',
  ({ source, metadata }) => <MermaidBlock content={source} metadata={metadata} />,
  'mermaid diagrams open in the canvas as the viewer, without the editing workbench',
)

/**
 * The capability is read on each draw. Without it the source stays readable, with its line breaks
 * kept by the class name.
 */
export function NestedRichContent({ source }: { source: string }) {
  const NestedContent = useHostCapability('NestedContent')
  if (NestedContent) return <NestedContent source={source} />
  warnHostMissing('NestedContent', 'nested content shows as plain text')
  return (
    <div {...BARE_HOST_ATTRS} className="whitespace-pre-wrap">
      {source}
    </div>
  )
}
