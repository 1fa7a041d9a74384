import { type Color, type ColorReader, colorsIn, isOpaque, over, WHITE } from './colors'

const MOST_MIXTURES = 16

/** Null behind a picture: nobody knows its colours. */
export type Backgrounds = readonly Color[] | null

/** What an element paints itself, from the top: its gradient, then its colour. */
function layersOf(element: Element, read: ColorReader): readonly (readonly Color[])[] | null {
  const { backgroundImage, backgroundColor } = getComputedStyle(element)
  if (/\burl\(|\b(?:image-set|cross-fade|element|paint)\(/i.test(backgroundImage)) return null
  const known = (texts: readonly string[]) => texts.map(read).filter((color): color is Color => color !== undefined)
  const color = known([backgroundColor]).filter(({ alpha }) => alpha > 0)
  return [known(colorsIn(backgroundImage)), color].filter((layer) => layer.length > 0)
}

/** Finds the colours that may lie behind an element. The parents that many elements share are read once. */
export function backgroundsReader(read: ColorReader): (element: Element) => Backgrounds {
  const known = new Map<Element, Backgrounds>()

  function find(element: Element): Backgrounds {
    const own = layersOf(element, read)
    if (own === null) return null
    let behind: Backgrounds = [WHITE]
    if (!own.some((layer) => layer.every(isOpaque))) {
      const { parentElement } = element
      if (parentElement) behind = backgroundsBehind(parentElement)
    }
    return own
      .toReversed()
      .reduce<Backgrounds>(
        (below, layer) =>
          below && layer.flatMap((color) => below.map((under) => over(color, under))).slice(0, MOST_MIXTURES),
        behind,
      )
  }
  function backgroundsBehind(element: Element): Backgrounds {
    if (!known.has(element)) known.set(element, find(element))
    return known.get(element) ?? null
  }
  return backgroundsBehind
}
