/*
 * Checks the way from a loose spec to parts, and from there to markup and diagnostics. The first
 * tests compare the parts directly, while the later ones go through render and validate with the
 * real layout and no mocks. Widths come from estimated letter sizes and not from a browser, so the
 * results don't hang on installed fonts.
 */
import { expect, test } from 'vitest'
import { render, validate } from '.'
import { mapParts, structuredMapParts } from './map-parts'

/**
 * The words in the order of the markup, which puts the labels of lines before those of boxes.
 */
const textsIn = (svg: string) => [...svg.matchAll(/<text[^>]*>([^<]*)/g)].map(([, text]) => text)

// Each row holds a type, a spec, and the boxes and links expected from it. In the first, the
// second "a" is dropped, " b " is trimmed to match its line, and the line to "gone" is left out
// but still counted, hence the id e1_a_b.
test.for([
  [
    'workflow',
    {
      nodes: [
        { id: 'a', type: 'database' },
        { id: 'a', label: 'Second' },
        { id: ' b ', label: 'B', tag: 'new' },
      ],
      edges: [
        { from: 'a', to: 'gone' },
        { from: 'a', to: 'b', role: 'async' },
      ],
    },
    [
      { id: 'a', label: 'a', nodeType: 'storage' },
      { id: 'b', label: 'B', description: 'new' },
    ],
    [{ id: 'e1_a_b', source: 'a', target: 'b', dashed: true }],
  ],
  [
    'erd',
    {
      entities: [{ id: 'a' }, { id: 'b' }],
      relationships: [
        { id: 'r', from: 'a', to: 'b', fromCardinality: '1', toCardinality: 'many' },
        { id: 's', from: 'b', to: 'a', identifying: false },
      ],
    },
    [
      { id: 'a', label: 'a', nodeType: 'entity' },
      { id: 'b', label: 'b', nodeType: 'entity' },
    ],
    [
      { id: 'r', source: 'a', target: 'b', label: '1 to many' },
      { id: 's', source: 'b', target: 'a', label: 'to', dashed: true },
    ],
  ],
  [
    'class',
    {
      types: [
        {
          id: 'a',
          attributes: ['id: uuid'],
          methods: [{ name: 'save', parameters: 'force', returns: 'boolean' }, { returns: 'lost' }],
        },
      ],
    },
    [{ id: 'a', label: 'a', nodeType: 'entity', details: 'id: uuid\nsave(force): boolean' }],
    [],
  ],
  [
    'tree',
    { nodes: [{ id: 'a' }, { id: 'b', parent: 'a' }] },
    [
      { id: 'a', label: 'a' },
      { id: 'b', label: 'b' },
    ],
    [{ id: 'e0_a_b', source: 'a', target: 'b' }],
  ],
] as const)('the parts of a map of the type %s', ([type, spec, nodes, links]) => {
  const parts = structuredMapParts(type, spec)
  expect(parts?.nodes).toEqual(nodes)
  expect(parts?.links).toEqual(links)
})

test('a main path needs two states that are there, and a tree can lie', () => {
  const pathOf = (mainPath: unknown) =>
    structuredMapParts('lifecycle', { states: [{ id: 'a' }, { id: 'b' }], mainPath })?.mainPath
  // Of the first path only "a" is left, and one box makes no path.
  expect([pathOf(['a', 7, 'gone']), pathOf([' a', 'b'])]).toEqual([undefined, ['a', 'b']])
  expect(structuredMapParts('tree', { nodes: [{ id: 'a' }], layout: { direction: 'right' } })?.direction).toBe('LR')
  // "constructor" is inherited by every plain object and must not pass for a type of map.
  expect(structuredMapParts('constructor', { nodes: [{ id: 'a' }] })).toBeUndefined()
})

test('any other map is drawn by its first list with ids', async () => {
  const spec = {
    meta: { title: 'A day' },
    tags: ['x'],
    stops: [{ id: 'Ferry' }, { id: 'Museum' }],
    ways: [{ from: 'Ferry', to: 'Museum', label: 'on foot' }],
  }
  // The tags are plain strings and the ways have no ids, so the stops are taken as the boxes.
  expect(mapParts('journey', spec)?.links).toHaveLength(1)
  const { ok, svg } = await render('journey', spec, { theme: 'dark', mode: 'embed' })
  expect([ok, textsIn(svg)]).toEqual([true, ['on foot', 'Ferry', 'Museum']])
  expect(svg).toContain('data-theme="dark"')
  const nothing = await render('journey', { meta: {} }, { theme: 'dark', mode: 'embed' })
  expect([nothing.ok, nothing.diagnostics[0]?.message]).toEqual([false, 'This map has no parts to draw.'])
})

test('no word of a map becomes markup', async () => {
  const label = '</text><image href="https://elsewhere.example/x.png"/>'
  // The id ends up in an attribute and the label in a text, so both places are tried.
  const { svg } = await render('tree', { nodes: [{ id: '"><script>', label }] }, { theme: 'light', mode: 'embed' })
  expect(svg).not.toMatch(/<image|<script/)
})

test('a map that could not be read at a width says how wide it has to be', async () => {
  // The sublabel has 25 letters, which makes each box 25 * 12 * 0.58 + 24 = 198 wide. Six side by
  // side take 1188 before any gap.
  const nodes = Array.from({ length: 6 }, (_, at) => ({ id: `Station ${at}`, sublabel: 'with a long name below it' }))
  const edges = nodes.slice(1).map(({ id }, at) => ({ from: `Station ${at}`, to: id }))
  const spec = { nodes, edges }
  const at = async (targetWidth: number) => (await validate('workflow', spec, { targetWidth })).fallbackWidth
  expect(await at(960)).toBeUndefined()
  // Even a single box with its margins is 230 wide and needs about 211 pixels to be read, so no
  // arrangement fits into 90.
  expect(await at(90)).toBeGreaterThan(90)
})

test('a line that leads nowhere is told', async () => {
  const spec = { nodes: [{ id: 'a' }], edges: [{ from: 'a', to: 'gone' }] }
  // Without a targetWidth any width is accepted, so the lost line is the only thing told.
  const { ok, diagnostics } = await validate('workflow', spec)
  expect([ok, diagnostics[0]?.message]).toEqual([false, 'A line names "gone", which is no part of this map.'])
})
