import { mkdirSync, readdirSync, rmSync } from 'node:fs'
import { basename, join } from 'node:path'
import { formatsInAddress } from '@quendal/kit/format-time/formats-in-address'
import { expect, test } from 'vitest'
import type { BuiltPointer } from './built-pointer'
import { PAGES_RECHECK_MS, recheckMs } from './bundle-checks'
import { startComputer } from './testing/computer'
import { FEED, PART } from './testing/feed'

const COMPANY = { slug: 'northwind', start: '/team?a=1&b' }
const EVERY_FOCUS = { host: { env: { COMPANY_APP_PAGES_RECHECK_MS: '0' } } }
const queryOf = (address: string) => Object.fromEntries(new URL(address).searchParams)

test.for<[Partial<BuiltPointer>, object]>([
  [
    { applet: 'a1', company: COMPANY, organization: 'o1' },
    { applet: 'a1', org: 'o1' },
  ],
  [{ company: COMPANY }, { company: 'northwind', path: '/team?a=1&b' }],
  [{}, {}],
  [{ signedOut: true }, { 'signed-out': '1' }],
])('the page is loaded for %j while the feed hangs', async ([pointer, query]) => {
  const { feed, open } = await startComputer()
  feed.hold()
  const { page, drawnFrom } = await open(pointer)
  expect({ drawnFrom: drawnFrom(), query: queryOf(page.address()) }).toEqual({ drawnFrom: ['renderer-built'], query })
})

test('a page that asked for a sign-in is started again as its app, and hears of a newer bundle once', async () => {
  const { fake, feed, built, open } = await startComputer(EVERY_FOCUS)
  const { window, page, drawnFrom, focus } = await open({ signedOut: true })
  await built.startBuilt(window, { app: 'planner', applet: 'a1' }, built.defaultBuiltPaths(), { page })
  expect(queryOf(page.address())).toEqual({ applet: 'a1' })
  await feed.publish('v2', 2)
  await focus()
  await expect.poll(drawnFrom).toEqual(['renderer-built', 'renderer-built', 'v2'])
  await fake.quiet()
  expect({ loads: drawnFrom().length, query: queryOf(page.address()) }).toEqual({ loads: 3, query: { applet: 'a1' } })
})

test('a newer bundle redraws an untouched page once, and is offered once to a page in use', async () => {
  const { feed, fake, built, open } = await startComputer()
  const letGo = feed.hold()
  const untouched = await open({ applet: 'a1' })
  const used = await open({ app: 'other' })
  await untouched.acting().input('mouseMove')
  await used.acting().input('mouseWheel')
  await feed.publish('v2', 2)
  letGo()

  await expect.poll(used.heard).toEqual([{ installed: 'v2' }])
  const later = await open()
  await fake.quiet()
  const pages = [untouched, used, later]
  expect(pages.map(({ drawnFrom }) => drawnFrom())).toEqual([['renderer-built', 'v2'], ['renderer-built'], ['v2']])
  expect(pages.map(({ page }) => basename(built.pageFolderOf(page)))).toEqual(['v2', 'renderer-built', 'v2'])
  expect(await Promise.all(pages.map(({ ask }) => ask('pages-version')))).toEqual(['v2', 'v1', 'v2'])
  expect({
    query: queryOf(untouched.page.address()),
    untouchedHeard: untouched.heard(),
    laterHeard: later.heard(),
  }).toEqual({ query: { applet: 'a1' }, untouchedHeard: [], laterHeard: [] })

  void used.ask('reload')
  await expect.poll(used.drawnFrom).toEqual(['renderer-built', 'v2'])
  await feed.publish('v3', 3)
  await open()
  // It has not been used since it was drawn again.
  await expect.poll(used.drawnFrom).toEqual(['renderer-built', 'v2', 'v3'])
})

test('a turn during the first load keeps the query, and the start does not fail', async () => {
  const { feed, fake, start } = await startComputer()
  await feed.publish('v2', 2)
  fake.onLoad = (address) => (address.includes('renderer-built') ? 'hang' : undefined)
  const { page, loaded } = start({ company: COMPANY, organization: 'o1' })
  await loaded
  await expect.poll(() => page.address()).toContain('/pages/v2/index.html?')
  expect(queryOf(page.address())).toEqual({ company: 'northwind', path: COMPANY.start, org: 'o1' })
})

test('Reload after an update keeps the place that the address of a company’s site tells, but takes no other app from there', async () => {
  const { feed, open } = await startComputer(EVERY_FOCUS)
  const { page, acting, focus, heard, ask } = await open({ company: COMPANY })
  await acting().click()
  // Links in the page can be anybody's.
  await acting().pushAddress(page.address().replace(/path=[^&]*/, 'path=%2Fguides&company=harbor&applet=draft'))
  await feed.publish('v2', 2)
  await expect.poll(() => focus().then(heard)).toEqual([{ installed: 'v2' }])
  void ask('reload')
  await expect.poll(() => page.address()).toContain('/pages/v2/index.html?')
  expect(queryOf(page.address())).toEqual({ company: 'northwind', path: '/guides' })
})

