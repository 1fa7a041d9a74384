import type { Services } from '../services'
import { mayAllClose } from '../windows'
import type { DesktopUpdater } from './updater'
import type { UpdateRow } from './updates'

interface UpdateMenuRowHost extends Pick<Services, 'layer' | 'brand' | 'state'> {
  readonly env: NodeJS.ProcessEnv
  readonly onChanged: () => void
  /** The application quits right after this, and another version starts. */
  readonly onRestarting: () => void
}

const NO_UPDATER: UpdateRow = { label: 'Check for Updates…', enabled: false, restart: false }

/** The menus' update row, and the updater behind it. */
export class UpdateMenuRow {
  readonly #host: UpdateMenuRowHost
  #started: { readonly updater: DesktopUpdater; readonly row: () => UpdateRow } | null = null

  constructor(host: UpdateMenuRowHost) {
    this.#host = host
  }

  /** Its code is loaded only now, so that the first window does not wait for it. */
  async start(): Promise<void> {
    const { layer, brand, state, onChanged, onRestarting } = this.#host
    const { startUpdates, updateRow } = await import('./updates')
    if (state.quitting) return
    layer.updates.on('restarting', onRestarting)
    const updater = startUpdates(this.#host, brand, onChanged)
    this.#started = { updater, row: () => updateRow(updater.current, layer.app.packaged) }
    onChanged()
  }

  row(): UpdateRow {
    return this.#started?.row() ?? NO_UPDATER
  }

  press(): void {
    void (this.row().restart ? this.#restart() : this.#started?.updater.check(true))
  }

  /** It closes all windows, as a quit does. */
  async #restart(): Promise<void> {
    const { app, windows } = this.#host.layer
    const mayRestart = (await mayAllClose(windows.all())) && (await app.mayQuit())
    if (mayRestart) await this.#started?.updater.restartToUpdate()
  }
}
