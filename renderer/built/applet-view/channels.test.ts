import { expect, test, vi } from 'vitest'
import type { AppletHost } from '../applets/host/page-hosts'
import { createAppletChannels } from './channels'

test('each applet has one channel, which is made anew after a failure and ends with the page', async () => {
  const dispose = vi.fn()
  const makeHost = vi.fn(async (appletId: string) => ({ appletId, dispose }) as unknown as AppletHost)
  makeHost.mockRejectedValueOnce(new Error('No network.'))
  const { appletChannel, close } = createAppletChannels(makeHost, {})
  await expect(appletChannel('desk')).rejects.toThrow('No network.')
  const desk = await appletChannel('desk')
  expect(await appletChannel('desk')).toBe(desk)
  const late = appletChannel('notes')
  close()
  await late
  expect(makeHost).toHaveBeenCalledTimes(3)
  await expect.poll(() => dispose.mock.calls.length).toBeGreaterThanOrEqual(2)
})
