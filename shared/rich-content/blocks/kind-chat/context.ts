import { sharedContext } from '@quendal/kit/shared-context'
import { use } from 'react'
import type { KindChatControlsProps } from './controls'

export interface KindChatState
  extends Pick<KindChatControlsProps, 'kind' | 'value' | 'fullScreen' | 'extraOptions' | 'claimExtraOptions'> {
  /** Says that a header row shows the controls from now on. */
  claimRow(): void
  showRaw(): void
}

/** Null outside of any frame, and where the host has no controls. */
export const KindChatContext = sharedContext<KindChatState | null>('@quendal/rich-content/blocks/kind-chat', null)

export const useInKindChat = (): boolean => use(KindChatContext) !== null

export const useIsKindChatFor = (kind: string): boolean => use(KindChatContext)?.kind === kind
