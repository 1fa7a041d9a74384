/*
 * Three graphs, written as plain objects and turned into indented JSON as the content of `diagram`
 * samples. `lines` builds their edges from short strings, so the ids in those strings have to
 * match the node ids by spelling alone.
 */
import type { ArtifactSample } from '../sample'

/**
 * Splits at each single space, then at `>`: `'start>paid paid>remind'` gives an edge from `start`
 * to `paid` and one from `paid` to `remind`. An id can therefore hold neither a space nor `>`, and
 * a doubled space would add an edge with an empty source.
 */
const lines = (text: string) =>
  text.split(' ').map((pair) => {
    const [source, target] = pair.split('>')
    return { source, target }
  })

/**
 * `paid>remind remind>paid` is a loop, so a layout of this graph can't rely on it being a tree.
 */
const ORDER = {
  title: 'How an order travels',
  description: 'From the shop to the door',
  nodes: [
    { id: 'start', label: 'Order placed', nodeType: 'start' },
    {
      id: 'paid',
      label: 'Is it paid?',
      nodeType: 'decision',
      description: 'Cards are checked at once, **invoices** by hand.',
    },
    { id: 'remind', label: 'Remind the customer', nodeType: 'process', details: 'After three days' },
    { id: 'pack', label: 'Pack it', nodeType: 'process', description: 'In the warehouse of the nearest town.' },
    { id: 'done', label: 'Delivered', nodeType: 'end' },
  ],
  edges: lines('start>paid paid>remind remind>paid paid>pack pack>done'),
  layout: { direction: 'LR' },
}

/**
 * One head, three teams and three people in each: 1 + 3 × 4 = 13 nodes and 3 × 4 = 12 edges. A
 * person's id is the team and the person joined, as in `SalesOne`, and the edges have to join them
 * in the same way.
 */
const COMPANY = {
  title: 'Who works where',
  type: 'orgchart',
  nodes: [
    { id: 'head', label: 'Ada Northwind', description: 'Chief Executive Officer' },
    ...['Sales', 'Engineering', 'People'].flatMap((team) => [
      { id: team, label: `Head of ${team}` },
      ...['One', 'Two', 'Three'].map((person) => ({ id: `${team}${person}`, label: `${team} ${person}` })),
    ]),
  ],
  edges: ['Sales', 'Engineering', 'People'].flatMap((team) =>
    lines(`head>${team} ${team}>${team}One ${team}>${team}Two ${team}>${team}Three`),
  ),
}

/**
 * `parentId` nests two levels deep: `web` is in `region`, which is in `cloud`. `person` has no
 * parent, so its edge to `web` crosses both borders.
 */
const SYSTEM = {
  title: 'A system with parts in parts',
  type: 'system',
  nodes: [
    { id: 'cloud', label: 'Cloud', isGroup: true },
    { id: 'region', label: 'Region north', isGroup: true, parentId: 'cloud' },
    { id: 'web', label: 'Web server', parentId: 'region' },
    { id: 'database', label: 'قاعدة البيانات', parentId: 'region' },
    { id: 'mail', label: 'Mail service', parentId: 'cloud' },
    { id: 'person', label: 'Somebody with a name that is longer than any box could ever show in full' },
  ],
  edges: lines('person>web web>database web>mail'),
}

const samples: readonly ArtifactSample[] = [ORDER, COMPANY, SYSTEM].map((diagram) => ({
  title: diagram.title,
  type: 'diagram',
  content: JSON.stringify(diagram, null, 2),
}))

export default samples
