import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { onTestFinished } from 'vitest'

/** The folder of a disk that really gets full. */
export async function smallDisk(kilobytes: number): Promise<string> {
  const folder = temporaryFolder()
  // Without rights, a disk can be mounted only in a namespace of its own. From here it is reached through the process
  // that lives there.
  const keeper = spawn('unshare', [
    '--user',
    '--map-root-user',
    '--mount',
    'sh',
    '-c',
    `mount -t tmpfs -o size=${kilobytes}k none '${folder}' && echo ready && exec cat`,
  ])
  onTestFinished(() => void keeper.kill())
  await once(keeper.stdout, 'data')
  return join('/proc', String(keeper.pid), 'root', folder)
}
