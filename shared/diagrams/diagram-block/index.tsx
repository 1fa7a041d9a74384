/*
 * Draws a diagram with its frame, tools and print dialog, either as a card with a header and a
 * legend or filling a workspace. The outer component picks the part to be drawn and wraps `Block`
 * in the full-screen provider, whose state `Block` reads. `Block` holds the state of editing, mini
 * map and background and hands it to the flow. Two refs join the flow to printing and export:
 * `frame` holds the canvas element, and `shownNodes` is filled by the flow after it renders.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { BracesGlyph, PrinterGlyph } from '@quendal/icons/glyphs'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { leftOutNote } from '@quendal/kit/format'
import { PrintOptionsDialog } from '@quendal/print/options/print-options-dialog'
import { usePrintTrigger } from '@quendal/print/options/use-print-trigger'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { useBlockLabel } from '@quendal/rich-content/blocks/claims/block-label'
import { KindFullScreen, KindFullScreenButton, useKindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { BlockHeaderRowBase } from '@quendal/rich-content/blocks/header/block-header-row'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import type { DiagramSpec } from '@quendal/rich-content/figures/diagram-spec'
import { awaitHostLoader } from '@quendal/rich-content/loader'
import { BackgroundVariant, type Node } from '@xyflow/react'
import { useEffect, useMemo, useRef, useState } from 'react'
import { DiagramActions, type DiagramPlace } from './actions'
import { drawnPart } from './drawn-part'
import { DiagramFlow } from './flow/diagram-flow'
import { boxesOf } from './flow/opening-keeper'
import type { DiagramFlowProps } from './flow/props'
import { DiagramLegend } from './legend'
import { diagramPrinter } from './paper/diagram-printer'
import { diagramTypeIcon, diagramTypeWord } from './type-icon'

export { normalizeDiagramSpec, parseDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'

/**
 * Picked from the flow's own props, so that a change to their types there reaches the callers of
 * the block.
 */
type HandedOn = Pick<
  DiagramFlowProps,
  | 'onDiagramChange'
  | 'onSelectionChange'
  | 'onNodeClick'
  | 'onFlowReady'
  | 'authoring'
  | 'menu'
  | 'details'
  | 'runStatus'
  | 'toolbarEnd'
>

export interface InteractiveDiagramBlockProps extends DiagramPlace, HandedOn {
  readonly diagram: DiagramSpec
  /** In a tab of the canvas it has all of the height. */
  readonly presentation?: 'card' | 'workspace'
  /** It opens to be edited, as far as it can be: `onDiagramChange` is told of each edit. */
  readonly defaultEditing?: boolean
}

const BACKGROUNDS = {
  dots: BackgroundVariant.Dots,
  lines: BackgroundVariant.Lines,
  cross: BackgroundVariant.Cross,
} as const

/** The library would have a finger move the diagram or its boxes. */
const ONE_FINGER_SCROLLS = '[&_[class*=react-flow]]:touch-auto!'

/** A diagram that people can move, fold, arrange, print and, where its owner takes the changes, edit. */
export default function InteractiveDiagramBlock(props: InteractiveDiagramBlockProps) {
  const { diagram: whole, onDiagramChange } = props
  const isEdited = onDiagramChange !== undefined
  // Memoized because the code below goes by the identity of the diagram: another object makes a
  // new printer and has the boxes of the canvas built again.
  const diagram = useMemo(() => drawnPart(whole, isEdited), [whole, isEdited])
  return (
    <KindFullScreen title={whole.title || 'Diagram'}>
      <Block {...props} diagram={diagram} whole={whole} />
    </KindFullScreen>
  )
}

