/*
 * Offers aspect ratios in a combobox, each with a small drawing of its shape. The options are
 * sorted into groups, labelled and hinted by the functions in `ratios`, and the glyph uses the
 * same parser, so a text that is no ratio there gets a dashed square here.
 */
import { cn } from '@quendal/design-system/cn'
import { OptionCombobox, type OptionComboboxProps } from '@quendal/design-system/option-combobox'
import { ratioGroups, ratioHint, ratioLabel, ratioOf } from './ratios'

const BOX_PX = 14
const LEAST_PX = 3

/** The ratio as a small rectangle. */
export function AspectRatioGlyph({ value, className }: { value: string; className?: string }) {
  const ratio = ratioOf(value)
  // The longer side fills the box and the other shrinks: 16:9 gives 14 by 7.875 px. A very narrow
  // 1:10 would be 1.4 px wide and is held at 3, so that it stays visible.
  const size =
    ratio === undefined
      ? { width: 10, height: 10 }
      : {
          width: Math.max(LEAST_PX, BOX_PX * Math.min(1, ratio)),
          height: Math.max(LEAST_PX, BOX_PX / Math.max(1, ratio)),
        }
  return (
    <span aria-hidden className={cn('inline-grid size-[14px] shrink-0 place-items-center', className)}>
      <span
        className={cn(
          'rounded-xs border-[1.5px] border-current',
          ratio === undefined && 'border-dashed text-muted-foreground',
        )}
        style={size}
      />
    </span>
  )
}

/**
 * The search field appears from this many options on, words such as "auto" included.
 */
const SEARCHED_FROM = 13

export interface AspectRatioSelectProps
  extends Pick<
    OptionComboboxProps,
    'value' | 'onChange' | 'variant' | 'compact' | 'disabled' | 'id' | 'ariaLabel' | 'placeholder'
  > {
  /** Ratios such as "16:9", and words such as "auto". */
  options: readonly string[]
}

export function AspectRatioSelect({
  options,
  ariaLabel = 'Aspect ratio',
  placeholder = 'Choose a ratio',
  ...props
}: AspectRatioSelectProps) {
  return (
    <OptionCombobox
      {...{ ariaLabel, placeholder }}
      groups={ratioGroups(options)}
      getLabel={ratioLabel}
      getHint={ratioHint}
      renderIcon={(option) => <AspectRatioGlyph value={option} className="text-muted-foreground" />}
      searchable={options.length >= SEARCHED_FROM}
      searchPlaceholder="Search ratios…"
      {...props}
    />
  )
}
