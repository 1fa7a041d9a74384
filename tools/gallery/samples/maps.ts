/** Maps as agents write them, one of each type. */
export const MAPS = {
  workflow: {
    type: 'workflow',
    spec: {
      meta: { title: "A parcel's way", subtitle: 'With all that can go wrong' },
      nodes: [
        { id: 'shop', label: 'Shop', type: 'frontend', sublabel: 'where people order' },
        { id: 'orders', label: 'Orders', type: 'backend' },
        { id: 'stock', label: 'Stock', type: 'database' },
        { id: 'queue', label: 'Parcels to pack', type: 'messagebus' },
        { id: 'carrier', label: 'Carrier', type: 'external' },
      ],
      edges: [
        { from: 'shop', to: 'orders', label: 'order' },
        { from: 'orders', to: 'stock', label: 'reserve' },
        { from: 'orders', to: 'queue', role: 'async' },
        { from: 'queue', to: 'carrier', label: 'hand over' },
        { from: 'carrier', to: 'orders', label: 'lost parcel', role: 'error' },
      ],
    },
  },
  lifecycle: {
    type: 'lifecycle',
    spec: {
      meta: { title: 'The life of an order' },
      states: [
        { id: 'open', label: 'Open', type: 'start' },
        { id: 'packed', label: 'Packed', type: 'active' },
        { id: 'sent', label: 'Sent', type: 'waiting' },
        { id: 'there', label: 'Delivered', type: 'success' },
        { id: 'lost', label: 'Lost', type: 'failure' },
      ],
      transitions: [
        { from: 'open', to: 'packed' },
        { from: 'packed', to: 'sent' },
        { from: 'sent', to: 'there' },
        { from: 'sent', to: 'lost', label: 'after 30 days' },
      ],
      mainPath: ['open', 'packed', 'sent', 'there'],
    },
  },
  tree: {
    type: 'tree',
    spec: {
      meta: { title: 'Harbour team' },
      nodes: [
        { id: 'ada', label: 'Ada Lind', sublabel: 'Harbour master' },
        { id: 'ben', label: 'Ben Okafor', parent: 'ada' },
        { id: 'cleo', label: 'Cléo Marchand', parent: 'ada' },
        { id: 'dan', label: '丹尼尔', parent: 'cleo' },
      ],
    },
  },
  erd: {
    type: 'erd',
    spec: {
      meta: { title: 'Tables of the shop' },
      entities: [
        { id: 'customer', label: 'customer', attributes: ['id: uuid', { name: 'email', type: 'text' }] },
        { id: 'order', label: 'order', attributes: ['id: uuid', 'sent_at: timestamp'] },
      ],
      relationships: [{ from: 'customer', to: 'order', fromCardinality: '1', toCardinality: 'many' }],
    },
  },
  class: {
    type: 'class',
    spec: {
      meta: { title: 'Ships' },
      types: [
        { id: 'Ship', kind: 'interface', methods: [{ name: 'sail', parameters: 'to: Port', returns: 'boolean' }] },
        { id: 'Ferry', attributes: ['seats: int'] },
      ],
      relationships: [{ from: 'Ferry', to: 'Ship', kind: 'realization' }],
    },
  },
  /** None of the seven types that are known by name. */
  journey: {
    type: 'journey',
    spec: {
      meta: { title: 'A day at the harbour' },
      stops: [
        { id: 'ferry', label: 'Ferry', tag: '8:00' },
        { id: 'market', label: 'Fish market', tag: '10:30' },
        { id: 'museum', label: 'Museum', tag: '13:00' },
      ],
      ways: [
        { from: 'ferry', to: 'market', label: 'on foot' },
        { from: 'market', to: 'museum' },
      ],
    },
  },
} as const
