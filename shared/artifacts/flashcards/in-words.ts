/*
 * Writes a flashcard set as Markdown: its title as a heading, its description, then each card with
 * a bold front, its back below and its details in italics. A set without readable cards gives
 * undefined.
 */
import { heading, inOneLine, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import { type Fields, withRestInLine } from '@quendal/rich-content/written-fields'
import { readCards, setWords } from './flashcard-set'

export function flashcardsInWords(value: Fields): string | undefined {
  const cards = readCards(value)
  if (cards.length === 0) return undefined
  const { title, description } = setWords(value)
  const told = cards.map(({ front, back = '', additionalDetails = {} }) => {
    // They stand beside a card, not on it.
    const { topic, difficulty, tags } = additionalDetails
    const beside = withRestInLine('', { topic, difficulty, tags })
    // Two spaces before the line break keep front and back on separate lines of one paragraph.
    // Without a back or details, their part is left out.
    return [`**${inOneLine(front)}**${back && `  \n${back}`}`, beside && `*${beside}*`].filter(Boolean).join('\n\n')
  })
  return paragraphs([heading(1, title), description, ...told])
}
