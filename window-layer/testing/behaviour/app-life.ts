/*
 * Starts whole copies of the application and follows them through quitting, sharing a data folder
 * and losing the host process. Each test calls `start` for its own processes and notes events in
 * one list, so that the order across application, window and page can be compared. A new start
 * over the same data folder shows what outlives a copy: its lock does not, the cookies of a
 * persistent profile do.
 */
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, test } from 'vitest'
import type { AppEvents, WindowEvents } from '../../port'
import { noteEvents, openWindow, type Side } from '../stage'

export function appLife({ start, site }: Side): void {
  test('a quit can be held; the next one closes every window and ends the process', async () => {
    const { layer, exitStatus } = await start()
    const { window } = openWindow(layer)
    const notes = noteEvents<AppEvents>(layer.app, ['before-quit', 'will-quit', 'all-windows-closed'])
    noteEvents<WindowEvents>(window, ['closing', 'closed'], notes)
    // Heard once only, so the first quit is held and the second goes through.
    layer.app.once('before-quit', (quit) => quit.cancel())

    layer.app.quit()
    expect({ exitStatus: exitStatus(), destroyed: window.isDestroyed() }).toEqual({
      exitStatus: null,
      destroyed: false,
    })
    layer.app.quit()
    // Both quits ask, but only the second closes anything. "all-windows-closed" is listened for
    // too and must stay out when a quit closes the windows.
    expect(notes).toEqual(['before-quit', 'before-quit', 'closing', 'closed', 'will-quit'])
    expect(exitStatus()).toBe(0)
  })

  test('one copy holds a data folder, however deep, and gets the arguments of the next', async () => {
    // The last folder name alone has 160 characters, more than a Unix socket's path can hold.
    const dataFolder = join(temporaryFolder(), 'deep'.repeat(40))
    const [first, second, elsewhere] = await Promise.all([
      start({ dataFolder }),
      start({ dataFolder, args: ['--flag', 'orvek://app/ü'] }),
      start(),
    ])
    const handed: (readonly string[])[] = []
    first.layer.app.on('second-start', (args) => handed.push(args))
    const taken = []
    // Taken one after the other, since the order decides the result: the first gets the folder,
    // the second finds it held, and the third has a folder of its own.
    for (const { layer } of [first, second, elsewhere]) taken.push(await layer.app.takeSingleInstanceLock())
    expect(taken).toEqual([true, false, true])
    expect(handed).toEqual([['--flag', 'orvek://app/ü']])
    expect(() => first.layer.app.setDataFolder(temporaryFolder())).toThrow('in use')

    first.layer.app.exit(0)
    expect(await (await start({ dataFolder })).layer.app.takeSingleInstanceLock()).toBe(true)
  })

  test('a copy that is started while another one quits waits for its end, and takes its place', async () => {
    const dataFolder = temporaryFolder()
    const [first, second] = await Promise.all([start({ dataFolder }), start({ dataFolder })])
    await first.layer.app.takeSingleInstanceLock()
    const asked = Promise.withResolvers<void>()
    first.layer.app.on('second-start', (_args, handOver) => {
      // Cancelling leaves the second copy's request open: `taken` settles only when this copy has
      // ended.
      handOver.cancel()
      asked.resolve()
    })
    const taken = second.layer.app.takeSingleInstanceLock()
    // Without this wait the first copy could exit before the second has asked, and the lock would
    // simply be free.
    await asked.promise
    first.layer.app.exit(0)
    expect(await taken).toBe(true)
  })

  test('when the host dies its windows are lost, and can be opened again over the kept profiles', async () => {
    const { layer, killHost } = await start()
    const address = site().address('/')
    // The expiry is in seconds, one hour ahead. A cookie without one would end with the session
    // and could not show that the profile was kept.
    const cookie = { address, name: 'a', value: '1', expires: Date.now() / 1000 + 3600 }
    for (const name of ['persist:kept', 'memory']) await layer.profile(name).cookies.set(cookie)
    const { window, page } = openWindow(layer)
    // The rejection is caught here already, since it comes while `killHost` is still awaited and
    // would otherwise count as unhandled.
    const hanging = page.load(site().address('/', { fault: 'hang' })).catch(({ code }) => code)
    const notes = noteEvents<AppEvents>(layer.app, ['child-process-ended', 'windows-possible', 'all-windows-closed'])
    layer.app.on('windows-lost', () => notes.push(`lost ${layer.windows.all().length}`))
    page.on('destroyed', () => notes.push('destroyed'))
    noteEvents<WindowEvents>(window, ['closing', 'closed'], notes)

    await killHost()
    // "lost 1" means that the window is still listed when the loss is told. A lost window is
    // "closed" without "closing", as there is nothing left to hold.
    await expect.poll(() => notes).toEqual(['child-process-ended', 'lost 1', 'destroyed', 'closed', 'windows-possible'])
    expect(await hanging).toBe(-3)
    await openWindow(layer).page.load(address)
    expect(await layer.profile('persist:kept').cookies.get(address)).toHaveLength(1)
    expect(await layer.profile('memory').cookies.get(address)).toEqual([])
  })

  test('at the third death within a minute it says so and ends', async () => {
    const { layer, killHost, answerDialog, exitStatus } = await start()
    const notes = noteEvents<AppEvents>(layer.app, ['windows-possible'])
    for (const restarts of [1, 2]) {
      await killHost()
      // Each restart must be complete before the next kill, or two deaths could fall on one host.
      await expect.poll(() => notes).toHaveLength(restarts)
    }
    await killHost()
    await answerDialog('default')
    await expect.poll(exitStatus).toBe(1)
    // The third death brings no further "windows-possible": the process ends with status 1 once
    // the dialog is answered.
    expect(notes).toHaveLength(2)
  })
}
