import { cn } from '@quendal/design-system/cn'
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'

const isCut = (box: Element) => box.scrollWidth > box.clientWidth + 1 || box.scrollHeight > box.clientHeight + 1

/** A card's title and line. When either is cut off, a press shows all. */
export function NoticeText({ title, line, count }: { title: string; line: string | undefined; count: number }) {
  const block = useRef<HTMLDivElement>(null)
  const [expanded, setExpanded] = useState(false)
  const [overflowing, setOverflowing] = useState(false)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts are measured where they are drawn.
  useLayoutEffect(() => {
    if (!expanded) setOverflowing([...(block.current?.querySelectorAll('[data-text]') ?? [])].some(isCut))
  }, [title, line, expanded])

  const toggle = (overflowing || expanded) && {
    role: 'button',
    tabIndex: 0,
    'aria-expanded': expanded,
    title: expanded ? 'Show less' : 'Show all',
    onClick: () => setExpanded(!expanded),
    onKeyDown(event: KeyboardEvent) {
      if (event.key !== 'Enter' && event.key !== ' ') return
      event.preventDefault()
      setExpanded(!expanded)
    },
  }

  return (
    <div
      ref={block}
      className={cn('min-w-0 flex-1 text-callout', toggle && 'focus-ring cursor-pointer rounded-sm')}
      {...toggle}
    >
      <p className="flex gap-1.5">
        <span data-text="" className={cn('min-w-0 font-semibold', expanded ? 'wrap-anywhere' : 'truncate')}>
          {title}
        </span>
        {count > 1 && <span className="text-muted-foreground tabular-nums">×{count}</span>}
      </p>
      {line && (
        <p
          data-text=""
          className={cn(
            'wrap-anywhere text-muted-foreground',
            expanded ? 'max-h-[40vh] overflow-y-auto' : 'line-clamp-2',
          )}
        >
          {line}
        </p>
      )}
    </div>
  )
}
