/*
 * Checks which navigations the application is asked about before they happen, and what a refusal
 * leaves behind. `guardedPage` installs listeners that note each question and refuse "/refused".
 * The tests then move the page by its own script, by `load`, by `follow` or in a frame. The site's
 * list of requests is the second witness: a refused address must not have been asked for.
 */
import { expect, test } from 'vitest'
import type { PageEvents } from '../../port'
import { noteEvents, openWindow, type Side } from '../stage'

/**
 * Drops host and query, which keeps the notes short: an address on another host is noted by its
 * path alone.
 */
const pathOf = (address: string) => new URL(address).pathname

export function navigation({ start, site }: Side): void {
  /** A loaded page that refuses to go to "/refused", with a note of every question. */
  async function guardedPage() {
    const run = await start()
    const { page } = openWindow(run.layer)
    const questions: string[] = []
    page.on('will-navigate', ({ address, redirect, cancel }) => {
      questions.push(`top ${pathOf(address)}${redirect ? ' redirect' : ''}`)
      // Only the path decides, so "/refused" is refused on each host and at a redirect as well.
      if (pathOf(address) === '/refused') cancel()
    })
    page.on('frame-will-navigate', ({ address, redirect, showing, cancelAndShow }) => {
      questions.push(`frame ${pathOf(address)}${redirect ? ' redirect' : ''}${showing}`)
      if (pathOf(address) === '/refused') cancelAndShow('<p>Not here</p>')
    })
    // The listeners are in place already, yet `questions` stays empty, because a load of our own
    // is not asked about.
    await page.load(site().address('/start'))
    return { page, questions, actor: run.page(page) }
  }

  test("the page's navigations are asked about, and a cancelled one leaves it alone", async () => {
    const { page, questions, actor } = await guardedPage()
    const notes = noteEvents<PageEvents>(page, ['navigated', 'load-failed', 'address-changed'])
    await actor.navigate(site().address('/refused', {}, 'elsewhere'))
    // The refusal must be over before the next navigation starts, or that one could replace it.
    await expect.poll(() => questions).toEqual(['top /refused'])
    await actor.navigate(site().address('/next'))
    // Had the cancelled navigation counted as a failure, "load-failed" would stand before this
    // entry.
    await expect.poll(() => notes).toEqual([`navigated ${site().address('/next')}`])
    expect({ questions, requests: site().requestsFor('/refused') }).toEqual({
      questions: ['top /refused', 'top /next'],
      requests: [],
    })
  })

  test('of our own loads only the redirects are asked about, hop by hop', async () => {
    const { page, questions } = await guardedPage()
    // "/one" redirects to "/two" on another host, and that to "/three", which is relative and so
    // stays on the other host. The first address is our own and raises no question, the two hops
    // raise one each.
    await page.load(site().address('/one', { to: site().address('/two', { to: '/three' }, 'elsewhere') }))
    const arrived = site().address('/three', {}, 'elsewhere')
    expect(page.address()).toBe(arrived)
    // A redirect that is refused ends the load with -3, as a stopped one does, and the page stays
    // where it had arrived.
    await expect(page.load(site().address('/one', { to: '/refused' }))).rejects.toMatchObject({ code: -3 })
    expect(questions).toEqual(['top /two redirect', 'top /three redirect', 'top /refused redirect'])
    expect({ address: page.address(), requests: site().requestsFor('/refused') }).toEqual({
      address: arrived,
      requests: [],
    })
  })

  test('frames and their redirects are asked about as frames, and a refused one shows the notice', async () => {
    const { page, questions, actor } = await guardedPage()
    await actor.navigateFrame(site().address('/refused', {}, 'widgets'))
    await expect.poll(actor.frameNotices).toEqual(['<p>Not here</p>'])
    // "/framed" itself is allowed and only its redirect is refused, so this navigation adds two
    // questions and one more notice.
    await actor.navigateFrame(site().address('/framed', { to: '/refused' }, 'widgets'))
    await expect.poll(actor.frameNotices).toEqual(['<p>Not here</p>', '<p>Not here</p>'])
    expect(questions).toEqual(['frame /refused', 'frame /framed', 'frame /refused redirect'])
    // The page around the frames has kept its address, though both frame navigations were refused.
    expect({ address: page.address(), requests: site().requestsFor('/refused') }).toEqual({
      address: site().address('/start'),
      requests: [],
    })
  })

  test('an address that changes without a load is told, and not asked about', async () => {
    const { page, questions, actor } = await guardedPage()
    const notes = noteEvents<PageEvents>(page, ['address-changed', 'navigated'])
    const pushed = site().address('/pushed', { a: '1' })
    await actor.pushAddress(pushed)
    // The address differs from the pushed one only by its fragment, so the document stays and
    // nothing is loaded.
    await actor.navigate(`${pushed}#part`)
    await expect.poll(() => notes).toEqual([`address-changed ${pushed}`, `address-changed ${pushed}#part`])
    expect({ address: page.address(), questions }).toEqual({ address: `${pushed}#part`, questions: [] })
  })

  test('a page that is sent on goes there as by a link of its own', async () => {
    const { page, questions } = await guardedPage()
    const notes = noteEvents<PageEvents>(page, ['navigated'])
    // Unlike `load`, this raises "will-navigate", so a listener can still refuse it.
    page.follow(site().address('/next'))
    await expect.poll(() => notes).toEqual([`navigated ${site().address('/next')}`])
    expect(questions).toEqual(['top /next'])
  })

  test('a page that asks for a new window is heard, and gets none', async () => {
    const { page, questions, actor } = await guardedPage()
    const notes = noteEvents<PageEvents>(page, ['new-window'])
    await actor.openWindow(site().address('/window'))
    await expect.poll(() => notes).toEqual([`new-window ${site().address('/window')}`])
    // The page is told of by "new-window" alone: no navigation question is raised, and the address
    // is not requested.
    expect({ questions, requests: site().requestsFor('/window') }).toEqual({ questions: [], requests: [] })
  })
}
