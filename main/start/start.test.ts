/*
 * Runs whole starts of the application on a fake window layer and checks what shows from outside:
 * window titles, dialogs, the exit status and the error ledger. `tryStart` serves starts that may
 * end without an application, while `start` and `withAda` give a running copy to work with.
 * Passing one copy's `home` to another lets the two meet, as a second start on the same computer
 * would. Hooks on the fake decide how dialogs, cookies, page loads and quits turn out; those that
 * must act during the start itself are set in `prepare`. Time limits are stepped through on the
 * fake clock.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { DEMO_PEOPLE } from '@quendal/local-platform/demo'
import type { FakeLayer } from '@quendal/window-layer/fake'
import { describe, expect, test } from 'vitest'
import { appLink } from '../testing/running-copy'
import { copiesOnPlatform, ORDER_DESK_BRAND } from '../testing/start-copy'

const { start, tryStart, withAda, restart, platform } = copiesOnPlatform()
const { ada } = DEMO_PEOPLE
/**
 * Reads from disk at the moment of the call, so an assertion sees what was written out and not
 * what the copy holds in memory.
 */
const jsonIn = (folder: string, name: string) => JSON.parse(readFileSync(join(folder, name), 'utf8'))

describe('a copy that may not run', () => {
  test('a bad brand file ends the start with one record and no window', async () => {
    // The brand is read before there are any records, and its error is held until they are open.
    // That order is why the ledger can name the cause although the start gives up right after.
    const { fake, dataFolder } = await tryStart({ brand: { ...ORDER_DESK_BRAND, name: '', feed: '' } })
    expect({ exitStatus: fake.exitStatus, windows: fake.counts().windows }).toEqual({ exitStatus: 1, windows: 0 })
    expect(jsonIn(dataFolder, 'errors.json').entries).toMatchObject([
      { what: 'brand-unreadable', message: expect.stringContaining('is missing name, feed') },
    ])
  })

  test('an address without an origin is named', async () => {
    // Addresses are parsed before the lock is taken and the records are opened, so the echoed line
    // is the one place where this failure can be told.
    const { fake, lines } = await tryStart({ env: { COMPANY_APP_CHAT: 'chat' } })
    expect({ exitStatus: fake.exitStatus, lines }).toEqual({
      exitStatus: 1,
      lines: ['company-app: COMPANY_APP_CHAT is not an absolute web address'],
    })
  })

  test('a data folder that cannot be written is named in a dialog', async () => {
    // `/dev/null` is a device and no folder, so nothing can be made beneath it, not even by root.
    // The system error carries a `code`, which makes `tellWhyNot` name the folder instead of
    // saying that another copy doesn't answer.
    const folder = '/dev/null/data'
    const { application, fake } = await tryStart({
      env: { COMPANY_APP_USER_DATA: folder },
      // Has to be in place beforehand: the start waits for the answer to this dialog before it
      // exits.
      prepare: (fake) => Object.assign(fake, { onDialog: () => 'OK' }),
    })
    expect([application, fake.exitStatus]).toEqual([null, 1])
    expect(fake.dialogs).toMatchObject([{ message: 'My Orvek can’t start', detail: expect.stringContaining(folder) }])
  })

  test.each([
    ['Download', 1],
    ['Quit', 0],
  ])('an AppImage without a sandbox only offers the download: %s', async (button, opened) => {
    const { fake } = await tryStart({
      env: { APPIMAGE: '/opt/my-orvek' },
      machine: { canMakeUserNamespace: () => null },
      prepare: (fake) => Object.assign(fake, { onDialog: () => button }),
    })
    // Both rows expect the same: the switch is added before the dialog comes up, and `giveUp`
    // follows whichever button is pressed.
    expect({ exitStatus: fake.exitStatus, noSandbox: fake.switches.has('no-sandbox') }).toEqual({
      exitStatus: 1,
      noSandbox: true,
    })
    expect(fake.dialogs).toMatchObject([{ type: 'error', message: 'My Orvek can’t run here' }])
    // The row's number cuts the expected list: 1 keeps the download address, 0 leaves an empty
    // array, so Quit must open no page.
    expect(fake.opened).toEqual(
      [`${platform().settings.web}/desktop/download?product=company-app&os=linux`].slice(0, opened),
    )
  })

  test('a second copy sends its link to the first and quits', async () => {
    const first = await withAda([])
    const second = await tryStart({ home: first.around.home, args: [appLink('order-desk')] })
    // Status 0 tells this ending from those above: a copy that hands its link over calls
    // `app.quit()`, not `app.exit(1)`.
    expect({ application: second.application, exitStatus: second.fake.exitStatus }).toEqual({
      application: null,
      exitStatus: 0,
    })
    // The second start can be over before the first copy has opened the window, hence the polling.
    await expect.poll(() => first.titles()).toEqual(['My Orvek', 'Order Desk'])
  })

  test('a second copy that is started while the first one quits opens its link itself', async () => {
    const first = await withAda([])
    first.fake.layer.app.quit()
    // Proves that the first copy is still on its way out when the second one starts; with a status
    // already set, the test would show nothing about the overlap.
    expect(first.fake.exitStatus).toBeNull()
    const second = await start({ home: first.around.home, args: [appLink('order-desk')] })
    expect({ first: first.fake.exitStatus, second: second.titles() }).toEqual({ first: 0, second: ['Order Desk'] })
  })
})

