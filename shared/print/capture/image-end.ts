/** Waits until the image is there, has failed, or takes longer than this. */
export function imageEnd(image: HTMLImageElement, longestMs: number): Promise<'loaded' | 'failed' | 'late'> {
  const isThere = () => (image.naturalWidth > 0 ? 'loaded' : 'failed')
  // One far down would only load when somebody scrolls to it.
  image.loading = 'eager'
  if (image.complete) return Promise.resolve(isThere())
  return new Promise((resolve) => {
    const timer = setTimeout(() => resolve('late'), longestMs)
    const end = () => {
      clearTimeout(timer)
      resolve(isThere())
    }
    image.addEventListener('load', end, { once: true })
    image.addEventListener('error', end, { once: true })
  })
}
