import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import type { IconSource } from '@quendal/design-system/draw-icon'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import type { ReactNode } from 'react'
import { cardIcon } from './card-parts'

// Both forms have one grid, so that nothing moves when the loading ends.
const GRID =
  'grid h-15 grid-cols-[auto_minmax(0,1fr)] content-between items-center gap-x-2 @[30rem]:h-10 @[30rem]:grid-cols-[auto_minmax(0,1fr)_auto] @[30rem]:gap-x-3'
const MARK = 'size-5 rounded-md @[30rem]:size-10 @[30rem]:rounded-lg'
const ACTION = 'col-span-2 flex min-w-0 @[30rem]:col-span-1'

interface InvitationRowProps {
  title: string
  icon: IconSource
  action: ReactNode
  className?: string
}

/** The empty state of a small card. */
export function InvitationRow({ title, icon, action, className }: InvitationRowProps) {
  return (
    <div data-empty-invitation="" className={cn('@container w-full', className)}>
      <div className={GRID}>
        <span
          data-empty-invitation-mark=""
          aria-hidden
          className={cn(MARK, 'grid place-items-center bg-fill text-muted-foreground *:max-h-full *:max-w-full')}
        >
          {cardIcon(icon, 'size-3.5 @[30rem]:size-5')}
        </span>
        <p data-empty-invitation-headline="" className="truncate font-medium">
          {title}
        </p>
        {isGiven(action) && (
          <div data-empty-invitation-action="" className={ACTION}>
            {action}
          </div>
        )}
      </div>
    </div>
  )
}

export function InvitationRowLoading({ className }: { className?: string }) {
  return (
    <div data-empty-invitation-loading="" aria-hidden className={cn('@container w-full', className)}>
      <div className={GRID}>
        <Skeleton className={MARK} />
        <Skeleton shape="line" className="w-1/2" />
        <div className={ACTION}>
          <Skeleton className="h-7 w-24" />
        </div>
      </div>
    </div>
  )
}
