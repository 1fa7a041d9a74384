import { existsSync, statSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'

const BY_ALL = 0o002

/**
 * Whether any account on the computer can put a file there once this one is gone, as into `/tmp` after a restart. What lies in
 * the person's home goes with that, and so do their entries.
 */
function isOpenToAll(file: string): boolean {
  const folder = dirname(file)
  if (folder === file || folder === homedir()) return false
  return ((statSync(folder, { throwIfNoEntry: false })?.mode ?? 0) & BY_ALL) !== 0 || isOpenToAll(folder)
}

/**
 * What menu entries and links run to start the packaged copy in this folder, also after an update. `appImage` is the value
 * of `APPIMAGE`.
 */
export function launchProgram(folder: string, appImage: string | undefined): string {
  // Where it does not stay, somebody else's program would be run in its place. What it was unpacked into is the person's own.
  if (appImage && !isOpenToAll(appImage)) return appImage
  // An installed copy runs from `versions/<its own folder>`, which the next version clears away.
  const home = join(folder, '../..')
  return join(existsSync(join(home, 'current')) ? home : folder, 'launch')
}
