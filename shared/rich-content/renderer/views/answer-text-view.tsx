/*
 * Draws a run's answer as the first that fits: a file, a view of a value without words, a sentence
 * for an empty answer, or rich content.
 */
import { parseJson } from '@quendal/kit/parse-json'
import { readDeclaredKind } from '@quendal/rich-content/kind-json/kind-signals'
import { FileMedia } from '@quendal/rich-content/media/file-media'
import { fileIdFromUserFilesUrl } from '@quendal/rich-content/media/platform-addresses'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import type { ComponentType } from 'react'

interface AnswerTextViewProps {
  /** What the run has answered. */
  value?: unknown
  /** The same in words, where it is no text. */
  text?: string
  density?: string
  emptyText?: string
  /** Draws a value that has no words. */
  ValueView?: ComponentType<{ value: unknown; density?: string }>
}

/**
 * Parses only a text that opens with a brace, so prose costs no parse. The caller trims first, or
 * leading whitespace would hide the brace.
 */
const isKindJson = (text: string): boolean => text.startsWith('{') && readDeclaredKind(parseJson(text)) !== null

/** The final answer of an agent's run. */
export function AnswerTextView(props: AnswerTextViewProps) {
  const { value, text = '', density, emptyText = 'The run finished with an empty answer.', ValueView } = props
  const hasValue = value !== undefined && value !== null
  const isText = typeof value === 'string'
  // A string value wins over `text` even when it is blank, so ' \n' counts as an empty answer.
  const answer = (isText ? value : text).trim()
  const fileId = fileIdFromUserFilesUrl(answer)
  if (fileId) return <FileMedia mediaRef={{ file_id: fileId }} size="xl" fit="cover" />
  if (answer === '') {
    if (hasValue && ValueView) return <ValueView value={value} {...(density !== undefined && { density })} />
    return <p className="text-callout text-muted-foreground">{emptyText}</p>
  }
  // JSON that declares a kind is fenced, so that it arrives as a code block and not as prose.
  // Words that accompany a non-string value are passed on unfenced.
  const source = (isText || !hasValue) && isKindJson(answer) ? `\`\`\`json\n${answer}\n\`\`\`` : answer
  return <RichContent source={source} level="full" imagePolicy="ai" hideCopyButton={false} />
}

export default AnswerTextView
