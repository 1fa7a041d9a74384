/*
 * Follows page loads from the call to their end, by the returned promise and by the page's events,
 * which have to agree. The cases are success, failure, stopping, replacement, reloading and a
 * crashed page process. The site supplies the faults: "cut" makes a load fail, "hang" keeps it
 * open until something else ends it. Failures are compared by number, because callers decide by
 * it.
 */
import { expect, test } from 'vitest'
import type { LoadFailure, PageEvents } from '../../port'
import { noteEvents, openWindow, type Side } from '../stage'

const STEPS = ['navigated', 'document-ready', 'loaded', 'load-failed', 'address-changed'] as const

export function loads({ start, site }: Side): void {
  test('a load tells its steps in order, and an HTTP error status is no failure', async () => {
    // No window is needed for a load to tell its steps.
    const page = (await start()).layer.windows.createUnseenPage({})
    const notes = noteEvents<PageEvents>(page, STEPS)
    const addresses = [site().address('/', { status: '500' }), 'data:text/html,hello']
    expect(page.address()).toBe('')
    for (const address of addresses) {
      const loaded = page.load(address)
      // Read before anything is awaited: the page counts as loading as soon as `load` returns.
      expect(page.isLoading()).toBe(true)
      await loaded
      expect({ address: page.address(), loading: page.isLoading() }).toEqual({ address, loading: false })
    }
    // Listening for "load-failed" as well makes the list prove that status 500 did not raise it.
    expect(notes).toEqual(addresses.flatMap((address) => [`navigated ${address}`, 'document-ready', 'loaded']))
  })

  test('failures have the numbers that the application counts on', async () => {
    const { page } = openWindow((await start()).layer)
    const failures: LoadFailure[] = []
    page.on('load-failed', (failure) => failures.push(failure))
    // Gives the failure's number, or `undefined` when the load succeeds.
    const codeOf = (address: string) => page.load(address).catch(({ code }) => code)
    const refused = 'https://www.orvek.localhost:2/'

    expect(await codeOf(refused)).toBe(-102)
    expect(failures).toEqual([{ code: -102, description: 'ERR_CONNECTION_REFUSED', address: refused, topFrame: true }])
    // A cut connection can be reported in several ways, so any number from -199 to -100 will do.
    expect(await codeOf(site().address('/', { fault: 'cut' }))).toSatisfy((code) => code <= -100 && code > -200)
    // The engine can drop the connection before it has told what is wrong with the certificate. The application tries again.
    const foreign = site().address('/').replace('www.orvek.localhost', '127.0.0.1')
    await expect.poll(() => codeOf(foreign)).toBe(-207)
    expect({ noAddress: await codeOf('no address'), script: await codeOf('javascript:1') }).toEqual({
      noAddress: -300,
      script: -302,
    })
  })

  test('a failed load leaves a ready error page, which can be reloaded, unless a listener loads something else', async () => {
    const { page } = openWindow((await start()).layer)
    const notes = noteEvents<PageEvents>(page, STEPS)
    const failing = site().address('/', { fault: 'cut' })
    await expect(page.load(failing)).rejects.toThrow()
    // The error page becomes ready but is neither "navigated" nor "loaded", while the address
    // stays the one that failed, which is what lets `reload` try it again.
    await expect.poll(() => notes).toEqual(['load-failed', 'document-ready'])
    expect(page.address()).toBe(failing)

    const screen = site().address('/screen')
    // Heard once, so that a failure of the screen itself could not start it again without end.
    page.once('load-failed', () => void page.load(screen))
    page.reload()
    // The first two notes belong to the earlier failure. No "document-ready" stands between the
    // failure and the screen, so the error page gave way to it.
    await expect.poll(() => notes.slice(2)).toEqual(['load-failed', `navigated ${screen}`, 'document-ready', 'loaded'])
  })

  test('a load that is stopped or replaced ends with -3, and the last one wins', async () => {
    const { page } = openWindow((await start()).layer)
    const asked = noteEvents<PageEvents>(page, ['will-navigate', 'navigated'])
    const codeOf = (path: string, query = {}) => page.load(site().address(path, query)).catch(({ code }) => code)
    const stopped = codeOf('/stopped', { fault: 'hang' })
    // Once the request has arrived the load is truly under way. "/stopped" is stopped in that
    // state, "/never" right after its call.
    await expect.poll(() => site().requestsFor('/stopped')).toHaveLength(1)
    page.stop()
    const stoppedAtOnce = codeOf('/never', { fault: 'hang' })
    page.stop()
    const replaced = codeOf('/replaced', { fault: 'hang' })
    await expect.poll(() => site().requestsFor('/replaced')).toHaveLength(1)
    // The last three start in the same turn and replace one another: "/last" gives way to "/x",
    // and that to the second "/last". An equal address does not join the earlier load, which still
    // ends with -3.
    const ends = await Promise.all([stopped, stoppedAtOnce, replaced, codeOf('/last'), codeOf('/x'), codeOf('/last')])
    expect(ends).toEqual([-3, -3, -3, -3, -3, undefined])
    expect(asked).toEqual([`navigated ${site().address('/last')}`])
  })

  test('reloading asks the server again, and a new fragment does not', async () => {
    const { page } = openWindow((await start()).layer)
    const address = site().address('/again')
    await page.load(address)
    const notes = noteEvents<PageEvents>(page, ['will-navigate', 'loaded', 'address-changed'])
    // A load that only adds a fragment resolves too, but tells "address-changed" instead of
    // "loaded".
    await page.load(`${address}#part`)
    expect(page.address()).toBe(`${address}#part`)
    page.reload({ pastCache: true })
    await expect.poll(() => notes).toEqual([`address-changed ${address}#part`, 'loaded'])
    // One request from the first load and one from the reload, none for the fragment.
    expect(site().requestsFor('/again')).toHaveLength(2)
  })

  test('a page whose process ended says so, and can load again', async () => {
    const run = await start()
    const { page } = openWindow(run.layer)
    await page.load(site().address('/'))
    const reasons: string[] = []
    page.on('process-ended', ({ reason }) => reasons.push(reason))
    await run.page(page).crash()
    await expect.poll(() => reasons).toEqual(['crashed'])
    // The same page object is used again, so the crash ended its process but did not destroy it.
    await page.load(site().address('/after'))
    expect(page.address()).toBe(site().address('/after'))
  })
}
