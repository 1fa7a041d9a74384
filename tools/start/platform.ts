import { join } from 'node:path'
import { startPlatform } from '@quendal/local-platform/start'
import { demoPeople, welcome } from '@quendal/local-platform/welcome'
import { type BuildSettings, LOCAL_PLATFORM_PORT } from '@quendal/settings'
import { createFetch } from '@quendal/window-layer/requests/fetch'
import { LOCAL_RELEASES } from '../build/local-copy'
import { LOCAL_FOLDER } from '../project'

/** Where none runs, the answer comes at once. The build, which keeps this process busy, can delay it by seconds. */
const ANSWER_LIMIT_MS = 30_000

/** Only a platform of this project folder can show the certificate that the settings trust. */
const isRunning = ({ web, localTrust }: BuildSettings) =>
  createFetch(localTrust)(web, { method: 'HEAD', signal: AbortSignal.timeout(ANSWER_LIMIT_MS) }).then(
    () => true,
    () => false,
  )

/** Starts the local platform, or shares the one that runs already. Answers the way to end what it started. */
export async function bringPlatform(settings: BuildSettings): Promise<() => Promise<void>> {
  if (await isRunning(settings)) {
    console.log(`Using the local platform that runs at ${settings.web}\n\n${demoPeople()}\n`)
    return async () => {}
  }
  const options = {
    port: LOCAL_PLATFORM_PORT,
    dataFolder: join(LOCAL_FOLDER, 'platform'),
    releasesFolder: LOCAL_RELEASES,
  }
  const platform = await startPlatform(options)
  console.log(`${welcome(options)}\n`)
  return platform.stop
}
