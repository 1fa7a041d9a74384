/*
 * Draws a row of tabs whose choice belongs to the caller, and finds the right component in two
 * steps. The overflow decides first: "menu" hands the row to FitBox as a drawing function,
 * anything else draws it directly. Then the variant decides: "capsule" borrows the segmented row
 * under the role of a tablist, and every other look is drawn by PlainTabs.
 */
import { flag, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useScrollEdgeAttributes } from '@quendal/design-system/scroll-fade/use-scroll-mask-fade'
import { FitBox } from './fit-box'
import { SegmentedGroup, SegmentMarks, type SegmentsProps } from './segments'

export interface TabsProps extends SegmentsProps {
  variant?: Word<'underline' | 'capsule' | 'boxed' | 'pill' | 'tinted'>
  /** The line under the row. */
  rule?: boolean
  inset?: boolean
  /** For boxed tabs alone. */
  tone?: string
}

type Look = Pick<TabsProps, 'variant' | 'rule' | 'inset' | 'tone'>

/** The tab row of the control family; the caller draws the content. Each tab is a tab stop of its own. */
export function Tabs({ variant = 'underline', rule = true, inset, tone, overflow = 'scroll', ...props }: TabsProps) {
  const look = { variant, rule, inset, tone }
  if (overflow !== 'menu') return <TabRow {...props} {...look} overflow={overflow} />
  // The row is told to scroll here, since "menu" has already been answered by the FitBox around
  // it.
  return <FitBox {...props} kind="tabs" drawRow={(row) => <TabRow {...row} {...look} overflow="scroll" />} />
}

/**
 * The capsule drops rule, inset and tone, which SegmentedGroup has no props for.
 */
function TabRow({ variant, rule, inset, tone, ...props }: SegmentsProps & Look) {
  if (variant === 'capsule') return <SegmentedGroup {...props} role="tablist" />
  return <PlainTabs {...props} {...{ variant, rule, inset, tone }} />
}

/**
 * These win over the default rule of true: a boxed row gets data-rule="none" even if the caller
 * asks for a line, while an underlined row with a rule gets no attribute.
 */
const HAVE_NO_RULE = ['boxed', 'tinted']

function PlainTabs(props: SegmentsProps & Look) {
  const { variant = '', rule, inset, tone, fill, overflow, value, onValueChange, data, className, ...rest } = props
  const edges = useScrollEdgeAttributes(overflow)
  // The underline look is written as no data-variant at all, so a selector for it has to match the
  // missing attribute.
  return (
    <div
      ref={edges.ref}
      role="tablist"
      data-orvek-control="tabs"
      data-variant={variant === 'underline' ? undefined : variant}
      data-tone={variant === 'boxed' ? tone : undefined}
      data-rule={rule && !HAVE_NO_RULE.includes(variant) ? undefined : 'none'}
      data-inset={flag(inset)}
      data-fill={flag(fill)}
      data-overflow={overflow}
      {...edges.attributes}
      className={cn('orvek-control-tabs', className)}
      {...rest}
    >
      {data.map((item) => (
        <button
          key={item.value}
          type="button"
          role="tab"
          aria-selected={item.value === value}
          aria-label={item.ariaLabel}
          title={item.title}
          disabled={item.disabled}
          {...item.dataAttrs}
          className="orvek-control-tab"
          onClick={() => onValueChange?.(item.value)}
        >
          {item.icon && (
            <span className="orvek-control-tab-icon" aria-hidden>
              {item.icon}
            </span>
          )}
          {item.label}
          <SegmentMarks item={item} />
        </button>
      ))}
    </div>
  )
}
