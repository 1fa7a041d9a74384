import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { clientLazy } from '@quendal/kit/lazy'
import { MarkdownCore, type MarkdownCoreProps, MarkdownLoadingPlaceholder, preloadMarkdownCore } from '../markdown-core'

export { MarkdownCore, preloadMarkdownCore }

/** Draws a text as prose. */
const ChatMarkdown = clientLazy<MarkdownCoreProps>(() => loadWithRecovery(() => import('./chat-markdown-impl')), {
  loading: MarkdownLoadingPlaceholder,
})

/** For whoever knows that a text is coming. It rejects when something can't be loaded. */
export async function preloadChatMarkdown(): Promise<void> {
  await Promise.all([ChatMarkdown.preload(), preloadMarkdownCore()])
}

export default ChatMarkdown
