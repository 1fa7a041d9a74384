import { useDrawnCount } from '@quendal/design-system/use-drawn-count'
import ChatMarkdown from '@quendal/rich-content/chat-markdown/chat-markdown'
import { TaskSourceProvider } from '@quendal/rich-content/prose/tasks/task-source'
import { memo } from 'react'
import { useChangedPiece } from './changed-piece'
import { mergedLines } from './merged-lines'
import type { ReplyPiece } from './split-reply'

interface ReplyTextProps {
  piece: ReplyPiece
  index: number
  /** The piece's text as it is written, in parts. */
  parts: readonly string[]
  /** The same parts, each with the definitions that it lacks. Others may follow. */
  texts: readonly string[]
  messageId?: string
  isStreaming: boolean
  onChange(piece: ReplyPiece, content: string): void
}

const HAS_TASKS = /^[ \t>]*(?:[-*+]|\d+[.)])[ \t]+\[[ x]\]/im

/** Whoever opens a very long answer, or has fallen behind one, gets the other parts one paint after the other. */
const PARTS_AT_ONCE = 2

/** The text in the parts that it had before its tasks were ticked, which moves nothing in it. */
export function cutAsBefore(text: string, parts: readonly string[]): readonly string[] {
  let end = 0
  return parts.map(({ length }, index) => {
    end += length
    return text.slice(end - length, index === parts.length - 1 ? undefined : end)
  })
}

/** The text between the blocks of an answer, in which a person can tick tasks. */
export function ReplyText({ parts, texts, isStreaming, ...place }: ReplyTextProps) {
  const isFinished = !isStreaming && parts.some((part) => HAS_TASKS.test(part))
  const { written, content, change } = useChangedPiece({ ...place, isFinished })
  const changed = content === written ? parts : cutAsBefore(content, parts)
  const drawn = useDrawnCount(changed.length, PARTS_AT_ONCE)
  const savePart = (index: number, next: string) =>
    change((now) => {
      const newest = cutAsBefore(now, parts)
      return newest.with(index, mergedLines(changed[index] ?? '', next, newest[index] ?? '')).join('')
    })
  return changed.slice(0, drawn).map((part, index) => {
    const before = parts[index] ?? ''
    const text = texts[index] ?? part
    return (
      <TextPart
        // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text never change places.
        key={index}
        source={part}
        text={part === before ? text : part.trimEnd() + text.slice(before.trimEnd().length)}
        isStreaming={isStreaming && index === changed.length - 1}
        save={isFinished ? async (next) => savePart(index, next) : undefined}
      />
    )
  })
}

interface TextPartProps {
  readonly source: string
  readonly text: string
  readonly isStreaming: boolean
  readonly save: ((next: string) => Promise<void>) | undefined
}

function TextPart({ source, text, isStreaming, save }: TextPartProps) {
  if (text.trim() === '') return null
  return (
    <TaskSourceProvider source={source} save={save}>
      <DrawnText text={text} isStreaming={isStreaming} />
    </TaskSourceProvider>
  )
}

/** It is drawn anew only for another text. */
const DrawnText = memo(({ text, isStreaming }: Pick<TextPartProps, 'text' | 'isStreaming'>) => (
  <ChatMarkdown streaming={isStreaming}>{text}</ChatMarkdown>
))
