/*
 * Puts two panes beside each other, one with a size in px that can be folded to nothing. The panel
 * library holds the real layout: effects send it folding commands through `pane`, and its resize
 * events come back through `readCollapsed`, which updates the state and tells the owner. A layout
 * kept in storage goes in as the group's default and outranks `defaultCollapsed`, but not
 * `collapsed`.
 */
import { flag, knownWord, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { pageStorage } from '@quendal/kit/page-storage'
import { type ReactNode, useId, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useDefaultLayout, usePanelRef } from 'react-resizable-panels'
import { splitLayouts } from './kept-layout'
import { ResizableHandle, ResizablePanel, ResizablePanelGroup, type ResizablePanelGroupProps } from './panels'

/** Which panes a phone shows: both, one above the other, or one. */
const NARROW_FORMS = { stack: '', leading: '', trailing: '' }

export interface ResizableSplitProps extends Omit<ResizablePanelGroupProps, 'defaultLayout' | 'orientation'> {
  /** Stands in the pane that has a size of its own, in px. */
  leading: ReactNode
  handleLabel: string
  leadingLabel: string
  trailingLabel: string
  defaultSize?: number
  minSize?: number
  maxSize?: number
  collapsible?: boolean
  collapsed?: boolean
  /**
   * Counts only while `collapsed` is not given and no layout is kept for this split.
   */
  defaultCollapsed?: boolean
  onCollapsedChange?: (collapsed: boolean) => void
  /** Under this name the page remembers the layout that a person gave it. */
  autosaveId?: string
  narrow?: Word<keyof typeof NARROW_FORMS>
  /** Where the sized pane stands. */
  side?: Word<'leading' | 'trailing'>
}

/** Two panes beside each other. One of them keeps its width, and can be folded away. */
export function ResizableSplit(props: ResizableSplitProps) {
  const { leading, children, handleLabel, leadingLabel, trailingLabel, autosaveId, narrow, side, ...others } = props
  const {
    defaultSize = 280,
    minSize = 200,
    maxSize = 480,
    collapsible = true,
    collapsed,
    defaultCollapsed = false,
    onCollapsedChange,
    onLayoutChanged,
    className,
    ...rest
  } = others
  // Panel ids differ for each split on the page, even where two share an `autosaveId`. The group's
  // id is the stable one: 'mail' gives 'orvek-split:mail'.
  const ownId = useId()
  const idPrefix = `${ownId}-`
  const groupId = autosaveId ? `orvek-split:${autosaveId}` : `${idPrefix}split`
  const isTrailing = side === 'trailing'
  // The word names the pane that stays: with 'trailing' the sized pane gets `phoneHidden`, with
  // 'leading' the other one does.
  const narrowForm = knownWord(NARROW_FORMS, narrow) ?? 'stack'
  const paneIds = [`${idPrefix}leading`, `${idPrefix}trailing`]

  const layouts = useMemo(
    () => splitLayouts(autosaveId ? pageStorage('localStorage') : undefined, idPrefix),
    [autosaveId, idPrefix],
  )
  // The ids must follow the order in which the panes are drawn. `toReversed` makes a copy, so
  // `paneIds[0]` still belongs to the sized pane on either side.
  const kept = useDefaultLayout({
    id: groupId,
    panelIds: isTrailing ? paneIds.toReversed() : paneIds,
    storage: layouts,
    // The window's size changes the layout too, and one narrow window would spoil it for good.
    onlySaveAfterUserInteractions: true,
  })

  const pane = usePanelRef()
  const paneElement = useRef<HTMLDivElement>(null)
  const handle = useRef<HTMLDivElement>(null)
  const [isCollapsed, setCollapsed] = useState(collapsed ?? defaultCollapsed)
  // The fold state last reported. It is a ref so that `readCollapsed` sees its newest value at
  // once, even between two draws.
  const reported = useRef(isCollapsed)
  // With `defaultCollapsed` true and a kept layout this is false, and the kept width stands. A
  // given `collapsed` decides by itself, false included.
  const startsCollapsed = useLatestRef(collapsed ?? (defaultCollapsed && !kept.defaultLayout))

  // Both dependencies are refs that stay the same, so this runs on mounting and not at later
  // changes.
  useLayoutEffect(() => {
    if (startsCollapsed.current) pane.current?.collapse()
  }, [pane, startsCollapsed])

  // Undefined means that the split looks after its own folding. `reported` is left alone here, so
  // a fold that the owner asked for also comes back through `onCollapsedChange`.
  useLayoutEffect(() => {
    if (collapsed === undefined) return
    setCollapsed(collapsed)
    if (collapsed) pane.current?.collapse()
    else pane.current?.expand()
  }, [collapsed, pane])

  // A layout effect, because it must run right after the draw that makes the pane inert, while the
  // browser still knows which element had the focus. The separator takes over, being the way to
  // open the pane again.
  useLayoutEffect(() => {
    // Folded away, the pane is out of the keyboard's reach.
    if (isCollapsed && paneElement.current?.contains(document.activeElement)) handle.current?.focus()
  }, [isCollapsed])

  // Dragging fires many resizes, and only a change between folded and open gets through. From 280
  // to 300 both answers are false and nothing happens; from 200 to 0 the answer turns true and is
  // reported once.
  function readCollapsed(): void {
    const now = pane.current?.isCollapsed() ?? false
    if (now === reported.current) return
    reported.current = now
    setCollapsed(now)
    onCollapsedChange?.(now)
  }

  const sizedPane = (
    <ResizablePanel
      key="leading"
      id={paneIds[0]}
      panelRef={pane}
      elementRef={paneElement}
      data-slot="resizable-split-leading"
      role="region"
      aria-label={leadingLabel}
      inert={isCollapsed}
      phoneHidden={narrowForm === 'trailing'}
      className="flex h-full flex-col"
      defaultSize={defaultSize}
      minSize={minSize}
      maxSize={maxSize}
      collapsible={collapsible}
      collapsedSize={0}
      groupResizeBehavior="preserve-pixel-size"
      onResize={readCollapsed}
    >
      {leading}
    </ResizablePanel>
  )
  const otherPane = (
    <ResizablePanel
      key="trailing"
      id={paneIds[1]}
      data-slot="resizable-split-trailing"
      role="region"
      aria-label={trailingLabel}
      phoneHidden={narrowForm === 'leading'}
      className="flex h-full min-w-0 flex-col"
    >
      {children}
    </ResizablePanel>
  )
  // The keys let React move the panes when `side` changes, instead of building them anew and
  // losing what their content holds.
  return (
    <ResizablePanelGroup
      id={groupId}
      orientation="horizontal"
      data-slot="resizable-split"
      data-orvek-split-narrow={narrowForm}
      data-orvek-split-side={isTrailing ? 'trailing' : undefined}
      phoneSinglePane={narrowForm !== 'stack'}
      data-collapsed={flag(isCollapsed)}
      className={cn('min-w-0', className)}
      defaultLayout={kept.defaultLayout}
      onLayoutChanged={(layout, meta) => {
        // The caller's handler is taken out of `rest` and called from here. Spread with the others
        // it would replace this one, and no layout would be kept.
        kept.onLayoutChanged(layout, meta)
        onLayoutChanged?.(layout, meta)
      }}
      {...rest}
    >
      {isTrailing ? otherPane : sizedPane}
      <ResizableHandle key="handle" elementRef={handle} aria-label={handleLabel} data-slot="resizable-split-handle" />
      {isTrailing ? sizedPane : otherPane}
    </ResizablePanelGroup>
  )
}
