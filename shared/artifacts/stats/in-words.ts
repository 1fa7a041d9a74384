import { heading, inOneLine, listOf, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { parseStatsText } from './read-stats'

export function statsInWords(value: Fields): string | undefined {
  const read = parseStatsText(JSON.stringify(value))
  if ('error' in read) return undefined
  const figures = read.stats.map(({ label, value: figure, change, hint }) =>
    inOneLine(
      [label && `**${label}:**`, figure, change && `(${change})`, hint && `– ${hint}`].filter(Boolean).join(' '),
    ),
  )
  return paragraphs([heading(1, read.title ?? ''), listOf(figures)])
}
