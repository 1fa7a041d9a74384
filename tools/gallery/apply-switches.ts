import { applyAccent } from './accents'
import { pretendMedia } from './pretend-media'
import type { Switches } from './switches'

/** Sets the stage up before any section loads. A change of a switch loads the stage anew. */
export function applySwitches(switches: Switches): void {
  const { dark, reducedMotion, largeText, rightToLeft, touch, phoneSheet, accent } = switches
  const root = document.documentElement
  const scheme = dark ? 'dark' : 'light'
  root.classList.add(scheme)
  pretendMedia({
    'prefers-color-scheme': scheme,
    ...(reducedMotion && { 'prefers-reduced-motion': 'reduce' }),
    // Without the switch a mouse is assumed: a virtual display reports no pointer at all.
    hover: touch ? 'none' : 'hover',
    'any-hover': touch ? 'none' : 'hover',
    pointer: touch ? 'coarse' : 'fine',
    'any-pointer': touch ? 'coarse' : 'fine',
  })
  if (largeText) root.style.fontSize = '200%'
  if (rightToLeft) root.dir = 'rtl'
  if (phoneSheet) root.style.setProperty('--phone-menu-height', '320px')
  applyAccent(root, accent)
}
