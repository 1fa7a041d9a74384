import type { CSSProperties } from 'react'
import type { GlyphProps } from '../glyphs'

export interface BaseGlyphProps extends GlyphProps {
  /** A second view box that hugs the drawing. It gives the glyph's optical air and leaves the drawing as it is. */
  tightBox?: string
}

/** The air in units of the 24-unit grid, in which the control rules count it. */
function airOf(viewBox: string, tightBox: string): CSSProperties {
  const [left = 0, , width = 24] = viewBox.split(' ').map(Number)
  const [inkLeft = 0, , inkWidth = width] = tightBox.split(' ').map(Number)
  const toQuarters = (air: number) => Math.round((air / width) * 24 * 4) / 4
  return {
    '--orvek-glyph-air-l': toQuarters(inkLeft - left),
    '--orvek-glyph-air-r': toQuarters(left + width - inkLeft - inkWidth),
  } as CSSProperties
}

/** The base of the built page's own glyphs, whose shapes are filled with the text's colour. */
export function IconBase({ viewBox = '0 0 24 24', tightBox, size = 24, style, ...props }: BaseGlyphProps) {
  return (
    <svg
      xmlns="http://www.w3.org/2000/svg"
      viewBox={viewBox}
      width={size}
      height={size}
      fill="currentColor"
      aria-hidden="true"
      style={tightBox ? { ...airOf(viewBox, tightBox), ...style } : style}
      {...props}
    />
  )
}
