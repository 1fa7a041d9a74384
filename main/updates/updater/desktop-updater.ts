import type { Unlisten } from '@quendal/window-layer/port'
import { CheckRound } from './check-round'
import { compareVersions } from './compare-versions'
import { feedFollower } from './configuration'
import type { LiveRuns, UpdaterHost, UpdateState } from './host'
import { scheduleChecks } from './schedule'
import { UpdateStatus } from './status'
import { countRuns, waitForRuns } from './wait-for-runs'
import { downloading, logged, notInstalled, PAUSED, whyMissed } from './words'

/** Drives one application's self-update: checks, downloads in the background, and installs. No promise here rejects. */
export class DesktopUpdater {
  readonly #host: UpdaterHost
  readonly #status: UpdateStatus
  readonly #followFeed: () => void
  readonly #undo: (() => void)[] = []
  /** The state cannot say whether a check runs: it stays "ready" through one. */
  #round: CheckRound | null = null
  #heldForQuiet = false
  #endWaitForRuns: Unlisten | null = null
  #installing = false
  #askingToRestart = false
  #onlyShowing = false

  constructor(host: UpdaterHost) {
    this.#host = host
    this.#status = new UpdateStatus(host)
    this.#followFeed = feedFollower(host)
  }

  get current(): UpdateState {
    return this.#status.current
  }

