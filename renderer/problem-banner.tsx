import type { ProblemLine } from '@quendal/bridges/contract'
import { clientLazy } from '@quendal/kit/lazy'
import type { KitBannerProps } from './pieces/notices/banner'

/**
 * The banner is loaded only when there is a problem: it brings the tables of error sentences with it, which most starts
 * never need.
 */
const LazyBanner = clientLazy<KitBannerProps>(async () => (await import('./pieces/notices/banner')).KitBanner)

export function ProblemBanner({ problem, ...props }: KitBannerProps & { problem: ProblemLine }) {
  return <LazyBanner role="alert" data-problem={problem.id} tone={problem.tone} title={problem.line} {...props} />
}
