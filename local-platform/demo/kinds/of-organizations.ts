import { type DemoKind, NUMBER, schemaOf, TEXT } from './kind'

export const BERTH: DemoKind = {
  kind: 'harbor_berth',
  label: 'Berth',
  organization: 'harbor',
  metadata: { family: 'boats', loading_component: 'card' },
  schema: schemaOf('harbor_berth', { name: TEXT, length_m: NUMBER }, ['name']),
  sample: { __kind: 'harbor_berth', name: 'B 12', length_m: 14 },
}

/** From before kinds had schemas. */
export const CRATE: DemoKind = {
  kind: 'northwind_crate',
  label: 'Crate',
  organization: 'northwind',
  schema: null,
  data: [
    { name: 'content', type: 'string' },
    { name: 'weight_kg', type: 'number' },
  ],
  sample: { __kind: 'northwind_crate', content: 'Étagères', weight_kg: 31 },
}
