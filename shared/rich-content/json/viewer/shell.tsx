/*
 * Puts the whole viewer together and holds its state for the picked view, collapsing, wrapping and
 * full screen. The given text or value becomes a document that passes through the edits, and the
 * document shown decides which views are available. All of this goes into one context, from which
 * the header, the code pane and the lazily loaded panes draw. The outer component decides whether
 * the host's gate stands around the viewer. For full screen the same box moves into the dialog
 * through a portal and returns when the dialog closes, instead of a second viewer being drawn.
 */
import { cn } from '@quendal/design-system/cn'
import { KeptPortal } from '@quendal/design-system/kept-portal'
import { moveKept } from '@quendal/design-system/kept-portal/move-kept'
import { clientLazy } from '@quendal/kit/lazy'
import { useCallback, useMemo, useRef, useState } from 'react'
import { CodePane } from './code-pane'
import { ComparedWithSaved, jsonViewContext } from './context'
import { JsonDocument, READ_AT_ONCE_CHARS } from './document'
import { JsonHeader } from './header'
import { HeaderEnd, MoreMenu } from './header-end'
import { jsonViewerHost, jsonViewerRevision } from './host'
import { JSON_MONO_CLASS } from './mono'
import { DEFAULT_MAX_HEIGHT, type OrvekJsonProps } from './props'
import { VIEWER_BOX_CLASS } from './skeleton'
import { KindDataGateSlot } from './slots'
import { useGivenDocument, useLaidOut } from './use-document'
import { useJsonEdits } from './use-edits'
import { type AvailableViews, availableViews, JSON_VIEWS, type JsonView } from './views'

export function OrvekJsonShell(props: OrvekJsonProps) {
  // Called before the early return, since hooks must run in the same order on every draw.
  jsonViewerRevision.useRevision()
  const { kindData, value, text, onChange } = props
  // The two branches put the viewer at different places in the tree, so a change from one to the
  // other mounts it anew and its state is lost.
  if (!kindData || !jsonViewerHost().KindDataGate) return <Viewer {...props} />
  return (
    <KindDataGateSlot
      component="OrvekJson"
      data={value === undefined ? text : value}
      showSource={kindData === 'source' || onChange !== undefined}
    >
      <Viewer {...props} />
    </KindDataGateSlot>
  )
}

const LoadingView = () => <div className={cn('px-3 py-2 text-muted-foreground', JSON_MONO_CLASS)}>Loading view</div>
const LazyPanes = clientLazy(async () => (await import('../panes')).JsonViewPanes, {
  loading: LoadingView,
  missing: LoadingView,
})
const LazyFullScreen = clientLazy(async () => (await import('./full-screen')).JsonFullScreen)

/** A menu that can't be had yet is asked for again when it opens. */
const prepare = () => void MoreMenu.preload().catch(() => undefined)

/**
 * Object.hasOwn keeps out inherited names: a defaultView of "toString" is no view.
 */
const isView = (name: string | undefined): name is JsonView => name !== undefined && Object.hasOwn(JSON_VIEWS, name)

