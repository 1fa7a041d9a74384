const CHART_COLOR = /^--orvek-chart-(?:[1-9]|10|other)$/

/** The colour that a custom property of a chart holds. Any other name comes from a host by mistake. */
export const chartColor = (name: string | undefined): string | undefined =>
  name !== undefined && CHART_COLOR.test(name) ? `hsl(var(${name}))` : undefined

/** A share as a small bar, of which something can always be seen. */
export function ShareBar({ share, color }: { share: number; color?: string }) {
  const width = `${Math.max(2, Math.min(100, share * 100))}%`
  return (
    <span aria-hidden className="inline-block h-1 w-10 shrink-0 overflow-hidden rounded-full bg-fill-tertiary">
      <span
        data-orvek-drill-share-bar=""
        className="block h-full rounded-full bg-tint"
        style={{ width, ...(color && { backgroundColor: color }) }}
      />
    </span>
  )
}