  /** Call it once, when the application is ready. */
  start(): void {
    const host = this.#host
    const { engine, quiet } = host
    if (host.isPackaged && host.offReason !== null) host.log('info', 'update.off', { reason: host.offReason })
    if (!this.#isOn()) return
    try {
      this.#followFeed()
    } catch (error) {
      // A full disk must not stop the application's start. Each check tries again.
      host.log('warn', 'update.failed', logged(error))
    }
    if (quiet) this.#undo.push(quiet.onChange(this.#onQuiet), quiet.declare())
    engine.autoDownload = false
    this.applySettings()
    host.configure?.(engine)
    this.#undo.push(
      engine.on('error', (error) => {
        // A check and a restart answer for their own errors. This leaves the install on quit.
        if (!this.#round && !this.#installing) host.log('warn', 'update.failed', logged(error))
      }),
      engine.on('replaced', (version, urgent) => void this.#beReplaced(version, urgent)),
      engine.on('missed', (version, error) => host.missed?.(version, whyMissed(error), false)),
      scheduleChecks(host, () => void this.checkInBackground()),
    )
  }

  async checkInBackground(): Promise<void> {
    if (this.#host.settings().autoCheck === false) {
      return this.#host.log('info', 'update.background_skipped', { reason: 'auto_check_off' })
    }
    this.#host.log('info', 'update.background_check')
    await this.check(false)
  }

  /** `asked`: the person chose to check, and is answered with a message box. */
  async check(asked: boolean): Promise<void> {
    const host = this.#host
    host.log('info', 'update.check_requested', { asked })
    if (!this.#isOn() || this.#installing) return
    if (this.#round) return asked ? this.#join(this.#round) : undefined
    if (host.quiet?.active()) {
      this.#heldForQuiet = true
      host.log('info', 'update.held_quiet', { asked })
      return asked ? host.tell(PAUSED) : undefined
    }
    this.#round = new CheckRound(host, this.#status, asked)
    await this.#round.run(this.#followFeed)
    this.#round = null
    // A refused replacement leaves nothing to wait for.
    if (!this.#status.ready) this.#dropWaitForRuns()
    if (!host.quiet?.active()) await this.#resume()
  }

  async restartToUpdate(): Promise<void> {
    const { offReason, runs } = this.#host
    if (offReason !== null || this.#onlyShowing || !this.#status.ready) return
    if (!runs || (await this.#mayStop(runs))) await this.#install()
  }

  /** Install on quit follows at once, the interval from the next check. */
  applySettings(): void {
    this.#status.applySettings()
  }

  dispose(): void {
    for (const undo of this.#undo.splice(0)) undo()
    this.#dropWaitForRuns()
  }

  /** Shows a state, for a picture of it. From then on nothing restarts. */
  showForCapture(state: UpdateState): void {
    this.#onlyShowing = true
    this.#status.show(state)
  }

  /** Marks a version ready without a download. */
  readyForWalk(version: string): void {
    this.#status.becomeReady(version)
  }

  #isOn(): boolean {
    return this.#host.isPackaged && this.#host.offReason === null
  }

  /** As long as the running copy keeps all that it needs, the restart can wait for the person. */
  async #beReplaced(version: string, urgent: boolean): Promise<void> {
    const ready = this.#status.ready?.version
    this.#host.log('info', 'update.replaced', { version })
    if (ready === undefined || compareVersions(version, ready) > 0) this.#status.becomeReady(version)
    if (!urgent || this.#installing || this.#askingToRestart) return
    this.#askingToRestart = true
    const mayRestart = await this.#host.mayRestart?.(version)
    this.#askingToRestart = false
    if (mayRestart) await this.#install()
  }

  #join(round: CheckRound): void {
    const state = this.current
    if (round.step === 'checking') round.asked = true
    else this.#host.tell(downloading(state.kind === 'downloading' ? state.version : null))
  }

  readonly #onQuiet = (on: boolean): void => {
    if (!this.#round) {
      if (!on) void this.#resume()
    } else if (on) {
      this.#heldForQuiet = true
      this.#round.cut()
      this.#host.log('info', 'update.paused_quiet', { during: this.current.kind })
    }
  }

  async #resume(): Promise<void> {
    if (!this.#heldForQuiet) return
    this.#heldForQuiet = false
    this.#host.log('info', 'update.resumed_quiet')
    await this.check(false)
  }

  /** Whether the restart may go on now. The first press waits for live runs; a second one asks the person. */
  async #mayStop(runs: LiveRuns): Promise<boolean> {
    const host = this.#host
    const count = await countRuns(host, runs)
    const ready = this.#status.ready
    if (count === 0 || !ready) return ready !== null
    if (count === null || ready.waitingFor !== undefined || host.settings().waitForRuns === false) {
      return runs.mayRestartNow()
    }
    host.log('info', 'update.waiting_for_runs', { version: ready.version, live_runs: count })
    this.#status.show({ kind: 'ready', version: ready.version, waitingFor: count })
    this.#endWaitForRuns ??= waitForRuns(host, runs, this.#status, () => void this.#install())
    return false
  }

  #dropWaitForRuns(): void {
    this.#endWaitForRuns?.()
    this.#endWaitForRuns = null
  }

  async #install(): Promise<void> {
    if (this.#installing) return
    this.#installing = true
    this.#dropWaitForRuns()
    await this.#settleRound()
    const version = this.#status.ready?.version
    if (version !== undefined) await this.#runInstall(version)
    this.#installing = false
  }

  /** A newer version still on its way is not waited for. One that has landed is: its verdict is a moment away. */
  async #settleRound(): Promise<void> {
    const round = this.#round
    if (round?.step !== 'verifying') return round?.cut()
    round.asked = true
    await round.ended
  }

  async #runInstall(version: string): Promise<void> {
    const host = this.#host
    host.log('info', 'update.install', { version })
    try {
      await host.beforeInstall?.(version)
      await host.prepareToQuit()
      this.#status.show({ kind: 'installing', version })
      const outcome = await host.engine.quitAndInstall(host.installArgs)
      if (outcome.kind === 'quitting') return
      this.#status.show({ kind: 'ready', version })
      if (outcome.kind === 'installed') {
        if (await host.mayRestart?.(version)) await host.engine.quitAndInstall(host.installArgs)
        return
      }
      host.missed?.(version, outcome.why, true)
      if (outcome.why !== null) host.tell(notInstalled(version, outcome.why))
    } catch (error) {
      // No longer "ready": the file may be what is wrong, and only then does a check fetch that version again.
      const why = whyMissed(error)
      const box = notInstalled(version, why)
      host.log('warn', 'update.failed', logged(error))
      host.missed?.(version, why, true)
      this.#status.setInstallable(false)
      this.#status.showFailure(box.detail)
      host.tell(box)
    }
  }
}
