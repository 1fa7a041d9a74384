import { useGuardedBlock } from './guarded-block'
import { LazyBlockFailure } from './lazy-block-failure'
import { BLOCK_LOAD_TIMEOUT_KNOB } from './load-timeout'

const { feature, key } = BLOCK_LOAD_TIMEOUT_KNOB

/** Stands in the place of a block whose view didn't arrive. */
export function BlockLoadTimeout({ blockType = 'block' }: { blockType?: string }) {
  const { retry, ...place } = useGuardedBlock() ?? { blockType, retry: () => location.reload() }
  return (
    <LazyBlockFailure
      {...place}
      reason="load_timeout"
      onRetry={retry}
      detail={`the view did not load in time (knob ${feature}/${key})`}
    />
  )
}
