import { Button } from '@quendal/design-system/control-button'
import { ChartColumnGlyph } from '@quendal/icons/glyphs'
import { type DelimitedTable, isChartable } from '@quendal/rich-content/figures/table-chart'
import { useMemo } from 'react'

interface ChartThisButtonProps {
  table: DelimitedTable
  /** The chart is shown. */
  active: boolean
  onToggle(): void
  className?: string
}

/** Shows a table's chart and hides it. It draws nothing for a table without numbers. */
export function ChartThisButton({ table, active, onToggle, className }: ChartThisButtonProps) {
  const canChart = useMemo(() => isChartable(table), [table])
  if (!canChart) return null
  return (
    <Button
      icon={<ChartColumnGlyph />}
      tone={active ? 'primary' : 'neutral'}
      pressed={active}
      aria-label={active ? 'Hide chart' : 'Chart this table'}
      className={className}
      onClick={onToggle}
    >
      {active ? 'Hide chart' : 'Chart this'}
    </Button>
  )
}
