import { createFakeLayer } from '@quendal/window-layer/fake'
import type { Page } from '@quendal/window-layer/port'
import { expect, onTestFinished, test, vi } from 'vitest'
import { type Handlers, handleAsks, hearTell, sendEvent } from './channels'

async function setUp() {
  const fake = createFakeLayer()
  onTestFinished(() => fake.dispose())
  const strip = fake.layer.windows.createUnseenPage({})
  const other = fake.layer.windows.createUnseenPage({})
  await fake.quiet()
  const choose = vi.fn()
  const nothing = () => {}
  const handlers: Handlers<'strip', string> = {
    'strip:state': async (key) => ({ apps: [], updated: key === 'app-a' }),
    'strip:choose': choose,
    'strip:add': nothing,
    'strip:home': nothing,
    'strip:reload': nothing,
    'strip:open': nothing,
  }
  const senderOf = (page: Page) => (page === strip ? 'app-a' : null)
  return { fake, channels: fake.layer.channels, strip, other, choose, handlers, senderOf }
}

test('only a page that passes the check reaches a handler', async () => {
  const { fake, channels, strip, other, choose, handlers, senderOf } = await setUp()
  handleAsks(channels, { group: 'strip', senderOf }, handlers)
  expect(await fake.page(strip).ask('strip:state')).toEqual({ apps: [], updated: true })
  expect(await fake.page(other).ask('strip:state')).toBeNull()
  await fake.page(other).ask('strip:choose', 'app-evil')
  await fake.page(strip).ask('strip:choose', 'app-b')
  expect(choose.mock.calls).toEqual([['app-a', 'app-b']])
})

test('a refusal can be an answer or a failure', async () => {
  const { fake, channels, other, handlers, senderOf } = await setUp()
  const refuse = (channel: string) => {
    if (channel === 'strip:add') return 'Not allowed here.'
    throw new Error('This page cannot ask.')
  }
  handleAsks(channels, { group: 'strip', senderOf, refuse }, handlers)
  expect(await fake.page(other).ask('strip:add')).toBe('Not allowed here.')
  await expect(fake.page(other).ask('strip:state')).rejects.toThrow(/^This page cannot ask\.$/)
})

test('a tell is heard only from a page that passes the check, and an event carries its payload', async () => {
  const { fake, channels, strip, other, senderOf } = await setUp()
  hearTell(channels, 'shortcut:chat', senderOf, (key) => sendEvent(strip, 'built:navigate', `/${key}`))
  await fake.page(other).tell('shortcut:chat')
  await fake.page(strip).tell('shortcut:chat')
  expect(fake.page(strip).seen.sent).toEqual([{ channel: 'built:navigate', payload: '/app-a' }])
})
