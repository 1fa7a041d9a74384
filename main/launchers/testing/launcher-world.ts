import { existsSync, readdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { type LauncherApp, MacLaunchers, macHost } from '..'
import { FakeMacTools } from './fake-mac-tools'

/** Launchers in a folder of the running test's own, over fake tools. */
export function launcherWorld() {
  const folder = temporaryFolder()
  const iconPng = join(folder, 'face.png')
  writeFileSync(iconPng, 'face')
  const tools = new FakeMacTools()
  const facts = { executable: "/Ada's/My Orvek.app/Contents/MacOS/My Orvek", version: '1.0', bundleId: 'com.x' }
  const places = { dataFolder: folder, launchersDir: join(folder, 'Apps'), scheme: 'vivazevora' }
  const host = { ...macHost({ ...facts, ...places }), run: tools.run }
  return {
    folder,
    tools,
    host,
    launchers: new MacLaunchers(host),
    app: (id = 'crm', name = id): LauncherApp => ({ key: `app-${id}`, app: id, form: 'quick', name, iconPng }),
    /** All that lies in the folder of launchers, hidden things too. */
    bundles: () => (existsSync(host.launchersDir) ? readdirSync(host.launchersDir).sort() : []),
  }
}
