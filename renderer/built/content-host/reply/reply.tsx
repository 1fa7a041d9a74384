import { cn } from '@quendal/design-system/cn'
import { useConversationScope } from '@quendal/icons/directives'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { MarkdownStreamProps } from '@quendal/rich-content/blocks/app-bindings/app-record'
import ChatMarkdown from '@quendal/rich-content/chat-markdown/chat-markdown'
import { CopyCorner } from '@quendal/rich-content/chat-markdown/copy-corner'
import { withImagePolicy } from '@quendal/rich-content/contexts/image-policy'
import { DocumentNumberingProvider } from '@quendal/rich-content/document-numbering'
import { memo, useCallback, useMemo, useState } from 'react'
import { ReplyBlock } from './reply-block'
import { shareDefinitions } from './shared-definitions'
import { type ReplyPiece, splitReply } from './split-reply'

const Text = memo(function Text({ text, isStreaming }: { text: string; isStreaming: boolean }) {
  return text.trim() === '' ? null : <ChatMarkdown streaming={isStreaming}>{text}</ChatMarkdown>
})

/** Cuts a text that may still grow, from where it has changed. */
function useSplitReply(text: string, isStreaming: boolean) {
  const [split, setSplit] = useState(() => splitReply(text, isStreaming))
  if (split.text === text && split.isStreaming === isStreaming) return split
  const next = splitReply(text, isStreaming, split)
  setSplit(next)
  return next
}

/** The piece as it is written in the answer, with what a person has made of its content. */
function rewritten({ raw, block }: ReplyPiece, changed: string | undefined): string {
  if (changed === undefined) return raw
  const { type, language = type, content: written = '' } = block
  // The content is searched from the end, since the language or a title may be the same words.
  const at = raw.lastIndexOf(written)
  // In a list the lines are indented, so the content isn't found as it is written.
  if (at === -1) return `\`\`\`${language}\n${changed}\n\`\`\``
  return raw.slice(0, at) + changed + raw.slice(at + written.length)
}

/** A whole answer: its text as prose, and each of its blocks in a view of its own. */
export function Reply(props: MarkdownStreamProps) {
  const { content, isStreamActive: isStreaming = false, className, imagePolicy, hideCopyButton } = props
  const scope = useConversationScope()
  const text = stringOrEmpty(content)
  const { pieces } = useSplitReply(text, isStreaming)
  const { texts, numbering } = useMemo(() => shareDefinitions(pieces, isStreaming), [pieces, isStreaming])
  const [changes, setChanges] = useState<ReadonlyMap<ReplyPiece, string>>(new Map())
  const [isHovered, setHovered] = useState(false)
  const keepChange = useCallback(
    (piece: ReplyPiece, changed: string) => setChanges((last) => new Map(last).set(piece, changed)),
    [],
  )
  const textNow = () => pieces.map((piece) => rewritten(piece, changes.get(piece))).join('')

  const drawn = pieces.map((piece, index) =>
    piece.block.type === 'text' ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of an answer never change places.
      <Text key={index} text={texts[index] ?? ''} isStreaming={isStreaming && index === pieces.length - 1} />
    ) : (
      <ReplyBlock
        // biome-ignore lint/suspicious/noArrayIndexKey: as above.
        key={index}
        piece={piece}
        index={index}
        conversationId={props.conversationId ?? scope.conversationId ?? undefined}
        messageId={props.messageId}
        onChange={keepChange}
      />
    ),
  )
  return (
    <div
      data-reply=""
      className={cn('relative flex min-w-0 flex-col gap-3', className)}
      onPointerEnter={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
    >
      {withImagePolicy(
        imagePolicy,
        <DocumentNumberingProvider numbering={numbering}>{drawn}</DocumentNumberingProvider>,
      )}
      {!isStreaming && !hideCopyButton && text.trim() !== '' && (
        <CopyCorner content={textNow()} isHovered={isHovered} />
      )}
    </div>
  )
}
