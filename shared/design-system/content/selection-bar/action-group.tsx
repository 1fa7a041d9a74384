/*
 * Draws the bar's actions in one fieldset and, while it is narrow and enabled, keeps on the line
 * as many as fit and offers the rest in a menu. Folded actions stay mounted and are only marked:
 * the layout effect measures the page, sets the marks by hand, keeps the elements in a ref and
 * puts their labels in state. The menu draws from the labels, and a press there goes back by place
 * to the element in the ref, so both lists must keep the same order.
 */
import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import { DotsHorizontalIcon15 } from '@quendal/icons/icons-15'
import { clientLazy } from '@quendal/kit/lazy'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { controlOf, countFitting, type FoldedAction, foldedAction } from './fit-actions'

const SelectionBarMore = clientLazy(async () => {
  const { SelectionBarMore } = await import('@quendal/design-system/selection-bar-more')
  return SelectionBarMore
})

/** The style sheet hides what bears it. It stays in the page, where a menu can press it. */
const FOLDED = 'data-folded'

interface ActionGroupProps {
  noun: string
  disabled: boolean
  /** Keeps the actions on one line. Those that find no room fold into a menu. */
  isNarrow: boolean
  children?: ReactNode
}

export function ActionGroup({ noun, disabled, isNarrow, children }: ActionGroupProps) {
  // A narrow row that is disabled is hidden as a whole, so there is nothing to measure.
  const folds = isNarrow && !disabled
  const group = useRef<HTMLFieldSetElement>(null)
  const holder = useRef<HTMLSpanElement>(null)
  const folded = useRef<readonly Element[]>([])
  const [overflow, setOverflow] = useState<readonly FoldedAction[]>([])

  useLayoutEffect(() => {
    const row = group.current
    const more = holder.current
    if (!folds || !row || !more) return

    function fold(line: Element, button: Element): void {
      const actions = [...line.children].filter((child) => child !== button)
      // The marks of the last fold go first, or hidden actions and a hidden menu button would be
      // measured without their real width.
      for (const child of line.children) child.removeAttribute(FOLDED)
      const widthOf = (element: Element) => element.getBoundingClientRect().width
      const count = countFitting({
        room: line.clientWidth,
        gap: Number.parseFloat(getComputedStyle(line).columnGap) || 0,
        actions: actions.map(widthOf),
        more: widthOf(button),
      })
      // With room for 500, no gap, five actions of 120 and a button of 90, three stay (360 + 90 =
      // 450) and the last two fold.
      folded.current = actions.slice(count)
      for (const action of folded.current) action.setAttribute(FOLDED, '')
      button.toggleAttribute(FOLDED, folded.current.length === 0)
      const next = folded.current.map(foldedAction)
      // Keeping the old array when labels and states are equal spares a render on each resize
      // step.
      setOverflow((now) => (JSON.stringify(now) === JSON.stringify(next) ? now : next))
    }

    const foldNow = () => fold(row, more)
    foldNow()
    const sizes = new ResizeObserver(foldNow)
    sizes.observe(row)
    const changes = new MutationObserver(foldNow)
    // The fold's own mark is not in this list, so setting it doesn't call the observer again.
    const attributeFilter = ['disabled', 'aria-disabled']
    changes.observe(row, { subtree: true, childList: true, characterData: true, attributeFilter })
    return () => {
      sizes.disconnect()
      changes.disconnect()
      // React doesn't know of these marks, so they must be taken off here for the actions to show
      // again in a wide bar.
      for (const child of row.children) child.removeAttribute(FOLDED)
    }
  }, [folds])

  const press = (place: number) => {
    // The ref is read at the time of the press, so the place counts in the latest fold.
    const action = folded.current[place]
    if (action) controlOf(action).click()
  }
  return (
    <fieldset
      ref={group}
      disabled={disabled}
      data-narrow={flag(isNarrow)}
      hidden={isNarrow && disabled}
      className="orvek-selection-bar-actions"
    >
      {children}
      {folds && (
        <span ref={holder} data-selection-bar-more="">
          <More noun={noun} overflow={overflow.map((action, place) => ({ ...action, press: () => press(place) }))} />
        </span>
      )}
    </fieldset>
  )
}

/** The menu loads when it is first wanted. */
function More(props: Parameters<typeof SelectionBarMore>[0]) {
  const [isOpened, setOpened] = useState(false)
  if (isOpened) return <SelectionBarMore {...props} />
  // The press asks again, and says when it fails.
  const loadEarly = () => void SelectionBarMore.preload().catch(() => {})
  return (
    <Button
      variant="outline"
      icon={<DotsHorizontalIcon15 />}
      aria-label={`More ${props.noun} actions`}
      aria-haspopup="menu"
      aria-expanded={false}
      onPointerEnter={loadEarly}
      onFocus={loadEarly}
      onClick={async () => {
        // When loading fails this throws, the plain button stays, and the next press can try
        // again.
        await SelectionBarMore.preload()
        setOpened(true)
      }}
    >
      More
    </Button>
  )
}
