import { flatGlyphSvg, isFlatLook } from '../flat-glyph'
import type { AppIconLook } from '../looks'
import { featureDrawing, featureRow, markName } from './areas'
import { FeatureLine, type FeatureLineProps } from './feature-line'
import { FeatureTile } from './feature-tile'
import { InlineMark } from './inline-mark'
import { featureIconPx } from './sizes'
import { undrawnSvg } from './undrawn'

export interface FeatureIconProps extends FeatureLineProps {
  /** "line" and "admin" hold over the variant. */
  readonly look?: 'tile' | 'line' | 'admin'
  /** "flat" and "flatInk" have no tile and "field" has the dark one; any other draws the plain tile. */
  readonly variant?: AppIconLook
}

function flatMarkSvg(props: FeatureLineProps, variant: 'flat' | 'flatInk'): string {
  const { id, strokeWidth } = props
  const size = featureIconPx(props.size) ?? (typeof props.size === 'string' ? props.size : undefined)
  const [row, glyph] = [featureRow(id), featureDrawing(id)]
  if (!row || !glyph) return undrawnSvg(props, variant, size)
  return flatGlyphSvg({ color: row[2], glyph }, { variant, size, strokeWidth, title: markName(props, row[0]) })
}

/** A feature area's mark in any of its looks. */
export function FeatureIcon({ look, variant, ...props }: FeatureIconProps) {
  if (look === 'line') return <FeatureLine {...props} />
  if (look === 'admin') return <FeatureTile {...props} admin />
  if (!isFlatLook(variant)) return <FeatureTile {...props} field={variant === 'field'} />
  return <InlineMark svg={flatMarkSvg(props, variant)} className={props.className} style={props.style} />
}
