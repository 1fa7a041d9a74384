/*
 * Tells where a button's glyphs stand, from its props if they say so and otherwise from its drawn
 * nodes, by one shared rule.
 */
import { type RefObject, useLayoutEffect, useState } from 'react'

type GlyphPlacement = 'only' | 'both' | 'start' | 'end'

export function glyphPlacement(start: boolean, end: boolean, labelled: boolean): GlyphPlacement | undefined {
  if (!start && !end) return undefined
  if (!labelled) return 'only'
  if (start && end) return 'both'
  return start ? 'start' : 'end'
}

const takesRoom = (node: Node) =>
  node instanceof Element
    ? !node.matches('.orvek-control-button-badge, .orvek-control-button-phase, .sr-only')
    : Boolean(node.textContent?.trim())

const isGlyph = (node: Node | undefined) => node instanceof SVGElement

function drawnPlacement(button: Element): GlyphPlacement | undefined {
  const nodes = [...button.childNodes].filter(takesRoom)
  // A lone svg is both first and last and leaves no label, which gives "only"; an svg before text
  // gives "start".
  return glyphPlacement(isGlyph(nodes[0]), isGlyph(nodes.at(-1)), !nodes.every(isGlyph))
}

/** The placement that the props tell. Glyphs given as children can only be found once they are drawn. */
export function useGlyphPlacement(button: RefObject<Element | null>, told: GlyphPlacement | undefined) {
  const [drawn, setDrawn] = useState<GlyphPlacement>()
  // Runs after every render, since the children may have changed. Comparing with `drawn` keeps the
  // state update from looping.
  useLayoutEffect(() => {
    if (told || !button.current) return
    const found = drawnPlacement(button.current)
    if (found !== drawn) setDrawn(found)
  })
  return told ?? drawn
}
