import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

/** What a failure tells of its block. */
export interface BlockPlace {
  readonly blockType?: string
  readonly kind?: string | null
  /** What the block was drawn from. */
  readonly source?: unknown
  readonly conversationId?: string
  readonly messageId?: string
  readonly blockIndex?: number
}

export interface GuardedBlock extends BlockPlace {
  retry(): void
}

export const GuardedBlockContext = sharedContext<GuardedBlock | null>('@quendal/rich-content/guarded-block', null)

/** The block around, as its guard knows it. */
export const useGuardedBlock = (): GuardedBlock | null => use(GuardedBlockContext)
