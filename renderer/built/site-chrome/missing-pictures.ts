import { useLayoutEffect } from 'react'

const pictureOf = ({ target }: Event) => (target instanceof HTMLImageElement && target.alt === '' ? target : null)

/**
 * A decorative picture that doesn't come, as a logo without a network, leaves its place empty, where the engine would
 * draw a broken one. With the network it is asked for again.
 */
export function MissingPictures() {
  useLayoutEffect(() => {
    const missing = new Set<HTMLImageElement>()
    const watching = new AbortController()
    const { signal } = watching
    // These events don't bubble, but they pass here on their way down.
    const onTheWay = { capture: true, signal }
    function hide(event: Event): void {
      const picture = pictureOf(event)
      if (!picture) return
      missing.add(picture)
      picture.style.visibility = 'hidden'
      // A page may have something to show in its place.
      picture.dataset.missing = ''
    }
    function show(event: Event): void {
      const picture = pictureOf(event)
      if (!picture || !missing.delete(picture)) return
      picture.style.visibility = ''
      delete picture.dataset.missing
    }
    function askAgain(): void {
      for (const picture of missing) {
        if (picture.isConnected) picture.src = picture.getAttribute('src') ?? ''
        else missing.delete(picture)
      }
    }
    document.addEventListener('error', hide, onTheWay)
    document.addEventListener('load', show, onTheWay)
    for (const event of ['online', 'focus']) window.addEventListener(event, askAgain, { signal })
    return () => watching.abort()
  }, [])
  return null
}
