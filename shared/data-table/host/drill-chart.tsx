import { chartedMeasure } from '@quendal/data-table/rules/drill/chart-plan'
import { type DrillChartQuestion, drawnDrillChart } from '@quendal/data-table/rules/drill/drawn-chart'
import { ChartCanvas } from '@quendal/diagrams/chart-canvas'
import { ChartFormatContext, formatAxisTick } from '@quendal/diagrams/charts'
import { useMemo } from 'react'

interface DrillChartProps extends DrillChartQuestion {
  /** In pixels. */
  readonly height: number
  /** Why there are no answers. */
  readonly error: string | null
}

/** The answer of a table's groups over time, above them. */
export function DrillChart({ height, error, ...asked }: DrillChartProps) {
  const { dimensions, measures, question, answers, time, measure, stack, seriesLimit, emptyLabel } = asked
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are all that it is drawn from.
  const drawn = useMemo(
    () => drawnDrillChart(asked),
    [dimensions, measures, question, answers, time, measure, stack, seriesLimit, emptyLabel],
  )
  const { format, formatShort } = measures.find(({ key }) => key === chartedMeasure(question, asked)) ?? {}
  const numbers = useMemo(
    () => ({ compact: formatShort ?? formatAxisTick, ...(format && { full: format }) }),
    [format, formatShort],
  )
  const sentence = error ?? (typeof drawn === 'string' ? drawn : undefined)
  if (sentence !== undefined) return <p className="text-footnote text-muted-foreground">{sentence}</p>
  return (
    <div style={{ height }}>
      {typeof drawn === 'object' && (
        <ChartFormatContext value={numbers}>
          <ChartCanvas spec={drawn} />
        </ChartFormatContext>
      )}
    </div>
  )
}
