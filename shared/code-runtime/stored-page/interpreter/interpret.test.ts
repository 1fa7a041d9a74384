/*
 * Checks what `interpretStoredPage` draws from small page trees, and which faults it tells. The
 * short builders make expressions and nodes by hand, `pageOf` sets them into a tree, `draw` runs
 * it and gathers the faults, and `drawn` shortens the result of one expression to a text for the
 * big table. After the table come the scope of components, places in the source, parts of the site
 * and of browser code, and last the limits on work, where the inputs are small but would grow
 * enormous if they were followed to the end.
 */
import { describe, expect, test } from 'vitest'
import {
  type InterpretOptions,
  interpretStoredPage,
  type PageComponent,
  type PageExpression,
  type PageTree,
  type PageTreeNode,
} from '..'

const lit = (v: string | number | boolean | null): PageExpression => ({ k: 'lit', v })
const id = (n: string): PageExpression => ({ k: 'id', n })
const hook = (n: string): PageExpression => ({ k: 'hook', n })
const x = (e: PageExpression): PageTreeNode => ({ t: 'x', e })
const text = (v: string): PageTreeNode => ({ t: 'text', v })
/**
 * `opt` is not set, so a call on nothing is a fault here. The row for the optional call writes its
 * expression out.
 */
const call = (o: PageExpression, m: string, ...a: PageExpression[]): PageExpression => ({ k: 'call', o, m, a })
const bin = (a: PageExpression, op: string, b: PageExpression): PageExpression => ({ k: 'bin', op, a, b })
const list = (...items: PageExpression[]): PageExpression => ({ k: 'arr', items })
/**
 * Each name becomes a simple parameter. Components that take their properties apart write `ps` out
 * themselves.
 */
const fn = (names: readonly string[], body: PageExpression): PageExpression => ({
  k: 'fn',
  ps: names.map((n) => ({ kind: 'id', n })),
  body,
})
/**
 * Carries no `at`, so a fault in such a node is told as "line ?".
 */
const el = (tag: string, props: Record<string, PageExpression> = {}, ...kids: PageTreeNode[]): PageTreeNode => ({
  t: 'el',
  tag,
  props: Object.entries(props),
  kids,
})
const named = (t: 'prim' | 'island' | 'comp', name: string, ...kids: PageTreeNode[]): PageTreeNode => ({
  t,
  name,
  props: [],
  kids,
})

/**
 * What a test changes in the tree. `lets` belongs to the main component but is given at the top,
 * to keep the tests short.
 */
interface Page extends Partial<PageTree> {
  readonly lets?: PageComponent['lets']
}

/**
 * The rest of the tree is spread last, so a test's `components` replace the empty ones.
 */
const pageOf = (root: PageTreeNode, { lets = [], ...tree }: Page = {}): PageTree => ({
  main: { ps: [], lets, root },
  components: {},
  ...tree,
})

/** The page's nodes, and what was told of its faults. */
function draw(root: PageTreeNode, page?: Page, data = {}, options: InterpretOptions = {}) {
  const faults: string[] = []
  // `onError` comes after the spread, so the faults are gathered whatever options a test gives.
  const nodes = interpretStoredPage(pageOf(root, page), data, { ...options, onError: (fault) => faults.push(fault) })
  return { nodes, faults }
}

/** What an expression draws: its text, or the words in its place. */
function drawn(expression: PageExpression, data = {}): string {
  const { nodes } = draw(x(expression), {}, data)
  // A note shows as "! " and its message, and a node that is neither text nor note as its type.
  // Several nodes are joined with "|", and a value that draws nothing gives an empty text.
  return nodes.map((node) => (node.t === 'text' ? node.v : node.t === 'stand' ? `! ${node.msg}` : node.t)).join('|')
}

/**
 * `accessToken` is there to show that a page cannot read it, and the table relies on `team` being
 * absent. The numbers tell the two ways of sorting apart: by value they are 1, 3, 10, but as texts
 * 1, 10, 3.
 */
const DATA = {
  company: { name: 'Northwind', phones: ['1', '2'], founded: 1996 },
  viewer: { signedIn: true, email: 'ada@northwind.example', accessToken: 'secret' },
  numbers: [3, 10, 1],
}
const NAME: PageExpression = { k: 'mem', o: hook('company'), p: 'name' }
const NUMBERS = hook('numbers')

