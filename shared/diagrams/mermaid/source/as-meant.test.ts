import mermaid from 'mermaid'
import { expect, test } from 'vitest'
import { asMeant } from './as-meant'

/** All words that the renderer draws, in the order of the drawing. */
async function wordsDrawn(source: string): Promise<readonly string[]> {
  const { svg } = await mermaid.render('drawing', source)
  const drawn = svg.replace(/<style[\s\S]*?<\/style>/g, '')
  return [...drawn.matchAll(/>([^<>]+)</g)].flatMap(([, words]) => words?.trim() || [])
}

test.each([
  ['sequenceDiagram\nA->>B: Issue #12 is fixed', 'Issue #12 is fixed'],
  ['sequenceDiagram\nA->>B: 1 #35;2 #3', '1 #2 #3'],
  ['stateDiagram-v2\n[*] --> Waiting for input\nWaiting for input --> Done: got it', 'Waiting for input'],
  ['stateDiagram-v2\n"Waiting for input" --> Done\nnote right of Waiting for input : a note', 'Waiting for input'],
  ['stateDiagram-v2\na --> b : one; two\nb --> c : x; c --> d : y', 'one; two'],
  ['stateDiagram-v2\na --> b : x; Waiting for it --> d', 'Waiting for it'],
  ['stateDiagram-v2\na --> b\nnote right of a: Sends a mail; then stops', 'Sends a mail; then stops'],
  ['sequenceDiagram\nparticipant "End User" as EU\nEU->>B: Hi', 'End User'],
  ['sequenceDiagram\nparticipant A as "Public API"\n"Web App"->>A: "Hi"', 'Public API'],
  ['sequenceDiagram\n"Box office"->>"End user": Hi\n"Note taker"->>B: Hi', 'Hi'],
  ['mindmap\n  root((x))\n    Beta (closed)', 'Beta (closed)'],
  ['mindmap\n  x\n    a["two\nlines (and more)"]', 'lines (and more)'],
  ['mindmap\n  x\n    Fast [2 s] or slow (9 s) ways', 'Fast [2 s] or slow (9 s) ways'],
  ['kanban\n  Todo (now)\n    a[Write]', 'Todo (now)'],
  ['classDiagram\nclass A {\n+total(int a) : Money\n}', '+total(int a) : Money'],
  ['classDiagram\nclass A["Total (net): 5"]', 'Total (net): 5'],
  ['gantt\nSign: the contract :crit, 2026-01-02, 3d', 'Sign: the contract'],
  ['gantt\nPhase 1: Design, build :a1, 2026-01-02 10:30, 3d', 'Phase 1: Design, build'],
])('%j shows "%s"', async (source, words) => {
  expect(await wordsDrawn(asMeant(source))).toContain(words)
})

test.each([
  ['2026-02-02, 2026-02-09'],
  ['2026-02-02, 1 week'],
  ['2026-02-02, 7 days'],
  ['2026-02-02 10:30, 2026-02-08 15:30'],
  ['2026-02-02T10:30, 2026-02-09'],
  ['2026-02-02 10:30, 2026-02-08 15:30', 'dateFormat YYYY-MM-DD'],
])('a task of %s has a length', async (task, setting = '') => {
  const source = `gantt\n${setting}\nPack :${task}\nSend :2026-01-01, 60d`
  const { svg } = await mermaid.render('drawing', asMeant(source))
  const lengths = [...svg.matchAll(/<rect[^>]*class="task[^>]*>/g)].map(([bar]) =>
    Number(/ width="([^"]*)"/.exec(bar)?.[1]),
  )
  expect(lengths).toHaveLength(2)
  expect(Math.min(...lengths)).toBeGreaterThan(10)
})

test.each([
  'sequenceDiagram\n# a #1\n%% b #2\nrect #ffeedd\nA->>B: Hi\nend',
  'stateDiagram-v2\nstate "A b" as c\nc --> [*] : a b\nnote left of c\n  x y --> z\nend note',
  'flowchart TD\nA[Issue #12] --> B',
  'stateDiagram-v2\nnote right of b\n  a; b --> c\nend note',
  'sequenceDiagram\nA->>B: the "end" of it',
  'mindmap\n  root (Tea)\n    b(Round)\n    c((Circle))',
  'classDiagram\nA --> B : uses (a)\nclass A {\n+all(x: int) List\n}',
  'gantt\ntitle A: b\nsection C: d\ndateFormat HH:mm\nFind : done, a1, 17:49, 2w\nNext :after a1, 3d',
  'xychart\nx-axis [a, b]\nbar [3, -5]',
  'xychart\ny-axis Km 2 --> 9\nbar [3, 5]',
  'xychart\nline [3, 5]',
])('%j stays as it is', (source) => {
  expect(asMeant(source)).toBe(source)
})

test.each([
  [
    'flowchart TD\nA["fa:fa-truck Lorry"] --> B[Ship fa:fa-ship]\nB --> C(fab:fa-cc-visa)',
    ['Lorry', 'Ship', 'cc visa'],
  ],
  ['mindmap\n  Harbour\n    Pier\n    ::icon(fa fa-anchor)\n    Quay', ['Harbour', 'Pier', 'Quay']],
])('%j shows no names of icons', async (source, words) => {
  expect((await wordsDrawn(asMeant(source))).toSorted()).toEqual(words.toSorted())
})

test.each(['', 'y-axis', 'y-axis "Sold"'])('bars begin at zero, with the axis "%s"', async (axis) => {
  expect(await wordsDrawn(asMeant(`xychart\nx-axis [a, b]\n${axis}\nbar [30, 50]`))).toContain('0')
})

test('below a chart of two days stand times, and no date stands there twice', async () => {
  const source = 'gantt\nPack :2026-02-02 10:30, 2026-02-02 15:30\nSend :2026-02-03 09:00, 2026-02-03 12:00'
  const below = (await wordsDrawn(asMeant(source))).filter((words) => /\d/.test(words))
  expect(below).toContain('03 Feb 00:00')
  expect(new Set(below).size).toBe(below.length)
})

test('a task with many blanks is read at once', () => {
  const source = `gantt\nPack :after${' '.repeat(5000)}!`
  expect(asMeant(source)).toBe(source)
})
