import type { Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useScrollEdgeAttributes } from '@quendal/design-system/scroll-fade/use-scroll-mask-fade'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import type { ComponentProps } from 'react'

export interface ChipSetProps extends ComponentProps<'div'> {
  layout?: Word<'flow' | 'scroll' | 'phone-scroll'>
}

/** Keeps the width of what follows the last whole chip in a property, for the style sheet to fade. */
function keepCut(set: HTMLDivElement | null) {
  if (!set) return undefined
  const write = () => {
    const { left, right } = set.getBoundingClientRect()
    const fitting = [...set.children]
      .map((chip) => chip.getBoundingClientRect().right)
      .filter((edge) => edge <= right + 0.5)
    set.style.setProperty('--orvek-chip-set-cut', `${Math.round(Math.max(0, right - Math.max(left, ...fitting)))}px`)
  }
  write()
  const sizes = new ResizeObserver(write)
  sizes.observe(set)
  set.addEventListener('scroll', write, { passive: true })
  return () => {
    sizes.disconnect()
    set.removeEventListener('scroll', write)
  }
}

export function ChipSet({ layout = 'flow', className, ref, ...props }: ChipSetProps) {
  const scrolls = layout === 'scroll' || layout === 'phone-scroll'
  const edges = useScrollEdgeAttributes(scrolls ? 'scroll' : undefined)
  const watchers = useMergedRefs<HTMLDivElement>(edges.ref, scrolls ? keepCut : undefined)
  return (
    <div
      ref={useMergedRefs(watchers, ref)}
      data-orvek-control="chip-set"
      data-layout={layout}
      {...edges.attributes}
      className={cn('orvek-control-chip-set', className)}
      {...props}
    />
  )
}
