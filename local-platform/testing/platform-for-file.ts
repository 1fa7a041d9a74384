import { afterAll, afterEach } from 'vitest'
import { type Platform, startPlatform } from '../start'

/** One platform for all tests of a file, each of which finds it without faults or seen requests. Await it at the top. */
export async function platformForFile(): Promise<Platform> {
  const platform = await startPlatform()
  afterEach(() => platform.control.reset())
  afterAll(() => platform.stop())
  return platform
}
