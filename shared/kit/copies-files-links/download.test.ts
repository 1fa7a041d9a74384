import { expect, test, vi } from 'vitest'
import { downloadRemote, safeFileBase, safeFileName } from './download'

test.for([
  [' Q3: sales/costs\n 2026 ', 'Q3 sales costs 2026'],
  ['<>:"/\\|?*', 'file'],
  ['bill.pdf\u3164\u2800\u3164a', 'bill.pdf a'],
  [undefined, 'file'],
  [`${'a'.repeat(119)} b`, 'a'.repeat(119)],
  [`${'a'.repeat(119)}😀`, 'a'.repeat(119)],
  ['表'.repeat(300), '表'.repeat(80)],
])('the file base of %j is %j', ([text, base]) => {
  expect(safeFileBase(text, 'file')).toBe(base)
})

test('an error page is not saved as the file', async () => {
  vi.stubGlobal('fetch', async () => new Response('Not found', { status: 404 }))
  await expect(downloadRemote('https://orvek.test/a.png', () => 'a.png')).rejects.toThrow('(404)')
})

test.for([
  ['Sales Flow (Q3)', 'sales-flow-q3.svg'],
  ['İzmir Sipariş Akışı', 'izmir-siparis-akisi.svg'],
  ['在庫（2026年）', '在庫-2026年.svg'],
  ['…', 'diagram.svg'],
  [undefined, 'diagram.svg'],
  [`${'a'.repeat(59)} b`, `${'a'.repeat(59)}-.svg`],
])('the file of a diagram called %j is %s', ([title, name]) => {
  expect(safeFileName(title, 'svg')).toBe(name)
})
