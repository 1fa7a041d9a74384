import { pretendHost } from '@quendal/applets/kit/testing/pretend-host'
import { expect, test } from 'vitest'
import type { AppletHost, AppletHostRoot } from '../host/page-hosts'
import { hostActionPorts } from './host-action-ports'

test.for([
  ['organization-1', 'applet', 1],
  ['harbor', 'applet', 0],
  ['harbor', 'page', 0],
  ['harbor', 'person', 1],
] as const)('in an applet of %s, a job that the %s starts runs %i times', async ([organizationId, by, times]) => {
  const { channel, started } = pretendHost({ record: { organizationId } })
  const host = channel as AppletHost
  const root = { options: {}, hosts: new Map([[host.hostId, host]]) } as unknown as AppletHostRoot
  const { mandates } = hostActionPorts(root, host)
  await mandates?.run({ alias: 'note', variables: {}, by }).catch((refusal) => expect(refusal.code).toBe('manual_only'))
  expect(started).toHaveLength(times)
})
