/**
 * Holds sample JSON texts, from a plain order to broken, huge and deeply nested ones. Each entry
 * is a function that returns a string, so a long text costs time and memory only when it is
 * called. The order is written as text and not built from an object, because its id is beyond the
 * safe integers and would lose digits as a number.
 */
const ORDER = `{
  "id": 90071992547409931234,
  "placed": "2027-03-04T09:30:00Z",
  "customer": { "name": "Ada Ribeiro", "email": "ada@northwind.example", "vip": true },
  "lines": [
    { "sku": "kale-1", "title": "Kale, a bunch", "count": 2, "price": 1.50 },
    { "sku": "chouriço", "title": "Chouriço \\u2013 mild", "count": 1, "price": 6.20 }
  ],
  "note": null
}`

const RECORDS = 85_000

const records = () =>
  Array.from({ length: RECORDS }, (_, index) => ({
    id: index,
    name: `Person ${index}`,
    email: `person-${index}@northwind.example`,
    isActive: index % 3 > 0,
    tags: ['north', 'wind'],
  }))

const SCHEMA = {
  $schema: 'https://json-schema.org/draft/2020-12/schema',
  type: 'object',
  required: ['title'],
  properties: {
    __kind: { const: 'cooking_recipe' },
    title: { type: 'string', description: 'What people call the dish.' },
    serves: { type: ['integer', 'null'], minimum: 1 },
  },
}

const LEVELS = 100_000

/** What people paste into the viewer, and what they should not. The long ones are made when they are asked for. */
export const JSON_SAMPLES = {
  Order: () => ORDER,
  '10 MB': () => JSON.stringify(records(), null, 1),
  'One line': () => JSON.stringify(records()),
  '100,000 levels': () => '['.repeat(LEVELS) + ']'.repeat(LEVELS),
  // Doubling the opening leaves a key with a colon directly inside an array, which no JSON parser
  // accepts.
  Broken: () => ORDER.replace('"lines": [', '"lines": ['.repeat(2)),
  'Long numbers': () => '{"id": 12345678901234567890, "10": 1.50, "2": 1e400, "share": 0.1}',
  Schema: () => JSON.stringify(SCHEMA),
  Kind: () => JSON.stringify({ __kind: 'cooking_recipe', title: 'Caldo verde', serves: 4 }),
} as const

export type JsonSample = keyof typeof JSON_SAMPLES
