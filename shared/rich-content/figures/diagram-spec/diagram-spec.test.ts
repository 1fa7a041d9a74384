/*
 * Pins down how loosely written diagrams become complete ones. Most cases go through
 * `parseDiagramSpec`, which takes text, and some through `normalizeDiagramSpec`, which takes an
 * object and keeps more of what it says. The tables pair what a source says with what must come
 * out. `toMatchObject` checks just the fields listed, while `toEqual` also fails on extra ones.
 */
import { expect, test } from 'vitest'
import {
  DEFAULT_RENDER_HINTS,
  type DiagramSource,
  type DiagramSpec,
  defaultNodePosition,
  iconComponentName,
  nodeLookDefaults,
  nodeText,
  normalizeDiagramSpec,
  orgChartIcon,
  parseDiagramSpec,
} from './'

/**
 * What `SOURCE` must become: the trimmed title serves as label, and all else that the source
 * leaves open is filled in.
 */
const READ = {
  title: 'Diagram',
  type: 'flowchart',
  nodes: [
    {
      id: 'a',
      label: 'Start here',
      nodeType: 'start',
      position: { x: 250, y: 50 },
      color: 'green',
      icon: 'CheckCircle2',
      shape: 'rounded',
      borderStyle: 'solid',
      textAlign: 'left',
    },
  ],
  edges: [],
  layout: { direction: 'TB', spacing: 100, algorithm: 'flow' },
  renderHints: DEFAULT_RENDER_HINTS,
}
const SOURCE = { nodes: [{ id: 'a', title: ' Start here ', nodeType: 'start' }] }
const JSON_SOURCE = JSON.stringify(SOURCE)

// The third text has braces in its prose and a second fence holding `{}`, so the first fence has
// to win.
test.for<[string, string]>([
  ['the diagram itself', JSON_SOURCE],
  ['wrapped', JSON.stringify({ diagram: SOURCE })],
  ['in a fence among prose', `Here it is:\n\n\`\`\`json\n${JSON_SOURCE}\n\`\`\`\n\nAnd {more}.\n\n\`\`\`\n{}\n\`\`\``],
  ['in a fence without its language, with Windows line ends', `\`\`\`\r\n${JSON_SOURCE}\r\n\`\`\``],
  ['in a fence on one line', `Look: \`\`\`json ${JSON_SOURCE} \`\`\``],
])('a text is read: %s', ([, text]) => {
  expect(parseDiagramSpec(text)).toEqual(READ)
})

// A reader that closed the fence at the next three backticks would cut the JSON in the middle of
// the label.
test.for([
  ['alone', (json: string) => json],
  ['in a fence', (json: string) => `\`\`\`json\n${json}\n\`\`\``],
] as const)('a label may hold a fence itself: %s', ([, wrap]) => {
  const label = 'Run ```ls```, then ```cd```'
  expect(parseDiagramSpec(wrap(JSON.stringify({ nodes: [{ id: 'a', label }] }))).nodes[0]?.label).toBe(label)
})

test.for([
  ['null', 'No diagram data found in JSON'],
  ['{"diagram": {"nodes": {}}}', 'Missing required field: nodes array'],
  ['{"nodes": [], "edges": 7}', 'The edges are no list'],
  ['{"nodes": [', /JSON/],
] as const)('%s fails', ([text, reason]) => {
  // A text given to `toThrow` need only be contained in the message. Broken JSON is matched by a
  // pattern, as its wording is the engine's own.
  expect(() => parseDiagramSpec(text)).toThrow(
    typeof reason === 'string' ? `Failed to parse diagram JSON: ${reason}` : reason,
  )
})

/**
 * The empty list comes first, so a case may replace it, and cases about lines or layout needn't
 * give the required `nodes`.
 */
const parsed = (diagram: object): DiagramSpec => parseDiagramSpec(JSON.stringify({ nodes: [], ...diagram }))

test('what can be no box or line is left out and counted, and later defaults count it too', () => {
  const { nodes, edges, skipped } = parsed({
    type: 'timeline',
    nodes: [{ label: 'no id' }, 'a text', { id: 'c' }],
    edges: [{ source: 'c' }, { from: 'c', to: 'gone' }],
  })
  // The box without an id and the bare text are two, and the line without a target is one.
  expect(skipped).toEqual({ nodes: 2, edges: 1 })
  // `c` gets the place of the third box, not of the first, since the skipped ones still count. In
  // the same way the line's id ends in 1, and it's kept although no box is called `gone`.
  expect(nodes).toMatchObject([{ id: 'c', label: 'c', position: { x: 500, y: 200 } }])
  expect(edges).toMatchObject([{ id: 'edge_c_to_gone_1', source: 'c', target: 'gone' }])
})

