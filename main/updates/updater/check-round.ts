/*
 * Runs one round from asking the feed to a verdict on the downloaded file, moving from checking to
 * downloading to verifying. Engine events feed the shown state, while the awaited calls decide how
 * far the round goes; a version that is held back, refused or no replacement for the ready one
 * ends it early. Errors thrown on the way meet in one handler. Outcomes go to the shared status,
 * and to a message box if the person asked.
 */
import { rm } from 'node:fs/promises'
import type { ReleaseDescription, Unlisten, UpdateCheck } from '@quendal/window-layer/port'
import { compareVersions } from './compare-versions'
import type { Soon, UpdateBox, UpdaterHost } from './host'
import type { UpdateStatus } from './status'
import { checkFailed, logged, ready, refused, uncheckable, upToDate } from './words'

/** One check, with the download and the verification that follow from it. */
export class CheckRound {
  /** The person waits for the outcome, so it is said in a message box. */
  asked: boolean
  readonly #host: UpdaterHost
  readonly #status: UpdateStatus
  /**
   * Resolved at the end of run, whether the round succeeded, failed or was cut, so a restart can
   * wait on it without handling errors.
   */
  readonly #ended = Promise.withResolvers<void>()
  readonly #listeners: Unlisten[] = []
  #step: 'checking' | 'downloading' | 'verifying' = 'checking'
  /** As the feed describes what was found. */
  #release: ReleaseDescription | null = null
  #found: UpdateCheck | null = null
  /**
   * A cut can come before #found is set, when there is nothing to cancel. This flag then stops the
   * round before any download.
   */
  #wasCut = false

  constructor(host: UpdaterHost, status: UpdateStatus, asked: boolean) {
    this.#host = host
    this.#status = status
    this.asked = asked
  }

  get step() {
    return this.#step
  }

  get ended(): Promise<void> {
    return this.#ended.promise
  }

  /** Never rejects. */
  async run(followFeed: () => void): Promise<void> {
    this.#listen()
    try {
      // Inside the try, so that a configuration that cannot be written ends as a failed check.
      followFeed()
      await this.#checkAndDownload()
    } catch (error) {
      this.#fail(error)
    } finally {
      for (const unlisten of this.#listeners) unlisten()
      this.#ended.resolve()
    }
  }

  /** Nothing more goes out, and nothing is said of it. A file that has landed is still verified. */
  cut(): void {
    this.#wasCut = true
    this.#found?.cancel()
  }

  #listen(): void {
    const { engine } = this.#host
    this.#listeners.push(
      engine.on('checking', () => this.#status.showUnlessReady({ kind: 'checking' })),
      engine.on('none', () => this.#beCurrent()),
      engine.on('available', (release) => {
        this.#release = release
      }),
      engine.on('progress', (percent) => this.#showProgress(Math.round(percent))),
    )
  }

  async #checkAndDownload(): Promise<void> {
    const host = this.#host
    if (host.beforeCheck) {
      await host.beforeCheck()
      host.changed()
    }
    if (this.#wasCut) return this.#beIdle()
    const found = await host.engine.check()
    // The listener for "none" shows the state and answers the person; answering here too would
    // give two boxes.
    if (!found.available) return
    if (this.#wasCut) return this.#beIdle()

    const { version } = found
    const reason = host.holdBack?.(version, this.asked) ?? null
    if (reason !== null) {
      host.log('info', 'update.held_back', { version, reason })
      return this.#beCurrent()
    }
    const pending = this.#status.ready?.version
    if (pending !== undefined) {
      // By default, with 2.0.0 ready, finding 2.0.0 compares as 0 and stops here, while 3.0.0
      // compares as 1 and goes on.
      if (!(host.replaces?.(version, pending) ?? compareVersions(version, pending) > 0)) return
      host.log('info', 'update.replace', { from: pending, to: version })
    }
    this.#found = found
    const release = this.#release
    const refusal = release && (await this.#refusalBy(() => host.refuseRelease?.(release)))
    if (refusal !== null) return this.#refuse(version, refusal)
    await this.#download()
  }

  /** Ends with the verdict on this very download, whenever the engine tells of its file. */
  async #download(): Promise<void> {
    const { engine } = this.#host
    this.#step = 'downloading'
    this.#showProgress(0)
    const verdict = new Promise<void>((resolve) => {
      // Listening starts before the download, so the event cannot be missed. Resolving with the
      // promise of #verify makes the verdict last until the verification has ended.
      this.#listeners.push(engine.once('downloaded', (release, file) => resolve(this.#verify(file, release))))
    })
    // A failed download rejects at once. A finished one still waits for the verdict, as the engine
    // may tell of the file later.
    await Promise.all([engine.download(), verdict])
  }

  async #verify(file: string, release: ReleaseDescription): Promise<void> {
    const { version } = release
    this.#step = 'verifying'
    // Until the verdict is in, quitting must not install this file.
    if (this.#host.verifyDownload) this.#status.setInstallable(false)
    const reason = await this.#refusalBy(() => this.#host.verifyDownload?.(file, release))
    if (reason === null) {
      this.#host.engine.accept()
      this.#status.setInstallable(true)
      if (!this.#status.becomeReady(version)) this.#answer(ready(version))
      return
    }
    // A file that stays does no harm: the engine has not accepted it.
    await rm(file, { force: true }).catch(() => {})
    this.#refuse(version, reason)
  }

  #refuse(version: string, reason: string): void {
    this.#status.setInstallable(false)
    this.#host.log('error', 'update.refused', { version, reason })
    const box = refused(version, reason)
    this.#status.showFailure(box.detail)
    this.#answer(box)
  }

  /** The host's reason to refuse the release; one that fails to judge it refuses it too. */
  async #refusalBy(judge: () => Soon<string | null> | undefined): Promise<string | null> {
    try {
      return (await judge()) ?? null
    } catch (error) {
      this.#host.log('warn', 'update.uncheckable', logged(error))
      return uncheckable(error)
    }
  }

  #showProgress(percent: number): void {
    const shown = this.#status.current
    // 37.1 and 37.4 both arrive here as 37, and the second changes nothing.
    if (!this.#found || (shown.kind === 'downloading' && shown.percent === percent)) return
    this.#status.showUnlessReady({ kind: 'downloading', version: this.#found.version, percent })
  }

  #beCurrent(): void {
    this.#status.showUnlessReady({ kind: 'current', checkedAt: this.#host.clock.now() })
    this.#answer(upToDate(this.#host))
  }

  #beIdle(): void {
    this.#status.showUnlessReady({ kind: 'idle' })
  }

  #fail(error: unknown): void {
    // After a cut, an error is the expected end of a cancelled download, so it is neither logged
    // nor told.
    if (this.#wasCut) {
      this.#beIdle()
      return
    }
    const box = checkFailed(error)
    this.#host.log('warn', 'update.failed', logged(error))
    // A ready update stays on offer when its replacement fails, so the failure goes to the log and
    // not to the shown state.
    if (this.#status.ready) this.#host.log('warn', 'update.replace_failed', logged(error))
    else this.#status.showFailure(box.detail)
    this.#answer(box)
  }

  #answer(box: UpdateBox): void {
    if (this.asked) this.#host.tell(box)
  }
}
