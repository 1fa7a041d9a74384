import { stripThinking } from '@quendal/rich-content/thinking'

/** Paper shows what the model answered, not what it thought. A block without its end stays, with all that follows. */
export const removeThinkingContent = (text: string): string => stripThinking(text)

export const hasThinkingContent = (text: string | null | undefined): boolean =>
  /<(?:thinking|think|reasoning)>/i.test(text ?? '')