describe('what a start opens', () => {
  test('sign in, two apps, a switch in the strip, quit: the last app comes back behind the first screen', async () => {
    const copy = await withAda(['order-desk', 'field-notes'])
    await copy.askStrip('field-notes', 'strip:choose', 'app-handbook')
    await copy.close(copy.window('order-desk'))
    await copy.focus('handbook')
    const again = await restart(copy)
    expect(copy.fake.exitStatus).toBe(0)
    // Without a link the start shows the first screen and then opens `installed.last()` behind it,
    // so a single app returns although several were added.
    expect(again.titles()).toEqual(['My Orvek', 'Handbook'])
    expect(again.shows('handbook')).toBe(`handbook as ${ada.email}`)
    expect(again.homeWindow.isFocused()).toBe(true)
    expect([...copy.recorded(), ...again.recorded()]).toEqual([])
  })

  test('links of the command line open first, then those that came before the shell was ready', async () => {
    const copy = await start({
      args: ['--flag', appLink('northwind-home')],
      // This link comes too early for the opener and waits in `pendingLinks`. `readySequence` gets
      // the command line first and the queue after it, which gives the order expected below.
      prepare: (fake) => void fake.openLink(appLink('harbor-portal')),
    })
    expect(copy.titles()).toEqual(['Northwind Home', 'Harbor Portal'])
    // The queue's listener is gone by now; this link reaches the one that `readySequence`
    // attached.
    await copy.fake.openLink(appLink('northwind-team'))
    await expect.poll(() => copy.titles()).toContain('Northwind Team')
  })

  test('the clipboard counts on the very first start only', async () => {
    const prepare = (fake: object) => Object.assign(fake, { clipboard: appLink('northwind-home') })
    expect((await start({ prepare })).titles()).toEqual(['Northwind Home'])
    const first = await start({ prepare, env: { COMPANY_APP_CLIPBOARD: '' } })
    expect(first.titles()).toEqual(['My Orvek'])
    // `firstStart` saved an apps file during the first run. The restart finds it, so `firstStart`
    // answers false and the copied link is not looked at.
    expect((await restart(first, { prepare })).titles()).toEqual(['My Orvek'])
  })

  test('the first window comes although the program that something was copied in has frozen', async () => {
    // Moves the clock 2000 ms, past the 1000 ms that `greet` allows, and returns a promise that
    // stays pending. The clock has to move from inside the read, because the test itself is still
    // waiting for `start`. The timeout then counts as an empty clipboard.
    function neverAnswers({ clock }: FakeLayer): Promise<string> {
      void clock.advance(2000)
      return new Promise(() => {})
    }
    const prepare = (fake: FakeLayer) => Object.assign(fake.layer.clipboard, { readText: () => neverAnswers(fake) })
    expect((await start({ prepare })).titles()).toEqual(['My Orvek'])
  })

  test.each([
    [undefined, 'vivazevora', 'My Orvek'],
    [{ ...ORDER_DESK_BRAND, app: 'northwind-home' }, ORDER_DESK_BRAND.scheme, 'Northwind Home'],
  ])('a start by a sign-in return link still shows a window', async (brand, scheme, title) => {
    // A sign-in link does not count as an app link for `openLinks`, so the sequence goes on to
    // `greet` or the last app. If it counted, the start would end with no window at all.
    const copy = await start({ brand, args: [`${scheme}://signed-in?code=abcdefgh12`] })
    expect({ titles: copy.titles(), recorded: copy.recorded() }).toEqual({
      titles: [title],
      recorded: ['sign-in-code-unasked'],
    })
  })

  test('a sign-in code that reaches a running copy opens nothing beside it; with no link the last app shows', async () => {
    const copy = await withAda(['order-desk'])
    await copy.close(copy.window('order-desk'))
    // The app link beside the code is left unopened as well: Field Notes must not appear below.
    await copy.fake.secondStart(['vivazevora://signed-in?code=abcdefgh12', appLink('field-notes')])
    // The next check expects that nothing has changed, which would pass at once if polled. Waiting
    // until the copy has settled gives a wrongly opened window time to show up.
    await copy.settled()
    expect(copy.titles()).toEqual(['My Orvek'])
    await copy.arrive('--nothing')
    expect(copy.titles()).toEqual(['My Orvek', 'Order Desk'])
  })

  test('damaged files and an unreadable account are recorded, and the start goes on', async () => {
    const copy = await start({
      files: { 'apps.json': '{', 'errors.json': '[' },
      env: { COMPANY_APP_FORCE_ERROR: 'on purpose' },
      prepare: (fake) => {
        // Makes reading the signed-in person fail. `settleAccount` runs inside `recording`, so the
        // failure ends up as `person-not-read` and the start continues.
        fake.onCookies = () => {
          throw new Error('the jar is locked')
        }
      },
    })
    expect(copy.titles()).toEqual(['My Orvek'])
    // The order follows the start: both damaged files are met while the records are opened, the
    // forced error is recorded right after, and the account is read once the shell is ready.
    expect(copy.recorded()).toEqual([
      'error-ledger-unreadable',
      'installed-apps-unreadable',
      'forced',
      'person-not-read',
    ])
  })

  test('only a packaged copy registers its link scheme', async () => {
    expect((await start()).fake.linkSchemes).toEqual([])
    expect((await start({ packaged: true })).fake.linkSchemes).toEqual(['vivazevora'])
  })
})

