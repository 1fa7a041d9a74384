import { cn } from '@quendal/design-system/cn'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { CopyButtons } from '@quendal/rich-content/blocks/app-bindings/kinds'
import { useCallback, useEffect, useRef, useState } from 'react'
import { textDirection } from '../prose-normaliser/text-direction'

/** They stand above the text, so the way to them may lead past it. */
const WAY_MS = 300

/** While one reads down they lie over the text, and come only to a pointer that is so near. */
const NEAR_PX = 96

function useLingering(isHovered: boolean): boolean {
  const [lingers, setLingers] = useState(false)
  useEffect(() => {
    if (lingers === isHovered) return
    const timer = setTimeout(setLingers, isHovered ? 0 : WAY_MS, isHovered)
    return () => clearTimeout(timer)
  }, [isHovered, lingers])
  return isHovered || lingers
}

/** What a text has to press, such as the buttons of a table in it. */
const PRESSED = 'button, a[href], input, select, textarea, [role=button]'

const LINES = 'p, li, th, td, h1, h2, h3, h4, h5, h6'
const directionOf = (element: Element) => getComputedStyle(element).direction

/** Whether the controls lie over something of the text that can be pressed, or where its lines begin. */
function coversMuch(controls: Element, text: Element): boolean {
  const { left, right, top, bottom } = controls.getBoundingClientRect()
  // They stand where most lines of the text end. An answer may hold tables in another script.
  const beginsHere = (element: Element) => element.matches(LINES) && directionOf(element) !== directionOf(controls)
  const isCovered = (element: Element) =>
    !controls.contains(element) && text.contains(element) && (element.matches(PRESSED) || beginsHere(element))
  const [columns, rows] = [
    [left + 1, (left + right) / 2, right - 1],
    [top + 1, (top + bottom) / 2, bottom - 1],
  ]
  return columns.some((x) => rows.some((y) => document.elementsFromPoint(x, y).some(isCovered)))
}

/** Whether the controls would cover words that the pointer isn't near to, or something that it may be on its way to. */
function useIsInTheWay() {
  const [isInTheWay, setInTheWay] = useState(false)
  const corner = useCallback((element: HTMLElement | null) => {
    const controls = element?.firstElementChild
    const text = element?.parentElement
    if (!controls || !text) return
    const look = (pointer?: PointerEvent) => {
      const { top, bottom, left, right } = controls.getBoundingClientRect()
      const liesOverText = top > element.getBoundingClientRect().top + 1
      const isBeside = (x: number) => x > left - NEAR_PX && x < right + NEAR_PX
      const isNear = pointer && pointer.clientY < bottom + NEAR_PX && isBeside(pointer.clientX)
      setInTheWay(liesOverText && (!isNear || coversMuch(controls, text)))
    }
    look()
    text.addEventListener('pointermove', look)
    return () => text.removeEventListener('pointermove', look)
  }, [])
  return { isInTheWay, corner }
}

interface CopyCornerProps {
  readonly content: string
  /** Whether the pointer is over the text. */
  readonly isHovered: boolean
}

/** The page's copy controls at a text's corner, for whoever points at the text or comes with the keyboard. */
export function CopyCorner({ content, isHovered: isOver }: CopyCornerProps) {
  const isHovered = useLingering(isOver)
  const { isInTheWay, corner } = useIsInTheWay()
  const standIn = useRef<HTMLButtonElement>(null)
  const [reached, setReached] = useState<'awaited' | 'there'>()
  const isShown = isHovered || reached !== undefined
  const isAwaited = reached === 'awaited'
  const hasControls = useHasAppBinding('CopyButtons')

  // Their code may still have to be loaded. Until then the keyboard stays where it is, or would be nowhere.
  const handOver = useCallback((controls: HTMLElement | null) => {
    if (!controls) return
    const arriving = new MutationObserver(take)
    arriving.observe(controls, { childList: true, subtree: true })
    take()
    return () => arriving.disconnect()

    function take(): void {
      const button = controls?.querySelector('button')
      if (!button) return
      arriving.disconnect()
      // A long text may have its corner far above, and what has the keyboard must be seen.
      if (document.activeElement === standIn.current) button.focus()
      setReached('there')
    }
  }, [])

  if (!hasControls) return null
  return (
    <>
      {(!isShown || isAwaited) && (
        // Long chats hold many texts, so the controls themselves come only when they are wanted.
        <button
          ref={standIn}
          type="button"
          className="sr-only select-none print:hidden"
          onFocus={() => setReached('awaited')}
        >
          Copy or export
        </button>
      )}
      {isShown && (
        // Above the first line, where they cover none of its words and no buttons of a block that the text begins with.
        // From there it reaches down as far as the text, so that the controls stay in reach while one reads.
        <div
          ref={corner}
          dir={textDirection(content)}
          className="pointer-events-none absolute -top-7 bottom-0 end-0 z-1 print:hidden"
        >
          {/* biome-ignore lint/a11y/noStaticElementInteractions: it only watches the buttons in it. */}
          <div
            ref={isAwaited ? handOver : undefined}
            // The controls stay once they were used. An open menu takes the pointer off the text, and would vanish with
            // its button.
            onFocus={() => setReached('there')}
            className={cn(
              'sticky top-2 rounded-md bg-background pb-1',
              !isInTheWay && 'pointer-events-auto',
              (isInTheWay || !isHovered) && 'opacity-0 has-focus-visible:opacity-100 has-data-[state=open]:opacity-100',
            )}
          >
            <CopyButtons label="Content" human={content} contentFlavor="markdown" stripThinking size="sm" />
          </div>
        </div>
      )}
    </>
  )
}