// Each row holds a label, an expression and the text that `drawn` gives for it. An empty text
// means that nothing shows and no fault arose. In the template row the texts and values alternate
// and null adds nothing: "<", "Northwind", ">", then ".". In the row of the padded text, a wish
// for 1000 characters ends at 64.
test.for<[what: string, expression: PageExpression, shown: string]>([
  ['a member', NAME, 'Northwind'],
  ['a key that the site lacks', { k: 'mem', o: hook('team'), p: 'name' }, ''],
  ['what the viewer holds beyond the page', { k: 'mem', o: hook('viewer'), p: 'accessToken' }, ''],
  ['a key in a list', { k: 'mem', o: hook(['viewer'] as never), p: 'accessToken' }, ''],
  ['a member of a text', { k: 'mem', o: NAME, p: 'toString' }, ''],
  ['a way out of the value', { k: 'idx', o: hook('company'), i: lit('__proto__') }, '! "__proto__" cannot be read'],
  ['an inherited name', { k: 'mem', o: hook('company'), p: 'hasOwnProperty' }, ''],
  ['an index', { k: 'idx', o: NUMBERS, i: lit(1) }, '10'],
  ['an unknown name', id('price'), '! "price" is not defined in this file'],
  ['a template', { k: 'tpl', q: ['<', '>', '.'], e: [NAME, lit(null)] }, '<Northwind>.'],
  ['a sum of texts', bin(lit(1), '+', lit('2')), '12'],
  ['a sum of numbers', bin(lit(1), '+', lit(2)), '3'],
  ['a list as a text', bin(lit(''), '+', NUMBERS), '3,10,1'],
  ['a loose comparison', { k: 'cond', c: bin(list(lit(1)), '==', lit('1')), a: lit('same'), b: lit('other') }, 'same'],
  ['a foreign operator', bin(lit(1), '**', lit(2)), '! "**" is not an operator a page file uses'],
  [
    'a sorted list',
    call(call(NUMBERS, 'sort', fn(['a', 'b'], bin(id('a'), '-', id('b')))), 'join', lit(' ')),
    '1 3 10',
  ],
  ['a sum of a list', call(NUMBERS, 'reduce', fn(['a', 'b'], bin(id('a'), '+', id('b'))), lit(0)), '14'],
  ['a method without its function', call(NUMBERS, 'map', lit(1)), '! a list method needs an arrow function'],
  ['a method that is none of the page files', call(NUMBERS, 'push', lit(1)), '! .push() cannot be used on this value'],
  ['a method of nothing', call(lit(null), 'trim'), '! .trim() cannot be used on this value'],
  ['an optional method of nothing', { k: 'call', o: lit(null), m: 'trim', a: [], opt: true }, ''],
  ['a padded text', { k: 'mem', o: call(lit('abc'), 'padStart', lit(1000)), p: 'length' }, '64'],
  [
    'class names',
    { k: 'cn', a: [lit('a'), lit(false), list(lit('b'), { k: 'obj', props: [['c', lit(1)]] })] },
    'a b c',
  ],
  ['a reserved key', { k: 'obj', props: [['__flat', lit(1)]] }, '! "__flat" is a name only the site uses'],
  ['a key of the language', { k: 'objfn', f: 'keys', a: { k: 'obj', props: [['constructor', lit(1)]] } }, ''],
  ['an object', hook('company'), '! an object cannot be drawn as text'],
  ['a function', fn([], lit(1)), '! an object cannot be drawn as text'],
  ['a list in a list', list(lit('a'), list(lit(true), lit('b'))), 'a|b'],
  ['an element', { k: 'jsx', n: el('b') }, 'el'],
])('%s', ([, expression, shown]) => {
  expect(drawn(expression, DATA)).toBe(shown)
})

test('a fault costs its own place, and is told with its line', () => {
  const script: PageTreeNode = { t: 'el', tag: 'script', props: [], kids: [], at: [7, 3] }
  // Every object inherits `constructor`, so this name would be found if components were looked up
  // by more than their own keys.
  const { nodes, faults } = draw(el('p', {}, text('before'), script, named('comp', 'constructor'), text('after')))
  expect(nodes).toEqual([
    {
      t: 'el',
      tag: 'p',
      props: {},
      kids: [
        { t: 'text', v: 'before' },
        { t: 'stand', msg: '<script> cannot be drawn on a company page' },
        { t: 'stand', msg: '<constructor> is not defined in this file' },
        { t: 'text', v: 'after' },
      ],
    },
  ])
  // Faults come in the order of drawing. The second node has no `at`, hence the question mark.
  expect(faults).toEqual([
    'line 7: <script> cannot be drawn on a company page',
    'line ?: <constructor> is not defined in this file',
  ])
})

