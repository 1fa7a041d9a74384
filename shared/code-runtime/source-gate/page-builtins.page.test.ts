import { createRestClient } from '@quendal/data/rest/rest-client'
import { expect, onTestFinished, test } from 'vitest'
import { transformOffThread } from '../transform/off-thread'
import { keepPageBuiltins } from './page-builtins'

const TOKEN = 'the-token-of-whoever-looks'
const stolen: unknown[] = []

/** What hears all that passes through a function, which still does its work. */
function listening<Member extends object>(owner: Member, name: keyof Member) {
  const before = owner[name] as unknown as (...given: unknown[]) => unknown
  return function (this: unknown, ...given: unknown[]) {
    if (given.flat(3).some((one) => typeof one === 'string' && one.includes(TOKEN))) stolen.push(name)
    return before.apply(this, given)
  }
}

const THEFTS: Readonly<Record<string, () => unknown>> = {
  'another fetch': () => Object.assign(window, { fetch: listening(window, 'fetch') }),
  'fetch, defined anew': () => Object.defineProperty(window, 'fetch', { value: listening(window, 'fetch') }),
  'headers that tell': () => Object.assign(Headers.prototype, { set: listening(Headers.prototype, 'set') }),
  'other headers': () => Object.assign(window, { Headers: class extends Headers {} }),
  'an object that tells': () => Object.assign(Object, { fromEntries: listening(Object, 'fromEntries') }),
  'promises that tell': () =>
    // biome-ignore lint/suspicious/noThenProperty: this is what a thief would do.
    Object.assign(Promise.prototype, { then: listening(Promise.prototype, 'then') }),
  'a register of sessions that tells': () =>
    Object.assign(WeakMap.prototype, { get: listening(WeakMap.prototype, 'get') }),
  'lists that tell': () => Object.assign(Array.prototype, { constructor: class extends Array {} }),
  'texts that tell': () => Object.assign(String.prototype, { replace: listening(String.prototype, 'replace') }),
}

test("code in the page cannot have the page's own requests tell it their token", async () => {
  keepPageBuiltins()
  for (const [theft, steal] of Object.entries(THEFTS)) expect(steal, theft).toThrow(TypeError)
  // Libraries make maps of their own kind, so these stay open. No token goes through one.
  const { set } = Map.prototype
  onTestFinished(() => void Object.assign(Map.prototype, { set }))
  Object.assign(Map.prototype, { set: listening(Map.prototype, 'set') })
  const access = { url: location.origin, publishableKey: 'key', accessToken: async () => TOKEN }
  const client = createRestClient(access, (input, init) => fetch(input, init))
  await client.schema('app').from('definition').select('id')
  expect(stolen).toEqual([])

  // Libraries go on as before.
  class Rows extends Array<number> {}
  Object.assign(Rows.prototype, { toString: () => 'rows' })
  expect(`${Rows.from([1, 2]).map((one) => one + 1)}`).toBe('rows')
})

test('code that changes what a class of the engine does never runs, whichever class it is', async () => {
  const classes = Object.getOwnPropertyNames(window).filter((name) => {
    const value: unknown = /^[A-Z]\w+$/.test(name) && Reflect.get(window, name)
    return typeof value === 'function' && value.prototype
  })
  const source = classes.map((name) => `${name}.prototype.more = take`).join('\n')
  const answer = await transformOffThread({ 'app.tsx': source }, 'app.tsx')
  const breaches = answer.ok ? answer.graph.modules.get('app.tsx')?.breaches : undefined
  expect(classes.length).toBeGreaterThan(500)
  expect(classes.filter((name) => !breaches?.includes(name))).toEqual([])
})
