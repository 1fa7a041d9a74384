/*
 * Checks what is read from a source before it is drawn: its type, its front matter, its direction
 * and its name. Most tests are tables of sources, with line breaks, comments and directives
 * written out, since these decide which line counts as the first statement.
 */
import { expect, test } from 'vitest'
import {
  detectDiagramType,
  isHorizontalFlowchart,
  needsNarrowStack,
  toSidewaysFlowchart,
  toVerticalFlowchart,
} from './detect-type'
import { diagramName } from './diagram-name'
import { DIAGRAM_TYPES, featuredDiagramTypes, getDiagramTypeInfo } from './diagram-types'
import { extractDiagramTitle, mapBodyLines, readFrontMatter } from './front-matter'

// The starter of `unknown` is itself a flowchart and is detected as one. Every other starter has
// to match the rule of its own key.
test.each(Object.entries(DIAGRAM_TYPES))('the starter of %s is of that type', (type, { starter }) => {
  expect(detectDiagramType(starter)).toBe(type === 'unknown' ? 'flowchart' : type)
})

// With 29 lines between the marks, the closing one has index 30, which is no longer below
// `MOST_LINES`. All lines then count as front matter, and no statement is left to detect.
test.each([
  ['%% a comment\n\nsequenceDiagram', 'sequence'],
  ['%%{init: {\n  "theme": "dark"\n}}%%\ngraph TD', 'flowchart'],
  ['%%{init: {}}%%\r\npie\r\n', 'pie'],
  ['classDiagram-v2', 'class'],
  ['graphs LR', 'unknown'],
  ['Flowchart LR', 'unknown'],
  ['---\ntitle: A\n---\ngantt', 'gantt'],
  [`---\n${'a: 1\n'.repeat(29)}---\ngantt`, 'unknown'],
  ['constructor', 'unknown'],
  ['', 'unknown'],
])('%j is of the type %s', (source, type) => {
  expect(detectDiagramType(source)).toBe(type)
})

// Of two titles the last counts. Front matter that is never closed takes up both lines of its
// source, so the body starts at 2, behind the last line.
test.each([
  ['---\ntitle: "Sales"\n---\npie', 'Sales', 3],
  ["---\r\ntitle: One\r\ntitle: 'Two'\r\n---\r\npie", 'Two', 4],
  ['---\n---\ntitle: A', null, 2],
  ['pie\n---\ntitle: A\n---', null, 0],
  ['---\ntitle: never closed', null, 2],
])('the front matter of %j', (source, title, bodyStartIndex) => {
  expect(extractDiagramTitle(source)).toBe(title)
  expect(readFrontMatter(source).bodyStartIndex).toBe(bodyStartIndex)
})

// Only the direction in the first statement changes; `LR` in a comment or as a node's name stays.
// A source counts as horizontal exactly when turning it changes it.
test.each([
  ['  flowchart LR\n A-->B', '  flowchart TB\n A-->B'],
  ['%% LR\ngraph RL; A-->LR', '%% LR\ngraph TB; A-->LR'],
  ['flowchart TD\nLR', 'flowchart TD\nLR'],
  ['flowchart LRX', 'flowchart LRX'],
])('%j stands upright as %j', (source, upright) => {
  expect(toVerticalFlowchart(source)).toBe(upright)
  expect(isHorizontalFlowchart(source)).toBe(source !== upright)
})

// A `direction` inside a subgraph rules out turning, and so does `BT`, which isn't downwards.
test.each([
  ['%% TD\n graph TD\n A-->B', '%% TD\n graph LR\n A-->B'],
  ['flowchart\nA-->B', 'flowchart LR\nA-->B'],
  ['graph TB; A-->B', 'graph LR; A-->B'],
  ['graph LR\nA-->B', undefined],
  ['graph BT\nA-->B', undefined],
  ['graph TD\nsubgraph a\n  direction LR\nend', undefined],
  ['pie', undefined],
])('%j runs to the right as %j', (source, sideways) => {
  expect(toSidewaysFlowchart(source)).toBe(sideways)
})

test('what is drawn another way in a narrow place', () => {
  expect(['pie', 'graph LR', 'graph TD', 'gantt'].map(needsNarrowStack)).toEqual([true, true, false, false])
})

test('an unknown type is a diagram, and the featured ones come in their order', () => {
  expect(getDiagramTypeInfo('constructor').label).toBe('Diagram')
  expect(featuredDiagramTypes().map(({ type }) => type)).toEqual(
    'flowchart mindmap sequence pie timeline state er gantt'.split(' '),
  )
})

// A label that already ends in "Diagram" doesn't get the word a second time.
test.each([
  ['---\ntitle: Tides\n---\npie', 'Tides'],
  ['mindmap\n  a', 'Mind Map diagram'],
  ['sequenceDiagram\nA->>B: Hi', 'Sequence Diagram'],
])('%j is called "%s"', (source, name) => {
  expect(diagramName(source)).toBe(name)
})

test('front matter and comments are never rewritten', () => {
  expect(mapBodyLines('---\na\n---\nb\n %% d\nc', (line) => line.toUpperCase())).toBe('---\na\n---\nB\n %% d\nC')
})
