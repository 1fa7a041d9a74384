/*
 * Shows a Mermaid diagram with its header, menus, full screen and optional source view. The source
 * is settled first, and the type, title, style and actions are derived from it. The renderer
 * reports back the mounted SVG and whether it turned the diagram; these land in state and feed the
 * downloads, the layout check and the text given to the block controls. While the text is still
 * streaming, the menus, controls and source view are held back.
 */
import { cn } from '@quendal/design-system/cn'
import { LayoutChip } from '@quendal/design-system/layout-chip'
import { runReported } from '@quendal/design-system/press/run-reported'
import { CopyGlyph, Maximize2Glyph } from '@quendal/icons/glyphs'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { BlockControlsSlot } from '@quendal/rich-content/artifacts/fields'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { KindFullScreen, KindFullScreenButton, useKindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { BlockHeaderRowBase } from '@quendal/rich-content/blocks/header/block-header-row'
import { BlockOverflowMenu } from '@quendal/rich-content/blocks/menu/overflow-menu'
import { useBlockMenuRow } from '@quendal/rich-content/blocks/menu/scope'
import { LazyCodeBlock } from '@quendal/rich-content/code/lazy-code-block'
import { useIslandBlockOptions } from '@quendal/rich-content/contexts'
import { NATIVE_MENU } from '@quendal/rich-content/contexts/islands'
import { useHostCapability } from '@quendal/rich-content/store'
import { Suspense, useState } from 'react'
import { MermaidRenderer } from '../renderer'
import { detectDiagramType } from '../source/detect-type'
import { getDiagramTypeInfo } from '../source/diagram-types'
import { extractDiagramTitle } from '../source/front-matter'
import { useDiagramActions, useSaveDefaultStyle } from './diagram-actions'
import { DiagramContextMenu } from './diagram-context-menu'
import { useFrameHeight } from './frame-height'
import { layoutIssueText, useLayoutIssues } from './layout-issues'
import { diagramMenuItems } from './menu-items'
import { useBlockStyle } from './use-block-style'
import { useDiagramCanvas } from './use-diagram-canvas'
import { useStandingText } from './use-standing-text'
import { BlockWritingPlaceholder } from './writing-note'

export { inlineDiagramMaxHeight } from './frame-height'

export interface MermaidBlockProps {
  readonly content?: string
  /** What the platform knows of the diagram. It goes before the content. */
  readonly serverData?: { readonly source?: string; readonly title?: string | null } | null
  readonly metadata?: Readonly<Record<string, unknown>> | null
  readonly isStreamActive?: boolean
  readonly conversationId?: string
  readonly messageId?: string
  readonly taskId?: string
  readonly className?: string
  readonly artifactId?: string
  readonly artifactVersion?: number
}

// Runs once, when the module loads. The optional calls let it pass where there is no performance
// API.
globalThis.performance?.mark?.('load:heavy:Mermaid diagram')

const Source = ({ code }: { readonly code: string }) => (
  <div className="overflow-hidden rounded-md border">
    <Suspense fallback={<BlockWritingPlaceholder type="code" />}>
      <LazyCodeBlock code={code} language="mermaid" fontSize={13} />
    </Suspense>
  </div>
)

/**
 * `version` defaults to 0 and its badge needs more than 1, so a first version shows none.
 */
function Subtitle({ version = 0, issues }: { readonly version?: number; readonly issues?: string }) {
  return (
    <span className="inline-flex items-center gap-1.5">
      {version > 1 && <span className="rounded-md border px-1.5 text-caption tabular-nums">v{version}</span>}
      {issues && <LayoutChip text={issues} />}
    </span>
  )
}

function Body(props: MermaidBlockProps) {
  const { content = '', serverData, metadata, isStreamActive = false, className, artifactVersion = 0 } = props
  const { conversationId, messageId, taskId, artifactId } = props
  // Only a missing server source falls back to the content; an empty string from the server is
  // kept.
  const source = serverData?.source ?? content
  // Style settings may sit under a `mermaid` key or directly in the metadata. When the nested
  // record exists, it alone is read, also for the title below.
  const styleMetadata = isRecord(metadata?.mermaid) ? metadata.mermaid : metadata
  const type = detectDiagramType(source)
  const typeLabel = getDiagramTypeInfo(type).label
  // `||` lets an empty or null title fall through to the next source: the server, the diagram's
  // own text, then the metadata. If all are empty, the title is undefined and the type label can
  // stand in for it.
  const title =
    serverData?.title || extractDiagramTitle(source) || textFieldOf(styleMetadata, 'title').trim() || undefined

  // Set by the renderer when an SVG is mounted. It is null until then, which the actions answer
  // with a toast.
  const [drawing, setDrawing] = useState<SVGSVGElement | null>(null)
  const [showsSource, setShowsSource] = useState(false)
  const { style, options, choose } = useBlockStyle(styleMetadata)
  const fullScreen = useKindFullScreen()
  const maxHeight = useFrameHeight(fullScreen.active)
  const hasNativeMenu = useIslandBlockOptions()[NATIVE_MENU] === true
  const host = useBlockActions()
  // Whoever has rewritten the text has seen which way it runs.
  const [first, setFirst] = useState({ source, isArriving: isStreamActive })
  // The last piece of a text and its end often come together.
  const isSeen = first.source === source && first.isArriving === isStreamActive
  // Follows the text while it arrives and once more when the stream ends, then stops, so any later
  // change differs from `first`. With "peo" arriving and "people" coming with the end,
  // `first.isArriving` is still true and "people" is recorded; "our people" after that is not, and
  // counts as rewritten. Setting state during render makes React render again at once, and
  // `isSeen` keeps that from going on forever.
  if (!isSeen && (first.isArriving || isStreamActive)) setFirst({ source, isArriving: isStreamActive })
  // Metadata can also mark the text as rewritten, which matters when the block is mounted with a
  // text that was changed earlier.
  const isRewritten = first.source !== source || metadata?.isRewritten === true
  const [isTurned, setTurned] = useState(false)
  // The turn counts only while the text isn't rewritten, because the renderer is then told to keep
  // the direction, and an earlier `isTurned` may still be true.
  const standing = useStandingText(source, isTurned && !isRewritten)
  // The controls get the standing text and its own edit function, not `source`, so reading and
  // editing go through the same form of the text.
  const controls = useBlockControlsFor('mermaid', standing.text, standing.edit)
  const issues = layoutIssueText(useLayoutIssues(drawing, !isStreamActive))

  const diagram = { source, title, type, typeLabel, style, artifactId, messageId, conversationId, taskId }
  // May be undefined, in which case the menu gets no way to open a canvas and the context menu no
  // agents.
  const canvas = useDiagramCanvas(diagram)
  const actions = useDiagramActions({ source, title, drawing })
  // What the host offers shapes this list: its own actions hide the source row, and saving to
  // files needs the `uploadToFiles` capability.
  const items = diagramMenuItems({
    actions,
    style,
    choose,
    saveDefault: useSaveDefaultStyle(),
    showsSource,
    toggleSource: () => setShowsSource(!showsSource),
    hidesSourceRow: Boolean(host.actions),
    keepsFiles: useHostCapability('uploadToFiles') !== undefined,
    openInCanvas: canvas && (() => canvas.open()),
    canvasOff: canvas?.disabledReason,
  })

  const canOpenLarger = !isStreamActive && fullScreen.available && !fullScreen.active
  // Hooks have to run on every render, so the condition goes into the argument: a false value
  // stands for no row.
  useBlockMenuRow(
    canOpenLarger && { id: 'fullscreen', label: 'Full screen', icon: Maximize2Glyph, run: fullScreen.open },
  )
  useBlockMenuRow(
    !isStreamActive && {
      id: 'copy',
      label: 'Copy block',
      icon: CopyGlyph,
      // `copySource` rejects when the copy is refused, so it runs through `runReported` instead of
      // being called bare.
      run: () => void runReported(actions.copySource),
    },
  )

  return (
    <DiagramContextMenu
      diagram={diagram}
      version={artifactVersion || undefined}
      editWith={isStreamActive ? undefined : canvas?.open}
    >
      <div
        className={cn('min-w-0 space-y-2 rounded-lg', host.selected && 'ring-2 ring-primary', className)}
        data-mermaid-block=""
      >
        <BlockHeaderRowBase
          title={title}
          typeLabel={typeLabel}
          subtitle={(artifactVersion > 1 || issues) && <Subtitle version={artifactVersion} issues={issues} />}
          streaming={isStreamActive && 'Drawing'}
          actions={
            !isStreamActive && (
              <>
                {!hasNativeMenu && <BlockOverflowMenu items={items} title="Diagram actions" />}
                <BlockControlsSlot controls={controls} title={title ?? typeLabel} />
              </>
            )
          }
          hostActions={host.actions}
          fullScreen={!isStreamActive && <KindFullScreenButton />}
        />
        <MermaidRenderer
          source={source}
          options={options}
          isStreamActive={isStreamActive}
          hideViewportControls={hasNativeMenu && !fullScreen.active}
          viewportMaxHeight={maxHeight}
          keepsDirection={isRewritten}
          onTurned={setTurned}
          onSvgMounted={setDrawing}
        />
        {showsSource && !isStreamActive && <Source code={source} />}
      </div>
    </DiagramContextMenu>
  )
}

/** A diagram in an answer or an artifact, with all that can be done with it. */
export default function MermaidBlock(props: MermaidBlockProps) {
  // `Body` asks for the full screen state with `useKindFullScreen`, so it is rendered inside this
  // wrapper and not merged with it.
  return (
    <KindFullScreen title="Diagram">
      <Body {...props} />
    </KindFullScreen>
  )
}
