import {
  ChartAreaGlyph,
  ChartColumnGlyph,
  ChartLineGlyph,
  ChartPieGlyph,
  ChartScatterGlyph,
} from '@quendal/icons/glyphs'
import type { TableChartType } from '@quendal/rich-content/figures/table-chart'
import type { ComponentType } from 'react'

interface TypeLook {
  readonly label: string
  readonly Glyph: ComponentType<{ className?: string }>
}

export const CHART_TYPE_LOOKS: Readonly<Record<TableChartType, TypeLook>> = {
  bar: { label: 'Bar', Glyph: ChartColumnGlyph },
  line: { label: 'Line', Glyph: ChartLineGlyph },
  area: { label: 'Area', Glyph: ChartAreaGlyph },
  pie: { label: 'Pie', Glyph: ChartPieGlyph },
  scatter: { label: 'Scatter', Glyph: ChartScatterGlyph },
}
