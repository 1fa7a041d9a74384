import { lazyWithRecovery } from '@quendal/kit/lazy'

/** For views that only sometimes show code. */
export const LazyCodeBlock = lazyWithRecovery(() => import('./code-block'))

export default LazyCodeBlock
