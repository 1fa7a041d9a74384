/*
 * Provides the parts of a styled HTML table. `Table` settles the size and passes it down through
 * context, and the head and body cells read it there, so a caller sets it once. Each part puts the
 * caller's other props after its own attributes, which lets a caller replace even `data-slot`,
 * while `className` is taken out and combined with the part's classes. By default the table sits
 * in a box that scrolls and joins the tab order only while something is hidden.
 */
import { flag, knownWord, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useHidesSomething } from '@quendal/design-system/use-hides-something'
import { ownValue } from '@quendal/kit/own-value'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ComponentProps, type ReactNode, use, useRef } from 'react'

/**
 * Head cells get padding at the sides only, since `TableHead` has a fixed height; body cells are
 * padded all round. Both use the same side padding, so columns line up.
 */
const SIZES = { sm: { head: 'px-2', cell: 'p-2' }, md: { head: 'px-3', cell: 'p-3' } }
const TEXTS = { body: 'text-sm', small: 'text-xs' }

export type TableSize = keyof typeof SIZES

const SizeContext = sharedContext<TableSize>('@quendal/design-system/table-size', 'md')

/** The size of the table around; "md" outside one. */
export const useTableSize = (): TableSize => use(SizeContext)

export interface TableProps extends ComponentProps<'table'> {
  size?: WordOf<typeof SIZES>
  /** A box in which a table that is too large scrolls. */
  wrap?: boolean
  wrapperClassName?: string
  text?: WordOf<typeof TEXTS>
}

export function Table({ size, wrap = true, wrapperClassName, text, className, ...props }: TableProps) {
  // A missing or unknown word falls back to the default. The context and `data-size` both carry
  // this settled size and not the word that was given.
  const knownSize = knownWord(SIZES, size) ?? 'md'
  const knownText = knownWord(TEXTS, text) ?? 'body'
  const table = (
    <SizeContext value={knownSize}>
      <table
        data-slot="table"
        data-size={knownSize}
        data-text={knownText === 'body' ? undefined : knownText}
        className={cn('w-full caption-bottom', TEXTS[knownText], className)}
        {...props}
      />
    </SizeContext>
  )
  // Without the box nothing here scrolls, and `wrapperClassName` has no effect.
  return wrap ? <Wrapper className={wrapperClassName}>{table}</Wrapper> : table
}

/**
 * A scrolling box needs focus before the arrow keys can move it, whereas one that hides nothing
 * would be a useless tab stop. The hook runs on each render, as React requires; only its result
 * decides the attribute.
 */
function Wrapper({ className, children }: { className?: string; children: ReactNode }) {
  const ref = useRef<HTMLDivElement>(null)
  return (
    <div
      ref={ref}
      data-slot="table-wrapper"
      tabIndex={useHidesSomething(ref) ? 0 : undefined}
      className={cn('focus-ring relative w-full overflow-auto', className)}
    >
      {children}
    </div>
  )
}

/** `sticky` keeps it in view while the rows scroll. */
export function TableHeader({ sticky, className, ...props }: ComponentProps<'thead'> & { sticky?: boolean }) {
  // A sticky header needs its own background and a raised layer, or the rows would show through as
  // they pass. It sticks to the nearest scrolling box, which is the table's wrapper when there is
  // one, so that box needs a limited height.
  return (
    <thead
      data-slot="table-header"
      className={cn('[&_tr]:border-b', sticky && 'sticky top-0 z-1 bg-background', className)}
      {...props}
    />
  )
}

export function TableBody({ className, ...props }: ComponentProps<'tbody'>) {
  // The last row drops its line, which would otherwise double the footer's top border.
  return <tbody data-slot="table-body" className={cn('[&_tr:last-child]:border-0', className)} {...props} />
}

export function TableFooter({ className, ...props }: ComponentProps<'tfoot'>) {
  return (
    <tfoot
      data-slot="table-footer"
      className={cn('border-t bg-muted/50 font-medium [&>tr:last-child]:border-b-0', className)}
      {...props}
    />
  )
}

/** `flat` rows don't answer the mouse. */
export function TableRow({ flat, className, ...props }: ComponentProps<'tr'> & { flat?: boolean }) {
  // The selected look depends on `data-state="selected"`, which the caller passes among the props.
  return (
    <tr
      data-slot="table-row"
      className={cn(
        'border-b transition-colors duration-100 data-[state=selected]:bg-muted motion-reduce:transition-none',
        !flat && 'hover:bg-muted/50',
        className,
      )}
      {...props}
    />
  )
}

/**
 * Shared by head and body cells, so that a column of tick boxes lines up. A cell with a tick box
 * anywhere inside loses its end padding; only a direct child is nudged down.
 */
const CHECKBOX_CLASS = 'has-[[role=checkbox]]:pe-0 [&>[role=checkbox]]:translate-y-0.5'
const HEAD_WIDTHS = { xs: 'w-20', sm: 'w-24', md: 'w-36', lg: 'w-48' }

/**
 * The native `width` attribute is taken out first, since the words allowed here would clash with
 * its type.
 */
export interface TableHeadProps extends Omit<ComponentProps<'th'>, 'width'> {
  width?: WordOf<typeof HEAD_WIDTHS>
}

/**
 * An unknown width adds no class, so the column sizes itself; unlike the table's size, it has no
 * default.
 */
export function TableHead({ width, className, ...props }: TableHeadProps) {
  return (
    <th
      data-slot="table-head"
      className={cn(
        'h-10 text-start align-middle font-medium text-muted-foreground',
        SIZES[useTableSize()].head,
        ownValue(HEAD_WIDTHS, width),
        CHECKBOX_CLASS,
        className,
      )}
      {...props}
    />
  )
}

const CELL_TONES = { muted: 'text-muted-foreground', warning: 'text-warning-ink' }
/**
 * `truncate` keeps text on one line and ends it with an ellipsis, which needs a greatest width to
 * cut against.
 */
const CLAMPS = { sm: 'max-w-48 truncate', md: 'max-w-56 truncate', lg: 'max-w-72 truncate' }

export interface TableCellProps extends ComponentProps<'td'> {
  mono?: boolean
  tone?: WordOf<typeof CELL_TONES>
  /** Digits of one width. */
  numeric?: boolean
  emphasis?: boolean
  /** The greatest width; what is longer is cut. */
  clamp?: WordOf<typeof CLAMPS>
  /**
   * Sets a least width of `min-w-36`, so a table with many such cells scrolls instead of squeezing
   * them.
   */
  roomy?: boolean
}

/**
 * Padding comes from the table around, or is that of `md` outside one. The other options each add
 * a class of their own, and an unknown `tone` or `clamp` adds none.
 */
export function TableCell({ mono, tone, numeric, emphasis, clamp, roomy, className, ...props }: TableCellProps) {
  return (
    <td
      data-slot="table-cell"
      data-mono={flag(mono)}
      className={cn(
        'align-middle',
        SIZES[useTableSize()].cell,
        mono && 'font-mono',
        ownValue(CELL_TONES, tone),
        numeric && 'tabular-nums',
        emphasis && 'font-medium',
        ownValue(CLAMPS, clamp),
        roomy && 'min-w-36',
        CHECKBOX_CLASS,
        className,
      )}
      {...props}
    />
  )
}

/**
 * `Table` sets `caption-bottom`, so the caption appears below the rows even though HTML wants it
 * first in the table; hence the margin on top.
 */
export function TableCaption({ className, ...props }: ComponentProps<'caption'>) {
  return (
    <caption
      data-slot="table-caption"
      className={cn('mt-4 pb-4 text-muted-foreground text-sm', className)}
      {...props}
    />
  )
}
