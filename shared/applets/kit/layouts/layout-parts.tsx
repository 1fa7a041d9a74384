// What all layouts have around the job.
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { RegionSkeleton } from '@quendal/design-system/empty-state/region-skeleton'
import { keepNoticesAbove } from '@quendal/design-system/notice-cards/room-below-notices'
import { useFollowEnd } from '@quendal/design-system/use-follow-end'
import { PlusGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import { type ReactNode, useState } from 'react'
import type { LayoutAccent, LayoutOptions } from '../../contract'
import type { useJobDescription } from './use-job-inputs'

const TINTS: Readonly<Record<LayoutAccent, string>> = {
  primary: 'bg-primary/12 text-primary-ink',
  info: 'bg-info/12 text-info-ink',
  success: 'bg-success/12 text-success-ink',
  warning: 'bg-warning/12 text-warning-ink',
  destructive: 'bg-destructive/12 text-destructive-ink',
  neutral: 'bg-muted text-muted-foreground',
}

/** The fields that get the focus when a conversation begins or ends. */
export const FIELD = 'textarea:enabled, input:enabled'

export const LayoutIcon = ({ accent, children }: { readonly accent?: LayoutAccent; readonly children: ReactNode }) => (
  <span
    aria-hidden
    className={cn(
      'grid size-8 shrink-0 place-items-center rounded-lg *:size-4',
      ownValue(TINTS, accent) ?? TINTS.primary,
    )}
  >
    {children}
  </span>
)

interface ScrollBoxProps {
  /** It holds a conversation, and keeps the end of that in view. */
  readonly follows: boolean
  readonly className: string
  readonly children: ReactNode
}

const SCROLLS = 'min-h-0 flex-1 overflow-y-auto'

/** What scrolls between the header and the bar of a layout. */
export const ScrollBox = ({ follows, className, children }: ScrollBoxProps) => {
  const content = <div className={cn('flex min-h-full min-w-0 flex-col px-4', className)}>{children}</div>
  return follows ? <FollowingBox>{content}</FollowingBox> : <div className={SCROLLS}>{content}</div>
}

const FollowingBox = ({ children }: { readonly children: ReactNode }) => (
  <div ref={useFollowEnd()} className={SCROLLS}>
    {children}
  </div>
)

interface LayoutBarProps {
  /** The layout stands in a frame among other things, and not down to the bottom of the window. */
  readonly framed?: boolean
  readonly children: ReactNode
}

/** Where people write, below what scrolls. */
export const LayoutBar = ({ framed, children }: LayoutBarProps) => (
  <div ref={framed ? undefined : keepNoticesAbove} className="mx-auto w-full max-w-3xl shrink-0 px-4 py-3">
    {children}
  </div>
)

interface LayoutHeaderProps extends Pick<LayoutOptions, 'hideTitle' | 'accent'> {
  readonly title: string
  readonly icon: ReactNode
  /** Stands before the title. */
  readonly leading?: ReactNode
  /** Starts over. */
  readonly onNew?: (() => void) | false
  readonly newLabel: string
}

export function LayoutHeader({ title, hideTitle, accent, icon, leading, onNew, newLabel }: LayoutHeaderProps) {
  if (hideTitle && !leading && !onNew) return null
  return (
    <header data-applet-layout-header="" className="flex min-w-0 shrink-0 items-center gap-2 px-4 py-2">
      {leading}
      {hideTitle ? (
        title && <h2 className="sr-only">{title}</h2>
      ) : (
        <>
          <LayoutIcon accent={accent}>{icon}</LayoutIcon>
          {title && (
            <h2 className="min-w-0 truncate font-semibold" title={title}>
              {title}
            </h2>
          )}
        </>
      )}
      <span className="flex-1" />
      {onNew && <Button variant="quiet" icon={<PlusGlyph />} aria-label={newLabel} title={newLabel} onClick={onNew} />}
    </header>
  )
}

export function useGate({ gate }: LayoutOptions) {
  const [isPassed, setIsPassed] = useState(false)
  return { isOpen: isPassed || !gate, go: () => setIsPassed(true) }
}

interface LayoutGateProps {
  readonly gate: LayoutOptions['gate']
  readonly go: () => void
  readonly render?: (go: () => void) => ReactNode
}

/** A message that the person has to pass first. */
export function LayoutGate({ gate, go, render }: LayoutGateProps) {
  if (render) return render(go)
  return (
    <div data-applet-gate="" className="m-auto flex max-w-prose flex-col items-center gap-4 p-6 text-center">
      <p className="wrap-anywhere whitespace-pre-wrap">{gate?.message}</p>
      <Button variant="primary" onClick={go}>
        {gate?.continueLabel || 'Continue'}
      </Button>
    </div>
  )
}

/** Stands in place of the form while its job is not known, or when that could not be read. */
export function DescriptionNotice({ status, error, refetch }: ReturnType<typeof useJobDescription>) {
  if (status === 'loading') return <RegionSkeleton shape="form" count={2} />
  return (
    <div role="alert" className="flex flex-col items-start gap-3">
      <p className="wrap-anywhere">{error?.message}</p>
      <Button onClick={() => refetch()}>Try again</Button>
    </div>
  )
}
