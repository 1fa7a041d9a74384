import { type DemoKind, listOf, schemaOf, TEXT } from './kind'
import { POSTAL_ADDRESS } from './postal-address'

export const CONTACT: DemoKind = {
  kind: 'contact',
  label: 'Contact',
  metadata: { family: 'people', loading_component: 'card', presentation: { menu_rows: ['copy'] } },
  schema: schemaOf(
    'contact',
    {
      name: TEXT,
      email: { type: 'string', format: 'email' },
      phones: listOf(TEXT),
      address: POSTAL_ADDRESS.schema,
    },
    ['name'],
  ),
  sample: {
    __kind: 'contact',
    name: 'Mara Lindqvist',
    email: 'mara@northwind.example',
    phones: ['+351 21 555 0143'],
    address: POSTAL_ADDRESS.sample,
  },
}
