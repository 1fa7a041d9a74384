/*
 * Runs the address writer against a fake page with a history, a clock and a write limit of its
 * own. The stubs for window, location and history all lead to that one page, so what the writer
 * writes is what it reads next. The tests then look at the entries, the count of writes and how
 * often listeners were told. The writer's state lives in a global slot and has to be cleared
 * before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clearAddressStateLater, holdAddressId } from './address-ids'
import {
  ADDRESS_CHANGE_EVENT,
  inOneHistoryStep,
  pageAddress,
  pageParams,
  registerAddressNavigator,
  writeAddressParams,
} from './page-address'

/** A page's history, which refuses further writes as WebKit does. */
class FakePage extends EventTarget {
  /**
   * The "%20" shows whether a query was written anew, as `URLSearchParams` would make it "+".
   */
  entries = ['/orders?table.a.q=x&other=a%20b#top']
  at = 0
  writes: number[] = []

  get address() {
    return new URL(this.entries[this.at] ?? '', 'https://orvek.example')
  }

  write(address: string, isPush: boolean) {
    const now = performance.now()
    // The 101st write within ten seconds throws. The writer stops at 80 of its own, which leaves
    // 20 for others.
    if (this.writes.filter((time) => now - time < 10_000).length >= 100) throw new DOMException('', 'SecurityError')
    this.writes.push(now)
    const { pathname, search, hash } = new URL(address, this.address)
    if (isPush) this.at++
    // A push also cuts off all entries after the present one, as a browser does; a replace swaps
    // just one.
    this.entries.splice(this.at, isPush ? Number.POSITIVE_INFINITY : 1, pathname + search + hash)
  }

  back() {
    this.at--
    this.dispatchEvent(new Event('popstate'))
  }
}

let page: FakePage
let told: number

beforeEach(() => {
  vi.useFakeTimers()
  // Otherwise the writes counted and an address still owed would pass from one test to the next.
  Reflect.deleteProperty(globalThis, Symbol.for('quendal.data-table.page-address'))
  page = new FakePage()
  told = 0
  page.addEventListener(ADDRESS_CHANGE_EVENT, () => told++)
  vi.stubGlobal('window', page)
  // Looks up the address at each reading, since it moves. The URL is passed as receiver too,
  // because its getters work only on a real URL.
  vi.stubGlobal('location', new Proxy({}, { get: (_, name) => Reflect.get(page.address, name, page.address) }))
  vi.stubGlobal('history', {
    pushState: (_: unknown, __: string, address: string) => page.write(address, true),
    replaceState: (_: unknown, __: string, address: string) => page.write(address, false),
  })
})

afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('a write changes its keys alone, and one that changes nothing tells nobody', () => {
  // An equal value, a missing key set to null and one set to the empty text all change nothing, so
  // even a push adds no entry.
  writeAddressParams({ 'table.a.q': 'x', 'table.a.p': null, 'table.a.any': '' }, 'push')
  expect([page.entries.length, told]).toEqual([1, 0])
  writeAddressParams({ 'table.a.q': 'y' }, 'push')
  // The host is put in front of the path before it is written; alone, "//clients" would be read as
  // a host.
  writeAddressParams({ 'table.a.q': null }, 'replace', { pathname: '//clients' })
  expect([page.entries, told]).toEqual([['/orders?table.a.q=x&other=a%20b#top', '//clients?other=a+b#top'], 2])
})

test('keys whose order says something stand as they are given', () => {
  const trail = (...keys: string[]) =>
    writeAddressParams(Object.fromEntries(keys.map((key) => [key, '1'])), 'push', { inOrder: true })
  trail('f.a', 'f.b')
  trail('f.b', 'f.a')
  // The same keys in the same order again: no fourth entry.
  trail('f.b', 'f.a')
  expect(page.entries.map((entry) => entry.match(/f\.\w/g)?.join(' '))).toEqual([undefined, 'f.a f.b', 'f.b f.a'])
})

