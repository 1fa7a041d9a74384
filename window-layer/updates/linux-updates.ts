import { spawn } from 'node:child_process'
import { existsSync, readdirSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import { Emitter } from '../emitter'
import type { App, InstallOptions, InstallOutcome, UpdateCheck, UpdateEngine, UpdateEvents } from '../port'
import type { Offer } from './feed'
import { installDeb, replaceFile, type Verified } from './install'
import { InstalledVersion, isNewer } from './installed-version'
import { readOneFile, readPackage } from './package-file'
import type { PackageForm } from './release'
import type { Network } from './request'

/** A person who has waited longer than this may have gone back to work. */
const A_MOMENT_MS = 5000

export interface LinuxUpdatesWorld extends Network {
  readonly app: Pick<App, 'version' | 'executable' | 'resourcesFolder' | 'args' | 'quit' | 'on'>
  readonly env: NodeJS.ProcessEnv
  /** Of the running copy. */
  readonly packageName: string
}

/** The update engine of a packaged copy: the one-file form where `APPIMAGE` names that file, else the `.deb`. */
export class LinuxUpdates extends Emitter<UpdateEvents> implements UpdateEngine {
  autoDownload = true
  installOnQuit = true

  readonly #world: LinuxUpdatesWorld
  #configuration: string
  #found: { readonly offer: Offer; readonly cancelled: AbortSignal } | null = null
  #downloaded: Offer | null = null
  #accepted: Offer | null = null
  #installing = false
  #restart = false
  readonly #installed: InstalledVersion
  /** The version that lies in this copy's place and is newer. */
  #replacedBy: string | null = null

  constructor(world: LinuxUpdatesWorld) {
    super()
    this.#world = world
    this.#installed = new InstalledVersion(world.app.executable)
    this.#configuration = join(world.app.resourcesFolder, 'app-update.yml')
    world.app.on('will-quit', () => this.#atQuit())
    // Each start of the new copy comes here, and it is the person who waits for a window.
    world.app.on('second-start', () => this.#noticeReplacement(true))
  }

  get asksForPassword(): boolean {
    return this.#form === 'deb' && !this.#isInstalled()
  }

  followConfiguration(file: string): void {
    this.#configuration = file
  }

  async check(): Promise<UpdateCheck> {
    const download = new AbortController()
    this.#noticeReplacement()
    this.emit('checking')
    try {
      // Loaded only now, with its libraries: no window should wait for them.
      const { readFeed } = await import('./feed')
      const offer = await readFeed({ ...this.#world, form: this.#form }, this.#configuration)
      const available = offer.isNewerThan(this.#newest)
      this.#found = available ? { offer, cancelled: download.signal } : null
      this.#clearDownloads(dirname(offer.file), available ? offer.file : null)
      if (available) this.emit('available', offer.release)
      else this.emit('none')
      // Its failure is told as an event.
      if (available && this.autoDownload) this.download().catch(() => {})
      return { available, version: offer.release.version, cancel: () => download.abort() }
    } catch (error) {
      throw this.#told(error)
    }
  }

  async download(): Promise<void> {
    if (!this.#found) throw this.#told(new Error('no update has been found'))
    const { offer, cancelled } = this.#found
    try {
      await offer.download(cancelled, (percent) => this.emit('progress', percent))
    } catch (error) {
      if (!cancelled.aborted) throw this.#told(error)
    }
    cancelled.throwIfAborted()
    this.#downloaded = offer
    this.emit('downloaded', offer.release, offer.file)
  }

  async misfit(file: string): Promise<string | null> {
    const found = await readPackage(file)
    if (!found) return 'it is no application'
    if (found.form !== this.#form) return 'it is made for copies that were installed in another way'
    return found.name === this.#world.packageName ? null : `it is another application (${found.name})`
  }

  accept(): void {
    this.#accepted = this.#downloaded
    if (this.#accepted) this.#clearDownloads(dirname(this.#accepted.file), null)
  }

  /** Installs first and quits after it, so that a failure or a no leaves the running copy as it is. */
  async quitAndInstall({ restart }: InstallOptions): Promise<InstallOutcome> {
    const outcome: InstallOutcome = this.#isInstalled() ? { kind: 'quitting' } : await this.#install()
    if (outcome.kind !== 'quitting') return outcome
    this.#restart = restart
    this.#world.app.quit()
    return outcome
  }

  get #form(): PackageForm {
    return this.#world.env.APPIMAGE ? 'one-file' : 'deb'
  }

  /** The newest version that this copy has no need of: its own, the one in its place, or one that could not start. */
  get #newest(): string {
    const { app, env } = this.#world
    if (this.#replacedBy !== null) return this.#replacedBy
    const failed = env.COMPANY_APP_FAILED_VERSION
    return failed && isNewer(failed, app.version) ? failed : app.version
  }

  /** Whether the newest version that this copy knows of lies in its place already. */
  #isInstalled(): boolean {
    if (this.#replacedBy === null) return false
    return !this.#accepted || !isNewer(this.#accepted.release.version, this.#replacedBy)
  }

  /** The system's own updates, and people at a console, replace a package while it runs. */
  #noticeReplacement(again = false): void {
    const { resourcesFolder } = this.#world.app
    if (this.#form !== 'deb') return
    this.#installed.watch(() => this.#noticeReplacement())
    const version = this.#installed.read()
    if (this.#installing || version === null) return
    // A package that was removed took this copy's files with it, and may have come back in the same version.
    const urgent = !existsSync(resourcesFolder)
    if (urgent ? version === this.#replacedBy && !again : !isNewer(version, this.#newest)) return
    this.#replacedBy = version
    this.emit('replaced', version, urgent)
  }

  async #install(): Promise<InstallOutcome> {
    const { env } = this.#world
    this.#installing = true
    try {
      if (env.APPIMAGE) this.#replaceOneFile(env.APPIMAGE)
      else {
        const verified = this.#verified()
        const { version, orvekSignature } = verified.release
        const deb = { ...verified, signature: stringOrEmpty(orvekSignature) }
        const outcome = await installDeb(deb, this.#installed.installUpdate, env)
        if (outcome.kind === 'not-allowed') return outcome
        this.#replacedBy = version
        if (outcome.tookMs > A_MOMENT_MS) {
          this.#forgetAccepted()
          return { kind: 'installed' }
        }
      }
      this.#forgetAccepted()
      return { kind: 'quitting' }
    } catch (error) {
      throw this.#told(error)
    } finally {
      this.#installing = false
    }
  }

  /** Unless the person has put a still newer version there by hand, while this copy ran. */
  #replaceOneFile(file: string): void {
    const verified = this.#verified()
    const found = readOneFile(file)
    if (!found || !isNewer(found.version, verified.release.version)) replaceFile(file, verified)
  }

  #verified(): Verified & Pick<Offer, 'release'> {
    if (!this.#accepted || !existsSync(this.#accepted.file)) throw new Error('Its download is no longer there.')
    const { file, release } = this.#accepted
    return { file, release, sha512: release.sha512 }
  }

  #forgetAccepted(): void {
    if (this.#accepted) rmSync(this.#accepted.file, { force: true })
    this.#accepted = null
  }

  /** All of it is over when this returns: at a quit nothing runs later. */
  #atQuit(): void {
    const { APPIMAGE } = this.#world.env
    if (this.#restart) this.#startAgain()
    if (this.#restart || this.#installing || !this.installOnQuit || !this.#accepted || !APPIMAGE) return
    try {
      this.#replaceOneFile(APPIMAGE)
      this.#forgetAccepted()
    } catch (error) {
      this.emit('missed', this.#accepted.release.version, this.#told(error))
    }
  }

  /** Starts the new copy. The lock is let go of in this same turn, long before that copy asks for it. */
  #startAgain(): void {
    const { app, env } = this.#world
    // Links are left out, since they were opened when they came.
    const switches = app.args.filter((arg) => arg.startsWith('--'))
    spawn(env.APPIMAGE || app.executable, switches, { env, detached: true, stdio: ['ignore', 'inherit', 'inherit'] })
      .on('error', (error) => this.emit('error', error))
      .unref()
  }

  /** Deletes what earlier runs and replaced releases left. */
  #clearDownloads(folder: string, wanted: string | null): void {
    for (const name of existsSync(folder) ? readdirSync(folder) : []) {
      const file = join(folder, name)
      const isWanted = wanted !== null && file.startsWith(wanted)
      if (file !== this.#accepted?.file && !isWanted) rmSync(file, { recursive: true, force: true })
    }
  }

  #told(thrown: unknown): Error {
    const error = thrown instanceof Error ? thrown : new Error(String(thrown))
    this.emit('error', error)
    return error
  }
}
