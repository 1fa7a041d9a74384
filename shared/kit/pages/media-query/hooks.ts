import { useEffect, useState, useSyncExternalStore } from 'react'
import { useViewportHint } from './hints'

/** The narrowest viewport, in pixels, that is no phone's. */
export const MOBILE_BREAKPOINT = 768
const PHONE_QUERY = `(max-width: ${MOBILE_BREAKPOINT - 1}px)`

/** Whether the viewport is phone-sized. Right from the first draw on, unlike `useMediaQuery`. */
export function useIsMobile(): boolean {
  const hint = useViewportHint()
  return useSyncExternalStore(watchPhoneQuery, isPhoneSized, () => hint ?? false)
}

/** Whether the media query matches; false in the first draw. */
export function useMediaQuery(query: string): boolean {
  const [matches, setMatches] = useState(false)
  useEffect(() => {
    const list = mediaQueryList(query)
    if (!list) return
    const read = () => setMatches(list.matches)
    read()
    return watch(list, read)
  }, [query])
  return matches
}

function isPhoneSized(): boolean {
  return mediaQueryList(PHONE_QUERY)?.matches ?? window.innerWidth < MOBILE_BREAKPOINT
}

function watchPhoneQuery(changed: () => void): () => void {
  const list = mediaQueryList(PHONE_QUERY)
  return list ? watch(list, changed) : () => {}
}

function mediaQueryList(query: string): MediaQueryList | undefined {
  return typeof window.matchMedia === 'function' ? window.matchMedia(query) : undefined
}

function watch(list: MediaQueryList, changed: () => void): () => void {
  if (typeof list.addEventListener === 'function') {
    list.addEventListener('change', changed)
    return () => list.removeEventListener('change', changed)
  }
  // Older engines know only these calls.
  list.addListener(changed)
  return () => list.removeListener(changed)
}
