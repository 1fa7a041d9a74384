/*
 * Draws an artifact's text as chat markdown, or nothing when the artifact yields no text. Only the
 * canvas adds full height, scrolling and padding.
 */
import { cn } from '@quendal/design-system/cn'
import { type ArtifactProps, artifactSourceText } from '@quendal/rich-content/artifacts/data'
import ChatMarkdown from '@quendal/rich-content/chat-markdown/chat-markdown'

export default function MarkdownArtifact({ raw, data, mode, isStreamActive = false }: ArtifactProps) {
  const text = artifactSourceText({ raw, data, form: 'text' })
  // Only `undefined` stops here, so an empty text still gets its frame.
  if (text === undefined) return null
  return (
    <div data-markdown-artifact="" className={cn(mode === 'canvas' && 'h-full overflow-auto p-4')}>
      <ChatMarkdown streaming={isStreamActive}>{text}</ChatMarkdown>
    </div>
  )
}
