import { expect, test } from 'vitest'
import { cleanPageText, PageErrorLog, readPageError } from './page-errors'

test.for([
  ['failed at  https://a.b/c?key=1 in\nline 2', 40, 'failed at in line 2'],
  ['abcdef', 5, 'abcd…'],
  ['abcde', 5, 'abcde'],
  ['data:text/html,x', 9, ''],
] as const)('%j in %i characters', ([text, most, clean]) => expect(cleanPageText(text, most)).toBe(clean))

test.for([
  [
    { kind: 'error', message: ' Boom ', where: 'line 3', count: 2.7 },
    { message: 'Boom', where: 'line 3', count: 2 },
  ],
  [
    { kind: 'console', message: 'x', count: 0 },
    { message: 'x', where: '', count: 1 },
  ],
  [{ kind: 'alert', message: 'x' }, undefined],
  [{ kind: 'error', message: 'blob:x' }, undefined],
  [{ kind: 'error', message: 'refused Bearer abcdef0123456789' }, undefined],
  ['error', undefined],
] as const)('reads %j', ([value, error]) => {
  if (error) expect(readPageError(value)).toMatchObject(error)
  else expect(readPageError(value)).toBeUndefined()
})

test('one error that comes again keeps its highest count, and the 21st is dropped', () => {
  const log = new PageErrorLog()
  const error = { kind: 'error', message: 'Boom', where: '', count: 3 } as const
  log.add(error)
  expect(log.add({ ...error, where: 'line 1', count: 2 })).toEqual({
    error: { ...error, where: 'line 1' },
    isNew: false,
  })
  const others = Array.from({ length: 20 }, (_, index) => log.add({ ...error, message: `Boom ${index}` }))
  expect(others.map((added) => added?.isNew)).toEqual([...Array(19).fill(true), undefined])
})
