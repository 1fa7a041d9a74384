/*
 * Checks the reading of host names and the search for an icon without a browser or a network. A
 * small class replaces Image and loads only what a table of widths names, a map serves as
 * localStorage, and the clock is faked. Importing the modules anew plays the next page, which
 * knows only what the one before has stored.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { publicSiteHostname, siteHostname } from './host-names'

test.for([
  ['northwind.example/orders', 'northwind.example', 'northwind.example'],
  ['https://www.northwind.example:8443/', 'www.northwind.example', 'www.northwind.example'],
  ['northwind.example:8443', 'northwind.example', 'northwind.example'],
  ['localhost:3000', 'localhost', undefined],
  ['printer.local', 'printer.local', undefined],
  ['192.168.0.1/x', '192.168.0.1', undefined],
  ['http://[::1]/', '[::1]', undefined],
  ['mailto:ada@northwind.example', 'northwind.example', undefined],
  ['intranet', 'intranet', undefined],
  ['https://', undefined, undefined],
  [' ', undefined, undefined],
])('%s is on the host %s, to the public %s', ([text, host, publicHost]) => {
  expect([siteHostname(text), publicSiteHostname(text)]).toEqual([host, publicHost])
})

/** The width of each image that loads; all others fail. */
const widths = new Map<string, number>()
/**
 * Grows by one with each address tried, so its length tells which candidates were skipped.
 */
const asked: string[] = []

class LoadingImage {
  onload = () => {}
  onerror = () => {}
  naturalWidth = 0
  set src(address: string) {
    asked.push(address)
    const width = [...widths].find(([part]) => address.includes(part))?.[1]
    this.naturalWidth = width ?? 0
    // A microtask waits for no timer, so an awaited search ends although the fake clock stands
    // still.
    queueMicrotask(() => (width ? this.onload() : this.onerror()))
  }
}

const stored = new Map<string, string>()
const storage = {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: vi.fn((key: string, value: string) => void stored.set(key, value)),
}

/** The modules as a new page loads them. */
async function onNewPage() {
  // The failed list lives in its module, so a reset makes the next import read it from storage.
  // Both imports follow the same reset and so share one list.
  vi.resetModules()
  return { ...(await import('./resolve-site-icon')), ...(await import('./failed-icons')) }
}

beforeEach(() => {
  vi.useFakeTimers()
  // The modules ask for their storage while they load, so these have to be in place before a test
  // calls onNewPage.
  vi.stubGlobal('Image', LoadingImage)
  vi.stubGlobal('localStorage', storage)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  for (const list of [widths, stored]) list.clear()
  storage.setItem.mockClear()
  asked.length = 0
})

test('placeholders are passed over, and remembered for a day', async () => {
  // The first service's limit is 16, so its image counts as a placeholder; the second rejects 48
  // alone, so 32 passes.
  widths.set('/s2/', 16).set('/ip3/', 32)
  const { resolveSiteIcon } = await onNewPage()
  expect(await resolveSiteIcon('northwind.example', 'https://gone.example/icon.png')).toMatch(
    /ip3\/northwind.example.ico$/,
  )
  // The given icon fails, the 16 px one is rejected and the third is taken.
  expect(asked).toHaveLength(3)
  // Lets the delayed write happen, without which the next page would find nothing.
  vi.runAllTimers()

  const later = await onNewPage()
  expect(await later.resolveSiteIcon('northwind.example', 'https://gone.example/icon.png')).toMatch(/ip3/)
  // Both failures came from storage, so only the good address was asked again: 3 + 1.
  expect(asked).toHaveLength(4)
  // After a day the marks have run out. Both services are asked again and both give placeholders,
  // which makes 6; "intranet" has no candidates and adds none.
  vi.advanceTimersByTime(86_400_000)
  widths.set('/ip3/', 48)
  expect(await later.resolveSiteIcon('northwind.example')).toBeUndefined()
  expect(await later.resolveSiteIcon('intranet')).toBeUndefined()
  expect(asked).toHaveLength(6)
})

test('without a network nothing is remembered', async () => {
  const { resolveSiteIcon } = await onNewPage()
  vi.stubGlobal('navigator', { onLine: false })
  expect(await resolveSiteIcon('northwind.example')).toBeUndefined()
  vi.unstubAllGlobals()
  // Undoing the navigator stub has removed this one too.
  vi.stubGlobal('Image', LoadingImage)
  widths.set('/s2/', 64)
  expect(await resolveSiteIcon('northwind.example')).toMatch(/s2/)
})

test('500 failures are written once, and the next drops the oldest', async () => {
  const { failedIcons } = await onNewPage()
  // Runs 501 times, one more than the list keeps, so the last call drops icon 0 and leaves icon 1.
  for (let number = 0; number <= 500; number++) failedIcons.add(`icon ${number}`)
  vi.runAllTimers()
  expect(storage.setItem).toHaveBeenCalledOnce()
  expect([failedIcons.has('icon 0'), failedIcons.has('icon 1')]).toEqual([false, true])
})

test('a damaged memory counts entry by entry', async () => {
  // The clock stands still, so a is valid for 5 ms more; b is no number and c is long past.
  stored.set('orvek:site-icon:failed:v1', JSON.stringify({ a: Date.now() + 5, b: 'x', c: 0 }))
  const { failedIcons } = await onNewPage()
  expect(['a', 'b', 'c'].map((address) => failedIcons.has(address))).toEqual([true, false, false])
})
