/** Whoever draws the same page again doesn't wait for these again. */
const givenUp = new WeakSet<HTMLImageElement>()

/** Waits until the image is there, has failed, or takes longer than this. */
export function imageEnd(image: HTMLImageElement, longestMs: number): Promise<'loaded' | 'failed' | 'late'> {
  const isThere = () => (image.naturalWidth > 0 ? 'loaded' : 'failed')
  // One far down would only load when somebody scrolls to it.
  image.loading = 'eager'
  if (image.complete) return Promise.resolve(isThere())
  if (givenUp.has(image)) return Promise.resolve('late')
  return new Promise((resolve) => {
    const timer = setTimeout(() => {
      givenUp.add(image)
      resolve('late')
    }, longestMs)
    const end = () => {
      clearTimeout(timer)
      resolve(isThere())
    }
    image.addEventListener('load', end, { once: true })
    image.addEventListener('error', end, { once: true })
  })
}
