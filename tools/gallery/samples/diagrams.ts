import { type DiagramSource, type DiagramSpec, normalizeDiagramSpec } from '@quendal/rich-content/figures/diagram-spec'

/** As an agent would write it. */
const diagramOf = (source: DiagramSource & Readonly<Record<string, unknown>>): DiagramSpec =>
  normalizeDiagramSpec(source)

/** `a > b: label` is a line of the text. */
const lines = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => {
      const [ends = '', label] = line.split(':').map((part) => part.trim())
      const [source, target] = ends.split('>').map((part) => part.trim())
      return { source, target, ...(label && { label }) }
    })

export const ORDER_FLOW: DiagramSpec = diagramOf({
  title: "An order's way",
  description: 'From the click to the doorstep',
  type: 'flowchart',
  nodes: [
    { id: 'order', label: 'Order arrives', nodeType: 'start' },
    { id: 'stock', label: 'In stock?', nodeType: 'decision', shape: 'diamond' },
    { id: 'pack', label: 'Pack the parcel', nodeType: 'process', description: 'With a card for gifts' },
    { id: 'more', label: 'Order more', nodeType: 'api', details: 'From two suppliers' },
    { id: 'send', label: 'Hand to the carrier', nodeType: 'event', shape: 'pill' },
    { id: 'end', label: 'Delivered', nodeType: 'end', shape: 'circle' },
  ],
  edges: lines(`order > stock
    stock > pack: yes
    stock > more: no
    more > stock: again
    pack > send
    send > end`),
})

export const HARBOUR_TEAM: DiagramSpec = diagramOf({
  title: 'Harbour team',
  type: 'orgchart',
  nodes: [
    { id: 'ada', label: 'Ada Lind', description: 'Chief executive' },
    { id: 'ben', label: 'Ben Okafor', description: 'Head of finance' },
    { id: 'cleo', label: 'Cléo Marchand', description: 'Head of operations' },
    { id: 'dan', label: 'Dan Weiß', description: 'Crane driver' },
    { id: 'eve', label: 'Eve Moreau', description: 'Pilot' },
    { id: 'fay', label: 'فاطمة الزهراء', description: 'Customs' },
  ],
  edges: lines(`ada > ben
    ada > cleo
    cleo > dan
    cleo > eve
    cleo > fay`),
})

export const FAMILY: DiagramSpec = diagramOf({
  title: 'The Lind family',
  type: 'pedigree',
  nodes: [
    { id: 'olaf', label: 'Olaf', gender: 'male', birthYear: 1902, deathYear: 1980, deceased: true, generation: 1 },
    { id: 'inga', label: 'Inga', gender: 'female', birthYear: 1905, affected: true, generation: 1 },
    { id: 'kim', label: 'Kim', birthYear: 1931, generation: 2 },
    { id: 'lars', label: 'Lars', gender: 'male', affected: true, proband: true, generation: 2, description: 'Sailor' },
  ],
  edges: [
    { source: 'olaf', target: 'inga', relationship: 'marriage' },
    { source: 'inga', target: 'kim' },
    { source: 'inga', target: 'lars' },
  ],
})

export const HARBOUR_YEARS: DiagramSpec = diagramOf({
  title: 'How the harbour grew',
  type: 'timeline',
  layout: { direction: 'LR' },
  nodes: [
    { id: 'pier', label: 'First pier', details: '1874', description: 'Of oak' },
    { id: 'crane', label: 'Steam crane', details: '1902' },
    { id: 'dock', label: 'Dry dock', details: '1951', description: 'For ships of up to 120 metres' },
  ],
  edges: lines(`pier > crane
    crane > dock`),
})

export const ORDER_TABLES: DiagramSpec = diagramOf({
  title: 'Tables of the shop',
  type: 'erd',
  layout: { direction: 'LR' },
  nodes: [
    { id: 'customer', label: 'customer', metadata: { attributes: ['id: uuid', 'name: text', 'email: text'] } },
    { id: 'order', label: 'order', metadata: { attributes: ['id: uuid', 'customer_id: uuid', 'sent_at: timestamp'] } },
    { id: 'line', label: 'order_line', metadata: { attributes: ['order_id: uuid', 'product: text', 'count: int'] } },
  ],
  edges: lines(`customer > order: places
    order > line: holds`),
})

export const SYSTEM_GROUPS: DiagramSpec = diagramOf({
  title: 'Where things run',
  type: 'system',
  layout: { direction: 'LR' },
  nodes: [
    { id: 'desk', label: 'On the desk', isGroup: true },
    { id: 'cloud', label: 'In the cloud', isGroup: true, color: 'teal', groupStyle: 'dotted' },
    { id: 'app', label: 'Application', nodeType: 'system', parentId: 'desk' },
    { id: 'store', label: 'Kept copy', nodeType: 'storage', parentId: 'desk' },
    { id: 'api', label: 'Service', nodeType: 'api', parentId: 'cloud' },
    { id: 'data', label: 'Database', nodeType: 'data', parentId: 'cloud' },
  ],
  edges: lines(`app > store
    app > api: asks
    api > data`),
})
