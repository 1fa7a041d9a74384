import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { printWhenAsked } from './print-when-asked'

test.for([
  ['a page that is asked to', { search: '?a=1&print=1' }, ['focus', 'print']],
  ['a page in a frame', { search: '?print=1', isFramed: true }, []],
  ['a page that nobody asked', { search: '?print=10' }, []],
  ['a page whose letters fail', { search: '?print=1', lacksFonts: true }, ['focus', 'print']],
] as const)('%s prints itself once or never', async ([, { search, ...page }, expected]) => {
  const done: string[] = []
  const window: { parent?: unknown } = {}
  window.parent = 'isFramed' in page ? {} : window
  const around = {
    window,
    location: { search },
    document: {
      readyState: 'complete',
      fonts: { ready: 'lacksFonts' in page ? Promise.reject(new Error('No.')) : Promise.resolve() },
    },
    setTimeout: (run: () => void) => run(),
    focus: () => done.push('focus'),
    print: () => done.push('print'),
  }
  new Function(...Object.keys(around), `(${printWhenAsked})()`)(...Object.values(around))
  await setImmediate()
  expect(done).toEqual(expected)
})
