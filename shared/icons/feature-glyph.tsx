import type { FunctionComponent } from 'react'
import { FeatureTile } from './app-icons/feature/feature-tile'
import type { GlyphProps } from './glyphs/create-glyph'
import { glyphPixelSize } from './glyphs/pixel-size'

type FeatureGlyph = FunctionComponent<Pick<GlyphProps, 'width' | 'height' | 'size' | 'className' | 'style'>>

/** A `size-`, `w-` or `h-` utility, with or without variants such as `md:`. */
const SIZING_CLASS = /(?:^|[\s:])!?(?:size|w|h)-/

const glyphs = new Map<string, FeatureGlyph>()

function makeFeatureGlyph(id: string): FeatureGlyph {
  const Glyph: FeatureGlyph = ({ width, height, size, className, style }) => {
    const px = glyphPixelSize(size ?? width ?? height)
    if (px) return <FeatureTile id={id} decorative size={px} className={className} style={style} />

    const sizedByCaller = (style?.width ?? style?.height) !== undefined || SIZING_CLASS.test(className ?? '')
    const box = sizedByCaller ? undefined : { width: '1em', height: '1em' }
    return (
      <span className={className} style={{ display: 'inline-flex', flex: 'none', lineHeight: 0, ...box, ...style }}>
        <FeatureTile id={id} decorative size="100%" />
      </span>
    )
  }
  Glyph.displayName = `FeatureGlyph(${id})`
  return Glyph
}

/** A feature's tile, for wherever an icon component is expected. One id always gives the same component. */
export function featureGlyph(id: string): FeatureGlyph {
  const glyph = glyphs.get(id) ?? makeFeatureGlyph(id)
  glyphs.set(id, glyph)
  return glyph
}
