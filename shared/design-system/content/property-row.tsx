import type { Word } from '@quendal/design-system/attributes'
import { isText } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { FieldHelp } from '@quendal/design-system/configuration/field-help'
import { drawable, valueSummary } from '@quendal/design-system/configuration/value-summary'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { agentHintText } from '@quendal/design-system/tooltip/agent-hint'
import { ChevronDownGlyph, ChevronRightGlyph, InfoGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useRef, useState } from 'react'

export function MissingTag({ children = 'Not provided' }: { children?: ReactNode }) {
  return (
    <span
      data-orvek-missing=""
      className="wrap-anywhere inline-block rounded-md border border-foreground/15 px-1.5 py-px text-footnote text-muted-foreground"
    >
      {children}
    </span>
  )
}

export interface PropertyRowProps {
  label: ReactNode
  value?: ReactNode
  /** The value, when `value` is not given. */
  children?: ReactNode
  /** Summarised when there is neither. */
  data?: unknown
  help?: ReactNode
  /** A quiet word at the row's end. */
  meta?: ReactNode
  /** True for a value that only looks like one; a text replaces "Not provided". */
  missing?: boolean | string
  mono?: boolean
  /** A fuller form of the value, which can be opened. */
  expanded?: ReactNode
  defaultOpen?: boolean
  /** Lines the row up with others that can be opened. */
  gutter?: boolean
  layout?: Word<'inline' | 'columns' | 'stacked'>
  size?: Word<'default' | 'reading'>
  source?: ReactNode
  state?: ReactNode
  className?: string
  'data-testid'?: string
}

const isBlank = (value: ReactNode) => value == null || value === false || value === ''

function RowHelp({ label, help }: Pick<PropertyRowProps, 'label' | 'help'>) {
  const glyph = <InfoGlyph aria-hidden className="size-3" strokeWidth={2} />
  if (isBlank(help)) return null
  if (!isText(help)) {
    return (
      <FieldHelp label={label} triggerIcon={glyph}>
        {help}
      </FieldHelp>
    )
  }
  return (
    <span
      role="img"
      data-orvek-row-help=""
      title={String(help)}
      aria-label={String(help)}
      className="shrink-0 cursor-help text-muted-foreground hover:text-foreground"
    >
      {glyph}
    </span>
  )
}

/** One labelled value. */
export function PropertyRow(props: PropertyRowProps) {
  const { label, value, children, data, help, meta, missing, mono, size, source, state, className } = props
  const given = value ?? children ?? (data == null ? undefined : valueSummary(data))
  const isMissing = missing === true || (isBlank(given) && data == null)
  const shown = isMissing ? <MissingTag>{isText(missing) ? missing : undefined}</MissingTag> : drawable(given)
  const isReading = size === 'reading'
  const layout = props.layout ?? (source || state ? 'inline' : 'stacked')

  const root = {
    'data-orvek-property-row': layout,
    'data-property-row-size': isReading ? 'reading' : undefined,
    'data-testid': props['data-testid'],
  }
  const rowClass = 'min-w-0 border-b py-2 last:border-b-0'
  const labelClass = isReading
    ? 'font-medium text-callout text-muted-foreground'
    : 'text-footnote/4 text-muted-foreground'
  const valueClass = cn('wrap-anywhere min-w-0', isReading ? 'text-body' : 'text-sm/5', mono && 'font-mono')
  const end = !isBlank(meta) && <span className="ms-auto text-footnote text-muted-foreground">{meta}</span>

  if (layout === 'stacked') {
    const parts = { shown, end, labelClass, valueClass, isMissing }
    return <StackedRow {...props} {...parts} root={{ ...root, className: cn(rowClass, className) }} />
  }
  const isColumns = layout === 'columns'
  return (
    <dl
      {...root}
      className={cn(
        rowClass,
        'flex gap-x-3 gap-y-0.5 sm:gap-x-4',
        !isColumns && 'flex-col sm:flex-row',
        isReading ? (isColumns ? 'items-baseline' : 'sm:items-baseline') : 'sm:items-center',
        className,
      )}
    >
      {/* Screen readers hear nothing of a `dt` or `dd` that is a flex box itself. */}
      <dt className={cn('shrink-0 sm:w-44', isColumns && 'w-28', labelClass)}>
        <span className="flex items-center gap-1">
          <span className="wrap-anywhere min-w-0">{label}</span>
          <RowHelp {...{ label, help }} />
        </span>
      </dt>
      <dd className={cn('flex-1', valueClass)}>
        <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
          <span className="min-w-0">{shown}</span>
          <Pair word="Source" value={source} />
          <Pair word="State" value={state} />
          {end}
        </div>
      </dd>
    </dl>
  )
}

function Pair({ word, value }: { word: string; value: ReactNode }) {
  return isBlank(value) ? null : (
    <span className="text-footnote text-muted-foreground">
      <span className="font-medium">{word}:</span> {value}
    </span>
  )
}

interface StackedRowProps extends PropertyRowProps {
  root: Record<string, string | undefined>
  shown: ReactNode
  end: ReactNode
  labelClass: string
  valueClass: string
  isMissing: boolean
}

function StackedRow({
  label,
  help,
  expanded,
  defaultOpen = false,
  gutter,
  root,
  shown,
  end,
  labelClass,
  valueClass,
  isMissing,
}: StackedRowProps) {
  const [open, setOpen] = useState(defaultOpen)
  const toggle = useRef<HTMLButtonElement>(null)
  const canOpen = !isBlank(expanded) && !isMissing
  const hasGutter = canOpen || gutter
  const name = agentHintText(label) ?? ''
  const Chevron = open ? ChevronDownGlyph : ChevronRightGlyph
  return (
    <dl {...root}>
      <dt className={labelClass}>
        <span className="flex items-center">
          {hasGutter && (
            <span className="flex w-4 shrink-0">
              {canOpen && (
                <button
                  ref={toggle}
                  type="button"
                  aria-expanded={open}
                  aria-label={`${open ? 'Collapse' : 'Expand'} ${name}`}
                  className="focus-ring tap-floor rounded-sm"
                  onClick={() => setOpen(!open)}
                >
                  <Chevron aria-hidden className={cn('size-3.5', !open && 'rtl:-scale-x-100')} />
                </button>
              )}
            </span>
          )}
          <span className="flex min-w-0 flex-1 items-center gap-1">
            <span className="wrap-anywhere min-w-0">{label}</span>
            <RowHelp {...{ label, help }} />
            {end}
          </span>
        </span>
      </dt>
      <dd className={cn(hasGutter && 'ms-4', valueClass)}>
        {!canOpen ? (
          shown
        ) : open ? (
          expanded
        ) : (
          <button
            type="button"
            className="focus-ring block max-w-full truncate rounded-sm text-start"
            onClick={() => {
              setOpen(true)
              // This button goes.
              focusInPlace(toggle.current)
            }}
          >
            {shown}
          </button>
        )}
      </dd>
    </dl>
  )
}
