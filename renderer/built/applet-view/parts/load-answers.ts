import { preloadChatMarkdown } from '@quendal/rich-content/chat-markdown/chat-markdown'
import { awaitHostLoader } from '@quendal/rich-content/loader'
import { loadBlockRenderer } from '@quendal/rich-content/renderer/load-block-renderer'

/** Loads what every answer is drawn with. What single blocks need besides comes when they are drawn. */
export const loadAnswers = () => Promise.all([awaitHostLoader(), preloadChatMarkdown(), loadBlockRenderer()])
