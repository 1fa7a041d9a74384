/*
 * Starts the agent listener on a real local port and checks, over HTTP alone, that faults ordered
 * through `/control` reach the answers under `/ai`. The steps share one server and its recorded
 * traffic, so their order counts: the list of requests near the end covers the four asks before
 * it.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { posting, told } from '../testing/clients'
import { agentListener } from './listener'

test('a tool serves agents for its page, which spoils their answers as it likes', async () => {
  // The server's adapter logs every connection that is cut.
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())
  const server = createServer(agentListener())
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void server.close())
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  const control = (name: string, ...parameters: unknown[]) =>
    told(fetch(`${address}/control`, posting({ name, parameters })))
  const ask = (user_input = 'One two') =>
    fetch(`${address}/ai/agents/demo`, posting({ user_input }, { authorization: 'Bearer ada' }))

  await control('setLives', { answerLine: 0 })
  expect(await (await ask()).text()).toContain('"t":"two"')
  await control('addFault', { path: '/ai', answer: { kind: 'stream', fault: 'cut', after: 6 } })
  await expect(ask().then((response) => response.text())).rejects.toThrow()
  // At 0.05 a line is due every 50 ms.
  await control('setLives', { answerLine: 0.05 })
  // It lasts long enough for the order to arrive.
  const reading = (await ask('One two '.repeat(200))).text()
  await control('spoilStreams', 'cut')
  await expect(reading).rejects.toThrow()
  await control('addFault', { path: '/ai', answer: { kind: 'cut', when: 'after' } })
  await expect(ask()).rejects.toThrow()
  // An empty object matches any entry, so the first three are merely counted, while the fourth
  // must have null as its status.
  expect(await control('requests', { path: '/ai' })).toMatchObject({ body: { value: [{}, {}, {}, { status: null }] } })
  expect(await control('sql', 'select 1')).toMatchObject({ body: { error: 'There is no such control.' } })
})
