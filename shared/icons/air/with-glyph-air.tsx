import type { ComponentType, CSSProperties } from 'react'

interface GlyphAirOptions {
  /** The empty grid to the left and to the right of the ink, in units of the icon's own grid. */
  readonly air?: readonly [left: number, right: number]
}

/** A variant of an icon with fixed props, or with known air. The props it is drawn with win over both. */
export function withGlyphAir<Props extends { style?: CSSProperties }>(
  Icon: ComponentType<Props>,
  fixed: Partial<NoInfer<Props>>,
  { air }: GlyphAirOptions = {},
): ComponentType<Props> {
  const airStyle = air && { '--orvek-glyph-air-l': air[0], '--orvek-glyph-air-r': air[1] }
  return function GlyphWithAir(props) {
    if (!airStyle) return <Icon {...fixed} {...props} />
    return <Icon {...fixed} {...props} style={{ ...airStyle, ...fixed.style, ...props.style }} />
  }
}
