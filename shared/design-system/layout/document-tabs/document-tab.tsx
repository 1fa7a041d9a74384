/*
 * Draws one tab and turns its clicks, keys, middle presses and drags into calls on the strip from
 * StripContext, which holds the selection, the dragged tab and the drop target. A mouse drags
 * through the browser's drag events and a finger through startPointerDrag, but both report to the
 * strip by startDrag and aim. The caller's handlers run before the tab's own, and preventDefault
 * in them holds back selecting, closing by middle click and starting a drag. The data attributes
 * are read by other code too, such as the menu of all tabs.
 */
import { isText } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { isFingerEvent } from '@quendal/design-system/finger-pointers'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { startPointerDrag } from '@quendal/design-system/window-drag/pointer-drag'
import { PinGlyph, XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { type ComponentProps, type MouseEvent, type ReactNode, use, useRef } from 'react'
import { type DropTarget, StripContext, TAB, TAB_ATTR } from './strip-context'
import { tabsIn } from './use-shown-tabs'

const DRAG_TYPE = 'application/x-orvek-document-tab'
const MIDDLE_BUTTON = 1
const FINGER_DRAGS_FROM_PX = 8

export interface DocumentTabProps extends Omit<ComponentProps<'div'>, 'children'> {
  /** Its id in the strip. */
  value: string
  label: ReactNode
  /** The label as a text, for the menu and for the names of buttons. */
  menuLabel?: string
  icon?: ReactNode
  /** It has changes that are not saved. */
  dirty?: boolean
  /** A pinned tab can't be closed. */
  pinned?: boolean
  /** It counts as selected, beside the selected one. */
  joined?: boolean
  closable?: boolean
  closeLabel?: string
  adornment?: ReactNode
  /** Only the selected tab shows them. */
  actions?: ReactNode
}

/** Some systems begin to scroll by a middle press, and then the tab never hears of its click. */
function preventScrolling(event: MouseEvent): void {
  // Other buttons are left alone, since preventing a left press would also keep the focus from
  // moving.
  if (event.button === MIDDLE_BUTTON) event.preventDefault()
}

/** Where the dragged tab would land; nothing over itself, or where no tab is. */
function targetAt(tab: HTMLElement | undefined, dragged: string, x: number): DropTarget | undefined {
  const value = tab?.dataset.value
  if (!tab || value === undefined || value === dragged) return undefined
  const { left, width } = tab.getBoundingClientRect()
  const isRtl = getComputedStyle(tab).direction === 'rtl'
  // The comparison with the middle comes first and is then flipped for right-to-left. For a tab
  // from 100 with a width of 120 the middle is 160: x = 130 gives "before" in left-to-right text
  // and "after" in right-to-left.
  return { value, side: x < left + width / 2 !== isRtl ? 'before' : 'after' }
}

/**
 * Without a menuLabel, a label that isn't a text makes the id stand in the menu and in the name of
 * the close button.
 */
export function DocumentTab({
  value,
  label,
  menuLabel = isText(label) ? String(label) : value,
  icon,
  dirty = false,
  pinned = false,
  joined = false,
  closable = true,
  closeLabel,
  adornment,
  actions,
  className,
  ref,
  ...props
}: DocumentTabProps) {
  const strip = use(StripContext)
  if (!strip) throw new Error('DocumentTab renders inside DocumentTabs.')
  const tab = useRef<HTMLDivElement>(null)
  useNextFocus(tab, TAB)
  const isSelected = strip.selected === value
  // Undefined for a pinned or unclosable tab and for a strip without close. The close button, the
  // middle click and data-closable all hang on this one value.
  const close = closable && !pinned ? strip.close : undefined
  // A finger drag outlives the render it began in, so its callbacks go through this ref instead of
  // the strip they closed over.
  const latestStrip = useLatestRef(strip)

  /** The engine drags by the mouse alone. */
  function dragByFinger(press: PointerEvent, tabList: Element | null): void {
    // Kept outside the callbacks because the end of the drag needs the target of the last move.
    let target: DropTarget | undefined
    startPointerDrag(press, {
      threshold: FINGER_DRAGS_FROM_PX,
      onStart: () => latestStrip.current.startDrag(value),
      onMove(_, { clientX }) {
        // The left edge belongs to a tab and the right edge doesn't, so a point where two tabs
        // meet finds just one. Only x counts, and the finger may stray above or below the strip.
        const isBelow = ({ left, right }: DOMRect) => left <= clientX && clientX < right
        const below = tabsIn(tabList).find((other) => isBelow(other.getBoundingClientRect()))
        target = targetAt(below, value, clientX)
        latestStrip.current.aim(target)
      },
      onEnd(_, { started, cancelled }) {
        // A press that never moved far enough has nothing to drop. A cancelled drag still calls
        // drop, without a target, so that the strip hears of its end.
        if (started) latestStrip.current.drop(value, cancelled ? undefined : target)
      },
    })
  }
  // React would write a false data attribute as "false", and readers that go by its presence would
  // take that for yes.
  const marked = (on: boolean) => (on ? 'true' : undefined)

  // Props from the caller can replace the role, tabIndex and draggable above them. The ref, data
  // attributes, class and handlers below them stay in force, and the handlers call the caller's
  // own.
  return (
    <div
      role="tab"
      aria-selected={isSelected || joined || undefined}
      tabIndex={strip.tabStop === value ? 0 : -1}
      draggable={strip.reorders || undefined}
      {...props}
      ref={useMergedRefs(tab, ref)}
      {...{ [TAB_ATTR]: '' }}
      data-value={value}
      data-label={menuLabel}
      data-active={marked(isSelected)}
      data-joined={marked(joined)}
      data-dirty={marked(dirty)}
      data-closable={marked(close !== undefined)}
      data-dragging={marked(strip.dragged === value)}
      data-drop={strip.target?.value === value ? strip.target.side : undefined}
      className={cn('orvek-document-tab', className)}
      onClick={(event) => {
        props.onClick?.(event)
        if (!event.defaultPrevented) strip.select(value)
      }}
      onKeyDown={(event) => {
        props.onKeyDown?.(event)
        // Keys also bubble up from elements inside the tab, and those must keep their own Enter
        // and Space.
        const selects = (event.key === 'Enter' || event.key === ' ') && event.target === event.currentTarget
        if (!selects || event.defaultPrevented || isImeKey(event)) return
        // Space would scroll the page otherwise.
        event.preventDefault()
        strip.select(value)
      }}
      onPointerDown={(event) => {
        props.onPointerDown?.(event)
        const { nativeEvent, currentTarget, target, isPrimary, defaultPrevented } = event
        // React's events also rise from menus that open in a tab.
        const isOnTab = isPrimary && !defaultPrevented && currentTarget.contains(target as Node)
        if (strip.reorders && isOnTab && isFingerEvent(nativeEvent)) {
          dragByFinger(nativeEvent, currentTarget.closest('[role=tablist]'))
        }
      }}
      onMouseDown={(event) => {
        props.onMouseDown?.(event)
        if (close) preventScrolling(event)
      }}
      onAuxClick={(event) => {
        props.onAuxClick?.(event)
        if (event.button === MIDDLE_BUTTON && !event.defaultPrevented) close?.(value)
      }}
      onDragStart={(event) => {
        props.onDragStart?.(event)
        if (!strip.reorders || event.defaultPrevented) return
        event.dataTransfer.effectAllowed = 'move'
        // The tab's own type carries the id, while text/plain carries the readable label for other
        // places that take text.
        event.dataTransfer.setData(DRAG_TYPE, value)
        event.dataTransfer.setData('text/plain', menuLabel)
        strip.startDrag(value)
      }}
      onDragOver={(event) => {
        props.onDragOver?.(event)
        // Nothing from this strip is being dragged, so a file or a foreign text is not accepted.
        // Accepting takes preventDefault, without which the browser refuses the drop.
        if (strip.dragged === undefined) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'move'
        strip.aim(targetAt(event.currentTarget, strip.dragged, event.clientX))
      }}
      onDragEnd={(event) => {
        props.onDragEnd?.(event)
        // The browser sends dragend after a drop as well as after an abandoned drag.
        strip.endDrag()
      }}
    >
      {pinned && (
        <span role="img" aria-label="Pinned" className="orvek-document-tab-icon">
          <PinGlyph />
        </span>
      )}
      {icon && (
        <span aria-hidden className="orvek-document-tab-icon">
          {icon}
        </span>
      )}
      <span className="orvek-document-tab-label">{label}</span>
      {adornment && <span className="orvek-document-tab-adornment">{adornment}</span>}
      {isSelected && actions && (
        // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the events of its buttons from the tab.
        <span
          className="orvek-document-tab-actions"
          onClick={stopPropagation}
          onAuxClick={stopPropagation}
          onKeyDown={stopPropagation}
          onMouseDown={stopPropagation}
        >
          {actions}
        </span>
      )}
      {close ? (
        <button
          type="button"
          tabIndex={-1}
          className="orvek-document-tab-close"
          aria-label={closeLabel ?? `Close ${menuLabel}${dirty ? ' (unsaved changes)' : ''}`}
          title={dirty ? 'Unsaved changes — close' : 'Close'}
          onMouseDown={(event) => {
            // The press no longer reaches the tab's own handler, so the middle button has to be
            // dealt with here again.
            event.stopPropagation()
            preventScrolling(event)
          }}
          onClick={(event) => {
            // Otherwise the click would go on to the tab and select what is being closed.
            event.stopPropagation()
            close(value)
          }}
        >
          {dirty && <span aria-hidden className="orvek-document-tab-dot" />}
          <XGlyph />
        </button>
      ) : (
        dirty && <UnsavedDot />
      )}
    </div>
  )
}

/**
 * The dot has a name here because it stands alone. The dot in the close button is hidden instead,
 * as that button's name already speaks of unsaved changes.
 */
export const UnsavedDot = () => <span role="img" aria-label="Unsaved changes" className="orvek-document-tab-dot" />
