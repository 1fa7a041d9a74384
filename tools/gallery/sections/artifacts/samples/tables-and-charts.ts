/*
 * Tables as Markdown and CSV, and charts and figures as JSON, with an empty chart and a very long
 * table among them.
 */
import type { ArtifactSample } from '../sample'

/**
 * The last row leaves `Where` empty but keeps its bars, so `7` stays under `Left`. Its backticks
 * are escaped because the whole table is a template string.
 */
const STOCK = `| Item | Where | Left | Price |
| :--- | --- | ---: | ---: |
| Lamp | Hall | 3 | $20 |
| **Desk** | Office | 10 | $180 |
| Chair | Office | 1 | $45.50 |
| [Rope](https://northwind.example/rope) | Harbour | 120 | $2 |
| Paint, \`blue\` | | 7 | $12 |`

/**
 * The rows are computed and not random, so they are the same on each load. Row index 14 gives
 * order 15, `Customer 1` (98 % 97) and the amount 518. Customers repeat after 97 rows, while each
 * amount from 0 to 999 occurs once, out of order.
 */
const LONG = [
  '| Order | Customer | Amount |',
  '| --- | --- | ---: |',
  ...Array.from({ length: 1000 }, (_, row) => `| ${row + 1} | Customer ${(row * 7) % 97} | ${(row * 37) % 1000} |`),
].join('\n')

const VISITS = {
  type: 'bar',
  title: 'Visits and orders',
  data: [
    { month: 'April', visits: 120, orders: 14 },
    { month: 'May', visits: 180, orders: 31 },
    { month: 'June', visits: 165, orders: 28 },
  ],
}

/**
 * The shares add up to 100: 42 + 38 + 16 + 4.
 */
const COSTS = {
  type: 'donut',
  title: 'Where the money goes',
  data: [
    { label: 'Rent', value: 42 },
    { label: 'Wages', value: 38 },
    { label: 'Boats', value: 16 },
    { label: 'Coffee', value: 4 },
  ],
}

/**
 * Only the last figure sets `trend`, since `as before` has no sign to read one from.
 */
const FIGURES = {
  title: 'The harbour in June',
  stats: [
    { label: 'Guests', value: '1,204', change: '+12%', hint: 'since May' },
    { label: 'Boats', value: 38, change: '−3' },
    { label: 'Nights', value: '410', change: 'as before', trend: 'flat' },
  ],
}

/**
 * In the CSV the quotes keep `June, so far` one field despite its comma, so that row has three
 * fields like the others.
 */
const samples: readonly ArtifactSample[] = [
  { title: 'Table', type: 'table', content: STOCK },
  { title: 'Long table', type: 'table', content: LONG },
  { title: 'Chart', type: 'chart', content: JSON.stringify(VISITS, null, 2) },
  { title: 'Pie', type: 'chart', content: JSON.stringify(COSTS, null, 2) },
  { title: 'Chart without data', type: 'chart', content: '{"type": "bar", "data": []}' },
  { title: 'Stats', type: 'stats', content: JSON.stringify(FIGURES, null, 2) },
  {
    title: 'CSV',
    type: 'code',
    language: 'csv',
    content: 'Month,Visits,Orders\nApril,120,14\nMay,180,31\n"June, so far",165,28',
  },
]

export default samples
