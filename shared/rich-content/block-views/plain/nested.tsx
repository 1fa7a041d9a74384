/*
 * Draws as markdown the text that an envelope carries, and passes on the app's view for nested
 * content.
 */
import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { BlockViewProps } from '../../block-renderer/view-props'
import { BasicMarkdownContent } from '../../chat-markdown/basic-markdown-content'

export { NestedRichContent } from '../../app-bindings/values'

const TEXT_MEMBERS = ['markdown', 'content', 'text'] as const

/** A value of a kind that is markdown in an envelope. */
export function MarkdownKindBlock({ content, metadata, isStreamActive }: BlockViewProps['MarkdownKindBlock']) {
  const value = readIrEnvelope(metadata)?.root.value
  // The first member with a non-empty text wins: an empty `markdown` yields to `content`. Without
  // one, the block's own content is drawn.
  const text = TEXT_MEMBERS.map((name) => textFieldOf(value, name)).find(Boolean)
  return <BasicMarkdownContent content={text ?? content} isStreamActive={isStreamActive} showCopyButton={false} />
}
