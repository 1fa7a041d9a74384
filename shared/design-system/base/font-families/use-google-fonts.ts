import { useEffect } from 'react'
import { googleFontFamilies, googleFontsHref } from './families'

function loadFamily(family: string): void {
  // A family's name has only letters, digits and blanks.
  if (document.head.querySelector(`link[data-google-font="${family}"]`)) return
  const link = document.createElement('link')
  link.rel = 'stylesheet'
  link.href = googleFontsHref([family])
  link.dataset.googleFont = family
  // Left in the page, it would keep the family from ever being asked for again.
  link.onerror = () => link.remove()
  document.head.append(link)
}

/** Loads the families among the values, each once for the page. */
export function useGoogleFonts(values?: readonly unknown[] | null): void {
  const key = googleFontFamilies(values).join('|')
  useEffect(() => {
    for (const family of key.split('|').filter(Boolean)) loadFamily(family)
  }, [key])
}
