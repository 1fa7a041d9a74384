import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { Pictures } from '@quendal/window-layer/port'
import { writeWholeFile } from '../whole-file'
import type { PictureKind } from './picture-kind'

/** More than the apps of one person show. */
export const MOST_DRAWINGS = 200

type Draw = (bytes: Uint8Array, kind: PictureKind) => Promise<Uint8Array>

/**
 * The pictures that only the engine can draw, on the disk by what they were drawn from. Each drawing takes a page process,
 * which would otherwise compete with the first windows at every start.
 */
export class DrawnPictures {
  readonly #folder: string
  readonly #pictures: Pictures
  readonly #drawNow: Draw

  constructor(folder: string, pictures: Pictures, draw: Draw) {
    this.#folder = folder
    this.#pictures = pictures
    this.#drawNow = draw
  }

  readonly draw: Draw = async (bytes, kind) => {
    const file = join(this.#folder, `${createHash('sha256').update(kind).update(bytes).digest('hex')}.png`)
    const stored = nullIfThrown(() => readFileSync(file))
    // A power cut can leave a part of one.
    if (stored && this.#pictures.decode(stored)) return stored
    const drawn = await this.#drawNow(bytes, kind)
    try {
      this.#store(file, drawn)
    } catch {
      // As on a full disk: it is drawn again at the next start.
    }
    return drawn
  }

  /** They tell which apps the person had. */
  forget(): void {
    try {
      rmSync(this.#folder, { recursive: true, force: true })
    } catch {
      // No sign-out may stop here. What stays names neither an app nor a person.
    }
  }

  #store(file: string, drawn: Uint8Array): void {
    writeWholeFile(file, drawn, { flush: false })
    const files = readdirSync(this.#folder).map((name) => join(this.#folder, name))
    if (files.length <= MOST_DRAWINGS) return
    const byAge = files.map((path) => ({ path, at: statSync(path).mtimeMs })).sort((one, other) => one.at - other.at)
    for (const { path } of byAge.slice(0, files.length - MOST_DRAWINGS)) rmSync(path, { force: true })
  }
}
