// `npm run platform [-- --port 22443 --data <folder> --releases <folder>]`
import { join, resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { LOCAL_PLATFORM_PORT } from '@quendal/settings'
import { LOCAL_FOLDER } from '../tools/project'
import { openPlatform, type PlatformOptions } from './platform'
import { endWithParent } from './process/ending'
import { welcome } from './welcome'

function optionsGiven(): PlatformOptions {
  const { port, data, releases } = parseArgs({
    options: {
      port: { type: 'string', default: String(LOCAL_PLATFORM_PORT) },
      data: { type: 'string' },
      releases: { type: 'string', default: join(LOCAL_FOLDER, 'releases') },
    },
  }).values
  // The option arrives as text. `-1` and `80a` fail the pattern and 70000 the range, while 0
  // passes and lets the system pick a free port.
  if (!/^\d+$/.test(port) || Number(port) > 65_535) throw new Error(`"${port}" is not a port.`)
  return { port: Number(port), dataFolder: data && resolve(data), releasesFolder: resolve(releases) }
}

try {
  const options = optionsGiven()
  const opening = openPlatform(options)
  // Handed over before the opening is awaited. The callback waits for the same promise, so an
  // ending that comes during the start still closes the platform once it is open.
  endWithParent(async () => (await opening).close())
  // The port comes from the opened platform, because with 0 it differs from the option.
  console.log(welcome({ ...options, port: (await opening).port }))
} catch (error) {
  console.error(`The local platform did not start: ${error instanceof Error ? error.message : error}`)
  process.exit(1)
}
