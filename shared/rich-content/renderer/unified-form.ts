import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { Block } from '../host/block'

const MARKER = 'unifiedChatForm'

/** Drawn by views of their own in this form too. */
const KEPT_TYPES = new Set([
  'directive_receipt',
  'orvek',
  'thinking',
  'reasoning',
  'consolidated_reasoning',
  'protocol',
  'audiocite',
])
const TEXT_TYPES = new Set(['text', 'image', 'table', 'markdown', 'markdown_stream'])

/** The block as markdown or as code, for hosts that show chat in these two alone. */
export function toUnifiedForm(block: Block): Block {
  const { type, language, metadata, serverData, src, alt = '' } = block
  const content = stringOrEmpty(block.content)
  if (KEPT_TYPES.has(type) || metadata?.[MARKER] === true) return block
  if (TEXT_TYPES.has(type)) {
    if (type === 'text' && serverData == null && !readIrEnvelope(metadata)) return block
    const image = type === 'image' && src ? `![${alt}](${src})` : ''
    return { type: 'text', content: content || image, isStreamingBlock: block.isStreamingBlock }
  }
  return {
    type: 'code',
    content: stringOrEmpty(metadata?.rawXml) || content,
    language: language || (type === 'code' ? undefined : type),
    metadata: { [MARKER]: true },
    isStreamingBlock: block.isStreamingBlock,
  }
}
