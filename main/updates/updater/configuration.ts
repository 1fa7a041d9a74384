import { join } from 'node:path'
import { readWholeFile, writeWholeFile } from '../../whole-file'
import type { UpdaterHost } from './host'

export const CONFIGURATION_FILE = 'app-update.yml'

export function engineConfiguration(url: string, cacheDirName: string): string {
  return `provider: generic\nurl: ${url}\nupdaterCacheDirName: ${cacheDirName}\n`
}

/** Answers a function that points the engine at the host's feed, unless it looks there already. */
export function feedFollower(host: UpdaterHost): () => void {
  let followed: ReturnType<UpdaterHost['feed']> | null = null
  return () => {
    const feed = host.feed()
    if (feed.url === followed?.url) return
    const file = join(host.configDir(), CONFIGURATION_FILE)
    const content = engineConfiguration(feed.url, host.cacheDirName)
    // Mostly it is there already, and then a full disk is no obstacle. The first window should not wait for the disk.
    if (readWholeFile(file) !== content) writeWholeFile(file, content, { flush: false })
    host.engine.followConfiguration(file)
    if (followed) host.log('info', 'update.channel', { from: followed.name, to: feed.name })
    followed = feed
  }
}
