import { cn } from '@quendal/design-system/cn'
import type { ComponentProps, ReactNode } from 'react'
import { firstLetter } from '../../first-letter'
import { KitSpinner } from '../../pieces/spinner'
import { KitText } from '../../pieces/text'

interface FavoriteTileProps extends Omit<ComponentProps<'button'>, 'className' | 'children'> {
  title: string
  tooltip?: string
  picture?: ReactNode
  /** Over the picture's top left corner. */
  badge?: ReactNode
  caption?: string
  busy?: boolean
}

export function LetterTile({ name }: { name: string }) {
  return (
    <span
      data-app-letter=""
      className="grid size-full place-items-center rounded-tile bg-linear-145 from-system-blue to-system-purple font-semibold text-[1.625rem] text-white dark:from-[hsl(212_70%_50%)] dark:to-[hsl(272_52%_54%)]"
    >
      {firstLetter(name)}
    </span>
  )
}

export function FavoriteTile({ title, tooltip, picture, badge, caption, busy, ...props }: FavoriteTileProps) {
  return (
    <button
      type="button"
      data-slot="favorite-tile"
      title={tooltip ?? title}
      aria-busy={busy || undefined}
      className="focus-ring flex w-full flex-col items-center rounded-group px-1 pt-2.5 pb-2 transition-colors duration-100 hover:bg-fill-secondary focus-visible:bg-fill-secondary active:bg-fill-tertiary aria-busy:bg-fill-tertiary data-[state=open]:bg-fill-tertiary"
      {...props}
    >
      {/* A press is lost when what it began on is replaced before it ends, and pictures arrive at any time. */}
      <span aria-hidden className="pointer-events-none relative mb-2 size-16">
        <span className={cn('block size-full', busy && 'opacity-20 transition-opacity delay-300')}>
          {picture ?? <LetterTile name={title} />}
        </span>
        {busy && (
          <span className="appear-late absolute inset-0 grid place-items-center">
            <KitSpinner size="xl" className="text-label" />
          </span>
        )}
        {badge}
      </span>
      <KitText
        variant="callout"
        dir="auto"
        className="wrap-anywhere line-clamp-2 min-h-lh max-w-full text-center font-medium"
      >
        {title}
      </KitText>
      {caption && (
        <KitText variant="footnote" tone="secondary" className="wrap-anywhere line-clamp-3 text-center">
          {caption}
        </KitText>
      )}
    </button>
  )
}
