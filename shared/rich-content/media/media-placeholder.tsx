import { cn } from '@quendal/design-system/cn'
import type { ReactNode } from 'react'

export interface MediaBox {
  /** In pixels; nothing when it fills its container. */
  readonly width?: number
  readonly height?: number
  readonly className: string
}

interface MediaPlaceholderProps {
  kind: 'icon' | 'skeleton'
  box: MediaBox
  glyph?: ReactNode
  /** Why nothing will come. */
  failure?: string
}

/** Stands where media will be, or would have been. */
export function MediaPlaceholder({ kind, box, glyph, failure }: MediaPlaceholderProps) {
  const { width, height, className } = box
  const isSkeleton = kind === 'skeleton'
  return (
    <span
      {...(failure ? { role: 'img', 'aria-label': failure, title: failure } : { 'aria-hidden': isSkeleton })}
      style={{ width, height }}
      className={cn(
        'inline-grid shrink-0 place-items-center bg-muted text-muted-foreground',
        isSkeleton && 'animate-pulse motion-reduce:animate-none',
        className,
      )}
    >
      {!isSkeleton && glyph}
    </span>
  )
}