function Viewer(props: OrvekJsonProps) {
  const { text, value, label, streaming = false, maxHeight = DEFAULT_MAX_HEIGHT, defaultView } = props
  // Only a streamed text without a value counts as arriving. A value that is given while streaming
  // goes the usual way through the edits below.
  const arriving = useMemo(
    () => (streaming && text !== undefined && value === undefined ? JsonDocument.arriving(text) : undefined),
    [streaming, text, value],
  )
  // Until all of a text is here, edits are still those of what stood here before.
  const given = useRef<{ readonly text?: string; readonly value?: unknown }>({})
  // The ref stays untouched while a text arrives, so the source of the edits doesn't change with
  // each piece. The first draw after streaming puts the full text in.
  if (!arriving) given.current = { text: streaming ? undefined : text, value }
  const source = useGivenDocument(given.current.text, given.current.value)
  const edits = useJsonEdits(source, props)
  const document = arriving ?? edits.shown
  // A comparison from the caller comes first. Without one, edits that wait to be applied are
  // compared with what is saved.
  const compareTo =
    props.compareTo ?? (edits.isApplied && edits.edited ? new ComparedWithSaved(edits.saved) : undefined)

  const [picked, setPicked] = useState<JsonView>()
  // Views are added here and never taken out, so that a pane once opened can stay mounted.
  const [seen, setSeen] = useState<readonly JsonView[]>([])
  const [isCollapsed, setCollapsed] = useState(props.defaultCollapsed ?? false)
  // Also called while drawing, for the first view. React then draws again at once, and since
  // picked is set by then, the call isn't repeated.
  function show(view: JsonView): void {
    setPicked(view)
    if (!seen.includes(view)) setSeen([...seen, view])
  }

  // Holds the views found at the last draw in which the document was read. They stand in while a
  // long text is being written.
  const examined = useRef<AvailableViews>(undefined)
  // While a long text is written, its views can wait until somebody leaves the field.
  const isBeingWritten =
    picked === 'edit' && examined.current?.edit === true && document.text.length > READ_AT_ONCE_CHARS
  const isLaidOut = useLaidOut(document, undefined, !isBeingWritten)
  // A text that is being written counts as read although its layout waits. Otherwise the views
  // would be worked out as for a streaming text on each change.
  const isRead = isBeingWritten || isLaidOut
  const hasData = isRead && document.isValid
  const available: AvailableViews =
    isBeingWritten && examined.current
      ? examined.current
      : availableViews({
          data: hasData ? document : undefined,
          isStreaming: streaming || !isRead,
          isCompared: compareTo !== undefined,
        })
  if (isRead) examined.current = available
  // What a viewer begins with is settled once it is known which views there are.
  if (picked === undefined && isRead) show(isView(defaultView) && available[defaultView] ? defaultView : 'code')
  // When the picked view isn't available, code is shown in its place. The pick itself is kept, so
  // the view comes back as soon as the data allows it again.
  const view = picked !== undefined && available[picked] ? picked : 'code'

  // These are states and not refs, because the portal needs another draw once its container
  // exists.
  const [home, setHome] = useState<HTMLElement | null>(null)
  const [screen, setScreen] = useState<HTMLElement | null>(null)
  const box = useRef<HTMLDivElement>(null)
  /** The height that the viewer had when it left its place. */
  const [leftHeight, setLeftHeight] = useState<number>()
  // The callback stays the same between draws, since React calls a changed ref callback with null
  // and then with the element again. A null slot sends the viewer home.
  const moveTo = useCallback((slot: HTMLElement | null) => {
    // At once, and not with the next draw: the dialog is about to hide what lies outside of it from screen readers.
    const kept = box.current?.parentElement
    if (slot && kept) moveKept(kept, slot)
    setScreen(slot)
  }, [])
  function goFullScreen(on: boolean): void {
    // Measured while the box still stands in its place. The 0 matters: full screen is on whenever
    // a height is set, so undefined here would mean that it is off.
    setLeftHeight(on ? (box.current?.offsetHeight ?? 0) : undefined)
    if (on) setCollapsed(false)
  }
  const isFullScreen = leftHeight !== undefined
  // The dialog is loaded lazily, so the viewer stays at home until the slot exists. Only then does
  // the placeholder take over the height it left.
  const isElsewhere = isFullScreen && screen !== null
  const fill = isElsewhere || (props.fill ?? false)

  const ctx = jsonViewContext({
    document,
    hasData,
    label: label || 'JSON',
    editable: edits.editable,
    edited: edits.edited && !arriving,
    commit: edits.commit,
    write: edits.write,
    reset: edits.reset,
    resets: edits.resets,
    resetBy: edits.resetBy,
    editOptions: edits.editOptions,
    compareTo,
    surfaceName: props.surfaceName,
    selectPath: props.onSelectPath,
    selectedPath: props.selectedPath,
    bodyHeight: maxHeight,
    fill,
    view,
    // A pick opens a collapsed viewer too, or the chosen view would stay out of sight.
    pick(next) {
      show(next)
      setCollapsed(false)
    },
    available,
  })

  const [wraps, setWraps] = useState(true)
  const isCodeShown = view === 'code' && !isCollapsed
  // The panes are first drawn, and their chunk first asked for, when a view other than code has
  // been shown. From then on they stay mounted and are merely hidden.
  const hasPanes = seen.some((other) => other !== 'code')

  return (
    <>
      <div
        ref={setHome}
        className={isElsewhere ? undefined : 'contents'}
        // So that the page around stays where it is.
        style={isElsewhere ? { height: leftHeight } : undefined}
      />
      <KeptPortal container={isElsewhere ? screen : home}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it only loads what will be pressed next. */}
        <div
          ref={box}
          data-orvek-json=""
          data-view={view}
          data-streaming={streaming ? '' : undefined}
          className={cn(
            VIEWER_BOX_CLASS,
            fill && 'h-full min-h-0 flex-1',
            isElsewhere ? 'rounded-none border-0' : props.className,
          )}
          onPointerEnter={prepare}
          onFocus={prepare}
          onTouchStart={prepare}
        >
          <JsonHeader
            ctx={ctx}
            label={label}
            leading={props.leading}
            blockType={props.blockType}
            isApplied={edits.isApplied}
            isCollapsed={isCollapsed}
            onCollapse={setCollapsed}
            className={isElsewhere ? 'pe-9' : undefined}
          >
            <HeaderEnd
              ctx={ctx}
              wraps={wraps}
              onWrap={setWraps}
              isFullScreen={isFullScreen}
              onFullScreen={goFullScreen}
              agentCopy={props.agentCopy}
              copyPresets={props.copyPresets}
              moreActions={props.moreActions}
            />
          </JsonHeader>
          <CodePane
            ctx={ctx}
            isShown={isCodeShown}
            isRead={isRead}
            streamedText={streaming ? text : undefined}
            isText={text !== undefined}
            wraps={wraps}
            onWrap={setWraps}
            defaultDepth={props.defaultDepth}
            highlight={props.highlight}
            find={props.find}
            lineNumbers={props.lineNumbers}
          />
          {hasPanes && (
            <div
              hidden={isCodeShown || isCollapsed || view === 'code'}
              className={cn(fill && 'flex min-h-0 flex-1 flex-col')}
            >
              <LazyPanes view={isCollapsed ? 'code' : view} seen={seen} context={ctx} />
            </div>
          )}
        </div>
      </KeptPortal>
      {isFullScreen && <LazyFullScreen title={ctx.label} slotRef={moveTo} onClose={() => setLeftHeight(undefined)} />}
    </>
  )
}