describe('the last window', () => {
  test('the last app leads to the first screen, and closing that quits', async () => {
    // A start by link returns before the first screen is shown, so closing this app's window
    // leaves none open.
    const copy = await start({ args: [appLink('northwind-home')] })
    await copy.close(copy.window('northwind-home'))
    expect({ titles: copy.titles(), exitStatus: copy.fake.exitStatus }).toEqual({
      titles: ['My Orvek'],
      exitStatus: null,
    })
    await copy.close(copy.homeWindow)
    expect(copy.fake.exitStatus).toBe(0)
  })

  test('whoever closes it while a file is being saved, and would rather have that, has the first screen again', async () => {
    const copy = await start()
    // Refuses the quit that closing the last window sets off. The copy would otherwise run on
    // without a window.
    copy.fake.onQuit = () => false
    await copy.close(copy.homeWindow)
    expect({ titles: copy.titles(), exitStatus: copy.fake.exitStatus }).toEqual({
      titles: ['My Orvek'],
      exitStatus: null,
    })
  })

  test('on macOS the application runs on, and the Dock brings the first screen back', async () => {
    const copy = await start({ system: 'darwin' })
    await copy.close(copy.homeWindow)
    expect({ titles: copy.titles(), exitStatus: copy.fake.exitStatus }).toEqual({ titles: [], exitStatus: null })
    await copy.fake.pressDock()
    expect(copy.titles()).toEqual(['My Orvek'])
  })

  test('a stamped build has Add App and no strip, outlives closing that for its app, and quits with the app', async () => {
    const copy = await start({ brand: { ...ORDER_DESK_BRAND, app: 'northwind-home' } })
    // One view that begins at y = 0 fills the window from its top edge, which leaves no place for
    // a strip above it.
    expect(
      copy
        .window('northwind-home')
        .views()
        .map((view) => view.bounds().y),
    ).toEqual([0])
    await copy.remove('northwind-home')
    await copy.askHome('first-screen:home')
    expect({ titles: copy.titles(), home: await copy.home() }).toMatchObject({
      titles: ['Add App'],
      home: { mode: 'add', canSignIn: false },
    })
    await copy.open('harbor-portal')
    // Asked for another app, the stamped build ends up with its own app's window alone. Add App
    // has closed by then, and the null status shows that this did not count as closing the last
    // window.
    expect({ titles: copy.titles(), exitStatus: copy.fake.exitStatus }).toEqual({
      titles: ['Northwind Home'],
      exitStatus: null,
    })
    await copy.close(copy.window('northwind-home'))
    expect(copy.fake.exitStatus).toBe(0)
  })
})

test('the quit writes out every profile, the account’s too, and keeps the mark of the windows still open', async () => {
  const copy = await withAda(['order-desk', 'field-notes'])
  await copy.close(copy.window('field-notes'))
  const flushed: string[] = []
  copy.fake.onCookies = (use, profile) => {
    if (use !== 'flush') return
    // Noted before the throw, so that the profile that fails is in the list too.
    flushed.push(profile)
    if (profile === 'persist:app-order-desk') throw new Error('the disk is full')
  }
  copy.fake.layer.app.quit()
  expect(copy.fake.exitStatus).toBeNull()
  // Asks for an app while the quit is under way. It must leave no trace: the apps file checked at
  // the end has exactly two entries.
  await copy.open('handbook')
  expect({ exitStatus: copy.fake.exitStatus, recorded: copy.recorded() }).toEqual({
    exitStatus: 0,
    recorded: ['cookies-not-written'],
  })
  // The failure of the first profile does not keep the others from being written, and Field Notes
  // is included although its window was closed before.
  expect(flushed).toEqual(['persist:app-order-desk', 'persist:app-field-notes', 'persist:account'])
  // Order Desk was open when the quit began and keeps its mark, whereas Field Notes was closed by
  // hand and has lost it.
  expect(jsonIn(copy.around.dataFolder, 'apps.json').apps).toMatchObject([{ open: true }, { open: false }])
})

