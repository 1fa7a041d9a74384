/*
 * Draws a strip of document tabs and handles keys, drops and scrolling for it. The page owns the
 * selection and the order: a key, a drop or a pick from the menu only calls back, and the strip
 * changes once new props or tabs arrive. What is drawn is read back from the DOM by useShownTabs,
 * which supplies the order when tabOrder is absent and tells whether the menu of all tabs is
 * needed. The state of a drag lives here and reaches the tabs through StripContext. Separate hooks
 * give focus back to a newly selected tab, scroll it into view and turn the wheel sideways.
 */
import { cn } from '@quendal/design-system/cn'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { useScrollEdgeAttributes } from '@quendal/design-system/scroll-fade/use-scroll-mask-fade'
import { PlusGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import {
  Children,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { AllTabsMenu } from './all-tabs-menu'
import { droppedOrder, tabByKey, wayToReveal } from './moves'
import { type DropTarget, type Strip, StripContext, TAB } from './strip-context'
import { tabsIn, useShownTabs } from './use-shown-tabs'

export interface DocumentTabsProps {
  'aria-label'?: string
  /** The selected tab. */
  value: string | null
  /**
   * Arrow keys, Home and End call this too, even when they lead back to the selected tab, as they
   * do in a strip of one.
   */
  onValueChange(value: string): void
  /** Tabs can be closed. What happens to changes that are not saved is up to it. */
  onClose?(value: string): void
  /** Tabs can be dragged into another order. */
  onReorder?(order: string[], moved: { value: string; index: number }): void
  onAdd?(): void
  addLabel?: string
  addDisabled?: boolean
  addSide?: 'start' | 'end'
  onMenuOpenChange?(open: boolean): void
  lead?: ReactNode
  trail?: ReactNode
  /** A tab before the others, which doesn't scroll away. */
  anchoredTab?: ReactNode
  /** For a strip that draws its tabs in another order than the one that people see. */
  tabOrder?: readonly string[]
  /** Stands where the tabs would. */
  empty?: ReactNode
  children?: ReactNode
}

const TAB_LIST = { role: 'tablist', 'aria-orientation': 'horizontal' } as const
/** A list of tabs without any would be announced as broken. */
const EMPTY_LIST = { role: 'group' } as const

/** Open documents, as tabs that can be closed, dragged and scrolled. */
export function DocumentTabs({
  'aria-label': name,
  value,
  onValueChange,
  onClose,
  onReorder,
  onAdd,
  addLabel = 'New tab',
  addDisabled,
  addSide = 'end',
  onMenuOpenChange,
  lead,
  trail,
  anchoredTab,
  tabOrder,
  empty,
  children,
}: DocumentTabsProps) {
  // Focus within root counts as still in the strip. The tabList also holds the anchored tab, while
  // list is only the part that scrolls.
  const root = useRef<HTMLDivElement>(null)
  const tabList = useRef<HTMLDivElement>(null)
  const list = useRef<HTMLDivElement>(null)
  const edges = useScrollEdgeAttributes('scroll')
  const shown = useShownTabs(tabList, list)
  const [isMenuOpen, setMenuOpen] = useState(false)
  // Undefined while nothing is dragged. The target is missing until one is aimed at.
  const [drag, setDrag] = useState<{ readonly value: string; readonly target?: DropTarget | undefined }>()
  const expectFocus = useFocusWhenSelected(root, tabList, value)
  useSelectedInView(list, value, shown.overflows)
  useSidewaysWheel(list)

  const order = tabOrder ?? shown.ids
  // If the selected tab is not drawn, or none is selected, the first one becomes the tab stop, so
  // the keyboard can still enter the strip.
  const isSelectedShown = value !== null && shown.ids.includes(value)
  const strip: Strip = {
    selected: value,
    tabStop: isSelectedShown ? value : shown.ids[0],
    dragged: drag?.value,
    target: drag?.target,
    reorders: onReorder !== undefined,
    select: onValueChange,
    close: onClose,
    startDrag: (dragged) => setDrag({ value: dragged }),
    aim: (target) =>
      setDrag((now) => {
        // Handing back the same object for an unchanged target lets React skip the render, however
        // often a drag reports it. Without a drag the state stays undefined, so a late aim cannot
        // start one.
        const isSame = now?.target?.value === target?.value && now?.target?.side === target?.side
        return now && !isSame ? { value: now.value, target } : now
      }),
    // Ends the drag first, whatever comes of it. With the order A, B, C, dropping A after B
    // reports B, A, C and index 1, since the index counts without the dragged tab. A target that
    // is missing, gone or the dragged tab itself reports nothing.
    drop(dragged, target) {
      setDrag(undefined)
      const dropped = target && droppedOrder(order, dragged, target)
      if (dropped) onReorder?.(dropped.order, { value: dragged, index: dropped.index })
    },
    endDrag: () => setDrag(undefined),
  }

  function closeByKey(tab: HTMLElement, id: string): void {
    const tabs = tabsIn(tab.closest('[role=tablist]'))
    const place = tabs.indexOf(tab)
    const neighbour = tabs[place + 1] ?? tabs[place - 1]
    // Focus moves before onClose, because it would be lost with the tab if the page removes that.
    // The next tab gets it, or the previous one at the end. If the closed tab was selected, the
    // neighbour is also expected, in case the page selects it and draws it anew.
    neighbour?.focus()
    if (id === value && neighbour) expectFocus(neighbour.dataset.value)
    onClose?.(id)
  }

  function handleKey(event: KeyboardEvent<HTMLDivElement>): void {
    const { currentTarget, target, key } = event
    // React's events also rise from the buttons of a tab, and from menus that open there.
    const isOnTab = target instanceof HTMLElement && target.matches(TAB) && currentTarget.contains(target)
    if (!isOnTab || event.defaultPrevented || isImeKey(event)) return
    // Combinations with a modifier are left to the browser and the page.
    if (event.shiftKey || event.altKey || event.ctrlKey || event.metaKey) return
    const from = target.dataset.value ?? ''
    if (key === 'Delete' || key === 'Backspace') {
      if (!onClose || !target.dataset.closable) return
      event.preventDefault()
      // A key that is held would close one tab after another.
      if (!event.repeat) closeByKey(target, from)
      return
    }
    // Any key but the arrows to the sides, Home and End gives undefined and keeps its usual
    // effect.
    const next = tabByKey(order, from, key, getComputedStyle(currentTarget).direction === 'rtl')
    if (next === undefined) return
    event.preventDefault()
    tabsIn(currentTarget)
      .find(({ dataset }) => dataset.value === next)
      ?.focus()
    // Must come before onValueChange. For the tab that is already selected no effect would run to
    // clear the expectation, and it would linger until a later selection.
    if (next !== value) expectFocus(next)
    onValueChange(next)
  }

  const add = onAdd && (
    <button
      type="button"
      className="orvek-document-tabs-end"
      data-side={addSide}
      aria-label={addLabel}
      title={addLabel}
      disabled={addDisabled}
      onClick={() => onAdd()}
    >
      <PlusGlyph />
    </button>
  )
  // Children.toArray leaves out null, undefined and booleans, so a condition that yields no tab
  // counts as empty.
  const isEmpty = !anchoredTab && Children.toArray(children).length === 0
  return (
    <StripContext value={strip}>
      <div ref={root} data-orvek-control="document-tabs" className="orvek-document-tabs">
        {addSide === 'start' && add}
        {lead && <div className="orvek-document-tabs-lead">{lead}</div>}
        {/* biome-ignore lint/a11y/noStaticElementInteractions: its role stands below. */}
        <div
          ref={tabList}
          {...(isEmpty ? EMPTY_LIST : TAB_LIST)}
          {...{ 'aria-label': name, 'aria-multiselectable': shown.someJoined || undefined }}
          className="orvek-document-tabs-tablist"
          onKeyDown={handleKey}
          onDragOver={(event) => drag && event.preventDefault()}
          onDrop={(event) => {
            // Without a drag from this strip, such as when a file is dropped, the event is left
            // alone.
            if (!drag) return
            event.preventDefault()
            strip.drop(drag.value, drag.target)
          }}
        >
          {anchoredTab}
          <div
            ref={useMergedRefs<HTMLDivElement>(list, edges.ref)}
            className="orvek-document-tabs-list"
            data-overflow="scroll"
            {...edges.attributes}
          >
            {isEmpty ? <div className="orvek-document-tabs-empty">{empty}</div> : children}
          </div>
        </div>
        {/* Taken away while it is open, the menu would never report that it closed. */}
        {(shown.overflows || isMenuOpen) && (
          <AllTabsMenu
            tabs={() => tabsIn(tabList.current)}
            order={tabOrder}
            selected={value}
            onSelect={onValueChange}
            onOpenChange={(open) => {
              setMenuOpen(open)
              onMenuOpenChange?.(open)
            }}
          />
        )}
        {addSide === 'end' && add}
        {trail && <div className={cn('orvek-document-tabs-trail')}>{trail}</div>}
      </div>
    </StripContext>
  )
}

type Box = RefObject<HTMLElement | null>

/** The page may draw a selected tab anew. It gets the keyboard again, unless a person has moved that elsewhere. */
function useFocusWhenSelected(root: Box, tabList: Box, value: string | null): (value: string | undefined) => void {
  const expected = useRef<string>(undefined)
  useLayoutEffect(() => {
    const isExpected = value !== null && expected.current === value
    // Cleared at every change of the selection, met or not. If B was expected and the page selects
    // C, a later selection of B does not pull focus back.
    expected.current = undefined
    const { activeElement } = document
    // When the focused element is removed, focus falls back to the body, so that counts as free
    // too.
    const isFree = activeElement === null || activeElement === document.body || root.current?.contains(activeElement)
    if (!isExpected || !isFree) return
    tabsIn(tabList.current)
      .find((tab) => tab.dataset.value === value)
      ?.focus()
  }, [root, tabList, value])
  return (next) => {
    expected.current = next
  }
}

function useSelectedInView(list: Box, value: string | null, overflows: boolean): void {
  useEffect(() => {
    const strip = list.current
    // Only tabs within the scrolling list are searched, so selecting the anchored tab scrolls
    // nothing. As overflows is a dependency, the tab is also revealed when the strip becomes too
    // narrow.
    const tab = overflows && tabsIn(strip).find(({ dataset }) => dataset.value === value)
    if (!strip || !tab) return
    const isRtl = getComputedStyle(strip).direction === 'rtl'
    const left = wayToReveal(tab.getBoundingClientRect(), strip.getBoundingClientRect(), isRtl)
    if (left !== 0) strip.scrollBy({ left, behavior: prefersReducedMotion() ? 'instant' : 'smooth' })
  }, [list, value, overflows])
}

/** React listens to the wheel passively, and then the page would scroll too. */
function useSidewaysWheel(list: Box): void {
  useEffect(() => {
    const strip = list.current
    if (!strip) return
    const turn = (event: WheelEvent) => {
      const { deltaX, deltaY } = event
      // Both widths are rounded to whole pixels, so a difference of one is not taken for overflow.
      const overflows = strip.scrollWidth > strip.clientWidth + 1
      // A wheel with Ctrl zooms the page, and a mostly sideways movement already scrolls the strip
      // by itself.
      if (!overflows || deltaY === 0 || event.ctrlKey || Math.abs(deltaY) < Math.abs(deltaX)) return
      event.preventDefault()
      // From right to left, scrollLeft starts at 0 and goes negative, so a turn of 40 down has to
      // subtract 40 to move towards the end.
      strip.scrollLeft += getComputedStyle(strip).direction === 'rtl' ? -deltaY : deltaY
    }
    strip.addEventListener('wheel', turn, { passive: false })
    return () => strip.removeEventListener('wheel', turn)
  }, [list])
}