function Block(props: InteractiveDiagramBlockProps & { readonly whole: DiagramSpec }) {
  const { diagram, whole, presentation = 'card', defaultEditing = false, onDiagramChange, onSelectionChange } = props
  const isWorkspace = presentation === 'workspace'
  const isUnified = useUnifiedBlocks()
  const host = useBlockActions(!isWorkspace)
  useBlockLabel()
  const fullScreen = useKindFullScreen()
  useEffect(() => {
    if (isWorkspace) void awaitHostLoader()
  }, [isWorkspace])

  const [wantsEditing, setEditing] = useState(defaultEditing)
  // The wish to edit is kept apart from whether it can be met. Without `onDiagramChange` the
  // diagram isn't edited, and if the owner takes changes again, editing resumes by itself.
  const editing = wantsEditing && onDiagramChange !== undefined
  const toggleEditing = () => {
    setEditing(!editing)
    // `editing` still has its value from before the click, so this runs on leaving. The host is
    // told that nothing is selected, as the canvas drops its selection then too.
    if (editing) onSelectionChange?.({ kind: null, id: null })
  }
  const [showMiniMap, setShowMiniMap] = useState(false)
  const [background, setBackground] = useState(BackgroundVariant.Dots)
  // While editing, the mini map and the background follow these hints, and the person's own
  // choices wait in the state above until editing ends. A background hint that isn't among
  // `BACKGROUNDS` falls back on that choice.
  const { renderHints } = diagram

  const frame = useRef<HTMLDivElement>(null)
  // A ref and not state: the flow writes to it after each of its renders, and state would have the
  // whole block render again each time.
  const shownNodes = useRef<readonly Node[]>([])
  const printer = useMemo(
    () =>
      diagramPrinter(
        {
          // Both are functions, so the printer reads the refs when it needs them. When it is first
          // made, the element isn't there yet and the list of boxes is empty.
          element: () => frame.current,
          shownBoxes: () => new Map(boxesOf(shownNodes.current).map((box) => [box.id, box])),
        },
        diagram,
      ),
    [diagram],
  )
  const { open, setOpen, triggerPrint } = usePrintTrigger(printer, diagram)
  // The code for capturing is imported only when something is exported, so that opening a diagram
  // doesn't wait for it.
  const loadCapture = () => loadWithRecovery(() => import('./paper/capture'))
  async function exportImage(): Promise<void> {
    // As the function is async, this reaches the caller as a rejected promise.
    if (!frame.current) throw new Error('There is no diagram to save yet.')
    await (await loadCapture()).exportCurrentView(frame.current, diagram)
  }
  // Takes `whole`, so boxes and lines that aren't drawn are in the file all the same. The image
  // and the print are given the drawn part.
  const exportJson = async () => (await loadCapture()).exportDiagramJson(whole)

  // There is one note at most: left-out lines are told of only if there is no note about boxes.
  const note =
    leftOutNote(diagram.nodes.length, whole.nodes.length, 'box') ??
    leftOutNote(diagram.edges.length, whole.edges.length, 'line')
  // Each layout has its print and JSON tools in one place: a workspace with unified blocks in its
  // canvas, one without them in the floating bar, and a card in its header. Passing the handlers
  // to the flow in the other cases would offer them twice.
  const hasToolsInCanvas = isWorkspace && isUnified
  // Only a card within the page has to let a finger scroll past it. In a workspace or in full
  // screen, the touch handling of React Flow stays as it is.
  const isInline = !isWorkspace && !fullScreen.active
  const canvas = (
    <div
      ref={frame}
      className={cn(
        'relative w-full overflow-hidden rounded-lg border bg-background',
        isInline && ONE_FINGER_SCROLLS,
        isWorkspace ? 'h-full' : fullScreen.active ? 'h-[78dvh]' : 'h-150',
      )}
    >
      <DiagramFlow
        {...props}
        workspace={isWorkspace}
        inline={isInline}
        editing={editing}
        showMiniMap={editing ? renderHints.showMiniMap === true : showMiniMap}
        setShowMiniMap={setShowMiniMap}
        backgroundVariant={editing ? (BACKGROUNDS[renderHints.background] ?? background) : background}
        setBackgroundVariant={setBackground}
        onExportImage={exportImage}
        onPrint={hasToolsInCanvas ? triggerPrint : undefined}
        onExportJson={hasToolsInCanvas ? exportJson : undefined}
        frame={frame}
        shownNodes={shownNodes}
      />
      {note && (
        <p className="absolute start-2 bottom-2 rounded-sm bg-card px-2 py-1 text-footnote text-muted-foreground">
          {note}
        </p>
      )}
      {isWorkspace && !isUnified && <FloatingTools onPrint={triggerPrint} onExportJson={exportJson} />}
    </div>
  )
  // Both layouts need the dialog, since printing can be started from either.
  const printOptions = <PrintOptionsDialog open={open} onOpenChange={setOpen} printer={printer} data={diagram} />
  if (isWorkspace) {
    return (
      <div className="orvek-touch-targets h-full">
        {canvas}
        {printOptions}
      </div>
    )
  }
  // The header gets `onToggleEditing` only if the owner takes changes; otherwise it is undefined.
  return (
    <div className={cn('orvek-touch-targets min-w-0 space-y-2 rounded-lg', host.selected && 'ring-2 ring-primary')}>
      <BlockHeaderRowBase
        look="kind"
        icon={
          <span aria-hidden className="grid size-8 shrink-0 place-items-center rounded-lg bg-info/15 text-info-ink">
            {diagramTypeIcon(diagram.type)}
          </span>
        }
        title={diagram.title}
        subtitle={typeof diagram.description === 'string' ? diagram.description : undefined}
        typeLabel={diagramTypeWord(diagram.type)}
        actions={
          <DiagramActions
            diagram={diagram}
            place={props}
            editing={editing}
            onToggleEditing={onDiagramChange && toggleEditing}
            onPrint={triggerPrint}
            onExportJson={exportJson}
          />
        }
        hostActions={host.actions}
        fullScreen={<KindFullScreenButton />}
      />
      {canvas}
      <DiagramLegend diagram={diagram} />
      {printOptions}
    </div>
  )
}

/**
 * The `unknown` results let plain and async handlers in alike. The bar doesn't wait for them.
 */
interface FloatingToolsProps {
  onPrint(): unknown
  onExportJson(): unknown
}

const FloatingTools = ({ onPrint, onExportJson }: FloatingToolsProps) => (
  <div className="absolute bottom-3 left-1/2 flex -translate-x-1/2 gap-1 rounded-lg border bg-card p-1 shadow-sm">
    <Button variant="quiet" icon={<PrinterGlyph />} onClick={onPrint}>
      Print or save as PDF
    </Button>
    <Button variant="quiet" icon={<BracesGlyph />} onClick={onExportJson}>
      Export map as JSON
    </Button>
  </div>
)
