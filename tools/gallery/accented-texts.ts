import { applyAccent } from './accents'

const TRANSPARENT = 'rgba(0, 0, 0, 0)'

const holdsText = (element: Element) =>
  [...element.childNodes].some((node) => node.nodeType === Node.TEXT_NODE && node.textContent?.trim())

/** The colour of an element's text, and the backgrounds behind it up to the first that hides the others. */
function coloursOf(element: Element): string {
  const colours = [getComputedStyle(element).color]
  for (let at: Element | null = element; at; at = at.parentElement) {
    const { backgroundColor } = getComputedStyle(at)
    if (backgroundColor !== TRANSPARENT) colours.push(backgroundColor)
    if (backgroundColor.startsWith('rgb(')) break
  }
  return colours.join()
}

/** The texts that change with the page's accent: of those with the same colours, one. */
export function accentedTexts(root: Element): Element[] {
  const texts = [...root.querySelectorAll('*')].filter(holdsText)
  const coloursIn = (accent: string) => {
    applyAccent(document.documentElement, accent)
    return texts.map(coloursOf)
  }
  const [green, own] = [coloursIn('green'), coloursIn('blue')]
  return texts.filter((_, index) => own[index] !== green[index] && own.indexOf(own[index] ?? '') === index)
}