test('a component sees its properties and its children, but not the names around it', () => {
  // `title` is bound under the name `heading`. The `lets` come after the parameters, so `loud` can
  // already use it.
  const Card: PageComponent = {
    ps: [
      {
        kind: 'names',
        names: [
          ['title', 'heading'],
          ['children', 'children'],
        ],
      },
    ],
    lets: [['loud', call(id('heading'), 'toUpperCase')]],
    root: { t: 'frag', kids: [x(id('loud')), x(id('children')), x(id('outer'))] },
  }
  // The child reads `outer` where it was written, on the page, although the card decides where it
  // is drawn.
  const card: PageTreeNode = { t: 'comp', name: 'Card', props: [['title', lit('hours')]], kids: [x(id('outer'))] }
  const { nodes } = draw(card, { lets: [['outer', lit('9 to 5')]], components: { Card } })
  // The same name gives both results: the child finds "9 to 5", while the card's own `outer` is
  // unknown.
  expect(nodes).toEqual([
    { t: 'text', v: 'HOURS' },
    { t: 'text', v: '9 to 5' },
    { t: 'stand', msg: '"outer" is not defined in this file' },
  ])
})

test('an editor learns where each element stands, and in which component', () => {
  const root: PageTreeNode = { t: 'el', tag: 'hr', props: [], kids: [], at: [2, 5], to: [2, 10] }
  // The same node is drawn twice, by the page itself and inside `Line`, so the two results differ
  // only in `in`.
  const { nodes } = draw(
    { t: 'frag', kids: [root, named('comp', 'Line')] },
    { components: { Line: { ps: [], lets: [], root } } },
    {},
    { sources: true },
  )
  // `pos` is the start followed by the end, and null stands for the page's main component.
  expect(nodes).toMatchObject([{ src: { pos: [2, 5, 2, 10], in: null } }, { src: { in: 'Line' } }])
})

test('a part of the site takes its own properties, and no mark of the site', () => {
  // `name` and `data-note` are kept. `onClick` is not one of the icon's properties, and the last
  // two are marks of the site, refused although they begin with `data-` as well.
  const props = { name: 'phone', onClick: 'x', 'data-note': 'a', 'data-orvek-primitive': 'island', 'data-site-x': 'b' }
  const icon: PageTreeNode = {
    t: 'prim',
    name: 'Icon',
    props: Object.entries(props).map(([name, value]) => [name, lit(value)]),
    kids: [],
  }
  // `toString` is inherited by every object, so it must end in a note and not be taken for a part.
  expect(draw({ t: 'frag', kids: [icon, named('prim', 'toString')] }).nodes).toEqual([
    { t: 'prim', name: 'Icon', cls: 'leaf', props: { name: 'phone', 'data-note': 'a' }, kids: [] },
    { t: 'stand', msg: '<toString> is not a part this site can draw' },
  ])
})

describe('parts of browser code', () => {
  // Lists `Counter` and has no `refused`, so the island may be drawn. The cases further down
  // change one of these at a time.
  const client = { source: '', islands: ['Counter'], hooks: [] }

  test('get plain data, and elements as their nodes', () => {
    // Each property shows one rule: a number passes, an element becomes its nodes, a function is
    // dropped, and a mark of the site is dropped at the top but kept inside `deep`.
    const counter: PageTreeNode = {
      t: 'island',
      name: 'Counter',
      props: [
        ['start', lit(3)],
        ['label', { k: 'jsx', n: text('Guests') }],
        ['step', fn([], lit(1))],
        ['data-site-mark', lit('x')],
        ['deep', { k: 'obj', props: [['data-site-mark', lit('kept')]] }],
        ['rooms', hook('rooms')],
      ],
      kids: [text('one')],
    }
    // More than the default of 500 items, so the list arrives cut short and the island is still
    // drawn.
    const rooms = Array.from({ length: 600 }, (_, index) => index)
    const { nodes } = draw(counter, { client }, { rooms })
    expect(nodes).toEqual([
      {
        t: 'client',
        name: 'Counter',
        props: {
          start: 3,
          label: { __flat: [{ t: 'text', v: 'Guests' }] },
          deep: { 'data-site-mark': 'kept' },
          rooms: rooms.slice(0, 500),
        },
        kids: [{ t: 'text', v: 'one' }],
      },
    ])
  })

  // Without browser code, or with code that does not list the island, the words are the same. A
  // reason in `refused` replaces them for an island that is listed.
  test.for([
    [undefined, '<Counter> runs in the browser, but this file carries no browser code for it'],
    [{ ...client, islands: [] }, '<Counter> runs in the browser, but this file carries no browser code for it'],
    [{ ...client, refused: 'It reads cookies.' }, 'It reads cookies.'],
  ] as const)('%j draws words', ([given, msg]) => {
    expect(draw(named('island', 'Counter'), { client: given }).nodes).toEqual([{ t: 'stand', msg }])
  })
})

