import { existsSync, mkdtempSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { localTrust } from '@quendal/local-platform/certificates'
import { colorAt, type Desktop, descendantsOf, processFile, startDesktop, until } from '@quendal/testing/desktop'
import { afterAll, beforeAll, beforeEach, expect, onTestFinished } from 'vitest'
import { buildHost } from '../../tools/build/host'
import type { Page } from '../port'
import { startWindowLayer } from '../real'
import { type Site, startSite } from './site'
import type { PageActor, Run, RunOptions } from './stage'

const NAME = 'Layer Test'

/** As `colorsAt` finds it: what lies under a plain view shows through by one part in 255. */
export const BLUE = expect.stringMatching(/^#000[01]f[ef]$/)

/** Calls a function in the page. It travels as source text, so it can use nothing but its arguments. */
export function inPage<Args extends readonly unknown[], Result>(
  page: Page,
  run: (...args: Args) => Result,
  ...args: Args
): Promise<Awaited<Result>> {
  const written = args.map((arg) => JSON.stringify(arg) ?? 'undefined')
  return page.evaluate(`(${run})(${written.join(', ')})`) as Promise<Awaited<Result>>
}

declare const bridge: { ask(...args: unknown[]): Promise<unknown>; onEvent(listener: (payload: unknown) => void): void }
declare const window: Window & { heard?: unknown[]; typed?: string[] }

function actorFor(page: Page, desktop: Desktop, pageProcesses: () => readonly number[]): PageActor {
  const withAddress = (run: (address: string) => unknown) => (address: string) => inPage(page, run, address)
  return {
    navigate: withAddress((address) => void location.assign(address)),
    navigateFrame: withAddress((src) => document.body.append(Object.assign(document.createElement('iframe'), { src }))),
    pushAddress: withAddress((address) => history.pushState(null, '', address)),
    openWindow: withAddress((address) => {
      if (open(address) !== null) throw new Error('the page got a window')
    }),
    async ask(...args) {
      const call = (...sent: unknown[]) =>
        bridge.ask(...sent).then(
          (value) => ({ value }),
          (error: Error) => ({ error: error.message }),
        )
      const answer: { value?: unknown; error?: string } = await inPage(page, call, ...args)
      return answer.error === undefined ? answer.value : Promise.reject(new Error(answer.error))
    },
    heard: () =>
      inPage(page, () => {
        if (!window.heard) bridge.onEvent((payload) => window.heard?.push(payload))
        window.heard ??= []
        return window.heard
      }),
    typed: () =>
      inPage(page, () => {
        if (!window.typed) addEventListener('keydown', ({ key }) => key.length === 1 && window.typed?.push(key))
        window.typed ??= []
        return window.typed.join('')
      }),
    fetchOwn: (address) =>
      inPage(
        page,
        (file) =>
          fetch(file).then(
            async (response) => [response.status, await response.text()] as const,
            () => 'failed' as const,
          ),
        address,
      ),
    frameNotices: () =>
      inPage(page, () =>
        [...document.querySelectorAll('iframe')].flatMap((frame) => frame.contentDocument?.body?.innerHTML || []),
      ),
    press: (keys) => desktop.press(keys),
    async crash() {
      for (const id of pageProcesses()) process.kill(id, 'SIGKILL')
    },
  }
}

interface RealRunOptions extends RunOptions {
  readonly executable?: string
}

/** The real host on a desktop of its own, for the tests of one file. */
export function realSide() {
  let desktop: Desktop
  let site: Site
  const hostFolder = () => join(desktop.home, 'host')

  beforeAll(async () => {
    ;[desktop, site] = await Promise.all([startDesktop({ keyring: true }), startSite()])
    await buildHost(hostFolder())
  })
  beforeEach(() => void site.requests.splice(0))
  afterAll(async () => {
    site?.stop()
    await desktop?.stop()
  })

  async function start(
    { dataFolder, args = [], keyring = true, executable }: RealRunOptions = {},
    moreEnv: NodeJS.ProcessEnv = {},
  ) {
    const folder = mkdtempSync(join(desktop.home, 'run-'))
    const browserLog = join(folder, 'opened')
    let exitStatus: number | null = null
    const layer = startWindowLayer({
      name: NAME,
      version: '1.0.0',
      packaged: false,
      executable,
      folder,
      resourcesFolder: folder,
      args,
      hostFolder: hostFolder(),
      localTrust: await localTrust(),
      namesItself: { to: site.address('/named/'), as: 'https://www.layer-test.example/' },
      env: {
        ...desktop.env,
        COMPANY_APP_BROWSER: `sh -c 'printf "%s\\n" "$0" >> ${browserLog}'`,
        ...(!keyring && { DBUS_SESSION_BUS_ADDRESS: 'disabled:' }),
        ...moreEnv,
        LAYER_RUN: folder,
      },
      exit: (status) => {
        exitStatus = status
      },
    })
    layer.app.setDataFolder(dataFolder ?? folder)

    const processes = () =>
      desktop.inhabitants().filter(({ id }) => processFile(id, 'environ').includes(`LAYER_RUN=${folder}\0`))
    const runningHost = () =>
      processes().find(({ command, parent }) => parent === process.pid && command.includes('host.js'))
    const host = () => until('the host', async () => runningHost())
    const pageProcesses = () =>
      descendantsOf(runningHost()?.id ?? -1).flatMap(({ id, command }) =>
        /^\S*WebKitWebProcess/.test(command) ? id : [],
      )
    onTestFinished(async () => {
      layer.app.exit(0)
      // Also a test of every run: nothing of the engine outlives the desktop process.
      await until('the end of the host', async () => processes().length === 0 || undefined)
    })
    await layer.app.whenReady()

    const run: Run = {
      layer,
      page: (page) => actorFor(page, desktop, pageProcesses),
      pressCloseButton: async (window) => desktop.close(await desktop.window(window.title())),
      async answerDialog(how) {
        const dialog = await desktop.window(NAME)
        await (how === 'default' ? desktop.answer(dialog, 'Return') : desktop.close(dialog))
      },
      killHost: async () => void process.kill((await host()).id, 'SIGKILL'),
      exitStatus: () => exitStatus,
      opened: () => (existsSync(browserLog) ? readFileSync(browserLog, 'utf8').trim().split('\n') : []),
    }
    return { ...run, host, processes, pageProcesses }
  }

  const showing = (page: Page, html: string) => page.load(site.address('/', { html }))

  /** What "A window" shows at these points. */
  async function colorsAt(...points: readonly (readonly [number, number])[]): Promise<string[]> {
    const picture = await desktop.screenshot(await desktop.window('A window'))
    return points.map(([x, y]) => colorAt(picture, x, y))
  }

  return { start, showing, colorsAt, hostFolder, site: () => site, desktop: () => desktop }
}
