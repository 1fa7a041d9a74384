import { cpSync, globSync, mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { Platform } from '@quendal/local-platform/start'
import { LOCAL_FOLDER } from '../../tools/project'
import type { Computer } from './computer'

/** Leaves a picture of the screen and the logs of a journey that failed, and says where. */
export async function keepEvidence(journey: string, computer: Computer, platform: Platform): Promise<void> {
  const folder = join(LOCAL_FOLDER, 'failed-journeys', journey.replace(/\W+/g, '-').slice(0, 60))
  rmSync(folder, { recursive: true, force: true })
  mkdirSync(folder, { recursive: true })
  console.error(`A picture and the logs are in ${folder}`)

  writeFileSync(join(folder, 'console.log'), computer.output)
  for (const file of globSync(join(computer.dataFolder, '*.json'))) cpSync(file, join(folder, basename(file)))
  writeFileSync(join(folder, 'screen.png'), (await computer.desktop.screenshot()).toPng())
  // A platform that the journey has killed remembers nothing.
  const requests = await platform.control.requests().catch(() => [])
  const lines = requests.map(({ status, method, host, path, query }) => `${status} ${method} ${host} ${path}${query}\n`)
  writeFileSync(join(folder, 'requests.log'), lines.join(''))
}
