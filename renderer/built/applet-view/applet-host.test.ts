import type { AppletChannel } from '@quendal/applets/contract'
import { createOrvekTransport } from '@quendal/backend/transport'
import { DEMO_ORGANIZATIONS } from '@quendal/local-platform/demo'
import { expect, test, vi } from 'vitest'
import { scriptedHost, storedApplet } from '../applets/host/testing/scripted-host'
import { createBuiltAppletHost } from './applet-host'

const { northwind, harbor, oldMill } = DEMO_ORGANIZATIONS

test.for<[string, string, (channel: AppletChannel) => Promise<unknown>]>([
  ["a job of a stranger's app", oldMill.id, ({ intelligence }) => intelligence.run({ key: 'orders.note' })],
  ["an action of a stranger's app", oldMill.id, ({ surface }) => surface.runAction('message.send', {}, 'person')],
  ['an action of their own app', northwind.id, ({ surface }) => surface.runAction('message.send', {}, 'person')],
  ['a job of their other organization', harbor.id, ({ intelligence }) => intelligence.run({ key: 'orders.note' })],
])('%s is paid for as agreed, though the person switches the organization meanwhile', async ([, home, act]) => {
  let working: string = northwind.id
  const fetchImpl = vi.fn<typeof fetch>(async () => Response.json({ status: 'done' }))
  const organization = { settled: vi.fn(), current: () => working }
  const { client } = scriptedHost({}, ({ path }) => {
    if (path.endsWith('/memberships')) return [northwind, harbor].map(({ id }) => ({ organization_id: id }))
    return path.endsWith('/definition') ? storedApplet('desk', { organization_id: home }) : undefined
  })
  const { appletChannel, close } = createBuiltAppletHost({
    client,
    transport: createOrvekTransport({
      baseUrl: 'https://agents.example',
      organizationId: organization.current,
      fetchImpl,
    }),
    organization,
    mountOptions: {},
    visitAddress: () => 'https://orvek.example/apps/desk',
    host: { nav: { go() {}, current: () => ({ path: [], params: {} }) } },
  })
  const channel = await appletChannel('desk')
  working = harbor.id
  close()
  await act(channel)
  const paying = fetchImpl.mock.calls.flatMap(([, request]) =>
    request?.method === 'POST' ? new Headers(request.headers).get('X-Organization-Id') : [],
  )
  expect(paying).toEqual([home === harbor.id ? harbor.id : northwind.id])
})
