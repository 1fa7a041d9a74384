import { createHash } from 'node:crypto'
import { existsSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import type { DesktopWindow, MenuItem, Pictures } from '@quendal/window-layer/port'
import { pictureStem } from '../pointer'
import { readWholeFile, writeWholeFile } from '../whole-file'
import type { FaceDrawings, MarkupAt } from './drawings'
import { MAC_CANVAS, MAC_INSET } from './mac-icon'
import { pictureFileReader } from './picture-file'

const FACE_PX = 256
const MENU_POINTS = 16
/** Sharp on a dense screen. */
const MENU_SCALE = 2

interface FaceFilesHost extends Pick<FaceDrawings, 'drawSvg'> {
  readonly pictures: Pictures
}

export function faceSignature(svgAt: MarkupAt): string {
  return createHash('sha256').update(svgAt(100)).digest('hex')
}

/** Each installed app's face as two bitmaps, with a signature that tells when they have to be drawn again. */
export class FaceFiles {
  readonly #folder: string
  readonly #host: FaceFilesHost
  readonly #menuIconIn: (file: string) => MenuItem['icon']

  constructor(iconsFolder: string, host: FaceFilesHost) {
    this.#folder = iconsFolder
    this.#host = host
    this.#menuIconIn = pictureFileReader(host.pictures, (face) => {
      const side = MENU_POINTS * MENU_SCALE
      const png = face?.resize({ width: side, height: side }).toPng()
      return png && { png: Buffer.from(png).toString('base64'), scaleFactor: MENU_SCALE }
    })
  }

  file(key: string): string {
    return join(this.#folder, `${pictureStem(key)}-face.png`)
  }

  macFile(key: string): string {
    return join(this.#folder, `${pictureStem(key)}-face-mac.png`)
  }

  signatureFile(key: string): string {
    return join(this.#folder, `${pictureStem(key)}-face.sig`)
  }

  files(key: string): string[] {
    return [this.file(key), this.macFile(key), this.signatureFile(key)]
  }

  has(key: string): boolean {
    return existsSync(this.file(key)) && existsSync(this.macFile(key))
  }

  current(key: string, svgAt: MarkupAt): boolean {
    // A signature that cannot be read is as good as none: the face is drawn again.
    return this.has(key) && nullIfThrown(() => readWholeFile(this.signatureFile(key))) === faceSignature(svgAt)
  }

  /** A drawing that fails changes no file. */
  async write(window: DesktopWindow, key: string, svgAt: MarkupAt): Promise<void> {
    const face = await this.#host.drawSvg(window, svgAt, FACE_PX)
    const macFace = await this.#host.drawSvg(window, svgAt, MAC_CANVAS, 1 - 2 * MAC_INSET)
    // While the pictures change there is no signature, so that a write that stops halfway matches no face.
    rmSync(this.signatureFile(key), { force: true })
    writeWholeFile(this.file(key), face.toPng())
    writeWholeFile(this.macFile(key), macFace.toPng())
    writeWholeFile(this.signatureFile(key), faceSignature(svgAt))
  }

  menuIcon(key: string): MenuItem['icon'] {
    return this.#menuIconIn(this.file(key))
  }
}
