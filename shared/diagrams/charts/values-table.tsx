import { type ChartPoint, valueAt } from './points'

interface ValuesTableProps {
  label: string
  points: readonly ChartPoint[]
  series: readonly { readonly key: string; readonly label: string }[]
  full: (value: number) => string
}

/** A chart's values for screen readers. */
export function ValuesTable({ label, points, series, full }: ValuesTableProps) {
  return (
    <div className="sr-only select-none">
      <table>
        <caption>{label}</caption>
        <thead>
          <tr>
            <td />
            {series.map((one) => (
              <th key={one.key} scope="col">
                {one.label}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {points.map((point, position) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two points may have one name, and none has a state.
            <tr key={position}>
              <th scope="row">{point.label}</th>
              {series.map(({ key }) => {
                const value = valueAt(point, key)
                return <td key={key}>{value === undefined ? 'not measured' : full(value)}</td>
              })}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}
