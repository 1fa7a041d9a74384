import { asError } from './as-error'
import { copyPlainInstead, type RichCopyOptions } from './rich'
import type { CopyOptions } from './text'
import { canWriteItems, textPart } from './write-items'

const FAILURE = 'Failed to copy image'
const PNG = 'image/png'

/** A picture, a promise of one, or the address of one. */
export type ImageSource = Blob | Promise<Blob> | string

interface ImageWithText {
  readonly image: ImageSource
  readonly text: string
}

/** Copies the picture, always as PNG, which is the one kind that every browser takes. */
export async function copyImageToClipboard(image: ImageSource, options: CopyOptions = {}): Promise<boolean> {
  const { notify, successMessage, failureMessage = FAILURE } = options
  const failure = await writeImageToClipboard(image)
  if (failure) {
    console.error(FAILURE, failure)
    notify?.(failureMessage, 'error')
    return false
  }
  if (successMessage) notify?.(successMessage, 'success')
  return true
}

/** Copies the picture with a text twin, or the text alone where the picture can't be copied. */
export async function copyImageWithText(
  { image, text }: ImageWithText,
  options: RichCopyOptions = {},
): Promise<boolean> {
  const failure = await writeImageToClipboard(image, text)
  if (failure) {
    console.warn('Image clipboard write unavailable or refused', failure)
    const reason = 'this browser could not copy the image, so only the text was copied'
    return copyPlainInstead(text, options, reason)
  }
  if (options.successMessage) options.notify?.(options.successMessage, 'success')
  return true
}

/** Answers why the picture could not be written; nothing when it was. */
export async function writeImageToClipboard(image: ImageSource, text?: string): Promise<Error | undefined> {
  // Whoever made the promise awaits it here; where nothing is written, its rejection must not count as unhandled.
  if (image instanceof Promise) image.catch(() => {})
  if (!canWriteItems()) return new Error('This browser cannot copy images')
  const png = imageAsPng(image)
  png.catch(() => {})
  try {
    const parts = { [PNG]: png, ...(text !== undefined && { 'text/plain': textPart(text) }) }
    await navigator.clipboard.write([new ClipboardItem(parts)])
    return undefined
  } catch (error) {
    return asError(error, FAILURE)
  }
}

async function imageAsPng(image: ImageSource): Promise<Blob> {
  const blob = typeof image === 'string' ? await fetchedImage(image) : await image
  if (blob.type === PNG) return blob
  if (typeof createImageBitmap !== 'function' || typeof document === 'undefined') {
    throw new Error(`Cannot convert ${blob.type || 'this image'} to PNG here`)
  }
  const bitmap = await createImageBitmap(blob)
  const canvas = Object.assign(document.createElement('canvas'), { width: bitmap.width, height: bitmap.height })
  const drawing = canvas.getContext('2d')
  if (!drawing) throw new Error('No 2D canvas to convert the image')
  drawing.drawImage(bitmap, 0, 0)
  bitmap.close()
  const png = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, PNG))
  if (!png) throw new Error('Could not encode the image as PNG')
  return png
}

async function fetchedImage(address: string): Promise<Blob> {
  const answer = await fetch(address)
  if (!answer.ok) throw new Error(`Could not load the image (${answer.status})`)
  return answer.blob()
}
