import type { ProblemLine } from '@quendal/bridges/contract'
import { clientLazy } from '@quendal/kit/lazy'
import type { KitBannerProps } from './kit/notices/banner'

/** Most starts have no problem to show, and the banner brings the tables of error sentences with it. */
const LazyBanner = clientLazy<KitBannerProps>(async () => (await import('./kit/notices/banner')).KitBanner)

export function ProblemBanner({ problem, ...props }: KitBannerProps & { problem: ProblemLine }) {
  return <LazyBanner role="alert" data-problem={problem.id} tone={problem.tone} title={problem.line} {...props} />
}
