import { expect, test } from 'vitest'
import { withHalfRowApart } from './half-row'

const TABLE = 'Orçamento:\n\n| Artigo | Preço |\n| --- | --- |\n| Porta | 1.250,00 € |'

test.for<[what: string, end: string, drawn?: string]>([
  ['in the middle of an amount', '\n| Montagem | 1.2', '\n\nMontagem | 1.2…'],
  ['between two cells', '\n| Montagem |', '\n\nMontagem |…'],
  ['behind a row', '\n| Montagem | 1.200,00 € |\n'],
  [
    'behind a row that is shorter by a pipe in its words',
    '\n| Porta \\| janela | 90,00 € |\n| Montagem | 1.200,00 € |',
  ],
  ['below the table', '\n\nTotal: 1.2'],
  ['behind the first row', ''],
])('a table that was cut off %s', ([, end, drawn = end]) => {
  expect(withHalfRowApart(TABLE + end)).toBe(TABLE + drawn)
})