test('a quit waits three seconds for a process of the engine that has frozen, and no longer', async () => {
  const { fake } = await withAda(['order-desk'])
  fake.onCookies = (use, profile) =>
    use === 'flush' && profile === 'persist:app-order-desk' ? new Promise(() => {}) : undefined
  fake.layer.app.quit()
  // Stops one millisecond short of the limit, so 2999 + 1 pins it to exactly 3000 ms.
  await fake.clock.advance(2999)
  expect(fake.exitStatus).toBeNull()
  await fake.clock.advance(1)
  expect(fake.exitStatus).toBe(0)
})

test('pages that answer late leave a quit less time for all else', async () => {
  const { fake } = await withAda(['order-desk'])
  // Every flush hangs, so the quit can end by its time limit alone.
  fake.onCookies = (use) => (use === 'flush' ? new Promise(() => {}) : undefined)
  const asked = Promise.withResolvers<void>()
  fake.onLeave = () => {
    asked.resolve()
    return new Promise((mayLeave) => void fake.clock.after(3000, () => mayLeave(true)))
  }
  void fake.pressMenu('quit')
  // The page's three seconds begin when it is asked. Moving the clock before that would start them
  // late and shift the sums below.
  await asked.promise
  // The pages take 3000 ms and the quit ends at 4499 + 1 = 4500, so the hanging flush gets 1500 ms
  // here, against the 3000 ms of the test before.
  await fake.clock.advance(4499)
  expect(fake.exitStatus).toBeNull()
  await fake.clock.advance(1)
  expect(fake.exitStatus).toBe(0)
})

test('a second start without a link brings the app in front forward, also a minimised one', async () => {
  const copy = await withAda(['order-desk', 'field-notes'])
  const inFront = () => ['order-desk', 'field-notes'].filter((id) => copy.window(id).isFocused())
  await copy.focus('order-desk')
  await copy.fake.switchAway()
  await copy.arrive('--nothing')
  // Listing both apps that have focus also catches a start that brings forward Field Notes, or the
  // two together.
  expect(inFront()).toEqual(['order-desk'])

  await copy.close(copy.window('field-notes'))
  await copy.close(copy.homeWindow)
  const window = copy.window('order-desk')
  await copy.fake.window(window).minimize()
  await copy.arrive('--nothing')
  expect({ focused: window.isFocused(), minimized: window.isMinimized() }).toEqual({ focused: true, minimized: false })
})

test('when the window process dies, the open apps come back and one record says why', async () => {
  const copy = await withAda(['order-desk', 'field-notes'])
  await copy.open('handbook', 'built')
  await copy.focus('order-desk')
  // The home is the last to be ready.
  const homeLoad = Promise.withResolvers<undefined>()
  // Holds back the home's page while the others load. It is released after the apps have settled,
  // to show that a late home does not take the focus from Order Desk.
  copy.fake.onLoad = (address) => (address.endsWith('/renderer/index.html') ? homeLoad.promise : undefined)
  await copy.fake.killHost()
  await copy.settled()
  homeLoad.resolve(undefined)
  await copy.settled()
  // Sorted, because the order in which the windows return is not what is tested.
  expect(copy.titles().sort()).toEqual(['Field Notes', 'Handbook', 'My Orvek', 'Order Desk'])
  expect({ shows: copy.shows('order-desk'), form: copy.appWindow('handbook').form }).toEqual({
    shows: `order-desk as ${ada.email}`,
    form: 'built',
  })
  expect(copy.window('order-desk').isFocused()).toBe(true)
  expect({ recorded: copy.recorded(), exitStatus: copy.fake.exitStatus }).toEqual({
    recorded: ['process-gone'],
    exitStatus: null,
  })
})

test('the process’s own errors are recorded', async () => {
  const { around } = await start()
  around.process.emit('uncaughtException', new RangeError('too far'))
  around.process.emit('unhandledRejection', 'no reason')
  // A `RangeError` has no `code` of its own, so its name stands there. A rejection with a bare
  // string has no stack, which is recorded as null.
  expect(jsonIn(around.dataFolder, 'errors.json').entries).toMatchObject([
    { what: 'uncaught', message: 'too far', code: 'RangeError', stack: expect.stringContaining('too far') },
    { what: 'unhandled-rejection', message: 'no reason', stack: null },
  ])
})
