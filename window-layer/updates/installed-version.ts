import { type FSWatcher, readFileSync, watch } from 'node:fs'
import { dirname, join } from 'node:path'
import { textFieldOf } from '@quendal/kit/unknown-value'

/** The link that the package moves to each version once that is whole. */
const CURRENT = 'current'

/**
 * Packages have three plain numbers as their versions. The library that knows all others is loaded with the first check
 * alone.
 */
export const isNewer = (version: string, than: string) => version.localeCompare(than, 'en', { numeric: true }) > 0

/** What lies where the `.deb` is installed, which another version may have replaced while this copy runs. */
export class InstalledVersion {
  readonly #home: string
  #watcher: FSWatcher | null = null

  /** `executable` starts whichever version is installed. */
  constructor(executable: string) {
    this.#home = dirname(executable)
  }

  get installUpdate(): string {
    return join(this.#home, 'resources/install-update')
  }

  /** Null for a copy that no package has installed. */
  read(): string | null {
    try {
      return textFieldOf(JSON.parse(readFileSync(join(this.#home, CURRENT, 'package.json'), 'utf8')), 'version') || null
    } catch {
      // The package may have been removed, and a copy that still runs has no part in that.
      return null
    }
  }

  /** Calls `changed` whenever another version may have been installed. A second call changes nothing. */
  watch(changed: () => void): void {
    if (this.#watcher || this.read() === null) return
    try {
      this.#watcher = watch(this.#home, { persistent: false }, (_event, name) => {
        if (name === CURRENT) changed()
      })
      // Each check looks too, so a watch that fails costs no more than some time.
      this.#watcher.on('error', () => this.#watcher?.close())
    } catch {
      // The system has no watch left to give.
    }
  }
}
