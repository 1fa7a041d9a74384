/*
 * Draws markdown whose text may sit inside an envelope's root value, and passes nested content on
 * to a shared view.
 */
import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { BasicMarkdownContent } from '@quendal/rich-content/chat-markdown/basic-markdown-content'
import type { BlockViewProps } from '../../view-props'

export { NestedRichContent } from '@quendal/rich-content/blocks/app-bindings/values'

const TEXT_MEMBERS = ['markdown', 'content', 'text'] as const

/** A value of a kind that is markdown in an envelope. */
export function MarkdownKindBlock({ content, metadata, isStreamActive }: BlockViewProps['MarkdownKindBlock']) {
  const value = readIrEnvelope(metadata)?.root.value
  // The order of TEXT_MEMBERS decides. Empty texts are skipped, so { markdown: '', text: 'Hi' }
  // gives 'Hi', and with none filled the block's own content is drawn.
  const text = TEXT_MEMBERS.map((name) => textFieldOf(value, name)).find(Boolean)
  return <BasicMarkdownContent content={text ?? content} isStreamActive={isStreamActive} showCopyButton={false} />
}
