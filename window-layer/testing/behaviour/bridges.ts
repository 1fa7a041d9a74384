/*
 * Checks the bridge between a page's script and the application: asks go from the page to a
 * handler and return its answer, events go from the application to the page. `bridgedPage` gives
 * each test a fresh run with a loaded page, whose `actor` plays the script's part while `channels`
 * and `page` are the application's side.
 */
import { expect, test } from 'vitest'
import { openWindow, type Side, testBridge } from '../stage'

export function bridges({ start, site }: Side): void {
  async function bridgedPage() {
    const run = await start()
    const { page } = openWindow(run.layer, { bridge: testBridge() })
    await page.load(site().address('/'))
    return { channels: run.layer.channels, page, actor: run.page(page) }
  }

  test('an ask reaches its handler with the asking page, and values cross as they are', async () => {
    const { channels, page, actor } = await bridgedPage()
    const received: unknown[] = []
    channels.handle('ask', async (asker, ...args) => {
      received.push([asker.id, ...args])
      return args[0]
    })
    // Text that breaks when it is pasted into a script or cut into pieces: a quote, line
    // separators, a character of two code units, and 300,000 characters in one string.
    const value = { text: 'ü\n\u2028"😀', list: [1, null, true], long: 'x'.repeat(300_000) }
    expect({ echoed: await actor.ask(value, undefined, null), empty: await actor.ask() }).toEqual({
      echoed: value,
      empty: undefined,
    })
    // Strict equality tells an argument that is `undefined` from one that was not given: the first
    // ask arrives with three arguments, the second with none.
    expect(received).toStrictEqual([[page.id, value, undefined, null], [page.id]])
    expect(() => channels.handle('ask', () => {})).toThrow('already')
  })

  test('a refused ask rejects with the bare message', async () => {
    const { channels, actor } = await bridgedPage()
    await expect(actor.ask()).rejects.toThrow('Nothing answers')
    channels.handle('ask', () => {
      throw new TypeError('This page cannot ask.')
    })
    // Compared as a whole, so a prefix that the transport puts before the handler's message would
    // fail here.
    await expect(actor.ask()).rejects.toMatchObject({ message: 'This page cannot ask.' })
  })

  test('events arrive in order', async () => {
    const { page, actor } = await bridgedPage()
    await actor.heard()
    for (const payload of [{ a: 1 }, 'two', 3]) page.send('event', payload)
    await expect.poll(actor.heard).toEqual([{ a: 1 }, 'two', 3])
  })

  test('an answer whose document has gone reaches nobody', async () => {
    const { channels, page, actor } = await bridgedPage()
    const answers: PromiseWithResolvers<string>[] = []
    // `push` returns the new length, so one less is the place of the promise just added: the first
    // ask waits on `answers[0]`, the second on `answers[1]`.
    channels.handle('ask', () => answers[answers.push(Promise.withResolvers()) - 1]?.promise)
    const heard: unknown[] = []
    const note = (answer: unknown) => heard.push(answer)
    // What waits on a document that goes may be told so, or never be told anything.
    actor.ask().then(note, () => {})
    await expect.poll(() => answers).toHaveLength(1)
    await page.load(site().address('/next', {}, 'elsewhere'))
    const second = actor.ask().then(note)
    await expect.poll(() => answers).toHaveLength(2)
    // The old answer is given first. If it could reach the new document, it would be there before
    // the second one and show up in `heard`.
    answers[0]?.resolve('for the first')
    answers[1]?.resolve('for the second')
    await second
    expect(heard).toEqual(['for the second'])
  })
}
