import { appendFileSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { FIRST_SCREEN_METHODS, SCREENS_METHODS, STRIP_METHODS } from '@quendal/bridges/contract'
import { scriptedFirstScreen, scriptedScreens, scriptedStrip } from '@quendal/bridges/testing'
import { settings } from '@quendal/settings'
import type { WindowLayer } from '@quendal/window-layer/port'
import { realSide } from '@quendal/window-layer/testing/real-side'
import { beforeAll } from 'vitest'
import { shellFiles } from '../../main/shell-files'
import { STRIP_HEIGHT, Strip } from '../../main/strip'
import { buildBridges } from '../../tools/build/desktop'
import { buildShellPages } from '../../tools/build/shell-pages'

/** Runs with each bridge script, so before the page's own: it tells what the console would complain of. */
const TELL_COMPLAINTS = `
addEventListener('securitypolicyviolation', (event) => bridgeWorld.tell('complaint', 'refused: ' + event.effectiveDirective), true)
addEventListener('error', ({ target, message }) => bridgeWorld.tell('complaint', message ?? 'not loaded: ' + (target.src ?? target.href)), true)`

function answerFrom(layer: WindowLayer, methods: object, bridge: object): void {
  for (const [name, { ask }] of Object.entries(methods)) {
    if (ask) layer.channels.handle(ask, (_page, ...args) => Reflect.get(bridge, name)(...args))
  }
}

/** The built pages and bridge scripts in the real window layer, with scripted answers in place of the handlers. */
export function realShell() {
  const side = realSide()
  const files = () => shellFiles({ folder: side.desktop().home, packaged: false, resourcesFolder: '' })

  beforeAll(async () => {
    const bridges = join(files().pagesFolder, '../bridges')
    await buildShellPages({ outFolder: files().pagesFolder, settings })
    await buildBridges({ outFolder: bridges, settings })
    for (const script of readdirSync(bridges)) appendFileSync(join(bridges, script), `;${TELL_COMPLAINTS}`)
  })

  async function start(env?: NodeJS.ProcessEnv) {
    const run = await side.start({}, env)
    const { layer } = run
    const [firstScreen, screens, strip] = [scriptedFirstScreen(), scriptedScreens(), scriptedStrip()]
    const complaints: unknown[] = []
    layer.ownFiles.allow(files().pagesFolder)
    layer.channels.listen('complaint', (_page, words) => complaints.push(words))
    answerFrom(layer, FIRST_SCREEN_METHODS, firstScreen.bridge)
    answerFrom(layer, SCREENS_METHODS, screens.bridge)
    answerFrom(layer, STRIP_METHODS, strip.bridge)

    async function openFirstScreen() {
      const window = layer.windows.create({
        title: 'My Orvek',
        contentSize: { width: 960, height: 620 },
        page: { bridge: files().bridge('first-screen') },
      })
      await window.page.loadFile(files().page('index'))
      window.show()
      return { window, page: window.page }
    }

    /** The frame, a view for the app's screens, and the desktop process's own strip over them. */
    async function openAppWindow() {
      const contentSize = { width: 1000, height: 680 }
      const window = layer.windows.create({ title: 'Planner', contentSize, page: { processGroup: 'frames' } })
      const view = layer.windows.createView({ bridge: files().bridge('screens') })
      window.addView(view)
      view.setBounds({ x: 0, y: STRIP_HEIGHT, width: contentSize.width, height: contentSize.height - STRIP_HEIGHT })
      const stripView = new Strip({ layer, files: files() }, window)
      stripView.watchPage(view.page)
      strip.script.setOpen = (open, box) => {
        stripView.setOpen(open, box)
        if (!open) view.page.focus()
      }
      window.show()
      view.page.focus()
      return { window, page: view.page, stripView }
    }

    return { ...run, firstScreen, screens, strip, complaints, openFirstScreen, openAppWindow }
  }

  return { ...side, files, start }
}
