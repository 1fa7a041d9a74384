import { cn } from '@quendal/design-system/cn'
import { CHART_INK_COLOR, knownColor } from './colors'

export function Swatch({ color, hollow = false }: { color?: string; hollow?: boolean }) {
  const known = knownColor(color) ?? CHART_INK_COLOR
  return (
    <span
      aria-hidden="true"
      className={cn('inline-block size-2 shrink-0 rounded-xs')}
      style={hollow ? { boxShadow: `inset 0 0 0 1.5px ${known}` } : { backgroundColor: known }}
    />
  )
}
