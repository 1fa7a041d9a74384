/*
 * Checks pages that the application serves from its own folders. A folder has to be allowed first,
 * then its files can be loaded and fetched until the permission is withdrawn. The tests try the
 * ways out of that folder and the ways in from the web, and let an interceptor answer in place of
 * the disk. Outside, such a page has a `file:` address; `toEngineAddress` gives the form that the
 * engine uses.
 */
import { symlinkSync } from 'node:fs'
import { basename, join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, test } from 'vitest'
import type { PageEvents } from '../../port'
import { toEngineAddress } from '../../wire'
import { folderWith, noteEvents, openWindow, type Side } from '../stage'

export function ownPages({ start, site }: Side): void {
  async function ownPage() {
    const run = await start()
    // The second folder's name begins with the first one's, so comparing paths as plain text
    // without a closing separator would let "my pages-not" pass as part of "my pages".
    const root = folderWith({
      'my pages/index.html': '<!doctype html><title>Own</title>',
      'my pages/part.txt': 'a part',
      'my pages-not/secret.txt': 'secret',
    })
    const folder = join(root, 'my pages')
    // What `allow` returns takes the permission back.
    const forbid = run.layer.ownFiles.allow(folder)
    const { page } = openWindow(run.layer)
    await page.loadFile(join(folder, 'index.html'), { detail: 'a & b' })
    return { ...run, root, folder, forbid, page, actor: run.page(page) }
  }

  test('they are known by file addresses, and an absolute link leads outside their folder', async () => {
    const { page, folder, actor } = await ownPage()
    // The query is encoded as in a form: "a & b" becomes "a+%26+b".
    expect(page.address()).toBe(`${pathToFileURL(folder)}/index.html?detail=a+%26+b`)
    const asked: string[] = []
    page.on('will-navigate', ({ address, cancel }) => {
      asked.push(address)
      cancel()
    })
    // A leading slash starts at the root of the file system, not at the page's folder, and the
    // listener sees just that.
    await actor.navigate('/portal/x?y=1#z')
    await expect.poll(() => asked).toEqual(['file:///portal/x?y=1#z'])
  })

  test('only what lies in an allowed folder can be read', async () => {
    const { page, root, folder, forbid, actor } = await ownPage()
    // The link lies in the allowed folder and its target does not, so the target has to decide.
    symlinkSync(join(root, 'my pages-not/secret.txt'), join(folder, 'link.txt'))
    // The query plays no part in finding the file.
    expect(await actor.fetchOwn('part.txt?retry=1')).toEqual([200, 'a part'])
    const others = [
      '../my pages-not/secret.txt',
      '..%2Fmy pages-not%2Fsecret.txt',
      'link.txt',
      '/etc/passwd',
      'a%00',
      '.',
    ]
    for (const address of others) expect(await actor.fetchOwn(address), address).toBe('failed')
    // A missing file in an allowed folder fails with -6. Once the folder is forbidden, a file that
    // does exist fails with -10.
    await expect(page.loadFile(join(folder, 'missing.html'))).rejects.toMatchObject({ code: -6 })
    forbid()
    await expect(page.loadFile(join(folder, 'index.html'))).rejects.toMatchObject({ code: -10 })
  })

  test('a request can be answered late, from another folder, or with a status and a text', async () => {
    const { layer, page, root, actor } = await ownPage()
    const arrived = Promise.withResolvers<void>()
    const askers = new Set<number | undefined>()
    layer.ownFiles.intercept(async (request) => {
      askers.add(request.page?.id)
      if (basename(request.file) === 'later.txt') return { status: 503, text: 'Not yet.' }
      // `undefined` leaves the request to the usual reading from disk, as "part.txt" shows.
      if (basename(request.file) !== 'late.txt') return undefined
      await arrived.promise
      return { file: join(root, 'my pages-not/secret.txt') }
    })
    // Left open on purpose: the two requests below must be answered while this one waits.
    const late = actor.fetchOwn('late.txt')
    expect({ laterTxt: await actor.fetchOwn('later.txt'), partTxt: await actor.fetchOwn('part.txt') }).toEqual({
      laterTxt: [503, 'Not yet.'],
      partTxt: [200, 'a part'],
    })
    arrived.resolve()
    // The interceptor may name a file outside the allowed folders, which a page could not fetch by
    // itself.
    expect({ late: await late, askers }).toEqual({ late: [200, 'secret'], askers: new Set([page.id]) })
  })

  test('no web page and no redirect leads to them', async () => {
    const { page, actor } = await ownPage()
    const own = toEngineAddress(page.address())
    await page.load(site().address('/'))
    const notes = noteEvents<PageEvents>(page, ['navigated'])
    await actor.navigate(own)
    await expect(page.load(site().address('/', { to: own }))).rejects.toThrow()
    await page.load(site().address('/end'))
    // Neither the script's navigation nor the redirect left a note, and the page could still load
    // afterwards.
    expect(notes).toEqual([`navigated ${site().address('/end')}`])
  })
}
