import { expect, test } from 'vitest'
import { labelParts } from './label'
import { lineShape } from './line-shape'
import { prefixRuns } from './prefix'
import { readTree, visibleLines } from './tree-lines'

const FOLDER = `src/
├── app/
│   ├── main.ts     starts it
│   │   and ends it
│   └── page.ts
│
└── notes.md`

const ASCII = 'src\r\n|-- app\r\n|   `-- main.ts\r\n`-- notes'

test.for([
  [FOLDER, [-1, 0, 4, undefined, 4, undefined, 0], { 0: 4, 1: 2 }],
  [ASCII, [-1, 0, 4, 0], { 0: 3, 1: 1 }],
  ['root\n   ├── a\n   └── b\n\nother', [-1, 3, 3, undefined, -1], { 0: 2 }],
  ['a\n\tb\n', [-1, undefined, undefined], {}],
  ['\n \n', [undefined, undefined, undefined], {}],
] as const)('%j hangs and folds by its connectors', ([text, anchors, counts]) => {
  const { lines, folds } = readTree(text)
  expect(lines.map(({ anchor }) => anchor)).toEqual(anchors)
  expect(Object.fromEntries(folds.flatMap((fold, index) => (fold ? [[index, fold.itemCount]] : [])))).toEqual(counts)
})

test('a folded line hides what hangs below it, but neither its own text nor the blank lines after', () => {
  const shown = (text: string, ...folded: number[]) => visibleLines(readTree(text), new Set(folded))
  expect(shown(FOLDER, 1)).toEqual([0, 1, 6])
  expect(shown(FOLDER, 0, 1)).toEqual([0])
  expect(shown('a\n  of mine\n├─ b\n├─ c\n\nd', 0)).toEqual([0, 1, 4, 5])
  expect(shown(FOLDER, 6)).toEqual([0, 1, 2, 3, 4, 5, 6])
})

test('a rail alone on its line stays, and keeps its colour', () => {
  const { lines, rankOf } = readTree(FOLDER)
  const rail = lines[5]
  expect(prefixRuns(rail?.text.slice(0, rail.start) ?? '', rankOf)).toEqual([{ text: '│', rank: 0 }])
  expect(prefixRuns('│   ├── ', rankOf)).toEqual([
    { text: '│', rank: 0 },
    { text: '   ' },
    { text: '├──', rank: 1 },
    { text: ' ' },
  ])
})

const words = (label: string, hidden?: number) =>
  labelParts(label, hidden).map(({ text, face }) => (face === 'plain' ? text : `<${face}:${text}>`))

test.for([
  ['my-file.txt', ['my-file.txt']],
  ['my-file -> **the best**', ['my-file', '<arrow: -> >', '<highlight:the best>']],
  ['a→b', ['a', '<arrow:→>', 'b']],
  ['a - b-c', ['a', '<arrow: - >', 'b-c']],
  ['- a', ['- a']],
  ['a --> ****', ['a', '<arrow: --> >', '****']],
] as const)('an arrow in %j', ([label, parts]) => {
  expect(words(label)).toEqual(parts)
})

test('the count of a folded branch takes the room of the gap, where there is enough', () => {
  const wide = 'app            the code'
  expect(words(wide, 2)).toEqual(['app ', '<count: 2 items >', '  the code'])
  expect(
    words(wide, 2)
      .join('')
      .replaceAll(/<count:|>/g, ''),
  ).toHaveLength(wide.length)
  expect(words('app  the code', 1)).toEqual(['app  the code ', '<count: 1 item >'])
})

test('a wrapped line goes on below its label, or below its remark, with the rails beside it', () => {
  const { lines } = readTree(FOLDER)
  const shape = (line: number, next: number, columns: number) => {
    const [own, below] = [lines[line], lines[next]]
    if (!own) throw new Error('There is no such line.')
    return lineShape(own, below, columns)
  }
  expect(shape(1, 2, 80)).toEqual({ start: 4, wrappedLabel: 'app/', hang: 8, gutter: '│   │   ' })
  expect(shape(2, 3, 80)).toMatchObject({ hang: 20, gutter: '│   │               ' })
  expect(shape(2, 3, 40)).toMatchObject({ hang: 8, wrappedLabel: 'main.ts  starts it' })
  expect(shape(4, 6, 80).gutter).toBe('│       ')
  const far = readTree(`│${' '.repeat(30)}a remark`).lines[0]
  expect(far && lineShape(far, undefined, 40).start).toBe(4)
})
