import { expect, test, vi } from 'vitest'
import { tokenClient } from '../testing/clients'
import { tokenFor } from '../testing/tokens'
import { onPersonChange } from '.'

/** A page that does not know yet whose it is. */
function freshPage() {
  Reflect.deleteProperty(globalThis, Symbol.for('quendal.auth.page-person'))
  const told: (string | null)[] = []
  return { told, stop: onPersonChange((userId) => told.push(userId)) }
}

test.for<[string, (string | null)[], (string | null)[]]>([
  ['a page that starts with a person', ['ada', 'ada', 'ben', null, null, 'ben'], ['ben', null, 'ben']],
  ['a page that starts signed out', [null, 'ada', null], ['ada', null]],
])('%s tells each change once, though two clients notice it', async ([, people, changes]) => {
  const { told, stop } = freshPage()
  const clients = [tokenClient(null), tokenClient(null)]
  for (const [index, person] of people.entries()) {
    // Each read finds another token, as after a renewal.
    for (const { host } of clients) host.token = person && tokenFor(person, 100 + index)
    for (const { store } of clients) await store.session()
  }
  expect(told).toEqual(changes)
  stop()
  for (const { host, store } of clients) {
    host.token = tokenFor('cleo')
    await store.session()
  }
  expect(told).toEqual(changes)
})

test('a visitor’s client beside the person’s is no sign-out, and a new client may bring the next person', async () => {
  const { told } = freshPage()
  for (const person of ['ada', null, 'ben', 'ben']) await tokenClient(person && tokenFor(person)).store.session()
  expect(told).toEqual(['ben'])
})

test('a listener that throws keeps neither the others nor the read from their work', async () => {
  const { told } = freshPage()
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const failure = new Error('broken')
  onPersonChange(() => {
    throw failure
  })
  const last = vi.fn()
  onPersonChange(last)
  const { host, store } = tokenClient(tokenFor('ada'))
  await store.session()
  host.token = null
  expect(await store.session()).toBeNull()
  expect({ told, last: last.mock.calls, logged: logged.mock.calls.map(([, thrown]) => thrown) }).toEqual({
    told: [null],
    last: [[null]],
    logged: [failure],
  })
})
