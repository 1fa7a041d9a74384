import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import type { ReactNode } from 'react'

/** Whether a block that fails shows a card of its own. If not, each view has an older stand-in. */
export const useUnifiedFailurePath = (): boolean => useUnifiedBlocks()

export function FailurePath({ legacy, children }: { legacy: ReactNode; children?: ReactNode }) {
  return useUnifiedFailurePath() ? children : legacy
}
