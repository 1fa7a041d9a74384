import { expect, test } from 'vitest'
import { shareDefinitions } from './shared-definitions'
import { type SplitReply, splitReply } from './split-reply'

const blocksOf = (text: string) =>
  splitReply(text, false).pieces.map(({ block: { type, language, content, metadata } }) => [
    language ?? type,
    (content ?? '').trim(),
    ...(metadata ? [metadata] : []),
  ])

const ID = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

test.for<[string, string, unknown]>([
  ['text alone', 'One\n\n```js\nlet a\n```\n\nTwo', [['text', 'One\n\n```js\nlet a\n```\n\nTwo']]],
  [
    'a fence of an artifact',
    'One\n\n~~~Quiz\nA\n~~~\nTwo',
    [
      ['text', 'One'],
      ['quiz', 'A'],
      ['text', 'Two'],
    ],
  ],
  ['a fence by another name', '```mmd\nflowchart\n```', [['mermaid', 'flowchart']]],
  ['a directive', '```orvek\n{}\n```', [['orvek', '{}']]],
  ['plain JSON', '```json\n{"a": 1}\n```', [['text', '```json\n{"a": 1}\n```']]],
  ['a grid', '```csv\na,b\n```', [['csv', 'a,b']]],
  ['a kind', '```json\n{"__kind": "quiz_set"}\n```', [['json', '{"__kind": "quiz_set"}']]],
  [
    'a kind without a fence',
    'One\n\n{"__kind": "quiz_set"}',
    [
      ['text', 'One'],
      ['json', '{"__kind": "quiz_set"}'],
    ],
  ],
  [
    'an element',
    `<artifact id="${ID}" type="Mermaid" title="Way">\n\`\`\`mermaid\nflowchart\n\`\`\`\n</artifact>`,
    [['artifact', 'flowchart', { artifactType: 'mermaid', artifactTitle: 'Way', artifactId: ID }]],
  ],
  [
    'an element with a type as of a file',
    '<artifact type="image/svg+xml">\n<svg/>\n</artifact>',
    [['artifact', '<svg/>', { artifactType: 'svg' }]],
  ],
  ['an element without a type', '<artifact>\nOne\n</artifact>', [['artifact', 'One', { artifactType: 'text' }]]],
  [
    'a table',
    'One\n\n| a | b |\n| - | - |\n| 1 | 2 |\n\nTwo | three',
    [
      ['text', 'One'],
      ['table', '| a | b |\n| - | - |\n| 1 | 2 |'],
      ['text', 'Two | three'],
    ],
  ],
  [
    'a rule, which makes no document',
    'One\n\n---\n\n| a |\n| - |',
    [
      ['text', 'One\n\n---'],
      ['table', '| a |\n| - |'],
    ],
  ],
  ['a table with a note', '| a[^1] |\n| - |\n\n[^1]: b', [['text', '| a[^1] |\n| - |\n\n[^1]: b']]],
  ['a table in code', '```\n| a |\n| - |\n```', [['text', '```\n| a |\n| - |\n```']]],
  [
    'a document keeps its tables',
    '[[toc]]\n\n| a |\n| - |\n\n```quiz\nA\n```',
    [
      ['text', '[[toc]]\n\n| a |\n| - |'],
      ['quiz', 'A'],
    ],
  ],
  [
    'a fence in a list',
    '1. One\n\n    ```quiz\n    A\n      B\n    ```\n\n    Words\n2. Two\n\n    three',
    [
      ['text', '1. One'],
      ['quiz', 'A\n  B'],
      ['text', 'Words\n2. Two\n\n    three'],
    ],
  ],
  ['a name of an object’s own', '```constructor\nA\n```', [['text', '```constructor\nA\n```']]],
])('%s', ([, text, blocks]) => {
  expect(blocksOf(text)).toEqual(blocks)
  expect(
    splitReply(text, false)
      .pieces.map(({ raw }) => raw)
      .join(''),
  ).toBe(text)
})

const ANSWER = `First **words**[^1].

\`\`\`quiz
{"title": "One"}
\`\`\`

---

| a | b |
| - | - |
| 1 | 2 |

Between, with \`code\` and $$a$$.

<artifact type="diagram" title="Two">
{"nodes": []}
</artifact>

\`\`\`js
let a = 1
\`\`\`

\`\`\`json
{"__kind": "flashcard_set", "cards": []}
\`\`\`

[^1]: A note.
`

test('an answer that arrives letter by letter ends as the whole one, and what is finished is never cut anew', () => {
  const finished = new Map<number, unknown>()
  let earlier: SplitReply | undefined
  for (let end = 1; end <= ANSWER.length; end++) {
    const now = splitReply(ANSWER.slice(0, end), true, earlier)
    expect(now.pieces.map(({ raw }) => raw).join('')).toBe(ANSWER.slice(0, end))
    for (const [index, piece] of now.pieces.slice(0, now.settled).entries()) {
      expect(piece).toBe(finished.get(index) ?? piece)
      finished.set(index, piece)
    }
    earlier = now
  }
  const typesOf = ({ pieces }: SplitReply) => pieces.map(({ block }) => [block.type, block.content])
  const whole = splitReply(ANSWER, false, earlier)
  expect(typesOf(whole)).toEqual(typesOf(splitReply(ANSWER, false)))
  expect(typesOf(earlier as SplitReply)).toEqual(typesOf(whole))
  expect(finished.size).toBeGreaterThan(5)
})

test('another text is cut anew', () => {
  const earlier = splitReply('```quiz\nA\n```\nmore', true)
  expect(splitReply('Other', true, earlier).pieces.map(({ raw }) => raw)).toEqual(['Other'])
})

test('each piece of text has the links and notes that it names, under the numbers of the whole', () => {
  const text =
    'One[^a] and [two].\n\n```quiz\nA\n```\n\nThree[^b]\n\n[^a]: First\n\n[^b]: Second\n\n[two]: https://a.example\n'
  const { texts, numbering } = shareDefinitions(
    splitReply(text, false).pieces.map(({ block }) => (block.type === 'text' ? (block.content ?? '') : '')),
    false,
  )
  expect(texts[0]).toBe('One[^a] and [two].\n\n[two]: https://a.example\n\n[^a]: First\n')
  expect(texts[2]).toBe(`${text.slice(text.indexOf('\n\nThree'))}\n<!-- orvek:document-footnotes -->\n`)
  expect(numbering?.footnotes).toEqual(
    new Map([
      ['a', 1],
      ['b', 2],
    ]),
  )
})
