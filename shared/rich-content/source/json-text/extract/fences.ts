/*
 * Turns the fences found in a text into records with language, content and offsets into the full
 * text. Stretches that can't be split into opener and body are dropped.
 */
import { splitFencedCode } from '@quendal/rich-content/code-ranges'
import { scanFences } from '@quendal/rich-content/code-ranges/fence-scan'

export interface CodeFence {
  /** In lower case. */
  readonly language: string
  readonly content: string
  readonly fenceStart: number
  readonly contentStart: number
  readonly fenceEnd: number
  readonly isComplete: boolean
}

export function scanCodeFences(text: string): CodeFence[] {
  return scanFences(text).fences.flatMap(({ start, end, closed }) => {
    const code = splitFencedCode(text.slice(start, end))
    if (!code) return []
    // Without a line break the content starts at the fence's end, and it can't start beyond it.
    const lineEnd = text.indexOf('\n', start)
    return [
      {
        language: code.opener.lang.toLowerCase(),
        content: code.body,
        fenceStart: start,
        contentStart: lineEnd === -1 ? end : Math.min(lineEnd + 1, end),
        fenceEnd: end,
        isComplete: closed,
      },
    ]
  })
}
