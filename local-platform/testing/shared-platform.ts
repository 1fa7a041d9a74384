import { afterAll, afterEach } from 'vitest'
import { type Platform, startPlatform } from '../start'

/** One platform for a test file: `const platform = await sharedPlatform()`. Each test begins without faults. */
export async function sharedPlatform(): Promise<Platform> {
  const platform = await startPlatform()
  afterEach(() => platform.control.reset())
  afterAll(() => platform.stop())
  return platform
}
