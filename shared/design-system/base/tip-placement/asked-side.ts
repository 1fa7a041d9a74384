import { knownWord } from '../attributes'
import { OPPOSITE, type Side } from './boxes'

/** The side that `data-title-side` around the element asks for. On the root element it is only the page's default. */
export function askedTitleSide(element: Element, fallback?: Side | null): { side: Side; asked: boolean } {
  const holder = element.closest('[data-title-side]')
  const written = knownWord(OPPOSITE, holder?.getAttribute('data-title-side'))
  if (written && holder !== element.ownerDocument.documentElement) return { side: written, asked: true }
  return { side: knownWord(OPPOSITE, fallback) ?? written ?? 'top', asked: false }
}
