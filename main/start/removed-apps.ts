import { rmSync } from 'node:fs'
import { recording } from '../errors'
import type { Application } from './application'

/**
 * A page can save what somebody has written as late as it is closed, which makes the folder of its app anew when that is being
 * removed. Whoever adds the app next would find it there. To be called before any profile is used.
 */
export function deleteLeftOfRemovedApps({ installed, windows: { profiles }, record }: Application): void {
  if (!installed.isComplete()) return
  for (const key of profiles.stored()) {
    if (installed.get(key)) continue
    void recording(record, { what: 'remove-failed', profile: key }, () =>
      rmSync(profiles.folderOf(key), { recursive: true, force: true }),
    )
  }
}
