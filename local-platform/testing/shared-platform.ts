import { rm } from 'node:fs/promises'
import { afterAll, afterEach } from 'vitest'
import { type PlatformProcess, startProcess } from '../process/parent'
import { type Platform, startPlatformIn } from '../start'

// On Node's own object, since each test file loads this module anew.
const KEPT = Symbol.for('local-platform.process-for-tests')
const keeper = process as { [KEPT]?: PlatformProcess }

/**
 * One platform for a test file: `const platform = await sharedPlatform()`. Each test begins without faults, and the file
 * with the demo data as they were made. Only the process is kept for the files after it: to start one takes ten times as
 * long as to open a fresh platform in it.
 */
export async function sharedPlatform(): Promise<Platform> {
  if (!keeper[KEPT] || keeper[KEPT].hasEnded()) keeper[KEPT] = startProcess()
  const starting = startPlatformIn(keeper[KEPT])
  afterEach(async () => (await starting).control.reset())
  afterAll(async () => rm((await starting).releasesFolder, { recursive: true, force: true }))
  return starting
}
