import { randomUUID } from 'node:crypto'
import { chmodSync, lstatSync, readdirSync, renameSync, statSync } from 'node:fs'
import { join } from 'node:path'

const FOR_OTHERS = 0o077
const OF_OWNER = 0o700
const ROOT = 0

/**
 * Closes the folder to all other accounts. Sign-ins lie in it, and a restored copy or an administrator may have left it
 * open. What somebody else has put there meanwhile is set aside, since it would be taken for our own pages and cookies.
 * Throws where the folder itself is somebody else's.
 */
export function makePrivate(folder: string): void {
  const { mode, uid } = statSync(folder)
  if (mode & FOR_OTHERS) close(folder, uid)
}

/**
 * With all that is in it: a program of another account may be at work in one of the folders, or have given one of the files a
 * further name, by which it would be read for ever.
 */
function close(folder: string, owner: number): void {
  chmodSync(folder, 0o700)
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name)
    const { mode, uid } = lstatSync(path)
    if (uid === owner) {
      if (entry.isDirectory()) close(path, owner)
      else if (entry.isFile()) chmodSync(path, mode & OF_OWNER)
    } else if (uid !== ROOT) renameSync(path, `${path}.foreign-${randomUUID()}`)
  }
}