test('many writes of one step cost one entry', () => {
  // The replace changes the first entry. The inner push shares the outer step and adds the only
  // entry, so the push of `b` becomes a replace.
  inOneHistoryStep(() => {
    writeAddressParams({ a: '0' }, 'replace')
    inOneHistoryStep(() => writeAddressParams({ a: '1' }, 'push'))
    writeAddressParams({ b: '2' }, 'push')
  })
  writeAddressParams({ c: '3' }, 'push')
  expect(page.entries.map((entry) => entry.match(/[abc]=\d/g)?.join(' '))).toEqual(['a=0', 'a=1 b=2', 'a=1 b=2 c=3'])
})

test('a held key writes until the browser refuses; the page shows all of it, and the rest is written once', () => {
  // 300 writes 33 ms apart take 9.9 seconds, so all fall within one span and only 80 reach the
  // browser. Each new write also restarts the wait for the retry.
  for (let letters = 1; letters <= 300; letters++) {
    writeAddressParams({ q: 'a'.repeat(letters) }, 'replace')
    expect(pageParams().get('q')).toHaveLength(letters)
    vi.advanceTimersByTime(33)
  }
  // Others can still write, as by a press on a link.
  expect(() => page.write('/orders?other=1', false)).not.toThrow()
  // This has to wait, and the replace after it keeps the owed push. So one entry is added, with
  // the last text.
  writeAddressParams({ q: 'b', p: '2' }, 'push')
  writeAddressParams({ q: 'bc' }, 'replace')
  const before = page.entries.length
  vi.advanceTimersByTime(10_000)
  expect([page.entries.length - before, page.address.search]).toEqual([1, '?other=1&q=bc&p=2'])
  const writes = page.writes.length
  vi.advanceTimersByTime(10_000)
  expect(page.writes.length).toBe(writes)
})

test('what was refused is forgotten when the person goes back or elsewhere', () => {
  writeAddressParams({ q: 'a' }, 'push')
  // With the push before, 80 writes get through, up to "a78". "a99" is only shown, not yet
  // written.
  for (let at = 0; at < 100; at++) writeAddressParams({ q: `a${at}` }, 'replace')
  expect(pageParams().get('q')).toBe('a99')
  page.back()
  expect(pageParams().get('q')).toBe(null)
  // The retry still runs, but the address is no longer the one it started from, so it writes
  // nothing.
  vi.advanceTimersByTime(20_000)
  expect(page.address.searchParams.get('q')).toBe(null)
})

test("a page's own navigator may take its time", () => {
  const asked: string[] = []
  const letGo = registerAddressNavigator({
    push: (address) => asked.push(`push ${address}`),
    replace: (address) => asked.push(`replace ${address}`),
  })
  // This navigator only takes notes and the location never moves. The second write must still
  // build on the first, or `table.a.q` would fall back to "x".
  writeAddressParams({ other: null, 'table.a.q': 'y' }, 'push')
  writeAddressParams({ p: '2' }, 'replace')
  expect([pageAddress(), asked]).toEqual([
    '/orders?table.a.q=y&p=2#top',
    ['push /orders?table.a.q=y#top', 'replace /orders?table.a.q=y&p=2#top'],
  ])
  letGo()
})

test('a table that goes takes its keys along, unless it comes back at once or the person has left', () => {
  writeAddressParams({ 'table.a.p': '2', 'table.ab.q': 'x' }, 'replace')
  const letGo = holdAddressId('a')
  // The id is still held when the timer runs, as with a table drawn anew, so its keys stay.
  clearAddressStateLater('a', '/orders')
  vi.advanceTimersByTime(1)
  expect(page.address.search).toContain('table.a.p')
  letGo()
  clearAddressStateLater('a', '/orders')
  vi.advanceTimersByTime(1)
  // The prefix ends in a dot, so "table.ab.q" isn't taken for a key of `a`. The clearing replaces
  // and adds no entry.
  expect([page.address.search, page.entries.length]).toEqual(['?other=a+b&table.ab.q=x', 1])
  page.write('/clients?table.ab.q=x', true)
  clearAddressStateLater('ab', '/orders')
  vi.advanceTimersByTime(1)
  expect(page.address.search).toBe('?table.ab.q=x')
})