test('a page that is loaded anew from an older bundle, or from one that is gone, comes to the newest', async () => {
  const { feed, built, open, start } = await startComputer(EVERY_FOCUS)
  const pathsOfBefore = built.defaultBuiltPaths()
  await feed.publish('v2', 2)
  const app = await open()
  await expect.poll(() => app.ask('pages-version')).toBe('v2')
  await app.acting().click()
  for (const sequence of [3, 4]) {
    await feed.publish(`v${sequence}`, sequence)
    await expect.poll(() => app.focus().then(app.heard)).toContainEqual({ installed: `v${sequence}` })
  }

  app.page.reload()
  const late = start({}, pathsOfBefore)
  await expect.poll(() => [app, late].map(({ drawnFrom }) => drawnFrom().at(-1))).toEqual(['v4', 'v4'])
})

test('a page in use keeps its bundle through all later releases, which goes once the page has left it', async () => {
  const { feed, dataFolder, open } = await startComputer(EVERY_FOCUS)
  const app = await open()
  const stored = () => readdirSync(join(dataFolder, 'pages')).filter((name) => name.startsWith('v'))
  const afterRelease = async (sequence: number) => {
    await feed.publish(`v${sequence}`, sequence)
    await expect.poll(() => app.focus().then(stored)).toContain(`v${sequence}`)
    return stored()
  }
  await afterRelease(2)
  await expect.poll(() => app.ask('pages-version')).toBe('v2')
  await app.acting().click()
  await afterRelease(3)
  expect(await afterRelease(4)).toEqual(['v2', 'v3', 'v4'])
  void app.ask('reload')
  await expect.poll(() => app.ask('pages-version')).toBe('v4')
  expect(await afterRelease(5)).toEqual(['v4', 'v5'])
})

test('a page that is loaded again after its bundle has lost a file comes from the core, and then from the mended bundle', async () => {
  const { feed, dataFolder, open } = await startComputer()
  await feed.publish('v2', 2)
  const app = await open()
  await expect.poll(app.drawnFrom).toEqual(['renderer-built', 'v2'])
  rmSync(join(dataFolder, 'pages/v2', PART))
  const letGo = feed.hold()
  app.page.reload()
  await expect.poll(() => app.drawnFrom().at(-1)).toBe('renderer-built')
  letGo()
  await expect.poll(() => app.drawnFrom().at(-1)).toBe('v2')
})

test('a focus checks the feed once the interval has passed since the check of any window', async () => {
  const { feed, fake, open } = await startComputer()
  const first = await open()
  const checksAfter = async (ms: number) => {
    await fake.clock.advance(ms)
    await first.focus()
    return feed.requests.length
  }
  await fake.clock.advance(60_000)
  await open()
  expect([await checksAfter(PAGES_RECHECK_MS - 1), await checksAfter(1), await checksAfter(1)]).toEqual([2, 3, 3])
})

test.for([
  ['0', 0],
  ['250', 250],
  ['-1', PAGES_RECHECK_MS],
  ['soon', PAGES_RECHECK_MS],
  ['Infinity', PAGES_RECHECK_MS],
  ['', PAGES_RECHECK_MS],
] as const)('the interval for "%s"', ([text, ms]) => {
  expect(recheckMs({ COMPANY_APP_PAGES_RECHECK_MS: text })).toBe(ms)
})

test('whatever ends a check is a line on the console, and the page stays', async () => {
  const { feed, lines, dataFolder, open } = await startComputer()
  const linesOfCheck = async () => {
    const app = await open()
    await expect.poll(() => lines.at(-1)).toMatch(/^company-app: page bundle not synced: /)
    expect(app.drawnFrom()).toEqual(['renderer-built'])
    return lines.splice(0).join('\n')
  }
  feed.served.clear()
  expect(await linesOfCheck()).toContain(`the page manifest could not be read: Error: ${FEED} answered 404`)

  await feed.publish('v2', 2)
  feed.served.set('v2.tar.gz', 'forged')
  expect(await linesOfCheck()).toMatch(
    /^company-app: page bundle refused: the bundle for v2 is not the signed one \(sha256 /,
  )

  await feed.publish('v3', 3)
  mkdirSync(join(dataFolder, 'pages/current.json.writing'), { recursive: true })
  expect(await linesOfCheck()).toContain('current.json.writing')
})

test('a page is told how the system writes days and numbers, which the engine keeps to itself', async () => {
  const { open } = await startComputer({ host: { env: { LANG: 'en_US.UTF-8', LC_TIME: 'de_DE.UTF-8' } } })
  const { page } = await open()
  expect(formatsInAddress(new URL(page.address()).search)).toEqual({ days: 'de-DE', numbers: 'en-US' })
})
