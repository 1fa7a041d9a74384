import { Emitter } from '../emitter'
import type {
  App,
  InstallOptions,
  InstallOutcome,
  ReleaseDescription,
  UpdateCheck,
  UpdateEngine,
  UpdateEvents,
} from '../port'

/** An update engine whose feed a test fills. Events can also be told by hand, with `emit`. */
export class FakeUpdates extends Emitter<UpdateEvents> implements UpdateEngine {
  autoDownload = true
  installOnQuit = true
  asksForPassword = false

  /** What a check finds: a newer release, none, or a failure. */
  feed: ReleaseDescription | Error | null = null
  /** Carries out a download and returns its file. Replace it to fail, to wait, or to name a real file. */
  fetchRelease: (release: ReleaseDescription) => Promise<string> = async ({ version }) => `/updates/${version}`
  /**
   * Carries out the install before a restart. Replace it to fail, to wait, to say no as the person (false), or to name
   * another outcome.
   */
  runInstaller: () => Promise<boolean | InstallOutcome> = async () => true
  /** What keeps a quit from installing. */
  failureAtQuit: Error | null = null
  /** What the engine finds wrong with every file. */
  misfits: string | null = null

  configuration: string | null = null
  checks = 0
  downloads = 0
  cancels = 0
  /** What was installed as the application ended, and how. */
  installed: ({ readonly version: string } & InstallOptions) | null = null

  readonly #app: App
  #found: { readonly release: ReleaseDescription; cancelled: boolean } | null = null
  #downloaded: ReleaseDescription | null = null
  #accepted: ReleaseDescription | null = null

  constructor(app: App) {
    super()
    this.#app = app
    app.on('will-quit', () => {
      if (!this.installOnQuit || this.asksForPassword || this.installed) return
      if (this.failureAtQuit && this.#accepted) this.emit('missed', this.#accepted.version, this.failureAtQuit)
      else this.#install({ silent: true, restart: false })
    })
  }

  followConfiguration(file: string): void {
    this.configuration = file
  }

  async check(): Promise<UpdateCheck> {
    this.checks++
    this.emit('checking')
    const release = await this.feed
    if (release instanceof Error) throw this.#told(release)
    const found = release && { release, cancelled: false }
    this.#found = found
    if (release) this.emit('available', release)
    else this.emit('none')
    // Its failure is told as an event.
    if (release && this.autoDownload) this.download().catch(() => {})
    const cancel = () => {
      this.cancels++
      if (found) found.cancelled = true
    }
    return { available: release !== null, version: release?.version ?? this.#app.version, cancel }
  }

  async download(): Promise<void> {
    const found = this.#found
    if (!found) throw this.#told(new Error('no update has been found'))
    this.downloads++
    const file = await this.fetchRelease(found.release).catch((error: Error) => Promise.reject(this.#told(error)))
    if (found.cancelled) throw new Error('the download was cancelled')
    this.#downloaded = found.release
    this.emit('progress', 100)
    this.emit('downloaded', found.release, file)
  }

  async misfit(): Promise<string | null> {
    return this.misfits
  }

  accept(): void {
    this.#accepted = this.#downloaded
  }

  async quitAndInstall(options: InstallOptions): Promise<InstallOutcome> {
    if (!this.#accepted) throw this.#told(new Error('no update is ready'))
    const ran = await this.runInstaller().catch((error: Error) => Promise.reject(this.#told(error)))
    if (!ran) return { kind: 'not-allowed', why: null }
    if (ran !== true && ran.kind !== 'quitting') return ran
    this.#install(options)
    this.#app.quit()
    return { kind: 'quitting' }
  }

  #install(options: InstallOptions): void {
    if (this.#accepted) this.installed ??= { version: this.#accepted.version, ...options }
  }

  #told(error: Error): Error {
    this.emit('error', error)
    return error
  }
}
