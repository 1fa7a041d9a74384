/*
 * Draws a feature area's outline icon as an inline svg. Size, line width and name are settled
 * first, then the decoded drawing is turned into the svg's content. An id without a drawing gets a
 * substitute mark.
 */
import type { MarkSize } from '../drawing'
import { lineIconMarkup } from '../line-icon'
import { featureLabel, featureLineDrawing, markName, type Naming } from './areas'
import { InlineMark } from './inline-mark'
import { holding, type MarkStyling } from './mark-props'
import { lineIconSize } from './sizes'
import { undrawnSvg } from './undrawn'

export interface FeatureLineProps extends Naming, MarkStyling {
  readonly id: string
  /** A size name, pixels or a CSS length; 16 px without one. */
  readonly size?: MarkSize
  readonly strokeWidth?: number
}

/** A feature area's mark as an outline icon in the text's colour. */
export function FeatureLine(props: FeatureLineProps) {
  const { id, strokeWidth = 2, className, style } = props
  const size = lineIconSize(props.size)
  const drawing = featureLineDrawing(id)
  if (!drawing) return <InlineMark svg={undrawnSvg(props, 'flatInk', size)} className={className} style={style} />

  // Zero, negative, infinite and NaN widths become 2. The svg and the markup must get the same
  // checked width.
  const width = Number.isFinite(strokeWidth) && strokeWidth > 0 ? strokeWidth : 2
  // A decorative mark has no name and an empty label gives an empty one; both hide the icon
  // instead of giving it the image role.
  const name = markName(props, featureLabel(id) ?? id)
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={width}
      strokeLinecap="round"
      strokeLinejoin="round"
      className={className}
      style={style}
      data-feature-icon="line"
      {...(name ? { role: 'img', 'aria-label': name } : { 'aria-hidden': true })}
      {...holding(lineIconMarkup(drawing.glyph, drawing.placing, width))}
    />
  )
}
