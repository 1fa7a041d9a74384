import type { Bounds, Size } from './geometry'

/** A decoded picture. Every operation returns at once, and the same picture always gives the same bytes. */
export interface Picture extends Size {
  /** RGBA, row by row, not premultiplied. */
  pixels(): Uint8Array
  crop(area: Bounds): Picture
  /** At the best quality. */
  resize(size: Size): Picture
  toPng(): Uint8Array
}

export interface Pictures {
  /** A PNG, JPEG or WebP; null for anything else, for a damaged file and for more than 64 million pixels. */
  decode(bytes: Uint8Array): Picture | null
  fromPixels(size: Size, rgba: Uint8Array): Picture
}

export interface Drawing {
  /** An HTML document. Its scripts do not run, and it loads nothing but `data:` addresses. */
  readonly markup: string
  readonly size: Size
  /** Takes the view down; the drawing rejects with the signal's reason. */
  readonly signal?: AbortSignal
}

/**
 * Draws markup on a transparent ground, in a view that is in no window and is gone afterwards. The picture is
 * finished when, after the load, two paints in a row are equal and not empty; one second after the load the
 * newest paint that is not empty counts. Markup that paints nothing is waited for until the signal ends it.
 */
export type DrawOffScreen = (drawing: Drawing) => Promise<Picture>
