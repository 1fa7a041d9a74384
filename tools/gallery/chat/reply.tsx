import { useConversationScope } from '@quendal/icons/directives'
import { BlockRenderer } from '@quendal/rich-content/blocks/renderer/block-renderer'
import { splitFencedCode } from '@quendal/rich-content/code-ranges'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { scanContentSource } from '@quendal/rich-content/scanner'
import { useMemo } from 'react'

const DIRECTIVE = 'orvek'

interface Piece {
  readonly isDirective: boolean
  readonly text: string
}

/** Cuts the directives out of an answer. What lies between them stays together. */
export function cutReply(text: string, streaming: boolean): Piece[] {
  // Most answers have none, and long ones are cut at every frame.
  if (!text.includes(DIRECTIVE)) return [{ isDirective: false, text }]
  const pieces: Piece[] = []
  for (const { islandType, meta, raw } of scanContentSource(text, { streaming })) {
    const isDirective = islandType === 'fence' && meta.special === DIRECTIVE
    const last = pieces.at(-1)
    if (isDirective) pieces.push({ isDirective, text: splitFencedCode(raw.trim())?.body ?? '' })
    else if (last && !last.isDirective) pieces[pieces.length - 1] = { isDirective, text: last.text + raw }
    else if (raw.trim() !== '') pieces.push({ isDirective, text: raw })
  }
  return pieces
}

const nothing = () => {}

/** What the agent has written, with its directives as cards. */
export function Reply({ text, isStreaming = false }: { text: string; isStreaming?: boolean }) {
  const { conversationId } = useConversationScope()
  const pieces = useMemo(() => cutReply(text, isStreaming), [text, isStreaming])
  return pieces.map((piece, index) =>
    piece.isDirective ? (
      <BlockRenderer
        // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of an answer never change places.
        key={index}
        block={{ type: DIRECTIVE, content: piece.text }}
        index={index}
        isStreamActive={isStreaming}
        conversationId={conversationId ?? undefined}
        replaceBlockContent={nothing}
      />
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: as above.
      <RichContent key={index} level="full" source={piece.text} isStreaming={isStreaming} />
    ),
  )
}
