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
])('%j shows "%s"', async (source, words) => {
  expect(await wordsDrawn(asMeant(source))).toContain(words)
})

test.each([
  'sequenceDiagram\n# a #1\n%% b #2\nrect #ffeedd\nA->>B: Hi\nend',
  'stateDiagram-v2\nstate "A b" as c\nc --> [*] : a b\nnote left of c\n  x y --> z\nend note',
  'flowchart TD\nA[Issue #12] --> B',
])('%j stays as it is', (source) => {
  expect(asMeant(source)).toBe(source)
})
