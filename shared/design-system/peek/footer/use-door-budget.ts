import { useLayoutEffect, useRef, useState } from 'react'
import { PIXELS_PER_REM } from '../card/sizes'
import { DOOR_GAP_PX, DOOR_SIZE, doorBudget, PRIMARY_MARGINS_PX, PRIMARY_MIN_WIDTH } from './budget'

/** On what keeps its natural width on the strip, whatever the doors need. */
export const KEEPS_WIDTH = { 'data-peek-keeps-width': '' }

interface StripContent {
  readonly form: 'card' | 'sheet'
  readonly fixedDoors: number
  readonly primary: 'none' | 'fills' | 'natural'
  /** Changes with whatever changes the natural widths, such as labels. */
  readonly widthsKey: string
}

const pixels = (length: string) => Number.parseFloat(length) || 0

function measure(strip: HTMLElement, { form, fixedDoors, primary }: Omit<StripContent, 'widthsKey'>) {
  const { paddingLeft, paddingRight } = getComputedStyle(strip)
  const width = strip.clientWidth - pixels(paddingLeft) - pixels(paddingRight)
  if (width <= 0) return { width }

  // Doors grow with the person's text size, so all is reckoned as if that were the usual one.
  const scale = pixels(getComputedStyle(document.documentElement).fontSize) / PIXELS_PER_REM
  const widthOf = (element: HTMLElement | null) => (element?.offsetWidth ?? 0) / scale
  const kept = [...strip.querySelectorAll<HTMLElement>('[data-peek-keeps-width] > *')]
  const primaryWidth =
    primary === 'fills'
      ? Math.max(PRIMARY_MIN_WIDTH[form], widthOf(strip.querySelector('[data-open-control]')))
      : widthOf(strip.querySelector('.orvek-peek-primary'))
  const reserved = kept.reduce(
    (sum, element) => sum + widthOf(element) + DOOR_GAP_PX,
    primary === 'none' ? 0 : primaryWidth + PRIMARY_MARGINS_PX,
  )
  return { width, budget: doorBudget({ available: width / scale, reserved, fixedDoors, doorSize: DOOR_SIZE[form] }) }
}

/** The strip's reference, and its budget of plain doors once that is measured. A mere redraw measures nothing. */
export function useDoorBudget({ form, fixedDoors, primary, widthsKey }: StripContent) {
  const ref = useRef<HTMLDivElement>(null)
  const [budget, setBudget] = useState<number>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for the widths that are read.
  useLayoutEffect(() => {
    const strip = ref.current
    if (!strip) return
    let measuredWidth = 0
    const update = () => {
      const { width, budget } = measure(strip, { form, fixedDoors, primary })
      measuredWidth = width
      setBudget(budget)
    }
    update()
    // It also tells of its own start, and of a second line.
    const sizes = new ResizeObserver(
      ([entry]) => Math.abs((entry?.contentRect.width ?? 0) - measuredWidth) >= 1 && update(),
    )
    sizes.observe(strip)
    return () => sizes.disconnect()
  }, [form, fixedDoors, primary, widthsKey])
  return [ref, budget] as const
}
