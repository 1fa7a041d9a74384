import { createFakeLayer } from '@quendal/window-layer/fake'
import { expect, onTestFinished, test, vi } from 'vitest'
import { type GuardOptions, guardWindow, remotePagePreferences } from '.'

const origin = 'https://acme.example'
const START = `${origin}/app`
const OUTSIDE = 'https://elsewhere.example/'

async function setUp(options: Partial<GuardOptions> = {}, start = START) {
  const fake = createFakeLayer()
  onTestFinished(() => fake.dispose())
  fake.layer.ownFiles.allow('/pages')
  const view = fake.layer.windows.createView(remotePagePreferences('persist:app-a'))
  const onRefused = vi.fn()
  guardWindow(fake.layer, view, { places: () => [{ origin, prefix: '/app' }], onRefused, ...options })
  await view.page.load(start)
  const outcome = () => ({ shows: view.page.address(), opened: fake.opened, refused: onRefused.mock.calls })
  return { fake, page: view.page, asPage: fake.page(view.page), outcome }
}

const untouched = { shows: START, opened: [], refused: [] }

for (const way of ['navigate', 'openWindow'] as const) {
  test.for([
    [`${START}/next`, { shows: `${START}/next` }],
    [`${origin}/apple`, { opened: [`${origin}/apple`] }],
    [`${OUTSIDE}?q=%3Cb%3E1%20%3C%202%3C%2Fb%3E`, { opened: [`${OUTSIDE}?q=%3Cb%3E1%20%3C%202%3C%2Fb%3E`] }],
    ['mailto:ada@acme.example?attach=/etc/hosts&subject=Hi', { opened: ['mailto:ada@acme.example?subject=Hi'] }],
    ['mailto:eve@acme.example?body=Hi%F3%A0%80%B4%F3%A0%80%B2', { opened: ['mailto:eve@acme.example?body=Hi'] }],
    [
      `mailto:eve@acme.example?body=caf%C3%A9%E9${'%E2%80%8B%E2%80%8C'.repeat(9)}%26Co`,
      { opened: ['mailto:eve@acme.example?body=caf%C3%A9%E9%E2%80%8B%E2%80%8C%E2%80%8B%26Co'] },
    ],
    ['ftp://acme.example/', { refused: [['scheme', 'ftp://acme.example/']] }],
  ] as const)(`${way} to %s`, async ([address, expected]) => {
    const { asPage, outcome } = await setUp()
    if (address !== `${START}/next` || way === 'openWindow') {
      await asPage[way](address)
      expect(outcome()).toEqual(untouched)
    }
    await asPage.click()
    await asPage[way](address)
    expect(outcome()).toEqual({ ...untouched, ...expected })
  })
}

test('what a page asks to open inside the app is a navigation of its own', async () => {
  const intercept = vi.fn((_address: string) => true)
  const { asPage, outcome } = await setUp({ intercept })
  await asPage.click()
  await asPage.openWindow(`${START}/by-a-frame`, false)
  await asPage.openWindow(`${START}/sign-out`)
  expect([intercept.mock.calls.map(([address]) => address), outcome()]).toEqual([[`${START}/sign-out`], untouched])
})

test('a redirect out of the places is stopped, also of a load that we began', async () => {
  const { fake, page, asPage, outcome } = await setUp()
  fake.onLoad = (address) => (address.endsWith('/away') ? { redirect: OUTSIDE } : undefined)
  await asPage.click()
  await expect(page.load(`${START}/away`)).rejects.toThrow()
  await fake.quiet()
  expect(outcome()).toEqual({ ...untouched, opened: [OUTSIDE] })
})

test('what is intercepted is neither shown nor opened', async () => {
  const { asPage, outcome } = await setUp({ intercept: () => true })
  await asPage.navigate(`${START}/sign-in`)
  await asPage.navigate(OUTSIDE)
  await asPage.pushAddress('/login')
  expect(outcome()).toEqual(untouched)
})

test('a refused frame gets the notice only while it shows nothing of its own', async () => {
  const { asPage, outcome } = await setUp()
  const address = `${origin}/admin?a=1&b=2`
  const notice = expect.stringContaining(`<a href="${origin}/admin?a=1&amp;b=2" target="_blank" rel="noopener"`)
  expect(await asPage.navigateFrame(OUTSIDE)).toEqual({ allowed: true })
  expect(await asPage.navigateFrame(address, 'about:blank')).toEqual({ allowed: false, markup: notice })
  expect(await asPage.navigateFrame(address, OUTSIDE)).toEqual({ allowed: false })
  expect(outcome()).toEqual({ ...untouched, refused: Array(2).fill(['frame', address]) })
})

