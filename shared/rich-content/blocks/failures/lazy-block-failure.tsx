import { clientLazy } from '@quendal/kit/lazy'
import type { BlockFailureProps } from './block-failure'

const Pending = () => (
  <div
    data-block-failure-pending=""
    className="rounded-lg border border-border border-dashed px-3 py-2.5 text-callout text-label-secondary"
  >
    Can't show this block here
  </div>
)

/** The card of a failed block. It is loaded when the first one fails. */
export const LazyBlockFailure = clientLazy<BlockFailureProps>(() => import('./block-failure'), {
  loading: Pending,
  missing: Pending,
})
