import { expect, test } from 'vitest'
import { lintComponentApplet } from './component-lint'

const lint = (source: string) => lintComponentApplet({ 'app.tsx': source }, 'app.tsx').join('\n')
const FALLBACK = '(useRows, useRow, useJob + <JobOutput>, <Kind record>)'

test.for([
  ['if (window.orvek) {}', FALLBACK],
  ['(window as any)?.["orvek"]', FALLBACK],
  ['const { orvek, a } = (window as any)', FALLBACK],
  ['const api = (window as any).orvek; api.rows("orders")', 'orvek.rows → const orders = useRows("orders")'],
  ['if (window.orvek) orvek.delete(1)', 'orvek.delete → no such call (neither page API has it)'],
  ['orvek.job("a"); orvek . constructor ()', 'app.tsx uses window.orvek (constructor(), job())'],
  ['const link = "https://a.b"; orvek.open("/x")', 'orvek.open → navigate("/path")'],
  ['<orvek-embed record="1" />', 'draws <orvek-embed>'],
] as const)('%s', ([source, sentence]) => expect(lint(source)).toContain(sentence))

test.for([
  'const orvek = { rows() {} }; orvek.rows()',
  'import { orvek } from "./own"; orvek.rows()',
  'const draw = (orvek) => orvek.rows()',
  '// window.orvek.rows()\nconst a = 1 /* orvek.rows() */',
  'my.orvek.rows(); topwindow.orvek',
])('nothing is wrong with %s', (source) => expect(lint(source)).toBe(''))

test('only the source files of components are read', () => {
  const files = { 'page.html': '', 'a.json': 'orvek.rows()', 'b.mjs': 'orvek.rows()' }
  expect(lintComponentApplet(files, 'page.html')).toEqual([])
  expect(lintComponentApplet(files, 'b.mjs')).toHaveLength(1)
})
