import { spawn } from 'node:child_process'
import { existsSync, readdirSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { Emitter } from '../emitter'
import type { App, InstallOptions, UpdateCheck, UpdateEngine, UpdateEvents } from '../port'
import type { Offer } from './feed'
import { installDeb, replaceFile } from './install'
import type { Network } from './request'

export interface LinuxUpdatesWorld extends Network {
  readonly app: Pick<App, 'version' | 'executable' | 'resourcesFolder' | 'args' | 'quit' | 'on'>
  readonly env: NodeJS.ProcessEnv
}

/** The update engine of a packaged copy: the one-file form where `APPIMAGE` names that file, else the `.deb`. */
export class LinuxUpdates extends Emitter<UpdateEvents> implements UpdateEngine {
  autoDownload = true
  installOnQuit = true

  readonly #world: LinuxUpdatesWorld
  #configuration: string
  #found: { readonly offer: Offer; readonly cancelled: AbortSignal } | null = null
  #downloaded: string | null = null
  #accepted: string | null = null
  #installing = false
  #restart = false

  constructor(world: LinuxUpdatesWorld) {
    super()
    this.#world = world
    this.#configuration = join(world.app.resourcesFolder, 'app-update.yml')
    world.app.on('will-quit', () => this.#atQuit())
  }

  followConfiguration(file: string): void {
    this.#configuration = file
  }

  async check(): Promise<UpdateCheck> {
    const { app, env } = this.#world
    const download = new AbortController()
    this.emit('checking')
    try {
      // Loaded only now, with its libraries: no window should wait for them.
      const { readFeed } = await import('./feed')
      const offer = await readFeed({ ...this.#world, form: env.APPIMAGE ? 'one-file' : 'deb' }, this.#configuration)
      const available = offer.isNewerThan(app.version)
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
    this.#downloaded = offer.file
    this.emit('downloaded', offer.release, offer.file)
  }

  accept(): void {
    this.#accepted = this.#downloaded
    if (this.#accepted) this.#clearDownloads(dirname(this.#accepted), null)
  }

  /** Installs first and quits after it, so that a failure or a no leaves the running copy as it is. */
  async quitAndInstall({ restart }: InstallOptions): Promise<boolean> {
    if (!(await this.#install())) return false
    this.#restart = restart
    this.#world.app.quit()
    return true
  }

  /** Replacing one file, and telling of its failure, is over when this returns: at a quit nothing runs later. */
  async #install(): Promise<boolean> {
    const { env } = this.#world
    const file = this.#accepted
    this.#installing = true
    try {
      if (!file || !existsSync(file)) throw new Error('its download is no longer there')
      if (env.APPIMAGE) replaceFile(env.APPIMAGE, file)
      else if (!(await installDeb(file, env))) return false
      this.#accepted = null
      rmSync(file, { force: true })
      return true
    } catch (error) {
      throw this.#told(error)
    } finally {
      this.#installing = false
    }
  }

  #atQuit(): void {
    if (this.#restart) this.#startAgain()
    // Its failure is told as an event.
    else if (this.installOnQuit && this.#accepted && !this.#installing) this.#install().catch(() => {})
  }

  /** Starts the new copy. The lock is let go of in this same turn, long before that copy asks for it. */
  #startAgain(): void {
    const { app, env } = this.#world
    // Links are left out, since they were opened when they came.
    const switches = app.args.filter((arg) => arg.startsWith('--'))
    spawn(app.executable, switches, { env, detached: true, stdio: ['ignore', 'inherit', 'inherit'] })
      .on('error', (error) => this.emit('error', error))
      .unref()
  }

  /** Deletes what earlier runs and replaced releases left. */
  #clearDownloads(folder: string, wanted: string | null): void {
    for (const name of existsSync(folder) ? readdirSync(folder) : []) {
      const file = join(folder, name)
      if (file !== this.#accepted && file !== wanted) rmSync(file, { recursive: true, force: true })
    }
  }

  #told(thrown: unknown): Error {
    const error = thrown instanceof Error ? thrown : new Error(String(thrown))
    this.emit('error', error)
    return error
  }
}