test('two boxes with one id are both drawn, and numbers are ids as well', () => {
  // The second 7 can't become `7__dup1`, because a later box already has that id, so it takes
  // `7__dup2` and the last one `7__dup3`. Ids given in the source must all be known before new
  // ones are made.
  const nodes = [{ id: 7 }, { id: '7', label: 'second' }, { id: '7__dup1' }, { id: 7, label: 'third' }]
  const diagram = parsed({ nodes, edges: [{ source: 7, target: '7__dup1' }], layout: { mainPath: [7, '7__dup1'] } })
  expect(diagram.nodes.map(({ id, label }) => [id, label])).toEqual([
    ['7', '7'],
    ['7__dup2', 'second'],
    ['7__dup1', '7__dup1'],
    ['7__dup3', 'third'],
  ])
  // References to a doubled id mean its first box.
  expect(diagram.edges).toMatchObject([{ source: '7', target: '7__dup1' }])
  expect(diagram.layout.mainPath).toEqual(['7', '7__dup1'])
})

test('groups that lie in themselves or are not there hold nothing', () => {
  // `a` and `b` hold each other, so both lose their parent, while `inCircle` may stay in `a`. The
  // entry `group: undefined` is there so that `kept` has a group to lie in.
  const parentIds = { a: 'b', b: 'a', inCircle: 'a', self: 'self', lost: 'gone', kept: 'group', group: undefined }
  const nodes = Object.entries(parentIds).map(([id, parentId]) => ({ id, parentId }))
  const groups = normalizeDiagramSpec({ nodes }).nodes.flatMap(({ id, parentId }) => (parentId ? [[id, parentId]] : []))
  expect(groups).toEqual([
    ['inCircle', 'a'],
    ['kept', 'group'],
  ])
})

// A plain lookup of `constructor` in an object would find the prototype's own member, so it must
// count as an unknown type. In the third case the valid `y` of 3 is dropped along with the bad
// `x`.
test.for<[string, object, object]>([
  ['words outside the lists', { shape: 'star', borderStyle: 'wavy', textAlign: 'right' }, { shape: 'rounded' }],
  ['names of the prototype', { nodeType: 'constructor', icon: 'toString' }, { color: 'auto', icon: 'toString' }],
  ['a place that is none', { position: { x: 'left', y: 3 } }, { position: { x: 250, y: 50 } }],
  ['a group', { isGroup: true }, { width: 420, height: 260, groupStyle: 'dashed', icon: 'none', color: 'auto' }],
  ['a group of its own size', { isGroup: true, width: 90, groupStyle: 'dotted' }, { width: 90, groupStyle: 'dotted' }],
])('a box with %s', ([, said, complete]) => {
  expect(parsed({ nodes: [{ id: 'a', ...said }] }).nodes[0]).toMatchObject(complete)
})

test('a group that is only almost one is none', () => {
  // Only a real `true` makes a group; other values are removed rather than converted.
  expect(parsed({ nodes: [{ id: 'a', isGroup: 'yes' }] }).nodes[0]).not.toHaveProperty('isGroup')
})

// Fields that tell the same thing must agree afterwards: `dashed` sets `lineStyle`, and `arrow:
// false` sets `marker` to `none`. A marriage has no arrow by default, but a marker that is given
// wins and `arrow` follows it. A width of 0 falls back to 2.
test.for<[object, object]>([
  [
    {},
    { type: 'bezier', color: 'auto', lineStyle: 'solid', dashed: false, strokeWidth: 2, marker: 'end', arrow: true },
  ],
  [
    { dashed: true, strokeWidth: 0, type: 'default' },
    { lineStyle: 'dashed', dashed: true, strokeWidth: 2, type: 'bezier' },
  ],
  [{ arrow: false }, { marker: 'none', arrow: false }],
  [{ relationship: 'marriage' }, { marker: 'none', arrow: false }],
  [
    { relationship: 'marriage', marker: 'end' },
    { marker: 'end', arrow: true },
  ],
  [
    { marker: 'constructor', animated: 'yes' },
    { marker: 'end', animated: false },
  ],
])('a line that says %o', ([said, complete]) => {
  expect(parsed({ edges: [{ source: 'a', target: 'b', ...said }] }).edges[0]).toMatchObject(complete)
})

