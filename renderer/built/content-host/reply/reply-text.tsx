import ChatMarkdown from '@quendal/rich-content/chat-markdown/chat-markdown'
import { TaskSourceProvider } from '@quendal/rich-content/prose/tasks/task-source'
import { memo } from 'react'
import { useChangedPiece } from './changed-piece'
import type { ReplyPiece } from './split-reply'

interface ReplyTextProps {
  piece: ReplyPiece
  index: number
  /** The piece's text, with the definitions that it lacks. */
  text: string
  messageId?: string
  isStreaming: boolean
  onChange(piece: ReplyPiece, content: string): void
}

const HAS_TASKS = /^[ \t>]*(?:[-*+]|\d+[.)])[ \t]+\[[ x]\]/im

/** The text between the blocks of an answer, in which a person can tick tasks. */
export const ReplyText = memo(function ReplyText({ text, isStreaming, ...place }: ReplyTextProps) {
  const isFinished = !isStreaming && HAS_TASKS.test(text)
  const { written, content, change } = useChangedPiece({ ...place, isFinished })
  if (text.trim() === '') return null
  const shown = content === written ? text : content.trimEnd() + text.slice(written.trimEnd().length)
  return (
    <TaskSourceProvider source={content} save={isFinished ? async (next) => change(next) : undefined}>
      <ChatMarkdown streaming={isStreaming}>{shown}</ChatMarkdown>
    </TaskSourceProvider>
  )
})
