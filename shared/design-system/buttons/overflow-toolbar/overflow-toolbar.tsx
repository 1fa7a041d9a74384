/*
 * Draws actions in one row and, whenever widths change, works out how many must move into a menu.
 * An unseen copy of all actions that aren't hidden is measured instead of the row, because folded
 * ones have left the row. The widths go through `countFolded`, whose answer takes that many from
 * the front of the folding order; those indices split the actions between row and menu. Requests
 * from `openToolbarAction` arrive as DOM events on the root element and open the menu if the
 * action is among the folded.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { type ReactElement, type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { countFolded, foldingOrder } from './fit'
import { listenForOpenRequests } from './open-action'
import { ActionButton, ActionPlace, type ToolbarAction } from './toolbar-action'

export interface OverflowMenuFacts {
  readonly actions: readonly ToolbarAction[]
  readonly trigger: ReactElement
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** The action that was asked for. */
  readonly openAt?: string
}

export interface OverflowToolbarProps {
  actions: readonly ToolbarAction[]
  /** Draws the menu of the folded actions around its trigger. */
  renderOverflowMenu: (menu: OverflowMenuFacts) => ReactNode
  renderTooltip?: (button: ReactElement, label: string) => ReactNode
  leading?: ReactNode
  overflowAriaLabel?: string
  /** Keeps room for all actions. */
  holdWidth?: boolean
  className?: string
}

/** All that changes an action's width. */
const signatureOf = (actions: readonly ToolbarAction[]): string =>
  JSON.stringify(
    actions.map(({ id, hideLabel, running, stay, runningLabel, label }) => [
      id,
      hideLabel,
      running,
      stay,
      runningLabel,
      label,
    ]),
  )

/** A row of actions that never wraps: those that do not fit fold into a menu. */
export function OverflowToolbar(props: OverflowToolbarProps) {
  const { leading, overflowAriaLabel = 'More actions', holdWidth, renderTooltip } = props
  // Hidden ones go first, since the folding order, the copy's children and the row all use indices
  // into this list.
  const actions = props.actions.filter(({ hidden }) => !hidden)
  const order = foldingOrder(actions)
  const toolbar = useRef<HTMLDivElement>(null)
  const copy = useRef<HTMLDivElement>(null)
  const leadingPlace = useRef<HTMLSpanElement>(null)
  const count = useFoldedCount({ toolbar, copy, leading: leadingPlace }, order, signatureOf(actions), Boolean(leading))
  // With three actions of which none stays, the order is [2, 1, 0], so a count of 1 folds index 2.
  const folding = new Set(order.slice(0, count))
  const folded = actions.filter((_, index) => folding.has(index))

  const [menu, setMenu] = useState<{ readonly open: boolean; readonly at?: string }>({ open: false })
  // Set while rendering: left open, the menu would spring up by itself at the next fold. The
  // condition no longer holds in the pass that follows, so this doesn't loop.
  if (folded.length === 0 && menu.open) setMenu({ open: false })
  const latestFolded = useLatestRef(folded)
  useEffect(() => {
    if (!toolbar.current) return
    return listenForOpenRequests(toolbar.current, (request) => {
      // Asker and toolbar share the request object. Dispatch is synchronous, so `opened` has to be
      // set before this returns, or the asker would read false.
      if (request.opened || !latestFolded.current.some(({ id }) => id === request.id)) return
      request.opened = true
      setMenu({ open: true, at: request.id })
    })
  }, [latestFolded])

  const more = (
    <Button
      variant="outline"
      placement="toolbar"
      icon={<EllipsisGlyph />}
      aria-label={overflowAriaLabel}
      aria-haspopup="menu"
      title="More actions"
    />
  )
  const buttonOf = (action: ToolbarAction) => {
    const button = <ActionButton action={action} />
    // A running label is shown even when the label is hidden, so such a button needs no tooltip.
    const isIconOnly = action.hideLabel && !(action.running && action.runningLabel)
    return isIconOnly && renderTooltip ? renderTooltip(button, action.label) : button
  }

  return (
    <div ref={toolbar} data-overflow-toolbar="" className={cn('relative min-w-0', props.className)}>
      {/* Clipped, or the copy would let a narrow page scroll sideways. */}
      <div
        aria-hidden
        inert
        className={cn(
          'pointer-events-none overflow-hidden',
          holdWidth ? 'invisible h-0' : 'absolute inset-0 opacity-0',
        )}
      >
        <div ref={copy} className="flex w-max gap-1.5 *:shrink-0">
          {actions.map((action) => (
            <span key={action.id} className="inline-flex">
              {action.measure ?? <ActionButton action={action} />}
            </span>
          ))}
          <span className="inline-flex">{more}</span>
        </div>
      </div>
      <div className="flex items-center justify-end gap-1.5">
        {leading && (
          <span ref={leadingPlace} className="shrink-0">
            {leading}
          </span>
        )}
        {actions.map(
          (action, index) =>
            !folding.has(index) && <ActionPlace key={action.id}>{action.control ?? buttonOf(action)}</ActionPlace>,
        )}
        {folded.length > 0 &&
          props.renderOverflowMenu({
            actions: folded,
            trigger: more,
            open: menu.open,
            // Closing forgets the action that was asked for, so a later opening by hand points at
            // none.
            onOpenChange: (open) => setMenu(({ at }) => ({ open, at: open ? at : undefined })),
            openAt: menu.open ? menu.at : undefined,
          })}
      </div>
    </div>
  )
}

interface Measured {
  readonly toolbar: RefObject<HTMLElement | null>
  readonly copy: RefObject<HTMLElement | null>
  readonly leading: RefObject<HTMLElement | null>
}

const MORE_WIDTH_PX = 28

function useFoldedCount(
  { toolbar, copy, leading }: Measured,
  order: readonly number[],
  signature: string,
  hasLeading: boolean,
): number {
  // The first render folds nothing; the layout effect corrects that before the browser paints.
  const [count, setCount] = useState(0)
  // The order is a new array in each render. As a dependency it would set up the observer anew
  // each time.
  const latestOrder = useLatestRef(order)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the signature stands for the actions' widths.
  useLayoutEffect(() => {
    const [row, shown] = [toolbar.current, copy.current]
    if (!row || !shown) return
    const measure = () => {
      // The copy has one child for each action, in the same order, and the menu button last. That
      // one must be popped before the rest can serve as action widths.
      const widths = [...shown.children].map((child) => child.getBoundingClientRect().width)
      const more = widths.pop() || MORE_WIDTH_PX
      const lead = hasLeading ? leading.current?.getBoundingClientRect().width : undefined
      setCount(countFolded({ available: row.clientWidth, actions: widths, more, leading: lead }, latestOrder.current))
    }
    measure()
    let isFirst = true
    const sizes = new ResizeObserver(() => {
      // It always reports once at first, when all has just been measured.
      if (!isFirst) measure()
      isFirst = false
    })
    sizes.observe(row)
    // The copy is as wide as its content, so a font that loads late is noticed although the
    // signature stays the same.
    sizes.observe(shown)
    return () => sizes.disconnect()
  }, [toolbar, copy, leading, signature, hasLeading, latestOrder])
  return count
}
