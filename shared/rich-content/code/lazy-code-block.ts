import { lazyWithRecovery } from '@quendal/kit/lazy'
import { PlainCode } from '@quendal/rich-content/blocks/plain-faces/plain-code'

/** For views that only sometimes show code. */
export const LazyCodeBlock = lazyWithRecovery(() => import('./code-block'), { missing: PlainCode })

export default LazyCodeBlock
