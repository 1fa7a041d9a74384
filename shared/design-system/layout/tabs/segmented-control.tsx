import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import type { ReactNode } from 'react'

const SIZES = {
  compact: 'h-6 px-2 font-medium text-sm',
  sm: 'h-7 px-2.5 text-xs',
  md: 'h-9 px-3 text-sm',
  lg: 'h-10 px-4 text-base',
}

interface LightSegment {
  readonly value: string
  readonly label: ReactNode
  readonly count?: number | string | null
  readonly ariaLabel?: string
  readonly disabled?: boolean
}

export interface SegmentedControlProps {
  value: string
  onValueChange?(value: string): void
  data: readonly LightSegment[]
  size?: WordOf<typeof SIZES>
  fullWidth?: boolean
  className?: string
  'aria-label'?: string
  /** Stored pages give it; it does nothing. */
  name?: string
}

/** The light segmented control of pages. */
export function SegmentedControl({
  value,
  onValueChange,
  data,
  size,
  fullWidth,
  className,
  name: _,
  ...props
}: SegmentedControlProps) {
  return (
    <div
      role="tablist"
      className={cn(
        'inline-flex max-w-full flex-wrap gap-0.5 rounded-lg bg-muted p-0.5',
        fullWidth && 'flex w-full',
        className,
      )}
      {...props}
    >
      {data.map((item) => (
        <button
          key={item.value}
          type="button"
          role="tab"
          aria-selected={item.value === value}
          aria-label={item.ariaLabel}
          data-orvek-segment="light"
          disabled={item.disabled}
          className={cn(
            'inline-flex items-center justify-center gap-1.5 whitespace-nowrap rounded-md outline-none transition-colors duration-100',
            'focus-visible:ring-3 focus-visible:ring-primary/25 disabled:cursor-not-allowed disabled:text-disabled-foreground',
            ownValue(SIZES, size) ?? SIZES.md,
            fullWidth && 'flex-1',
            item.value === value
              ? 'bg-segment text-foreground shadow-control'
              : 'text-muted-foreground enabled:hover:text-foreground',
          )}
          onClick={() => onValueChange?.(item.value)}
        >
          {item.label}
          {item.count != null && (
            <span data-segment-count="" className="text-footnote text-muted-foreground">
              {item.count}
            </span>
          )}
        </button>
      ))}
    </div>
  )
}
