import { cn } from '@quendal/design-system/cn'
import { CHART_INK_COLOR, knownColor } from './colors'

export interface SwatchProps {
  color?: string
  /** What the chart draws in that colour. */
  mark?: 'area' | 'line' | 'dashes'
  hollow?: boolean
}

export function Swatch({ color, mark = 'area', hollow = false }: SwatchProps) {
  const known = knownColor(color) ?? CHART_INK_COLOR
  if (mark !== 'area') {
    return (
      <span
        aria-hidden="true"
        className={cn(
          'inline-block w-3 shrink-0 border-t-2',
          mark === 'dashes' && 'border-dashed',
          hollow && 'opacity-40',
        )}
        style={{ borderColor: known }}
      />
    )
  }
  return (
    <span
      aria-hidden="true"
      className="inline-block size-2 shrink-0 rounded-xs"
      style={hollow ? { boxShadow: `inset 0 0 0 1.5px ${known}` } : { backgroundColor: known }}
    />
  )
}
