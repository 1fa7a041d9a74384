import type { ChartSpec } from './chart-spec'

/** The same chart with the keys `f0`, `f1` …: the chart library reads a dot in a key as a path. */
export function withSafeChartKeys(spec: ChartSpec): ChartSpec {
  const keys = new Map<string, string>()
  const safe = (key: string): string => {
    const known = keys.get(key) ?? `f${keys.size}`
    keys.set(key, known)
    return known
  }
  const pie = spec.pie ?? (spec.type === 'pie' ? { labelKey: 'label', valueKey: 'value' } : undefined)
  return {
    ...spec,
    xKey: safe(spec.xKey),
    ...(spec.dotKey !== undefined && { dotKey: safe(spec.dotKey) }),
    series: spec.series.map((one) => ({ ...one, key: safe(one.key) })),
    ...(pie && { pie: { ...pie, labelKey: safe(pie.labelKey), valueKey: safe(pie.valueKey) } }),
    data: spec.data.map((row) => Object.fromEntries(Object.entries(row).map(([key, value]) => [safe(key), value]))),
  }
}
