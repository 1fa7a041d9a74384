import { mapCodeRanges } from '@quendal/rich-content/code-ranges'
import { splitProperties } from '@quendal/rich-content/front-matter/split-front-matter'
import { markdownToPlainText } from '@quendal/rich-content/plain-text'
import { stripThinking } from '@quendal/rich-content/thinking'

const sentences = new Intl.Segmenter(undefined, { granularity: 'sentence' })

/** What an answer begins with in words, without its properties, its code, its values and its markup. */
export function firstSentence(answer: string): string {
  const text = stripThinking(answer).trimStart()
  const prose = mapCodeRanges(splitProperties(text)?.body ?? text, ({ kind }, raw) => (kind === 'span' ? raw : ''))
  const line = markdownToPlainText(prose)
    .split('\n')
    .find((words) => /[\p{L}\p{N}]/u.test(words))
  const [first] = sentences.segment(line?.trim() ?? '')
  return first?.segment.trim() ?? ''
}
