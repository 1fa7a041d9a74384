import { type DemoKind, schemaOf, TEXT } from './kind'

export const POSTAL_ADDRESS = {
  kind: 'postal_address',
  label: 'Postal address',
  metadata: { family: 'people', loading_component: 'card', presentation: { menu_rows: ['copy'] } },
  schema: schemaOf('postal_address', { street: TEXT, city: TEXT, country: TEXT }, ['city']),
  sample: { __kind: 'postal_address', street: 'Rua da Bica 12', city: 'Lisbon', country: 'Portugal' },
} satisfies DemoKind
