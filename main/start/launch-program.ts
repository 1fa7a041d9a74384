import { existsSync } from 'node:fs'
import { join } from 'node:path'

/**
 * What menu entries, links and restarts run to start the packaged copy in this folder, also after an update.
 * `appImage` is the value of `APPIMAGE`.
 */
export function launchProgram(folder: string, appImage: string | undefined): string {
  // An installed copy runs from `versions/<its own folder>`, which the next version clears away.
  const home = join(folder, '../..')
  return appImage || join(existsSync(join(home, 'current')) ? home : folder, 'launch')
}
