import { afterEach, expect, test, vi } from 'vitest'
import type { ToastOptions } from '../../notices/notify'
import { heardConsole } from '../../testing/console'
import { recordToasts } from '../../testing/recording-host'
import { isOutboundUrl, isScriptAddress, newTabsOpenOutside, openOutbound, openWindow } from '.'

const ORIGIN = 'https://www.orvek.localhost'
const REFERRAL = 'utm_source=orvek.localhost&utm_medium=referral'

function inPage({ search = '', blocks = false } = {}) {
  const open = vi.fn((..._: unknown[]) => (blocks ? null : { opener: 'the page' }))
  vi.stubGlobal('window', { open, location: { origin: ORIGIN, search } })
  return open
}

afterEach(() => {
  vi.unstubAllGlobals()
  Reflect.deleteProperty(globalThis, Symbol.for('quendal.kit.outbound-blocked-tab'))
})

test.for([
  ['https://example.org', true],
  ['  HTTP://Example.org/a', true],
  ['//example.org/a', true],
  ['https://notlocalhost/', true],
  ['https://orvek.localhost@example.org/', true],
  ['https://a.b.orvek.localhost./x', false],
  ['http://localhost:3000', false],
  ['http://127.0.0.1', false],
  ['http://[::1]/', false],
  ['https://', false],
  ['/chat', false],
  ['mailto:a@example.org', false],
  [undefined, false],
] as const)('%s is outbound: %s', ([address, outbound]) => {
  expect(isOutboundUrl(address)).toBe(outbound)
})

test.for([
  ['https://example.org', `https://example.org?${REFERRAL}`],
  [' https://example.org/?UTM%5Fsource=x&&q=a%20b+c&%=1#top?a', `https://example.org/?q=a%20b+c&%=1&${REFERRAL}#top?a`],
  ['https://example.org/?code=1', `https://example.org/?code=1&${REFERRAL}`],
  ['https://images.unsplash.com/a', 'https://images.unsplash.com/a?utm_source=orvek&utm_medium=referral'],
  ...[
    'https://example.org/?token=1',
    'https://example.org/?X-Amz-Signature=1',
    'https://example.org/?state=1&code=2',
    'https://example.org/Storage/v1/object/sign/a',
    'https://me:secret@example.org/',
    `${ORIGIN}/chat`,
  ].map((untouched) => [untouched, untouched]),
])('%s opens as %s', ([address, opened]) => {
  const open = inPage()
  openWindow(address)
  expect(open.mock.calls).toEqual([[opened, '_blank', undefined]])
})

test.for([
  ['/chat', '/chat?old=1'],
  ['/chat/conversations/a/helper/?x=1#end', '/chat/conversations/a/helper/?x=1&old=1#end'],
  [`${ORIGIN}/chat/0a1b2c3d-0000-4000-8000-000000000000`, `${ORIGIN}/chat/0a1b2c3d-0000-4000-8000-000000000000?old=1`],
  ['/chat/new?old', '/chat/new?old'],
  ['/chat/settings', '/chat/settings'],
  ['/chatter', '/chatter'],
  ['chat', 'chat'],
])('a page in the old mode opens %s as %s', ([address, opened]) => {
  const open = inPage({ search: '?old' })
  openWindow(address)
  expect(open.mock.calls[0]?.[0]).toBe(opened)
})

test('the opener is cut by hand, so that a blocked tab can be told; other features pass', () => {
  const open = inPage()
  expect([
    openWindow('/a', '_blank', 'NoOpener, noreferrer'),
    openWindow('/b', '_blank', 'noopener,width=400'),
    openOutbound('/c'),
  ]).toEqual([{ opener: null }, { opener: 'the page' }, { opener: null }])
  expect(open.mock.calls.slice(0, 2)).toEqual([
    ['/a', '_blank'],
    ['/b', '_blank', 'noopener,width=400'],
  ])
})

test('a blocked tab is told with a button that tries again', async () => {
  const calls = recordToasts()
  inPage({ blocks: true })
  openOutbound('https://example.org')
  await expect.poll(() => calls[0]?.[1]).toBe('New tab blocked')

  const open = inPage()
  const [[, , { action }]] = calls as [[string, string, ToastOptions]]
  action?.onClick()
  expect(open.mock.calls[0]?.[0]).toBe(`https://example.org?${REFERRAL}`)
})

test('in the application a refused tab is no failure; a caller may still ask to hear of it', async () => {
  const calls = recordToasts()
  const onBlocked = vi.fn()
  inPage({ blocks: true })
  newTabsOpenOutside()
  openOutbound('https://example.org')
  openWindow('https://example.org', '_blank', 'noopener')
  openOutbound('/report', onBlocked)
  await vi.dynamicImportSettled()
  expect([calls, onBlocked.mock.calls]).toEqual([[], [['/report']]])
})

test.for(['javascript:alert(1)', ' \u0001JavaScript:alert(1)', 'java\nscr\tipt:alert(1)', new URL('javascript:1')])(
  'the script address %j is not opened',
  (address) => {
    const heard = heardConsole()
    const open = inPage()
    const onBlocked = vi.fn()
    expect([openWindow(address), openOutbound(address, onBlocked)]).toEqual([null, null])
    expect([open.mock.calls, onBlocked.mock.calls, heard.warn.length]).toEqual([[], [], 2])
  },
)

test('what only looks like a script address is none, and a list that reads as one is', () => {
  expect(
    ['/javascript:1', 'https://example.org/?javascript:', 'java script:1', null, ['javascript:1']].map(isScriptAddress),
  ).toEqual([false, false, false, false, true])
})

test('outside a page nothing opens', () => {
  expect([openWindow('https://example.org'), openOutbound('https://example.org')]).toEqual([null, null])
})
