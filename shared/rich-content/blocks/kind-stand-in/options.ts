import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'

/** The conversation and message that a kind's record belongs to. */
export interface KindStandInOptions {
  readonly conversationId?: string
  readonly messageId?: string
}

export const KindStandInOptionsContext = sharedContext<KindStandInOptions>(
  '@quendal/rich-content/kind-stand-in-options',
  Object.freeze({}),
)

export const useKindStandInOptions = (): KindStandInOptions => use(KindStandInOptionsContext)
