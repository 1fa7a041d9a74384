import { chmodSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { freeFile } from '../free-file'
import {
  identityLines,
  infoPlist,
  LAUNCH_SCRIPT,
  type LauncherApp,
  launcherScript,
  safeBundleName,
} from './bundle-text'
import type { LauncherHost, RunProgram } from './mac-host'
import type { Stamp } from './stamp'

const LSREGISTER =
  '/System/Library/Frameworks/CoreServices.framework/Frameworks/LaunchServices.framework/Support/lsregister'

const ICON_SIZES = [16, 32, 128, 256, 512]

const ICON_SET = ICON_SIZES.flatMap((size) => [
  { name: `icon_${size}x${size}.png`, side: String(size) },
  { name: `icon_${size}x${size}@2x.png`, side: String(size * 2) },
])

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

/** Makes a whole, signed launcher bundle in the folder. */
export async function fillBundle(host: LauncherHost, app: LauncherApp, folder: string): Promise<void> {
  const contents = join(folder, 'Contents')
  const script = join(contents, 'MacOS', LAUNCH_SCRIPT)
  mkdirSync(join(contents, 'MacOS'), { recursive: true })
  mkdirSync(join(contents, 'Resources'))
  await writeIcns(host.run, app.iconPng, join(contents, 'Resources/icon.icns'))
  writeFileSync(join(contents, 'Info.plist'), infoPlist(host, app))
  writeFileSync(script, launcherScript(host, app))
  chmodSync(script, 0o755)
  await host.run('codesign', ['--force', '-s', '-', folder])
}

async function writeIcns(run: RunProgram, iconPng: string, icns: string): Promise<void> {
  if (!existsSync(iconPng)) throw new Error(`the launcher's icon ${iconPng} does not exist`)
  const scratch = mkdtempSync(join(tmpdir(), 'company-app-icon-'))
  try {
    const set = join(scratch, 'icon.iconset')
    mkdirSync(set)
    for (const { name, side } of ICON_SET) await run('sips', ['-z', side, side, iconPng, '--out', join(set, name)])
    // sips can end well without having drawn anything.
    const missing = ICON_SET.map(({ name }) => name).filter((name) => !existsSync(join(set, name)))
    if (missing.length > 0) throw new Error(`sips drew no ${missing.join(', ')} from ${iconPng}`)
    await run('iconutil', ['-c', 'icns', set, '-o', icns])
  } finally {
    rmSync(scratch, { recursive: true, force: true })
  }
}
