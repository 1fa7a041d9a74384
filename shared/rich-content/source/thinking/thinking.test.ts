import * as fc from 'fast-check'
import { expect, test, vi } from 'vitest'
import { growingThinking, splitThinking, strayReasoningClosers, stripThinking } from './'

const read = vi.hoisted(() => ({ characters: 0 }))
vi.mock('../code-ranges', async (original) => {
  const ranges = await original<typeof import('../code-ranges')>()
  return {
    ...ranges,
    findCodeRanges(text: string) {
      read.characters += text.length
      return ranges.findCodeRanges(text)
    },
  }
})

test.each<[string, string, boolean]>([
  ['', '', false],
  ['a\n\n<think>b</think>\n\nc', 'a\n\nc', false],
  ['a <THINK x="1">b</Think > c', 'a  c', false],
  ['a\n<think>b</think>c', 'a\nc', false],
  ['a\n\n<think>b</think>\n\n<reasoning>c</reasoning>\n\nd', 'a\n\nd', false],
  ['<think>b</thinking> c', '', true],
  ['a <think>b', 'a ', true],
  ['a <thi', 'a ', false],
  ['a <think x', 'a ', false],
  ['a <thin ice', 'a <thin ice', false],
  ['a </thi', 'a </thi', false],
  ['`<think>` a', '`<think>` a', false],
  ['a `b <think> c', 'a `b <think> c', false],
  ['```\n<think>\n\n\n\n```\na\n\n\n\nb', '```\n<think>\n\n\n\n```\na\n\nb', false],
  ['a</reasoning> b', 'a b', false],
])('while %j streams', (text, visible, isThinking) => {
  expect(splitThinking(text)).toEqual({ visible, isThinking })
})

test.each<[string, string, string]>([
  ['a <think>b', 'a <think>b', 'a'],
  ['a `b\n\n<think>c`</think>\n\nd ', 'a `b\n\nd', 'a `b\n\nd'],
  [' a <thi', 'a <thi', 'a <thi'],
])('%j when it is finished', (text, whole, cut) => {
  expect([stripThinking(text), stripThinking(text, { cutUnclosed: true })]).toEqual([whole, cut])
})

test('closing tags that close nothing are listed as they are written', () => {
  const text = '<think>a</think> b</Reasoning > `</think>` </thinking> <think> </reasoning>'
  expect(strayReasoningClosers(text)).toEqual(['</Reasoning >', '</thinking>'])
})

const SCRAPS = [
  '<think>',
  '</think>',
  '<reasoning a="1">',
  '</reasoning>',
  '<thi',
  'nk>',
  'a',
  ' b ',
  '\n',
  '\n\n',
  '`',
  '``',
]
const scraps = (...more: string[]) =>
  fc.array(fc.constantFrom(...SCRAPS, '\n```\n', '\n~~~ js\n', '> ', '- ', ...more), { maxLength: 24 })

/** One block is taken out at a time, and all code is looked for again after each. */
async function takenOutOneByOne(text: string): Promise<string> {
  const { findCodeRanges } = await vi.importActual<typeof import('../code-ranges')>('../code-ranges')
  for (let current = text; ; ) {
    const code = findCodeRanges(current)
    const isText = (at: number) => !code.some(({ start, end }) => at >= start && at < end)
    const tags = (pattern: RegExp) => [...current.matchAll(pattern)].filter(({ index }) => isText(index))
    const open = tags(/(?=<(thinking|think|reasoning)\b([^>]*>))/gi)[0]
    const inside = open ? open.index + 1 + (open[1] ?? '').length + (open[2] ?? '').length : 0
    const close = tags(/<\/(thinking|think|reasoning)\s*>/gi).find(
      ({ index, 1: name }) => index >= inside && name?.toLowerCase() === open?.[1]?.toLowerCase(),
    )
    if (!open || !close) {
      const strays = tags(/<\/(thinking|think|reasoning)\s*>/gi).filter(({ index }) => !open || index < open.index)
      const kept = strays.reduceRight(
        (rest, { index, 0: tag }) => rest.slice(0, index) + rest.slice(index + tag.length),
        current,
      )
      const ranges = findCodeRanges(kept)
      return kept
        .replace(/\n{3,}/g, (feeds, at) => (ranges.some(({ start, end }) => at >= start && at < end) ? feeds : '\n\n'))
        .trim()
    }
    const before = current.slice(0, open.index)
    const after = current.slice(close.index + close[0].length)
    const feeds = Math.max(
      before.length - before.replace(/\n+$/, '').length,
      after.length - after.replace(/^\n+/, '').length,
    )
    current = before.replace(/\n+$/, '') + '\n'.repeat(Math.min(2, feeds)) + after.replace(/^\n+/, '')
  }
}

test('any text reads as if each block were taken out by itself', async () => {
  await fc.assert(
    fc.asyncProperty(scraps(), async (parts) => {
      const text = parts.join('')
      expect(stripThinking(text)).toBe(await takenOutOneByOne(text))
    }),
    { seed: 1, numRuns: 3000 },
  )
})

test('a text that grows reads at every moment as if it were read anew', async () => {
  await fc.assert(
    fc.property(scraps(), (parts) => {
      const grow = growingThinking()
      let text = ''
      for (const part of parts) {
        text += part
        expect({ text, ...grow(text) }).toEqual({ text, ...splitThinking(text) })
      }
    }),
    { seed: 1, numRuns: 3000 },
  )
})

function charactersRead(work: () => void): number {
  read.characters = 0
  work()
  return read.characters
}

const PARAGRAPH = 'Some words with `code` in them, and a list:\n\n- one\n- two\n\n```js\nlet a = 1 < 2\n```\n\n'

test('a long answer is not read anew for each of its lines', () => {
  const thoughts = `<think>${'I wonder. '.repeat(1000)}</think>\n\n`
  const text = `${thoughts}${PARAGRAPH.repeat(600)}`.slice(0, 60_000)
  const grow = growingThinking()
  const all = charactersRead(() => {
    for (let length = 100; length <= text.length; length += 100) grow(text.slice(0, length))
  })
  expect(all).toBeLessThan(10 * text.length)
})

test('a thousand blocks are read together', () => {
  const text = `${PARAGRAPH}<think>a \`b\`</think>\n\nSome \`c\` <think>\`d\`</think> e\n\n`.repeat(500)
  expect(charactersRead(() => stripThinking(text))).toBeLessThan(4 * text.length)
})
