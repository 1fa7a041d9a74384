import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'
import { readHostCapability, useHostCapability } from '../store'

const UnifiedBlocksContext = sharedContext<boolean | undefined>('@quendal/rich-content/unified-blocks', undefined)

/** Whether blocks, failures and JSON are drawn in the one look that they share. */
export function useUnifiedBlocks(): boolean {
  const ofHost = useHostCapability('unifiedBlocks') === true
  return use(UnifiedBlocksContext) ?? ofHost
}

export function useUnifiedBlocksOffInChat(): boolean {
  const offInChat = useHostCapability('unifiedBlocksInChat') === false
  return !useUnifiedBlocks() && offInChat
}

/** Around parts that look the same in chat and elsewhere: the host's `unifiedBlocksInChat` doesn't change them. */
export function UnifiedBlocksProvider({ children }: { children: ReactNode }) {
  const above = use(UnifiedBlocksContext)
  const ofHost = useHostCapability('unifiedBlocks') === true
  return <UnifiedBlocksContext value={useUnifiedBlocksOffInChat() ? ofHost : above}>{children}</UnifiedBlocksContext>
}

/** Read once, for code outside components. */
export const isUnifiedBlocksOn = (): boolean => readHostCapability('unifiedBlocks') === true
