// The installer leaves this module out, with the chart library that it brings: few portals show a chart.
import type { TableField } from '@quendal/records'
import { ChartBlock, type MetricBlock } from '@quendal/records-ui/chart-block'
import type { ChartPartProps } from '../blocks/parts'

/** A chart over a client's own rows. */
export default function ChartPart({ block, fields, ...props }: ChartPartProps) {
  const known = fields.map(({ key, label, type, format, declared }) => ({
    id: key,
    ...declared,
    key,
    label,
    type,
    display_format: format,
  }))
  return (
    <ChartBlock
      {...props}
      block={block as MetricBlock}
      fields={known as unknown as readonly TableField[]}
      dataLabels="value"
      variant="card"
    />
  )
}
