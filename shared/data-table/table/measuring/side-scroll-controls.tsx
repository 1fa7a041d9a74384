/*
 * Draws a button for each side of a table that has more to show, and keeps the labels of the heads
 * clear of those buttons. One layout effect reads the scroll box into the state, which decides the
 * buttons. A second one runs after they are in the document, since it measures them, and marks the
 * heads under them. Both listen to scrolling.
 */
import { Button } from '@quendal/design-system/control-button'
import { ChevronLeftGlyph, ChevronRightGlyph } from '@quendal/icons/glyphs'
import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { headClearance, hiddenSides } from './scroll-edges'

const SIDES = {
  left: { name: 'Scroll table left', Glyph: ChevronLeftGlyph },
  right: { name: 'Scroll table right', Glyph: ChevronRightGlyph },
}
const NO_SIDES = { left: false, right: false }
/**
 * Set and removed together with the custom property below; on removal only this attribute is
 * looked for.
 */
const UNDER = 'data-orvek-table-under-scroll-control'
const CLEAR = '--orvek-table-scroll-control-clear'

/** So that a part of what was seen stays in view. */
const SHARE_OF_VIEW = 0.7

/**
 * The computed style also knows a direction that is inherited from further up.
 */
const isRightToLeft = (box: HTMLElement) => getComputedStyle(box).direction === 'rtl'

/** Has the heads under the controls keep their labels clear of them. Only what differs is written. */
function clearHeads(box: HTMLElement, controls: readonly HTMLElement[]) {
  const view = box.getBoundingClientRect()
  const zones = controls.map((control) => control.getBoundingClientRect())
  const heads = [...box.querySelectorAll<HTMLElement>('thead > tr > th[data-orvek-table-column-id]')]
  // All heads are measured before the first is written to, so that no write forces a new layout
  // between two measurements.
  const found = heads.map((head) => {
    const { left, right } = head.getBoundingClientRect()
    return headClearance({ left, right, isRightAligned: head.dataset.align === 'right' }, view, zones)
  })
  for (const [at, head] of heads.entries()) {
    const clearance = found[at]
    if (clearance) {
      if (head.getAttribute(UNDER) !== clearance.side) head.setAttribute(UNDER, clearance.side)
      if (head.style.getPropertyValue(CLEAR) !== `${clearance.px}px`) head.style.setProperty(CLEAR, `${clearance.px}px`)
    } else if (head.hasAttribute(UNDER)) {
      head.removeAttribute(UNDER)
      head.style.removeProperty(CLEAR)
    }
  }
}

/** Scroll a table that is wider than its box, for whoever has neither a wheel for it nor a finger. */
export function SideScrollControls({
  scrollBox,
  drawnFor,
}: {
  scrollBox: RefObject<HTMLElement | null>
  /**
   * Never read: a new value only makes the first effect measure again.
   */
  drawnFor: unknown
}) {
  const [sides, setSides] = useState(NO_SIDES)
  const root = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: other columns may leave nothing to scroll to.
  useLayoutEffect(() => {
    const box = scrollBox.current
    if (!box) return
    const read = () => {
      const hasRows = box.querySelector('tbody tr[data-row-id]') !== null
      const next = hasRows ? hiddenSides(box, isRightToLeft(box)) : NO_SIDES
      // Keeping the old object when nothing differs spares a render at each scroll event, and
      // keeps the effect below from starting over.
      setSides((before) => (before.left === next.left && before.right === next.right ? before : next))
    }
    read()
    box.addEventListener('scroll', read, { passive: true })
    const sizes = new ResizeObserver(read)
    sizes.observe(box)
    return () => {
      box.removeEventListener('scroll', read)
      sizes.disconnect()
    }
  }, [scrollBox, drawnFor])
  useLayoutEffect(() => {
    const [box, controls] = [scrollBox.current, root.current]
    if (!box || !controls) return
    // The buttons stand in the document with the left one first; headClearance wants the right one
    // first, as it takes the first that overlaps.
    const clear = () => clearHeads(box, [...controls.querySelectorAll<HTMLElement>('button')].reverse())
    // This runs even when no button is left: without controls no head needs clearance, so the old
    // marks are removed.
    clear()
    if (!sides.left && !sides.right) return
    // Scrolling moves other heads under the buttons, which stay the same.
    box.addEventListener('scroll', clear, { passive: true })
    return () => box.removeEventListener('scroll', clear)
  }, [scrollBox, sides])

  return (
    <div ref={root} data-orvek-table-scroll-controls="">
      {(['left', 'right'] as const).map((side) => {
        const { name, Glyph } = SIDES[side]
        return (
          sides[side] && (
            <span key={side} data-orvek-table-scroll-control={side}>
              <Button
                size="xs"
                icon={<Glyph />}
                aria-label={name}
                title={name}
                // The arrows scroll too, and the rows are reached sooner without these.
                tabIndex={-1}
                onClick={() => {
                  const box = scrollBox.current
                  // In a box 1000 pixels wide this is 700 to the right or -700 to the left. A
                  // negative step goes left in either reading direction, so the sign needs no
                  // turning.
                  const step = (side === 'left' ? -1 : 1) * (box?.clientWidth ?? 0) * SHARE_OF_VIEW
                  box?.scrollBy({ left: step, behavior: 'smooth' })
                }}
              />
            </span>
          )
        )
      })}
    </div>
  )
}
