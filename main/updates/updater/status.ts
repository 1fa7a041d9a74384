import type { UpdaterHost, UpdateState } from './host'

type Ready = Extract<UpdateState, { kind: 'ready' }>

/** The state that the person sees, and with it whether quitting installs anything. */
export class UpdateStatus {
  readonly #host: UpdaterHost
  #current: UpdateState
  #notified: string | null = null
  #installable = true

  constructor(host: UpdaterHost) {
    this.#host = host
    this.#current = { kind: host.isPackaged && host.offReason === null ? 'idle' : 'unsupported' }
  }

  get current(): UpdateState {
    return this.#current
  }

  get ready(): Ready | null {
    return this.#current.kind === 'ready' ? this.#current : null
  }

  show(state: UpdateState): void {
    this.#current = this.#host.decorate?.(state) ?? state
    this.#host.changed()
  }

  /** A ready update stays on offer through later checks. */
  showUnlessReady(state: UpdateState): void {
    if (!this.ready) this.show(state)
  }

  showFailure(message: string): void {
    this.show({ kind: 'failed', message, at: this.#host.clock.now() })
  }

  /** Answers whether the person has been told of it just now. */
  becomeReady(version: string): boolean {
    this.#host.log('info', 'update.ready', { version })
    const waitingFor = this.ready?.waitingFor
    this.show({ kind: 'ready', version, ...(waitingFor !== undefined && { waitingFor }) })
    if (version === this.#notified || !this.#host.notifyReady(version)) return false
    this.#notified = version
    return true
  }

  /** False while a download is being verified, and after one was refused, whatever the settings say. */
  setInstallable(installable: boolean): void {
    this.#installable = installable
    this.applySettings()
  }

  applySettings(): void {
    this.#host.engine.installOnQuit = this.#installable && this.#host.settings().installOnQuit === true
  }
}
