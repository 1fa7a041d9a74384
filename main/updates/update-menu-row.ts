import type { AppWindows } from '../app-windows'
import { Questions } from '../opening/questions'
import type { Services } from '../services'
import { isWrittenIn, mayAllClose } from '../windows'
import type { DesktopUpdater } from './updater'
import type { UpdateRow } from './updates'

interface UpdateMenuRowHost extends Pick<Services, 'layer' | 'brand' | 'state' | 'installed' | 'changes'> {
  readonly windows: AppWindows
  readonly env: NodeJS.ProcessEnv
  readonly onChanged: () => void
}

const NO_UPDATER: UpdateRow = { label: 'Check for Updates…', enabled: false, restart: false }

/** The menus' update row, and the updater behind it. */
export class UpdateMenuRow {
  readonly #host: UpdateMenuRowHost
  readonly #questions: Questions
  #started: { readonly updater: DesktopUpdater; readonly row: () => UpdateRow } | null = null

  constructor(host: UpdateMenuRowHost) {
    this.#host = host
    this.#questions = new Questions(host)
  }

  /** Its code is loaded only now, so that the first window does not wait for it. */
  async start(): Promise<void> {
    const { layer, brand, state, onChanged } = this.#host
    const { startUpdates, updateRow } = await import('./updates')
    if (state.quitting) return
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
    const mayRestart = (await this.#mayLoseWords()) && (await mayAllClose(windows.all())) && (await app.mayQuit())
    if (mayRestart) await this.#started?.updater.restartToUpdate()
  }

  /** Whoever means the update may have forgotten what stands half written in another window. */
  async #mayLoseWords(): Promise<boolean> {
    const { layer, windows } = this.#host
    const written = await Promise.all(
      layer.windows.all().map((window) => {
        const key = windows.keyOfWindow(window)
        // What is no app's is the web site's own, such as New App.
        return key === null ? isWrittenIn(layer.clock, window.page) : windows.holdsWords(key)
      }),
    )
    const losesWords = written.includes(true)
    const detail = 'What you have typed and not saved will be lost.'
    return !losesWords || this.#questions.confirmed(`Restart ${layer.app.name}?`, detail, 'Restart')
  }
}
