import { join } from 'node:path'
import { messageOf } from '@quendal/kit/message-of'
import type { WindowLayer } from '@quendal/window-layer/port'
import type { Brand } from '../brand'
import { mayAllClose } from '../windows'
import { UPDATE_CACHE_NAME, updateFeed } from './feed'
import { MissedUpdate } from './missed-update'
import { releaseRefusal, testKey, updateRefusal } from './update-signature'
import {
  DesktopUpdater,
  notInstalled,
  openedInstead,
  type UpdateBox,
  type UpdaterHost,
  type UpdaterSettings,
  type UpdateState,
} from './updater'

const SETTINGS: UpdaterSettings = { checkEveryMs: 1_800_000, autoCheck: true, installOnQuit: true, waitForRuns: true }
const FIRST_CHECK_MS = 5000

interface UpdatesWorld {
  readonly layer: Pick<WindowLayer, 'app' | 'clock' | 'dialogs' | 'notifications' | 'updates' | 'windows'>
  readonly env: NodeJS.ProcessEnv
  /** Takes the lines of the log, in place of the process's own console. */
  readonly console?: Pick<Console, 'log' | 'error'>
}

export interface UpdateRow {
  readonly label: string
  readonly enabled: boolean
  /** Whether a press restarts into the update; else it checks. */
  readonly restart: boolean
}

/** Makes and starts this copy's updater. Call it once, when the application is ready. */
export function startUpdates(world: UpdatesWorld, brand: Brand | null, onChanged: () => void): DesktopUpdater {
  const { app } = world.layer
  const log = logTo(world.console ?? console)
  const report = (error: unknown) => log('warn', 'update.missed_not_kept', { error: messageOf(error) })
  const missed = new MissedUpdate(join(app.dataFolder(), 'missed-update.json'), app.version, report)
  const host = updaterHost(world, brand, { log, missed, changed: onChanged })
  const updater = new DesktopUpdater(host)
  updater.start()
  const news = app.packaged ? missed.takeUntold() : null
  const failed = world.env.COMPANY_APP_FAILED_VERSION
  if (failed) tellOverWindows(world.layer, openedInstead(failed, app.version))
  if (news?.why) tellOverWindows(world.layer, notInstalled(news.version, news.why))
  return updater
}

/** Waits until all windows that the start opens stand there, since each of them would hide the box. */
function tellOverWindows({ app, dialogs, windows }: UpdatesWorld['layer'], box: UpdateBox): void {
  let told = false
  function look(): void {
    const open = windows.all()
    const next = open.find((window) => !window.isVisible())
    if (told) return
    if (next) {
      // One that is replaced is closed without having been shown.
      for (const event of ['shown', 'closed'] as const) next.once(event, () => setImmediate(look))
    } else if (open.length === 0) {
      app.once('window-created', () => setImmediate(look))
    } else {
      told = true
      // By then the start has chosen the window in front.
      setImmediate(() => void dialogs.message(box))
    }
  }
  look()
}

/** `on` is true for a packaged copy whose updater exists. */
export function updateRow(state: UpdateState, on: boolean): UpdateRow {
  const check = { label: 'Check for Updates…', enabled: on, restart: false }
  if (!on) return check
  switch (state.kind) {
    case 'checking':
      return { label: 'Checking for Updates…', enabled: false, restart: false }
    case 'downloading':
      return { label: `Downloading Update… ${Math.round(state.percent)}%`, enabled: false, restart: false }
    case 'installing':
      return { label: 'Installing Update…', enabled: false, restart: false }
    case 'ready':
      return { label: `Restart to Update (${state.version})`, enabled: true, restart: true }
    default:
      return check
  }
}

const logTo =
  (output: Pick<Console, 'log' | 'error'>): UpdaterHost['log'] =>
  (level, event, data = {}) =>
    output[level === 'info' ? 'log' : 'error'](`company-app: ${event} ${JSON.stringify(data)}`)

interface Told extends Pick<UpdaterHost, 'log' | 'changed'> {
  readonly missed: MissedUpdate
}

function updaterHost({ layer, env }: UpdatesWorld, brand: Brand | null, { log, changed, missed }: Told): UpdaterHost {
  const { app, dialogs, notifications, updates: engine, windows } = layer
  const url = updateFeed(env, app.system, brand)
  /** What is wrong with signed files, by their digests. They are large, and no better at the next check. */
  const misfits = new Map<unknown, string>()
  return {
    engine,
    clock: layer.clock,
    appName: app.name,
    isPackaged: app.packaged,
    offReason: url === null ? `no update feed for ${app.system}` : null,
    configDir: () => app.dataFolder(),
    cacheDirName: UPDATE_CACHE_NAME,
    feed: () => ({ name: 'release', url: url ?? '' }),
    settings: () => SETTINGS,
    firstCheckMs: FIRST_CHECK_MS,
    log,
    changed,
    prepareToQuit() {
      // The engine quits the ordinary way, and that stops everything.
    },
    installArgs: { silent: app.system === 'win32', restart: true },
    tell: (box) => void dialogs.message(box),
    notifyReady(version) {
      if (!notifications.isOffered() || missed.is(version)) return false
      const step = engine.asksForPassword ? 'Choose “Restart to Update” in the Help menu' : `Quit ${app.name}`
      notifications.show({ title: `${app.name} update ready`, body: `${step} to use the new version.` })
      return true
    },
    async mayRestart(version) {
      const pressed = await dialogs.message({
        type: 'question',
        message: `Restart ${app.name}?`,
        detail: `Version ${version} is installed. What you have typed and not saved will be lost.`,
        buttons: ['Restart', 'Later'],
        defaultButton: 1,
        cancelButton: 1,
      })
      return pressed === 0 && (await mayAllClose(windows.all())) && app.mayQuit()
    },
    missed: (version, why, told) => missed.add({ version, why, told }),
    upToDateDetail: () => `Version ${app.version}`,
    // On macOS this is left out, since the system's installer checks the code signature.
    ...(app.system !== 'darwin' && {
      refuseRelease: (info) => releaseRefusal(info, testKey(env)) ?? misfits.get(info.sha512) ?? null,
      async verifyDownload(file, info) {
        const refusal = await updateRefusal(file, info, testKey(env))
        const misfit = refusal === null ? await engine.misfit(file) : null
        if (misfit !== null && info.sha512 !== undefined) misfits.set(info.sha512, misfit)
        return refusal ?? misfit
      },
    }),
  }
}
