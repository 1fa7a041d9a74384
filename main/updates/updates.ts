import type { WindowLayer } from '@quendal/window-layer/port'
import type { Brand } from '../brand'
import { UPDATE_CACHE_NAME, updateFeed } from './feed'
import { testKey, updateRefusal } from './update-signature'
import { DesktopUpdater, type UpdaterHost, type UpdaterSettings, type UpdateState } from './updater'

const SETTINGS: UpdaterSettings = { checkEveryMs: 1_800_000, autoCheck: true, installOnQuit: true, waitForRuns: true }
const FIRST_CHECK_MS = 5000

export interface UpdatesWorld {
  readonly layer: Pick<WindowLayer, 'app' | 'clock' | 'dialogs' | 'notifications' | 'updates'>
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
  const updater = new DesktopUpdater(updaterHost(world, brand, onChanged))
  updater.start()
  return updater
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
    case 'ready':
      return { label: `Restart to Update (${state.version})`, enabled: true, restart: true }
    default:
      return check
  }
}

function updaterHost(world: UpdatesWorld, brand: Brand | null, changed: () => void): UpdaterHost {
  const { layer, env, console: output = console } = world
  const { app, dialogs, notifications } = layer
  const url = updateFeed(env, app.system, brand)
  return {
    engine: layer.updates,
    clock: layer.clock,
    appName: app.name,
    isPackaged: app.packaged,
    offReason: url === null ? `no update feed for ${app.system}` : null,
    configDir: () => app.dataFolder(),
    cacheDirName: UPDATE_CACHE_NAME,
    feed: () => ({ name: 'release', url: url ?? '' }),
    settings: () => SETTINGS,
    firstCheckMs: FIRST_CHECK_MS,
    log: (level, event, data = {}) =>
      output[level === 'info' ? 'log' : 'error'](`company-app: ${event} ${JSON.stringify(data)}`),
    changed,
    prepareToQuit() {
      // The engine quits the ordinary way, and that stops everything.
    },
    installArgs: { silent: app.system === 'win32', restart: true },
    tell: (box) => void dialogs.message(box),
    notifyReady() {
      if (!notifications.isOffered()) return false
      notifications.show({ title: `${app.name} update ready`, body: `Quit ${app.name} to use the new version.` })
      return true
    },
    upToDateDetail: () => `Version ${app.version}`,
    // On macOS this is left out, since the system's installer checks the code signature.
    ...(app.system !== 'darwin' && { verifyDownload: (file, info) => updateRefusal(file, info, testKey(env)) }),
  }
}
