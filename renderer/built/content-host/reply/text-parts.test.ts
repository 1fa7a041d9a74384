import { expect, test } from 'vitest'
import { textParts } from './text-parts'

const WORDS = 'Some words. '.repeat(300)
const chapter = (number: number) => `## Chapter ${number}\n\n${WORDS}\n\n- one\n- two\n\n`
const book = [1, 2, 3, 4].map(chapter).join('')

test('a long text is cut at its headings, and its parts stay while it goes on', () => {
  const parts = textParts(book)
  expect(parts.map((part) => part.slice(0, 12))).toEqual([
    '## Chapter 1',
    '## Chapter 2',
    '## Chapter 3',
    '## Chapter 4',
  ])
  expect(parts.join('')).toBe(book)
  let grown: readonly string[] = []
  for (let end = 0; end <= book.length; end += 97) {
    const next = textParts(book.slice(0, end), grown)
    expect(next.slice(0, grown.length - 1)).toEqual(grown.slice(0, -1))
    grown = next
  }
  expect(textParts(book, grown)).toEqual(parts)
})

test('what code holds keeps no part open', () => {
  const typed = book.replaceAll('- one', '- `Promise<void>`\n- `$$`\n- `\\[`')
  expect(textParts(typed)).toHaveLength(4)
})

test('without headings it is cut between paragraphs, but in no list, table, code, element or formula', () => {
  const paragraphs = `${WORDS}\n\n`.repeat(5)
  expect(textParts(paragraphs).map(({ length }) => length)).toEqual([10_806, 7204])
  for (const whole of [
    `1. ${WORDS}\n\n`.repeat(5),
    `- one\n\n  ${WORDS}\n\n`.repeat(5),
    `| a |\n|---|\n${`| ${WORDS} |\n`.repeat(5)}`,
    `\`\`\`\n${paragraphs}\`\`\`\n`,
    `<details>\n\n${paragraphs}</details>\n`,
    `$$\n${'x\n\n'.repeat(4000)}$$\n`,
  ])
    expect(textParts(whole)).toEqual([whole])
})
