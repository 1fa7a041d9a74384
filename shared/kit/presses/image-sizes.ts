import { globalSlot } from '../global-slot'

interface SeenSize {
  readonly width: number
  readonly height: number
  /** That of the image itself, whatever room it has in the page. */
  readonly own: string
}

/** Each image in the size in which the person has last seen it. */
const seenSizes = () => globalSlot('quendal.kit.seen-image-sizes', () => new Map<HTMLImageElement, SeenSize>())

const ownSizeOf = ({ naturalWidth, naturalHeight }: HTMLImageElement) => `${naturalWidth} ${naturalHeight}`

/**
 * Calls back before the page draws the image in another size of its own, and once it has failed. Whoever has written it, or runs
 * its server, chooses these moments, and there can be many.
 */
export function watchImageSize(image: HTMLImageElement, onChange: () => void): () => void {
  const sizes = seenSizes()
  const observer = new ResizeObserver(() => {
    const seen = sizes.get(image)
    const own = ownSizeOf(image)
    if (seen && seen.own !== own) onChange()
    sizes.set(image, { width: image.offsetWidth, height: image.offsetHeight, own })
  })
  observer.observe(image)
  // Before React hears of it, and draws something else in its place.
  image.addEventListener('error', onChange, true)
  return () => {
    observer.disconnect()
    image.removeEventListener('error', onChange, true)
    sizes.delete(image)
  }
}

const changedSizes = () =>
  [...seenSizes()].filter(
    ([image, { width, height, own }]) =>
      ownSizeOf(image) !== own && (image.offsetWidth !== width || image.offsetHeight !== height),
  )

/** Whether an image has changed that the page hasn't drawn yet. */
export const hasUnseenSizes = (): boolean => changedSizes().length > 0

/** Reads the page while all images have the sizes in which they were last seen. */
export function withSeenSizes<Answer>(read: () => Answer): Answer {
  const changed = changedSizes()
  const styles = changed.map(([{ style }]) => style.cssText)
  for (const [{ style }, { width, height }] of changed) {
    Object.assign(style, { width: `${width}px`, height: `${height}px` })
  }
  const answer = read()
  for (const [index, [{ style }]] of changed.entries()) style.cssText = styles[index] ?? ''
  return answer
}
