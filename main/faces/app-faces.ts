import { messageOf } from '@quendal/kit/message-of'
import type { Pictures } from '@quendal/window-layer/port'
import { fittedInSquare, isPicture, pictureAddress } from './app-pictures'
import { FACE_PX, type FaceSubject, faceAddress } from './face-svg'
import { pictureFileReader } from './picture-file'
import { pictureKind } from './picture-kind'

const STORED_PICTURE_PX = 128

export interface ReadPicture {
  readonly bytes: Uint8Array
  /** The first value of the response's `x-orvek-icon` header. */
  readonly header?: string | null
}

export interface AppFacesHost {
  read(address: string): Promise<ReadPicture>
  /** Told of each read that fails. */
  onProblem(message: string): void
  readonly pictures: Pictures
}

export interface FacedApp extends Omit<FaceSubject, 'picture'> {
  /** The https address of its picture. */
  readonly icon?: string | null
}

const isReadable = (address: string | null | undefined): address is string => address?.startsWith('https://') === true

/**
 * Whether a hotel's sign-in page or a host's error page came in place of the picture, which is then read again later.
 */
const isWebPage = (bytes: Uint8Array) =>
  pictureKind(bytes) === null && /^\s*</.test(Buffer.from(bytes.subarray(0, 512)).toString('utf8'))

/** The faces of all apps. Each picture address is read once for the life of the process, unless the read fails. */
export class AppFaces {
  /** Called when a picture arrives that was asked for without waiting. */
  onArrived: (() => void) | null = null

  readonly #host: AppFacesHost
  readonly #reading = new Map<string, Promise<string | null>>()
  readonly #ready = new Map<string, string | null>()
  readonly #faces = new FaceAddresses()
  readonly #storedPicture: (file: string) => string | null

  constructor(host: AppFacesHost) {
    this.#host = host
    this.#storedPicture = pictureFileReader(host.pictures, (stored) =>
      isPicture(stored) ? pictureAddress(fittedInSquare(host.pictures, stored, STORED_PICTURE_PX).toPng()) : null,
    )
  }

  /** The picture as a data address; null when there is none worth showing. */
  async picture(address: string | null | undefined): Promise<string | null> {
    if (!isReadable(address)) return null
    const known = this.#ready.get(address)
    if (known !== undefined) return known
    const read = this.#reading.get(address) ?? this.#read(address).finally(() => this.#reading.delete(address))
    this.#reading.set(address, read)
    return read
  }

  /** Never waits: a picture that has not been read yet is null now, and `onArrived` tells of it. */
  pictureNow(address: string | null | undefined): string | null {
    if (!isReadable(address)) return null
    const known = this.#ready.get(address)
    if (known !== undefined) return known
    void this.picture(address).then((picture) => picture && this.onArrived?.())
    return null
  }

  faceNow({ name, kind, icon }: FacedApp, size?: number): string {
    return this.#faces.addressOf({ name, kind, picture: this.pictureNow(icon) }, size)
  }

  async face({ name, kind, icon }: FacedApp, size?: number): Promise<string> {
    return this.#faces.addressOf({ name, kind, picture: await this.picture(icon) }, size)
  }

  faceFromFile(app: FacedApp, file: string | null | undefined, size?: number): string {
    return this.#faces.addressOf(this.subjectFromFile(app, file), size)
  }

  /** For an installed app, whose picture is a file. */
  subjectFromFile({ name, kind }: FacedApp, file: string | null | undefined): FaceSubject {
    return { name, kind, picture: file ? this.#storedPicture(file) : null }
  }

  async #read(address: string): Promise<string | null> {
    try {
      const { bytes, header } = await this.#host.read(address)
      if (isWebPage(bytes)) throw new Error('answered a web page, not a picture')
      const picture = isPicture(this.#host.pictures.decode(bytes), header) ? pictureAddress(bytes) : null
      this.#ready.set(address, picture)
      return picture
    } catch (error) {
      this.#host.onProblem(`${address}: ${messageOf(error)}`)
      return null
    }
  }
}

/** Stands for the picture while a face is made. A name may spell it too, but the name comes first in the face. */
const PICTURE_SLOT = 'picture-slot'

/**
 * Face addresses, each made once. It remembers only the text around the picture, so that a logo that fifty apps wear
 * does not fill the memory fifty times.
 */
class FaceAddresses {
  readonly #frames = new Map<string, readonly [before: string, after: string]>()

  /** `picture` is a base64 address, which needs no escaping in markup. */
  addressOf({ name, kind, picture }: FaceSubject, size = FACE_PX): string {
    const key = JSON.stringify([name, kind, Boolean(picture), size])
    let frame = this.#frames.get(key)
    if (!frame) {
      const face = faceAddress({ name, kind, picture: picture && PICTURE_SLOT }, size)
      const slot = picture ? face.lastIndexOf(PICTURE_SLOT) : face.length
      frame = [face.slice(0, slot), face.slice(slot + PICTURE_SLOT.length)]
      this.#frames.set(key, frame)
    }
    return frame[0] + encodeURIComponent(picture ?? '') + frame[1]
  }
}
