import { cn } from '@quendal/design-system/cn'
import { Skeleton, type SkeletonProps, type SkeletonTint, skeletonTone } from '@quendal/design-system/loaders'
import { createContext, type ReactNode, use } from 'react'

export type KindLoadingPhase = 'arriving' | 'reserved'
export type KindLoadingTone =
  | 'violet'
  | 'sky'
  | 'indigo'
  | 'amber'
  | 'emerald'
  | 'fuchsia'
  | 'blue'
  | 'teal'
  | 'cyan'
  | 'pink'
  | 'orange'
  | 'lime'
  | 'rose'

/** How the skeleton below is drawn. */
export const LoadingLook = createContext<{ phase: KindLoadingPhase; tone: KindLoadingTone }>({
  phase: 'arriving',
  tone: 'violet',
})

interface Tinted {
  /** In the tone of the frame, or in one of its own. */
  tint?: SkeletonTint
  tone?: KindLoadingTone
}

/** A bar that pulses while the value arrives, and stands still in grey while its place is only held. */
export function Bar({ tint, tone, className, ...props }: Omit<SkeletonProps, 'tone' | 'tint'> & Tinted) {
  const look = use(LoadingLook)
  const isReserved = look.phase === 'reserved'
  const isTinted = !isReserved && (tint ?? tone) !== undefined
  return (
    <Skeleton
      {...props}
      animated={!isReserved}
      tone={isTinted ? (tone ?? look.tone) : 'muted'}
      tint={tint}
      // The muted ground can't be told from a card's in the dark.
      className={cn(!isTinted && (isReserved ? 'bg-foreground/6' : 'bg-foreground/10'), className)}
    />
  )
}

/** A part of the skeleton that holds others. */
export function Area({
  tint,
  tone,
  wash,
  className,
  children,
}: Tinted & { wash?: boolean; className?: string; children?: ReactNode }) {
  const look = use(LoadingLook)
  const isTinted = look.phase === 'arriving' && (tint ?? tone) !== undefined
  return (
    <div
      className={cn('rounded-md border', className)}
      style={isTinted ? skeletonTone(tone ?? look.tone, { fill: tint, wash }) : undefined}
    >
      {children}
    </div>
  )
}

/** Drawn over an area: an icon or a pin that moves as the bars do. */
export function Mark({
  tone,
  className,
  children,
}: {
  tone: KindLoadingTone
  className?: string
  children: ReactNode
}) {
  const isReserved = use(LoadingLook).phase === 'reserved'
  return (
    <span
      data-tone={tone}
      className={cn(isReserved ? 'text-muted-foreground/50' : 'orvek-pulse text-[hsl(var(--orvek-tone))]', className)}
    >
      {children}
    </span>
  )
}
