// Rules of the desktop side that need a host which does what a real one cannot be made to do on cue.
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, onTestFinished, test } from 'vitest'
import { createFakeLayer, type FakeLayerOptions } from '../fake'
import type { Page } from '../port'
import { openWindow } from '../testing/stage'

async function started(options?: FakeLayerOptions) {
  const fake = createFakeLayer(options)
  onTestFinished(() => fake.dispose())
  await fake.layer.app.whenReady()
  return fake
}

test.for([
  [{ x: 900, y: 0, width: 400, height: 100 }, 1000],
  [{ x: 700, y: 0, width: 400, height: 100 }, 0],
  [{ x: 5000, y: 3000, width: 10, height: 10 }, 1000],
] as const)('the display that matches %o begins at %i', async ([bounds, x]) => {
  const displays = [0, 1000].map((left) => {
    const area = { x: left, y: 0, width: 1000, height: 800 }
    return { bounds: area, workArea: area }
  })
  expect((await started({ computer: { displays } })).layer.displays.matching(bounds).bounds.x).toBe(x)
})

test('deaths of the host that lie over a minute apart are each survived, with the menu', async () => {
  const fake = await started({ computer: { menuBarHeight: 20 } })
  fake.layer.menus.setApplicationMenu([{ role: 'edit-menu' }])
  for (let deaths = 0; deaths < 5; deaths++) {
    await fake.killHost()
    await fake.clock.advance(31_000)
  }
  const { window } = openWindow(fake.layer)
  await fake.quiet()
  expect([fake.dialogs, fake.exitStatus, window.bounds().height]).toEqual([[], null, 420])
})

const ZOOM_MENU = [{ label: 'View', submenu: [{ role: 'zoom-in' }] }] as const

test('pages are as large as somebody has made those of their profile, also after a restart', async () => {
  const dataFolder = temporaryFolder()
  const open = async () => {
    const fake = await started({ dataFolder })
    fake.layer.menus.setApplicationMenu(ZOOM_MENU)
    const pages = ['persist:one', 'persist:one', 'persist:other'].map(
      (profile) => openWindow(fake.layer, { profile }).page,
    )
    await fake.quiet()
    return { fake, zooms: () => pages.map((page) => fake.page(page).seen.zoom > 1) }
  }
  const first = await open()
  const [window] = first.fake.layer.windows.all()
  await first.fake.pressMenu('zoom-in', window)
  expect(first.zooms()).toEqual([true, true, false])
  expect((await open()).zooms()).toEqual([true, true, false])
})

test('the page that has the keyboard is enlarged, such as a chat, but the app in place of its strip', async () => {
  const fake = await started()
  fake.layer.menus.setApplicationMenu(ZOOM_MENU)
  const { window, page: app } = openWindow(fake.layer, { profile: 'app' })
  const [chat, strip] = [{ profile: 'chat' }, { profile: 'strip', plain: true }].map((preferences) => {
    const view = fake.layer.windows.createView(preferences)
    window.addView(view)
    return view.page
  }) as [Page, Page]
  const enlarged = () => [app, chat, strip].map((page) => fake.page(page).seen.zoom > 1)
  for (const [held, expected] of [
    [chat, [false, true, false]],
    [strip, [true, true, false]],
  ] as const) {
    held.focus()
    await fake.quiet()
    await fake.pressMenu('zoom-in', window)
    expect(enlarged()).toEqual(expected)
  }
})

test('a dialog that is lost with the host counts as cancelled', async () => {
  const fake = await started()
  const answer = fake.layer.dialogs.message({
    type: 'warning',
    message: '?',
    buttons: ['Remove', 'Keep'],
    cancelButton: 1,
  })
  await fake.killHost()
  expect(await answer).toBe(1)
})

test('messages for what is gone, and bridge messages of the wrong shape, do nothing', async () => {
  const fake = await started()
  const { page } = openWindow(fake.layer)
  const heard: unknown[] = []
  fake.layer.channels.listen('a', (_page, ...args) => heard.push(args))
  const messages = [null, 'a', { channel: 'a' }, { channel: 'a', args: [null] }, { channel: 'a', args: [{ value: 1 }] }]
  const send = (name: string, content: object) => fake.sendLine(JSON.stringify({ name, content }))
  await send('window.close-asked', { window: 99 })
  await send('page.message', { page: 99, message: messages.at(-1) })
  for (const message of messages) await send('page.message', { page: page.id, message })
  expect([heard, fake.problems, fake.counts().windows]).toEqual([[[1]], [], 1])
})

test('windows that came and went leave nothing behind, with all that they had asked', async () => {
  const fake = await started()
  await fake.layer.profile().cookies.get('https://a.example')
  fake.layer.channels.handle('never', () => new Promise(() => {}))
  const before = fake.counts()
  const { window, page } = openWindow(fake.layer)
  await page.load('https://a.example')
  for (let asks = 0; asks < 1000; asks++) void fake.page(page).ask('never')
  await fake.quiet()
  window.close()
  page.close()
  await fake.quiet()
  expect(fake.counts()).toEqual(before)
})

test('an answer that was on its way when the profile was cleared stores no cookie', async () => {
  const answer = Promise.withResolvers<Response>()
  const profile = (await started({ fetch: () => answer.promise })).layer.profile('one')
  const request = profile.fetch('https://a.example')
  await profile.empty()
  answer.resolve(new Response('', { headers: { 'Set-Cookie': 'session=1' } }))
  await request
  expect(await profile.cookies.get('https://a.example')).toEqual([])
})

test('markup that paints nothing is waited for until its signal ends it', async () => {
  const fake = await started()
  fake.onDraw = () => null
  const abort = new AbortController()
  const ended = fake.layer
    .drawOffScreen({ markup: '', size: { width: 8, height: 8 }, signal: abort.signal })
    .catch(String)
  await fake.clock.advance(10_000)
  expect(fake.counts().drawings).toBe(1)
  abort.abort('too late')
  expect(await ended).toBe('too late')
  await fake.quiet()
  expect(fake.counts()).toMatchObject({ drawings: 0, unanswered: 0 })
})
