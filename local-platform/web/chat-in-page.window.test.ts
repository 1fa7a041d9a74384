/*
 * Tries the chat in a real window, with a page's own `fetch` and with keys and clicks sent through
 * the desktop. The first test calls the agents from a page of another site; the other two load the
 * chat itself. State in the page is read through `inPage`, and polled after typing and sending,
 * because input from the desktop arrives in its own time.
 */
import { inPage, realSide } from '@quendal/window-layer/testing/real-side'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { expect, test } from 'vitest'
import { DEMO_PEOPLE } from '../demo'
import { sharedPlatform } from '../testing/shared-platform'

const { start, site, desktop } = realSide()
const { control, settings } = await sharedPlatform()

test('a page that reads six answers at once can ask about them, and stop one that it reads no more', async () => {
  // The next word of each answer would come in ten minutes.
  await control.setLives({ answerLine: 600 })
  const { access_token: token } = await control.session(DEMO_PEOPLE.ada)
  const { page } = openWindow((await start()).layer)
  await page.load(site().address('/'))
  // The function runs inside the page, so the chat's address and the token are handed over as
  // arguments.
  const answered = await inPage(
    page,
    async (chat: string, authorization: string) => {
      const reading = new AbortController()
      const post = (path: string, id: string, signal?: AbortSignal) =>
        fetch(`${chat}${path}`, {
          method: 'POST',
          headers: { authorization, 'content-type': 'application/json', 'x-request-id': id },
          body: JSON.stringify({ user_input: 'Slowly, please' }),
          signal,
        })
      // These are `answer-1` to `answer-5`. Together with `answer-0`, which alone has an abort
      // signal, six answers are open at once.
      const others = Array.from({ length: 5 }, (_, at) => post('/ai/agents/demo', `answer-${at + 1}`))
      await Promise.all([post('/ai/agents/demo', 'answer-0', reading.signal), ...others])
      // Browsers open at most six HTTP/1.1 connections to a host. With six answers unfinished,
      // this request would wait behind them if each held a connection of its own.
      const asked = await fetch(`${chat}/runtime/operations/answer-0`, { headers: { authorization } })
      // The stop is started before the page lets go of the answer and awaited only afterwards, so
      // both happen while the answer is unfinished.
      const stopping = post('/ai/cancel/answer-0', 'stop')
      reading.abort()
      return [asked.status, await (await stopping).json()]
    },
    settings.chat,
    `Bearer ${token}`,
  )
  expect(answered).toEqual([200, { request_id: 'answer-0', status: 'cancelled' }])
})

test('in the chat, Shift+Enter makes a new line, Enter sends, and one can write on after a press on "Send"', async () => {
  const { page } = openWindow((await start()).layer, {}, { title: 'Chat' })
  await page.load(settings.chat)
  const window = await desktop().window('Chat')
  await desktop().activate(window)
  const said = () => inPage(page, () => [...document.querySelectorAll('.said')].map(({ textContent }) => textContent))
  const written = () => inPage(page, () => document.querySelector('textarea')?.value)

  await desktop().type('Two')
  await desktop().press('shift+Return')
  await desktop().type('lines')
  await expect.poll(written).toBe('Two\nlines')
  await desktop().press('Return')
  await expect.poll(said).toEqual(['Two\nlines'])

  // Nothing is clicked first: after Enter the field must be empty and still have the focus.
  await desktop().type('By mouse')
  await expect.poll(written).toBe('By mouse')
  const send = await inPage(page, () => {
    const { x, y } = document.querySelector('button')?.getBoundingClientRect() ?? new DOMRect()
    // The rectangle gives the top left corner; nine pixels further in, the press lands on the
    // button and not on its edge.
    return { x: x + 9, y: y + 9 }
  })
  await desktop().click(window, send)
  await expect.poll(said).toEqual(['Two\nlines', 'By mouse'])
  // The press moved the focus to the button, and the form's submit handler has to bring it back
  // for these keys to arrive.
  await desktop().type('On')
  await expect.poll(written).toBe('On')
})

test('with letters of twice their size, the empty field of the chat shows all that it says', async () => {
  // The engine enlarges whole pages, so the widest chat of 420 pixels has half of them.
  const { page } = openWindow((await start()).layer, {}, { contentSize: { width: 210, height: 400 } })
  await page.load(settings.chat)
  const { needed, given } = await inPage(page, () => {
    const field = document.querySelector('[name=message]') as HTMLInputElement | HTMLTextAreaElement
    const { font, paddingLeft, paddingRight } = getComputedStyle(field)
    // A field does not tell how wide its placeholder is, so the same words are measured in a span
    // of the same font.
    const words = Object.assign(document.createElement('span'), { textContent: field.placeholder })
    // Taken out of the flow, the span is as wide as its text on one line and does not shift the
    // page's grid.
    words.style.cssText = `position: absolute; white-space: nowrap; font: ${font}`
    document.body.append(words)
    // `clientWidth` includes the padding, which the words cannot use, so both sides are taken off.
    return {
      needed: words.getBoundingClientRect().width,
      given: field.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight),
    }
  })
  expect(given).toBeGreaterThanOrEqual(needed)
})
