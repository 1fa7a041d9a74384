import { existsSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { freeFile } from '../free-file'
import { identityLines, type LauncherApp, safeBundleName } from './bundle-text'
import type { LauncherHost } from './mac-host'
import type { Stamp } from './stamp'

const LSREGISTER =
  '/System/Library/Frameworks/CoreServices.framework/Frameworks/LaunchServices.framework/Support/lsregister'

/** Nothing is replaced or deleted on a stamp's word alone: the place may have gone to another app since. */
export function isOwnBundle(host: LauncherHost, bundle: string, key: string): boolean {
  try {
    return readFileSync(join(bundle, 'Contents/Info.plist'), 'utf8').includes(identityLines(host, key))
  } catch {
    // Not there, or no bundle that we made.
    return false
  }
}

/** Where the app's launcher belongs. Two names can give one file name; the later launcher gets a number. */
export function bundleFor(host: LauncherHost, app: LauncherApp, stamp: Stamp | null): string {
  const isOwn = (bundle: string) => isOwnBundle(host, bundle, app.key)
  // It keeps its number when a lower one falls free, since the Dock knows it by its path.
  if (stamp?.name === app.name && dirname(stamp.bundle) === host.launchersDir && isOwn(stamp.bundle)) {
    return stamp.bundle
  }
  return freeFile(host.launchersDir, safeBundleName(app.name), '.app', (bundle) => existsSync(bundle) && !isOwn(bundle))
}

export async function tellLaunchServices(
  host: LauncherHost,
  change: 'register' | 'unregister',
  bundle: string,
): Promise<void> {
  try {
    await host.run(LSREGISTER, [change === 'register' ? '-f' : '-u', bundle])
  } catch {
    // This only hurries the system along: it finds and forgets bundles by itself too.
  }
}
