import { readdirSync, renameSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { assertSafeKey, isSafeKey } from '../pointer'
import { everyStep } from '../steps'
import { type LauncherApp, launcherLink } from './bundle-text'
import { bundleFor, fillBundle, isOwnBundle, tellLaunchServices } from './bundles'
import type { LauncherHost, RunProgram } from './mac-host'
import { iconSignature, readStamp, type Stamp, sameStamp, writeStamp } from './stamp'

/** Ends the making of a launcher when the application quits or the app is removed. */
class LauncherStopped extends Error {
  override readonly name = 'LauncherStopped'

  constructor() {
    super('My Orvek is quitting: the launcher was not made.')
  }
}

const removeFolder = (folder: string) => rmSync(folder, { recursive: true, force: true })

/** One small application bundle for each app, which a person can keep in the Dock. */
export class MacLaunchers {
  readonly #host: LauncherHost
  #stopped = false
  /**
   * For each key, how often it was removed in this run. A launcher whose making was asked for before a removal is not
   * made.
   */
  readonly #removals = new Map<string, number>()
  /** For each key with work under way, the end of all of it. Makes wait for it: they share one hidden folder. */
  readonly #work = new Map<string, Promise<unknown>>()

  constructor(host: LauncherHost) {
    this.#host = host
  }

  /** The quit has begun: no launcher is made from now on. */
  stop(): void {
    this.#stopped = true
  }

  async settled(): Promise<void> {
    await Promise.all(this.#work.values())
  }

  stampFile(key: string): string {
    assertSafeKey(key)
    return join(this.#host.dataRoot, key, 'launcher.json')
  }

  stamp(key: string): Stamp | null {
    return isSafeKey(key) ? readStamp(this.stampFile(key)) : null
  }

  /** The bundle of the app's launcher, when it has one. */
  existing(key: string): string | null {
    const bundle = this.stamp(key)?.bundle
    return bundle && isOwnBundle(this.#host, bundle, key) ? bundle : null
  }

  current(app: LauncherApp): boolean {
    const stamp = this.stamp(app.key)
    return stamp !== null && this.existing(app.key) !== null && sameStamp(stamp, this.#stampFor(app))
  }

  /** The keys that have a launcher's record, whether their apps are installed or only listed. */
  keys(): string[] {
    try {
      return readdirSync(this.#host.dataRoot).filter(isSafeKey)
    } catch {
      // The folder comes with the first launcher.
      return []
    }
  }

  /** True when the launcher was made now; false when it was current, or the quit or a removal came between. */
  async ensure(app: LauncherApp): Promise<boolean> {
    assertSafeKey(app.key)
    const removals = this.#removals.get(app.key)
    const removed = () => this.#removals.get(app.key) !== removals
    const make = Promise.resolve(this.#work.get(app.key)).then(() =>
      this.#stopped || removed() || this.current(app) ? false : this.#make(app, removed),
    )
    this.#track(app.key, make)
    try {
      return await make
    } catch (error) {
      if (error instanceof LauncherStopped) return false
      throw error
    }
  }

  remove(key: string): Promise<void> {
    return this.#removeInTurn([key])
  }

  /** Also those that are only being made. */
  removeAllBut(keep: Iterable<string>): Promise<void> {
    const kept = new Set(keep)
    return this.#removeInTurn(this.#knownKeys().filter((key) => !kept.has(key)))
  }

  /** The given ones, and every other that has a record or is being made. */
  removeAll(keys: readonly string[]): Promise<void> {
    return this.#removeInTurn([...keys, ...this.#knownKeys()])
  }

  #knownKeys(): string[] {
    return [...this.keys(), ...this.#work.keys()]
  }

  #track(key: string, work: Promise<unknown>): void {
    const all = Promise.allSettled([this.#work.get(key), work]).then(() => {
      if (this.#work.get(key) === all) this.#work.delete(key)
      this.#host.onChanged?.()
    })
    this.#work.set(key, all)
  }

  #stampFor(app: LauncherApp): Stamp {
    const host = this.#host
    return {
      version: host.version,
      name: app.name,
      bundle: bundleFor(host, app, this.stamp(app.key)),
      icon: iconSignature(app.iconPng),
      link: launcherLink(host, app),
      realBundle: host.realBundle,
    }
  }

  async #make(app: LauncherApp, removed: () => boolean): Promise<boolean> {
    const assertStillOn = () => {
      if (this.#stopped || removed()) throw new LauncherStopped()
    }
    const run: RunProgram = async (command, args) => {
      assertStillOn()
      await this.#host.run(command, args)
    }
    // Taken before the icon is read, so that a face drawn meanwhile leaves the launcher out of date.
    const stamp = this.#stampFor(app)
    const old = this.existing(app.key)
    if (old !== null && old !== stamp.bundle) removeFolder(old)

    const hidden = join(this.#host.launchersDir, `.${app.key}.making`)
    let bundle: string
    try {
      removeFolder(hidden)
      await fillBundle({ ...this.#host, run }, app, hidden)
      assertStillOn()
      // Another app's make may have taken the place while the tools ran.
      bundle = bundleFor(this.#host, app, stamp)
      removeFolder(bundle)
      renameSync(hidden, bundle)
    } finally {
      removeFolder(hidden)
    }
    writeStamp(this.stampFile(app.key), { ...stamp, bundle })
    await tellLaunchServices(this.#host, 'register', bundle)
    if (!removed()) return true
    await this.#discard(app.key, bundle)
    return false
  }

  /**
   * All keys count as removed at once, though they go one after another: a make asked for before is void,
   * and one asked for afterwards waits, or it would find the launcher current just before it goes.
   */
  #removeInTurn(keys: readonly string[]): Promise<void> {
    let turn: Promise<unknown> = Promise.resolve()
    const removals = [...new Set(keys)].map((key) => {
      this.#removals.set(key, (this.#removals.get(key) ?? 0) + 1)
      const removal = turn.then(() => this.#discard(key, this.existing(key)))
      turn = Promise.allSettled([removal])
      this.#track(key, removal)
      return () => removal
    })
    return everyStep(removals)
  }

  async #discard(key: string, bundle: string | null): Promise<void> {
    const data = dirname(this.stampFile(key))
    if (bundle !== null) {
      await tellLaunchServices(this.#host, 'unregister', bundle)
      if (isOwnBundle(this.#host, bundle, key)) removeFolder(bundle)
    }
    removeFolder(data)
  }
}
