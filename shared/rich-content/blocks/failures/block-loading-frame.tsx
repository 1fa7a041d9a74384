import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { clientLazy } from '@quendal/kit/lazy'
import { StagedTurnHold } from '../staged-reveal/turn-hold'
import { useUnifiedFailurePath } from './failure-path'
import { useBlockLoadExpired } from './load-timeout'

const NotLoaded = () => (
  <div role="status" data-block-failure="load_timeout" className="text-callout text-label-secondary">
    This block didn't load
  </div>
)

const TimedOut = clientLazy(async () => (await import('./block-load-timeout')).BlockLoadTimeout, {
  loading: NotLoaded,
  missing: NotLoaded,
})

export interface BlockLoadingFrameProps {
  family: string
  minHeight?: number | string
  marginClassName?: string
}

export function BlockLoadingFrame({ family, minHeight, marginClassName = 'my-3' }: BlockLoadingFrameProps) {
  const isExpired = useBlockLoadExpired(useUnifiedFailurePath())
  if (isExpired) return <TimedOut blockType={family} />
  return (
    <Skeleton
      role="status"
      aria-busy="true"
      aria-label="Loading"
      data-block-loading={family}
      radius="lg"
      className={marginClassName}
      style={{ minHeight }}
    >
      <StagedTurnHold />
    </Skeleton>
  )
}