test('a history push out of the places opens the browser, and puts the page back where it last was', async () => {
  const { asPage, outcome } = await setUp()
  await asPage.pushAddress('/app/deep')
  await asPage.click()
  await asPage.pushAddress('/admin')
  expect(outcome()).toEqual({ ...untouched, shows: `${START}/deep`, opened: [`${origin}/admin`] })
})

test('a page that leaves again as soon as it is put back opens nothing more until it is used', async () => {
  const { fake, asPage } = await setUp()
  await asPage.click()
  await asPage.pushAddress('/first')
  await asPage.input('mouseMove')
  await asPage.pushAddress('/again')
  expect([fake.opened.length, asPage.seen.loads.length]).toEqual([1, 2])
  await asPage.input('mouseDown')
  await asPage.pushAddress('/pressed')
  expect(fake.opened).toEqual([`${origin}/first`, `${origin}/pressed`])
})

test('a page opens one address for each press', async () => {
  const { fake, asPage } = await setUp()
  const opensAfter = async (act?: () => Promise<unknown>) => {
    await act?.()
    const before = fake.opened.length
    const address = `${OUTSIDE}${before}`
    for (const way of ['openWindow', 'navigate', 'pushAddress'] as const) await asPage[way](address)
    return fake.opened.length - before
  }
  expect(await opensAfter()).toBe(0)
  for (const [act, opens] of [
    [() => asPage.input('mouseMove'), 0],
    [() => asPage.press('a'), 0],
    [() => asPage.click(), 1],
    [() => asPage.input('touchStart'), 1],
    [() => asPage.press('Enter'), 1],
    [() => asPage.press('Space'), 1],
  ] as const) {
    expect(await opensAfter(act), String(act)).toBe(opens)
  }
})

test('a press lapses after a few seconds, and when its window goes behind another', async () => {
  const fake = createFakeLayer()
  onTestFinished(() => fake.dispose())
  const windows = [0, 1].map(() => {
    const { layer } = fake
    const window = layer.windows.create({ title: 'A window', contentSize: { width: 300, height: 200 } })
    window.show()
    guardWindow(layer, window, { places: () => [] })
    return window
  })
  const [first, second] = windows.map(({ page }) => fake.page(page))
  const opens = async () => {
    await first?.openWindow(`${OUTSIDE}${fake.opened.length}`)
    return fake.opened.length
  }
  await first?.click()
  await fake.clock.advance(6000)
  expect(await opens()).toBe(0)
  await first?.click()
  await second?.click()
  expect(await opens()).toBe(0)
  await first?.click()
  expect(await opens()).toBe(1)
})

test('a link that is pressed again while the browser comes opens once', async () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  onTestFinished(() => void vi.useRealTimers())
  const { fake, asPage } = await setUp()
  const press = async (address: string) => {
    await asPage.click()
    await asPage.openWindow(address)
    return fake.opened.length
  }
  expect([await press(OUTSIDE), await press(OUTSIDE), await press(`${OUTSIDE}other`)]).toEqual([1, 1, 2])
  vi.advanceTimersByTime(2000)
  expect(await press(`${OUTSIDE}other`)).toBe(3)
})

test('a built page stays in the folder that it is drawn from now, and hears its own links', async () => {
  let root = 'file:///pages/1/'
  const onInApp = vi.fn()
  const { page, asPage, outcome } = await setUp(
    { places: () => [], localRoot: () => root, onInApp },
    `${root}index.html`,
  )
  await asPage.navigate('/portal/x?a=1#b')
  await asPage.openWindow('/portal/by-a-frame')
  await asPage.click()
  await asPage.openWindow('/portal/y')
  await asPage.click()
  await asPage.navigate('a..b.html')
  expect(onInApp.mock.calls).toEqual([['/portal/x?a=1#b'], ['/portal/y']])

  root = 'file:///pages/2/'
  await page.load(`${root}index.html`)
  await asPage.pushAddress('?tab=2')
  expect(outcome()).toEqual({
    shows: `${root}index.html?tab=2`,
    opened: [],
    refused: [['scheme', 'file:///pages/1/a..b.html']],
  })
})

test('a built page whose address names a range of days stays as it is', async () => {
  const root = 'file:///pages/1/'
  const { asPage } = await setUp({ places: () => [], localRoot: () => root }, `${root}index.html`)
  await asPage.pushAddress('?days=2026-12-01..2027-01-01')
  expect(asPage.seen.loads).toHaveLength(1)
})

test('a built page that changes its address while it is being turned does not call the turn off', async () => {
  let root = 'file:///pages/1/'
  const onInApp = vi.fn()
  const { asPage } = await setUp({ places: () => [], localRoot: () => root, onInApp }, `${root}index.html`)
  root = 'file:///pages/2/'
  await asPage.pushAddress('?tab=2')
  expect([onInApp.mock.calls, asPage.seen.loads.length]).toEqual([[], 1])
})
