import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, useContext } from 'react'

const UnfoldContext = sharedContext('@quendal/design-system/chat-clamp-unfold', false)

/** With `unfold`, every clamp inside shows its content whole, as a full-screen view wants it. */
export function ChatClampPolicy({ unfold, children }: { unfold: boolean; children: ReactNode }) {
  return <UnfoldContext value={unfold}>{children}</UnfoldContext>
}

export const useChatClampUnfold = (): boolean => useContext(UnfoldContext)
