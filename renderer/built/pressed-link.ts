import type { MouseEvent } from 'react'

/** All that the engine follows at a press. Links in drawings may have a namespace for their address, and formulas can be links. */
const LINKS = 'a[*|href], area[href], math[href], math [href]'

/** The page has no other around it. */
const HERE = ['', '_self', '_parent', '_top']

/** The address, as it is written, of the link that a plain press is on; null when the press is not for the page. */
export function pressedAddress(event: MouseEvent): string | null {
  const { target, button, altKey, ctrlKey, metaKey, shiftKey, defaultPrevented } = event
  if (defaultPrevented || button !== 0 || altKey || ctrlKey || metaKey || shiftKey) return null
  const link = target instanceof Element ? target.closest(LINKS) : null
  const place = link?.getAttribute('target')?.toLowerCase() ?? ''
  if (!link || link.hasAttribute('download') || !HERE.includes(place)) return null
  return link instanceof SVGAElement ? link.href.animVal : link.getAttribute('href')
}
