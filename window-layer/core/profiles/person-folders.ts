import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'

const numberOf = (name: string) => (/^[1-9]\d*$/.test(name) ? Number(name) : 0)

/**
 * Where a kept profile lies: in a folder of its own for each person, of which the highest number counts. What still comes from
 * the one before, such as a late answer with a session or the words of a page that hung, lands where nobody looks any more.
 */
export class PersonFolders {
  readonly #folder: string
  #number: number

  constructor(folder: string) {
    this.#folder = folder
    this.#number = Math.max(1, ...this.#content().map(numberOf))
    // What came late, or was left by a crash. If it cannot be deleted now, it can at the next emptying or start.
    void this.deleteFormer().catch(() => {})
  }

  get current(): string {
    return join(this.#folder, String(this.#number))
  }

  beginNext(): void {
    this.#number++
    if (!existsSync(this.#folder)) return
    try {
      mkdirSync(this.current, { mode: 0o700 })
    } catch {
      // The disk may be full. The engine makes the folder later on, when those of before are gone.
    }
  }

  async deleteFormer(): Promise<void> {
    const former = this.#content().filter((name) => numberOf(name) !== this.#number)
    await Promise.all(
      former.map((name) => rm(join(this.#folder, name), { recursive: true, force: true, maxRetries: 3 })),
    )
  }

  #content(): readonly string[] {
    return existsSync(this.#folder) ? readdirSync(this.#folder) : []
  }
}
