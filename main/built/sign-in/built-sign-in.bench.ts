import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { benchmark } from '@quendal/testing/benchmark'
import { vi } from 'vitest'
import { readWholeFile, writeWholeFile } from '../../whole-file'
import { computerOn } from './testing/on-platform'

vi.mock('../../whole-file', { spy: true })

const platform = await sharedPlatform()

benchmark('Sign-in: tokens of a built app', async (row) => {
  const { signedIn, start, cipher, clock } = await computerOn(platform)
  await signedIn()
  const [open, seal] = [vi.spyOn(cipher, 'open'), vi.spyOn(cipher, 'seal')]
  const requests = async () => (await platform.control.requests()).length
  const countAnew = () => {
    vi.clearAllMocks()
    return platform.control.clearRequests()
  }

  await countAnew()
  const signIn = start()
  for (let ask = 0; ask < 500; ask++) if (!(await signIn.accessToken())) throw new Error('the sign-in was not kept')
  row('500 asks after a restart: file reads', vi.mocked(readWholeFile).mock.calls.length, 1)
  row('500 asks after a restart: cipher openings', open.mock.calls.length, 1)
  row('500 asks after a restart: requests', await requests(), 0)

  await clock.advance(3_600_000)
  await countAnew()
  await Promise.all(Array.from({ length: 100 }, () => signIn.accessToken()))
  row('100 asks at once on a due token: requests', await requests(), 1)
  row('100 asks at once on a due token: sealings', seal.mock.calls.length, 1)
  row('100 asks at once on a due token: file writes', vi.mocked(writeWholeFile).mock.calls.length, 1)
})
