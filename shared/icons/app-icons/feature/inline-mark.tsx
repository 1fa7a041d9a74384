import { holding, type MarkStyling } from './mark-props'

const INLINE_BOX = { display: 'inline-flex', flex: 'none', margin: 0, lineHeight: 0 }

/** A whole SVG document in a line of text or a row. */
export function InlineMark({ svg, className, style }: MarkStyling & { svg: string }) {
  return <span className={className} style={{ ...style, ...INLINE_BOX }} {...holding(svg)} />
}
