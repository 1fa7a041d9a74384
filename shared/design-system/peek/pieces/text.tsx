import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ownValue } from '@quendal/kit/own-value'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'

const CLAMPS = { 2: 'line-clamp-2', 3: 'line-clamp-3', 4: 'line-clamp-4', 6: 'line-clamp-6' }

/** What a line of a card is taken to hold, where nothing is measured. */
export const CHARACTERS_PER_LINE = 60

export function UnfoldButton({ unfolded, onChange }: { unfolded: boolean; onChange(unfolded: boolean): void }) {
  return (
    <Button
      variant="quiet"
      size="xs"
      tone="primary"
      className="-ms-1.5 self-start"
      aria-expanded={unfolded}
      onClick={(event) => {
        event.stopPropagation()
        onChange(!unfolded)
      }}
    >
      {unfolded ? 'Show less' : 'Show more'}
    </Button>
  )
}

/** Whether the paragraph hides lines: a narrow card and line breaks cut short texts too. Unwatched, the answer stays. */
function useHidesLines(watched: boolean, content: ReactNode) {
  const paragraph = useRef<HTMLParagraphElement>(null)
  const [hides, setHides] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text may be cut in a box of the same size.
  useLayoutEffect(() => {
    const element = paragraph.current
    if (!element || !watched) return
    const check = () => setHides(element.scrollHeight > element.clientHeight + 1)
    check()
    const sizes = new ResizeObserver(check)
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [watched, content])
  return [paragraph, hides] as const
}

interface PeekTextProps {
  /** 2, 3, 4 or 6 lines; any other number leaves the text whole. */
  clamp?: number
  /** Keeps the text's line breaks. */
  breaks?: boolean
  expandable?: boolean
  children?: ReactNode
}

export function PeekText({ clamp = 0, breaks, expandable = false, children }: PeekTextProps) {
  const [unfolded, setUnfolded] = useState(false)
  const clampClass = ownValue(CLAMPS, String(clamp))
  const folds = expandable && clampClass !== undefined
  const [paragraph, hidesLines] = useHidesLines(folds && !unfolded, children)
  const isLong = typeof children === 'string' && children.length > clamp * CHARACTERS_PER_LINE
  return (
    <div className="flex flex-col gap-0.5">
      <p ref={paragraph} className={cn(breaks && 'whitespace-pre-line', !(folds && unfolded) && clampClass)}>
        {children}
      </p>
      {folds && (isLong || hidesLines) && <UnfoldButton unfolded={unfolded} onChange={setUnfolded} />}
    </div>
  )
}