// The unknown `tree` falls back by diagram type, to `pedigree` or `flow`. A main path of one box
// is dropped, and one with a null keeps the two ids around it.
test.for<[object, object]>([
  [{ layout: { algorithm: 'tree', mainPath: ['a'], extra: 1 } }, { direction: 'TB', spacing: 100, algorithm: 'flow' }],
  [
    { type: 'pedigree', layout: { algorithm: 'tree' } },
    { direction: 'TB', spacing: 100, algorithm: 'pedigree' },
  ],
  [
    { layout: { direction: 'LR', spacing: 40, core: 'compact', mainPath: ['a', null, 'b'] } },
    { direction: 'LR', spacing: 40, algorithm: 'flow', core: 'compact', mainPath: ['a', 'b'] },
  ],
])('%o asks for a layout', ([diagram, layout]) => {
  expect(parsed(diagram).layout).toEqual(layout)
})

test('hints overlay the usual ones, and an unknown background counts as none', () => {
  const { renderHints } = parsed({ renderHints: { background: 'grid', showMiniMap: true } })
  // `grid` isn't among the canvas backgrounds, so the default `dots` stays while the other hint is
  // taken over.
  expect(renderHints).toEqual({ ...DEFAULT_RENDER_HINTS, showMiniMap: true })
})

test('an object keeps what it says, and completing it again changes nothing', () => {
  // An object keeps its odd shape and extra fields, where a text would have the shape replaced, as
  // the table above shows.
  const diagram: DiagramSource & Record<string, unknown> = {
    nodes: [
      { id: 'a', shape: 'star', note: 'kept', icon: 'git-branch' },
      { id: 'a', isGroup: true },
      { id: 'b', parentId: 'a' },
    ],
    edges: [{ from: 'a', to: 'b', dashed: 'yes' }, null],
    source: 'import',
  }
  const once = normalizeDiagramSpec(diagram)
  expect(once).toMatchObject({ source: 'import', nodes: [{ shape: 'star', note: 'kept', icon: 'GitBranch' }, {}, {}] })
  // No label is filled in for an object, which is why `label` is optional in `DiagramNode`.
  expect(once.nodes[0]).not.toHaveProperty('label')
  // Ids made for doubled boxes must survive a second pass, or lines and groups would lose what
  // they refer to.
  expect(normalizeDiagramSpec(once)).toEqual(once)
})

test('people of an org chart get an icon by their role', () => {
  expect(orgChartIcon('Ada', 'Chief Executive Officer')).toBe('Crown')
  expect(orgChartIcon('Ben', undefined, 'Production')).toBe('Radio')
  expect(orgChartIcon('Zoë')).toBe('Users')
  // The role is found in the label here, and it decides the icon although `nodeType` says
  // `decision`.
  const look = nodeLookDefaults({ diagramType: 'orgchart', nodeType: 'decision', label: 'Head of Sales' })
  expect(look).toMatchObject({ icon: 'TrendingUp', color: 'orange', textAlign: 'center' })
})

test.for([
  [' git-branch ', 'GitBranch'],
  ['Rocket', 'Rocket'],
  ['  ', 'none'],
  [undefined, 'none'],
] as const)('the icon %s is %s', ([key, name]) => {
  expect(iconComponentName(key)).toBe(name)
})

// `constructor` is no diagram type and shares its place with the org chart, so names of the
// prototype mustn't be looked up as types.
test.for([
  ['mindmap', 8, { x: 600, y: 300 }],
  ['network', 4, { x: 190, y: 220 }],
  ['orgchart', 4, { x: 300, y: 250 }],
  ['constructor', 4, { x: 300, y: 250 }],
] as const)('in a %s box %i has a place of its own', ([type, index, place]) => {
  expect(defaultNodePosition(index, type)).toEqual(place)
})

// Role and department are joined, and equal parts are said once, as with the two `CEO`. A
// description that is given stands alone. A title is the name only when there is no other.
test.for([
  [{ label: 'Maren', role: 'CEO', department: 'Board' }, 'Maren', 'CEO · Board'],
  [{ name: 'Maren', title: 'CEO', role: 'CEO' }, 'Maren', 'CEO'],
  [{ label: 'Maren', description: 'Founder', role: 'CEO' }, 'Maren', 'Founder'],
  [{ label: 'Check', owner: 'Tomás', date: 'May 3' }, 'Check', 'Tomás · May 3'],
  [{ title: 'Pay' }, 'Pay', undefined],
] as const)('a box says what its person does: %j', ([node, label, description]) => {
  const nodes = [{ id: 'a', ...node }]
  // Both ways in must agree, even though only the text reader fills in `label`; `nodeText` evens
  // that out.
  for (const spec of [parseDiagramSpec(JSON.stringify({ nodes })), normalizeDiagramSpec({ nodes })]) {
    const [read] = spec.nodes
    expect([nodeText(read), read?.description]).toEqual([label, description])
  }
})
