import { measureTextareaHeight } from '@quendal/design-system/measure-textarea'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'

type ElementRef<Kind = HTMLElement> = RefObject<Kind | null>

export interface CompactChatRowLifeProps {
  stacked: boolean
  onStackedChange: (stacked: boolean) => void
  rowRef: ElementRef
  textCellRef: ElementRef
  probe: { textRef: ElementRef<HTMLTextAreaElement>; text: string; width: number }
}

const FALLBACK_LINE_PX = 24
const WRAP_SLACK_PX = 2
const FADE = { duration: 140, easing: 'ease-out' }
const SIDE_PARTS = ':scope > :is([data-adaptive-part=lead], [data-adaptive-part=trail])'

function wraps(text: HTMLTextAreaElement, widthPx: number | undefined): boolean {
  // To measure at a second width would take long in a long text.
  if (text.value.includes('\n')) return true
  const { lineHeight, paddingTop, paddingBottom } = getComputedStyle(text)
  const oneLine =
    (Number.parseFloat(lineHeight) || FALLBACK_LINE_PX) +
    Number.parseFloat(paddingTop) +
    Number.parseFloat(paddingBottom)
  return measureTextareaHeight(text, { widthPx }) > oneLine + WRAP_SLACK_PX
}

/** Decides when a composer row stacks its text above its buttons, and when it is one pill again. Draws nothing. */
export function CompactChatRowLife({ stacked, onStackedChange, rowRef, textCellRef, probe }: CompactChatRowLifeProps) {
  /** What the buttons take of the pill's width. Stacked, the text is judged at the width it would have there. */
  const [pillInset, setPillInset] = useState(0)
  const insetInUse = stacked ? pillInset : 0
  const wrapped = useRef<boolean>(undefined)
  const drawnStacked = useRef(stacked)

  const measurePillInset = useEffectEvent(() => {
    if (stacked || !rowRef.current || !textCellRef.current) return
    const inset = Math.round(
      rowRef.current.getBoundingClientRect().width - textCellRef.current.getBoundingClientRect().width,
    )
    if (inset > 0) setPillInset(inset)
  })

  useEffect(() => {
    const sizes = new ResizeObserver(() => measurePillInset())
    for (const { current } of [rowRef, textCellRef]) if (current) sizes.observe(current)
    return () => sizes.disconnect()
  }, [rowRef, textCellRef])

  const judge = useEffectEvent(() => {
    const text = probe.textRef.current
    if (!text) return
    const wrapsNow = wraps(text, stacked ? Math.max(0, text.offsetWidth - pillInset) : undefined)
    if (wrapsNow === wrapped.current) return
    wrapped.current = wrapsNow
    if (wrapsNow === stacked) return
    measurePillInset()
    onStackedChange(wrapsNow)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what changes the answer, read from the page.
  useLayoutEffect(() => judge(), [probe.text, probe.width, insetInUse, onStackedChange])

  useLayoutEffect(() => {
    if (drawnStacked.current === stacked) return
    drawnStacked.current = stacked
    if (prefersReducedMotion()) return
    for (const part of rowRef.current?.querySelectorAll(SIDE_PARTS) ?? []) part.animate({ opacity: [0, 1] }, FADE)
  }, [stacked, rowRef])

  return null
}
