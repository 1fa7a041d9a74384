import { messageOf } from '@quendal/kit/message-of'
import type { Pictures } from '@quendal/window-layer/port'
import { fittedInSquare, isPicture, pictureAddress } from './app-pictures'
import { FaceDrawingEnded } from './drawings'
import { FACE_PX, type FaceSubject, faceAddress } from './face-svg'
import { pictureFileReader } from './picture-file'
import { decoderOf, type PictureKind, pictureKind } from './picture-kind'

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
  /** For what `pictures` cannot decode, or not quickly. */
  redraw(bytes: Uint8Array, kind: PictureKind): Promise<Uint8Array>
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

interface Known {
  /** A PNG, or another kind that can be decoded; null for anything else. */
  readonly bytes: Uint8Array | null
  /** As a data address; null when it is not worth showing. */
  readonly picture: string | null
}

/**
 * The faces of all apps, and the one way from an address to a picture. Each address is read once for the life of the
 * process, unless the read fails or its app is opened.
 */
export class AppFaces {
  /** Called when a picture arrives that was asked for without waiting. */
  onArrived: (() => void) | null = null

  readonly #host: AppFacesHost
  readonly #asked = new Map<string, Promise<string | null>>()
  readonly #reading = new Map<string, Promise<Known>>()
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
    const asked = this.#asked.get(address) ?? this.#ask(address).finally(() => this.#asked.delete(address))
    this.#asked.set(address, asked)
    return asked
  }

  /** Reads it anew, as a PNG to be stored. Whatever came is shown from now on, wherever the app is. */
  async pngOf(address: string): Promise<Uint8Array> {
    const before = this.#ready.get(address)
    const { bytes, picture } = await this.#read(address)
    if (before !== undefined && picture !== before) this.onArrived?.()
    if (bytes && pictureKind(bytes) === 'png') return bytes
    const decoded = bytes && this.#host.pictures.decode(bytes)
    if (!decoded) throw new Error('the icon is not a picture (PNG, WebP, JPEG, GIF or SVG)')
    return decoded.toPng()
  }

  /** Never waits: a picture that has not been read yet is null now, and `onArrived` tells of it. */
  pictureNow(address: string | null | undefined): string | null {
    if (!isReadable(address)) return null
    const known = this.#ready.get(address)
    if (known !== undefined) return known
    void this.picture(address).then((picture) => picture && this.onArrived?.())
    return null
  }

  isBeingRead(address: string | null | undefined): boolean {
    return isReadable(address) && this.#asked.has(address)
  }

  faceNow({ name, kind, icon }: FacedApp, size?: number): string {
    return this.#faces.addressOf({ name, kind, picture: this.pictureNow(icon) }, size)
  }

  async face({ name, kind, icon }: FacedApp, size?: number): Promise<string> {
    return this.#faces.addressOf({ name, kind, picture: await this.picture(icon) }, size)
  }

  /** Until the picture at the app's address has come, the one that is stored with the app stands in. */
  faceWithStored({ name, kind, icon }: FacedApp, file: string | null | undefined, size?: number): string {
    const picture = this.pictureNow(icon) ?? (file ? this.#storedPicture(file) : null)
    return this.#faces.addressOf({ name, kind, picture }, size)
  }

  faceFromFile(app: FacedApp, file: string | null | undefined, size?: number): string {
    return this.#faces.addressOf(this.subjectFromFile(app, file), size)
  }

  /** For an installed app, whose picture is a file. */
  subjectFromFile({ name, kind }: FacedApp, file: string | null | undefined): FaceSubject {
    return { name, kind, picture: file ? this.#storedPicture(file) : null }
  }

  async #ask(address: string): Promise<string | null> {
    try {
      return (await this.#read(address)).picture
    } catch (error) {
      if (!(error instanceof FaceDrawingEnded)) this.#host.onProblem(`${address}: ${messageOf(error)}`)
      return null
    }
  }

  /** Whoever asks while it is being read shares that read. */
  #read(address: string): Promise<Known> {
    const read = this.#reading.get(address) ?? this.#readNow(address).finally(() => this.#reading.delete(address))
    this.#reading.set(address, read)
    return read
  }

  async #readNow(address: string): Promise<Known> {
    const { read, redraw, pictures } = this.#host
    const answer = await read(address)
    if (isWebPage(answer.bytes)) throw new Error('answered a web page, not a picture')
    const kind = pictureKind(answer.bytes)
    const decoder = decoderOf(answer.bytes, kind)
    const bytes = kind && decoder === 'engine' ? await redraw(answer.bytes, kind) : answer.bytes
    const decoded = decoder && pictures.decode(bytes)
    const picture = isPicture(decoded, answer.header) ? pictureAddress(bytes) : null
    this.#ready.set(address, picture)
    return { bytes: decoded && bytes, picture }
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
