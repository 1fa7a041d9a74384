import { mapCodeRanges } from '@quendal/rich-content/code-ranges'
import { markdownToPlainText } from '@quendal/rich-content/plain-text'
import { stripThinking } from '@quendal/rich-content/thinking'

const sentences = new Intl.Segmenter(undefined, { granularity: 'sentence' })

/** What an answer begins with in words, without its code, its values and its markup. */
export function firstSentence(answer: string): string {
  const prose = mapCodeRanges(stripThinking(answer), ({ kind }, raw) => (kind === 'span' ? raw : ''))
  const line = markdownToPlainText(prose)
    .split('\n')
    .find((words) => /[\p{L}\p{N}]/u.test(words))
  const [first] = sentences.segment(line?.trim() ?? '')
  return first?.segment.trim() ?? ''
}
