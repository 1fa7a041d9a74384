import { existsSync, readdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { recording } from '../errors'
import { isSafeKey } from '../pointer'
import type { Services } from '../services'

/**
 * A page can save what somebody has written as late as it is closed, which makes the folder of its app anew when that is being
 * removed. Whoever adds the app next would find it there. To be called before any profile is used.
 */
export function deleteLeftOfRemovedApps({
  layer,
  installed,
  record,
}: Pick<Services, 'layer' | 'installed' | 'record'>) {
  const folder = join(layer.app.dataFolder(), 'Partitions')
  if (!installed.wasRead() || !existsSync(folder)) return
  for (const key of readdirSync(folder)) {
    if (!isSafeKey(key) || installed.get(key)) continue
    void recording(record, { what: 'remove-failed', profile: key }, () =>
      rmSync(join(folder, key), { recursive: true, force: true }),
    )
  }
}
