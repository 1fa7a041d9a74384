import type { Font, Subset } from 'fontkit'

/** A part of a font, as the library writes it into a file. Its types leave out the list of its shapes. */
type OpenSubset = Subset & { readonly glyphs: number[] }

/**
 * Arabic fonts draw a letter as a shape and its dots, and letters share their shapes. A PDF names one letter for each
 * shape in its font, so whoever searches "سمير" or copies it would get "شمير". Here each letter brings a shape of its own.
 */
export function withOwnShapes(font: Font): Font {
  const layout: (...how: Parameters<Font['layout']>) => ReturnType<Font['layout']> = font.layout.bind(font)
  const createSubset = font.createSubset.bind(font)
  const known = new Map<string, number>()
  /** The font's own shape of each. Their numbers follow those of the font. */
  const shapes: number[] = []

  function ownShape(shape: number, letters: readonly number[]): number {
    const key = `${shape} ${letters}`
    const own = known.get(key) ?? font.numGlyphs + shapes.push(shape) - 1
    known.set(key, own)
    return own
  }
  return Object.assign(font, {
    layout(...how: Parameters<Font['layout']>) {
      const run = layout(...how)
      // The PDF writer asks for no more than this of a shape.
      const glyphs = run.glyphs.map(({ id, codePoints, advanceWidth }) => ({
        id: ownShape(id, codePoints),
        codePoints,
        advanceWidth,
      }))
      return Object.assign(run, { glyphs })
    },
    createSubset() {
      const subset = createSubset() as OpenSubset
      const include = subset.includeGlyph.bind(subset)
      const places = new Map<number, number>()
      return Object.assign(subset, {
        includeGlyph(glyph: number) {
          const shape = shapes[glyph - font.numGlyphs]
          if (shape === undefined) return include(glyph)
          const place = places.get(glyph) ?? subset.glyphs.push(shape) - 1
          places.set(glyph, place)
          return place
        },
      })
    },
  })
}
