import { chmodSync, existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { infoPlist, LAUNCH_SCRIPT, type LauncherApp, launcherScript } from './bundle-text'
import type { LauncherHost, RunProgram } from './mac-host'

const ICON_SIZES = [16, 32, 128, 256, 512]

const ICON_SET = ICON_SIZES.flatMap((size) => [
  { name: `icon_${size}x${size}.png`, side: String(size) },
  { name: `icon_${size}x${size}@2x.png`, side: String(size * 2) },
])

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