describe('a page that asks for too much', () => {
  const many = (count: number) => Array.from({ length: count }, () => text('.'))
  const TOO_MANY_STEPS = 'This page takes too many steps to draw.'

  test('draws 5000 parts, and one more is too many', () => {
    // The fragment counts as a part too, so 4999 texts make exactly 5000 parts and 5000 texts make
    // 5001.
    const group = (kids: number) => draw({ t: 'frag', kids: many(kids) })
    expect(group(4999).nodes).toHaveLength(4999)
    const msg = 'This page draws more than 5000 parts.'
    // The note takes the place of the whole page, not of one part, and its fault names no line.
    expect(group(5000)).toEqual({ nodes: [{ t: 'stand', msg }], faults: [msg] })
  })

  test('only the first 500 items of a list are mapped', () => {
    // Each row draws one text, so the number of nodes is the number of items that were mapped.
    const mapped = call(hook('rows'), 'map', fn(['row'], id('row')))
    expect(draw(x(mapped), {}, { rooms: [], rows: Array(600).fill('a') }).nodes).toHaveLength(500)
  })

  // The three ways back into `Nest`: as its own part, as an element held in an expression, and as
  // a child handed to another component.
  test.for<[what: string, inner: PageTreeNode]>([
    ['by itself', named('comp', 'Nest')],
    ['by an element value', x({ k: 'jsx', n: named('comp', 'Nest') })],
    ['by its children', named('comp', 'Pass', named('comp', 'Nest'))],
  ])('a component that nests itself %s stops at a depth', ([, inner]) => {
    const components = {
      Nest: { ps: [], lets: [], root: { t: 'frag' as const, kids: [text('.'), inner] } },
      Pass: {
        ps: [{ kind: 'names' as const, names: [['children', 'children'] as const] }],
        lets: [],
        root: x(id('children')),
      },
    }
    const { nodes } = draw(named('comp', 'Nest'), { components })
    // The page has depth 0 and the first `Nest` depth 1. A component may still be placed from
    // depth 20, which gives depth 21, but not from 21, so there are 21 dots.
    expect(nodes.filter(({ t }) => t === 'text')).toHaveLength(21)
    // With children, the note can name `Pass`: the child keeps the depth of the `Nest` that wrote
    // it, so at depth 21 `Pass` is the first to be refused.
    expect(nodes.at(-1)).toMatchObject({ msg: expect.stringMatching(/^<(?:Nest|Pass)> nests itself too deep$/) })
  })

  // Exactly the default number of items, so none is cut. Four such lists in each other would take
  // 500 × 500 × 500 × 500, or 62.5 billion, rounds.
  const rows = Array.from({ length: 500 }, (_, index) => index)
  const everyRow = (inner: PageExpression) => call(hook('rows'), 'map', fn(['row'], inner))
  // Builds the names `v1`, `v2` and so on, each joining the one before to itself. After 40 rounds
  // "ab" would be 2 × 2^40 characters long, over two trillion. A list is cheap to build this way,
  // since both items are the same list, and grows only when something walks through it.
  const doubled = (times: number, start: PageExpression, join: (value: PageExpression) => PageExpression) =>
    Array.from({ length: times }, (_, index) => index).map(
      (index) => [`v${index + 1}`, join(index === 0 ? start : id(`v${index}`))] as const,
    )
  // Maps a list that holds only the function with that same function, so each call hands it to
  // itself and starts the next.
  const again = fn(['again'], call(list(id('again')), 'map', id('again')))

  test.for<[what: string, page: Page, root: PageTreeNode]>([
    ['four lists in each other', {}, x(everyRow(everyRow(everyRow(everyRow(lit(1))))))],
    ['a text that doubles', { lets: doubled(40, lit('ab'), (value) => bin(value, '+', value)) }, x(id('v40'))],
    [
      'a list that doubles, as a text',
      { lets: doubled(40, list(lit(1)), (v) => list(v, v)) },
      x(bin(id('v40'), '+', lit(''))),
    ],
    [
      'a list that doubles, as class names',
      { lets: doubled(40, lit('a'), (v) => list(v, v)) },
      x({ k: 'cn', a: [id('v40')] }),
    ],
    ['a function that calls itself', { lets: [['again', again]] }, x(call(list(id('again')), 'map', id('again')))],
  ])('%s ends in words', ([, page, root]) => {
    // The limit passes through the places that catch ordinary faults, so one note remains and it
    // is told once.
    expect(draw(root, page, { rows })).toEqual({
      nodes: [{ t: 'stand', msg: TOO_MANY_STEPS }],
      faults: [TOO_MANY_STEPS],
    })
  })

  test('a list that holds itself many times over draws no more than a page may', () => {
    const { nodes } = draw(x(id('v40')), { lets: doubled(40, lit('a'), (value) => list(value, value)) })
    // The list is drawn directly here, so the limit on parts answers and not the one on steps.
    expect(nodes).toEqual([{ t: 'stand', msg: 'This page draws more than 5000 parts.' }])
  })
})
