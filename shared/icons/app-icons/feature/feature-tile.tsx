import type { CSSProperties } from 'react'
import { holding, type MarkStyling } from './mark-props'
import { type FeatureTileOptions, resolveFeatureTile } from './resolve-tile'
import { FEATURE_ICON_CSS } from './style-sheet'

export type FeatureTileProps = FeatureTileOptions & MarkStyling

/** A tile of a pixel size is drawn for that size, so a caller may not stretch or re-flow it. */
const LAYOUT = /^(?:display|flex|flexShrink|flexGrow|flexBasis|margin|(?:min|max)(?:Width|Height))$/

const withoutLayout = (style: CSSProperties | undefined): CSSProperties =>
  Object.fromEntries(Object.entries(style ?? {}).filter(([name]) => !LAYOUT.test(name)))

/** A feature area's mark as a small app icon. */
export function FeatureTile({ className, style, ...options }: FeatureTileProps) {
  const { svg, classes, vars, ink, px, box } = resolveFeatureTile(options)
  const own = { ...vars, width: px ?? box, height: px ?? box }
  return (
    <>
      {/* React hoists it, and keeps one copy for all tiles. */}
      <style href="qd-feature-icon" precedence="default">
        {FEATURE_ICON_CSS}
      </style>
      <span
        className={className ? `${classes} ${className}` : classes}
        data-ink={ink}
        style={px ? { ...withoutLayout(style), ...own } : { ...own, ...style }}
        {...holding(svg)}
      />
    </>
  )
}
