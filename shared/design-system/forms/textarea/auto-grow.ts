import { measureTextareaHeight } from '@quendal/design-system/measure-textarea'
import { type CSSProperties, type RefObject, useEffectEvent, useLayoutEffect } from 'react'

export interface GrowingHeight {
  /** The height follows the text. */
  autoGrow?: boolean
  /** In pixels, as is `maxHeight`; past that one the text scrolls. */
  minHeight?: number
  maxHeight?: number
}

interface GrowingText extends GrowingHeight {
  value: unknown
  /** Adds the borders, so that not even the padding is cut. */
  withBorders?: boolean
}

export function boundsStyle({ minHeight, maxHeight }: GrowingHeight): CSSProperties {
  return { ...(minHeight && { minHeight }), ...(maxHeight && { maxHeight }) }
}

function growToText(element: HTMLTextAreaElement, limits: Omit<GrowingText, 'value'>): void {
  const { minHeight = 0, maxHeight, withBorders } = limits
  // Where the page's styles let the browser do it, a height of ours would stand in its way.
  if (getComputedStyle(element).getPropertyValue('field-sizing') === 'content') {
    element.style.height = ''
    return
  }
  const borders = withBorders ? element.offsetHeight - element.clientHeight : 0
  const needed = Math.max(measureTextareaHeight(element) + borders, minHeight)
  const isFull = Boolean(maxHeight) && needed >= (maxHeight ?? 0)
  element.style.height = `${isFull ? maxHeight : needed}px`
  element.style.overflowY = isFull ? 'auto' : 'hidden'
}

/** Keeps the element as high as its text, whoever changes the text or the room for it. */
export function useAutoGrow(
  elementRef: RefObject<HTMLTextAreaElement | null>,
  { value, autoGrow = false, minHeight, maxHeight, withBorders }: GrowingText,
): void {
  const isControlled = value !== undefined
  const grow = useEffectEvent(() => {
    if (elementRef.current) growToText(elementRef.current, { minHeight, maxHeight, withBorders })
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: these are what changes the height; `grow` reads the page.
  useLayoutEffect(() => {
    if (autoGrow) grow()
  }, [value, autoGrow, minHeight, maxHeight])

  useLayoutEffect(() => {
    const element = elementRef.current
    if (!autoGrow || !element) return
    let width: number | undefined
    let frame = 0
    // In a dialog that is still opening the element gets its width only now.
    const sizes = new ResizeObserver(([entry]) => {
      if (!entry || entry.contentRect.width === width) return
      width = entry.contentRect.width
      // Growing here would change the observed size while it is told, which the browser reports as an error.
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => grow())
    })
    sizes.observe(element)
    const onInput = () => grow()
    if (!isControlled) element.addEventListener('input', onInput)
    return () => {
      sizes.disconnect()
      cancelAnimationFrame(frame)
      element.removeEventListener('input', onInput)
    }
  }, [autoGrow, isControlled, elementRef])
}
