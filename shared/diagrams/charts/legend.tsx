/*
 * Turns the entries of a chart into a legend, either as plain text or as buttons. Each entry is
 * first brought to one key, label, colour and mark, and that key is then used for everything else:
 * the hidden set, the totals and the callbacks. The component keeps no state; with `toggle` its
 * owner holds what is hidden and passes it back in.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ownValue } from '@quendal/kit/own-value'
import type { MouseEvent } from 'react'
import { themeColorAt } from './colors'
import { labelIn, type SeriesConfig } from './points'
import { Swatch, type SwatchProps } from './swatch'
import { entryKey, plainKey } from './tooltips'

interface LegendEntry {
  readonly dataKey?: unknown
  readonly value?: string | number
  readonly color?: string
  readonly mark?: SwatchProps['mark']
}

interface LegendToggle {
  /**
   * Has to hold the same keys that `onToggle` is called with, or a pressed entry would not look
   * hidden.
   */
  readonly hidden: ReadonlySet<string>
  /** A text for each series that has one. */
  readonly totals: Readonly<Record<string, string>>
  onToggle(key: string): void
}

export interface ChartLegendContentProps {
  /** The chart library's own entries. */
  payload?: readonly LegendEntry[]
  /**
   * Wins over `payload` when both are given, even when it is empty, and then nothing is shown.
   */
  entries?: readonly LegendEntry[]
  config: SeriesConfig
  className?: string
  /**
   * Not called when `toggle` is given too. What it returns is handed on to the button's click
   * handler.
   */
  onItem?: (key: string, event: MouseEvent) => unknown
  toggle?: LegendToggle
  vertical?: boolean
}

export function ChartLegendContent({
  payload,
  entries,
  config,
  className,
  onItem,
  toggle,
  vertical = false,
}: ChartLegendContentProps) {
  const shown = entries ?? payload
  if (!shown?.length) return null
  const items = shown.map((entry, position) => {
    // Only the keys of the library's own entries begin with our prefix, which is taken off. The key of a given entry
    // may begin with the same letters, and stays whole.
    const key = entries
      ? String(entry.dataKey ?? entry.value ?? position)
      : entryKey({ dataKey: entry.dataKey, name: entry.value && plainKey(String(entry.value)) }, position)
    // The config gives only the label here. An entry without a colour gets the theme colour of its
    // position, so entries must be in the series' order to match the drawing.
    return { key, label: labelIn(config, key), color: entry.color ?? themeColorAt(position), mark: entry.mark }
  })
  const layout = cn(
    'flex gap-x-1 text-footnote',
    vertical ? 'flex-col items-start' : 'flex-wrap items-center justify-center',
    className,
  )
  // With nothing to press there are no buttons, so the keyboard has no stops that do nothing.
  if (!toggle && !onItem) {
    return (
      <div className={cn(layout, 'gap-x-3')}>
        {items.map(({ key, label, color, mark }) => (
          <span key={key} title={label} className="flex min-w-0 max-w-64 items-center gap-1.5 text-muted-foreground">
            <Swatch color={color} mark={mark} />
            <span className="wrap-anywhere line-clamp-2">{label}</span>
          </span>
        ))}
      </div>
    )
  }
  return (
    <ul
      data-chart-legend={toggle ? 'toggle' : 'click'}
      aria-label={toggle && 'Series — press to hide or show'}
      className={layout}
    >
      {items.map(({ key, label, color, mark }) => {
        const isHidden = toggle?.hidden.has(key) ?? false
        const total = toggle && ownValue(toggle.totals, key)
        // Says what a press will do, not the present state: a visible series 'Sales' with the
        // total '1,200' gives 'Hide Sales (1,200)'.
        const name = `${isHidden ? 'Show' : 'Hide'} ${label}${total ? ` (${total})` : ''}`
        return (
          <li key={key} className="min-w-0 max-w-64">
            <Button
              variant="quiet"
              size="sm"
              data-chart-legend-item={key}
              className="max-w-full"
              icon={<Swatch color={color} mark={mark} hollow={isHidden} />}
              {...(toggle && { pressed: !isHidden, title: name })}
              // A legend is pressed quickly, one series after the other.
              takesEveryPress={toggle !== undefined}
              onClick={(event) => (toggle ? toggle.onToggle(key) : onItem?.(key, event))}
            >
              <span className={cn('truncate', isHidden && 'line-through')}>{label}</span>
              {total && ' '}
              {total && (
                <span data-chart-legend-total="" className="text-muted-foreground tabular-nums">
                  {total}
                </span>
              )}
            </Button>
          </li>
        )
      })}
    </ul>
  )
}
