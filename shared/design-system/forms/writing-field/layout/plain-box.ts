import type { ProTextareaProps } from '../types'
import type { plainControls } from './plain-controls'

/** What the caller's properties mean together. */
export function plainShape(props: ProTextareaProps) {
  const { appearance, editor, rows, controls = rows !== undefined && rows <= 1 ? 'inline' : 'row' } = props
  const isHero = appearance === 'hero'
  const place = editor ? 'row' : controls
  return {
    isHero,
    controls: place,
    isInline: place === 'inline',
    touchGrow: props.touchGrow ?? isHero,
    expandable: Boolean(props.expandable && !editor),
  }
}

export type PlainShape = ReturnType<typeof plainShape>

interface PlainSizes {
  /** Of the buttons, as they were measured. */
  readonly cluster: { readonly width: number; readonly height: number }
  readonly dense: boolean
  readonly hasSmallFont: boolean
}

/** The buttons grow with the person's text size, and the height of a single line with them. */
export const plainLineHeight = ({ isInline }: PlainShape, { cluster, dense, hasSmallFont }: PlainSizes): number =>
  Math.max(hasSmallFont && dense ? 34 : 44, isInline ? cluster.height + 6 : 0)

/** The room that a multi-line field's text leaves to the buttons over it. */
export function plainReserves(
  { isHero, isInline }: PlainShape,
  { cluster, dense }: Omit<PlainSizes, 'hasSmallFont'>,
  shown: Pick<ReturnType<typeof plainControls>, 'reservesBottom' | 'hasWideCorner'>,
): { end: number; bottom: number } {
  const corner = shown.hasWideCorner ? Math.max(36, cluster.height - 2) + (isHero ? 4 : 0) : 0
  return {
    end: isInline ? cluster.width + 6 : corner,
    bottom: shown.reservesBottom ? Math.max(44, cluster.height + 6) + (isHero && !dense ? 12 : 0) : 0,
  }
}
