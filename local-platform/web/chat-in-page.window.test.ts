import { inPage, realSide } from '@quendal/window-layer/testing/real-side'
import { openWindow } from '@quendal/window-layer/testing/stage'
import { expect, test } from 'vitest'
import { DEMO_PEOPLE } from '../demo'
import { sharedPlatform } from '../testing/shared-platform'

const { start, site } = realSide()
const { control, settings } = await sharedPlatform()

test('a page that reads six answers at once can ask about them, and stop one that it reads no more', async () => {
  // The next word of each answer would come in ten minutes.
  await control.setLives({ answerLine: 600 })
  const { access_token: token } = await control.session(DEMO_PEOPLE.ada)
  const { page } = openWindow((await start()).layer)
  await page.load(site().address('/'))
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
      const others = Array.from({ length: 5 }, (_, at) => post('/ai/agents/demo', `answer-${at + 1}`))
      await Promise.all([post('/ai/agents/demo', 'answer-0', reading.signal), ...others])
      const asked = await fetch(`${chat}/runtime/operations/answer-0`, { headers: { authorization } })
      const stopping = post('/ai/cancel/answer-0', 'stop')
      reading.abort()
      return [asked.status, await (await stopping).json()]
    },
    settings.chat,
    `Bearer ${token}`,
  )
  expect(answered).toEqual([200, { request_id: 'answer-0', status: 'cancelled' }])
})
