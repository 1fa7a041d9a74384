import { FACE_PX, type FaceSubject, faceAddress } from './face-svg'

/** Stands for the picture while a face is built. A name may spell it too, but the name comes first in the face. */
const PICTURE_SLOT = 'picture-slot'

/**
 * Face addresses, each built once. What is kept is the text around the picture, so that a logo that fifty apps
 * wear is not held fifty times.
 */
export class BuiltFaces {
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
