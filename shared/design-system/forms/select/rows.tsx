/*
 * Draws what goes inside the select's panel: the rows that can be chosen, the headings and the
 * lines between groups. A row lays out an optional indent, then the label with its description and
 * meta, then the end mark that holds the check. The shared menu geometry classes set the sizes of
 * all three parts.
 */
import type { Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import {
  MENU_END_MARK_CLASS,
  MENU_LABEL_SIZE_CLASS,
  MENU_ROW_SIZE_CLASS,
  MENU_SEPARATOR_SIZE_CLASS,
} from '@quendal/design-system/menu-geometry'
import { CheckIcon15 } from '@quendal/icons/icons-15'
import { ownValue } from '@quendal/kit/own-value'
import { Select as Primitive } from 'radix-ui'
import type { ComponentProps, ReactNode } from 'react'

/**
 * Widths of an empty spacer before the label: 0.25rem, 1rem and 1.75rem, so each level adds
 * 0.75rem.
 */
const INDENTS = { 1: 'w-1', 2: 'w-4', 3: 'w-7' }

export interface SelectItemProps extends ComponentProps<typeof Primitive.Item> {
  /** A tip where a mouse hovers, a second line where none does. */
  description?: string
  /**
   * Sits beside the label while both fit, and wraps below it otherwise.
   */
  meta?: ReactNode
  capitalize?: boolean
  mono?: boolean
  /**
   * The colour leaves out disabled rows, so they keep their disabled look.
   */
  muted?: boolean
  tone?: Word<'info'>
  indent?: 1 | 2 | 3
}

/**
 * `title` is taken out of the props so that `description` can stand in for it; an empty title
 * still counts as given. The other props are spread last, so a caller's own `aria-labelledby` wins
 * over the cleared one.
 */
export function SelectItem(own: SelectItemProps) {
  const { description, meta, title, capitalize, mono, muted, tone, indent, className, children, ...props } = own
  // Without an indent the key is the text "undefined", which the table doesn't own, so no spacer
  // is drawn.
  const indentClass = ownValue(INDENTS, String(indent))
  // Only `children` go into `ItemText`, the part that Radix copies into the trigger for the chosen
  // row. Description and meta therefore stay in the list.
  return (
    <Primitive.Item
      title={title ?? description}
      // Radix names the row by its choice alone, and leaves out what else can be read there.
      {...((description || isGiven(meta)) && { 'aria-labelledby': undefined })}
      className={cn(
        'orvek-menu-row w-full',
        capitalize && 'capitalize',
        mono && 'font-mono',
        muted && 'not-data-disabled:text-muted-foreground',
        tone === 'info' && 'font-medium not-data-disabled:text-info-ink',
        className,
        MENU_ROW_SIZE_CLASS,
      )}
      {...props}
    >
      {indentClass && <span aria-hidden data-slot="select-item-indent" className={cn('shrink-0', indentClass)} />}
      {/* A long meta goes below the label, and leaves it its room. */}
      <span className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3">
        <span className="flex min-w-0 flex-[1_1_50%] flex-col">
          <Primitive.ItemText>{children}</Primitive.ItemText>
          {description && (
            <span data-touch-hint="" className="hidden text-footnote text-muted-foreground [@media(hover:none)]:block">
              {description}
            </span>
          )}
        </span>
        {isGiven(meta) && (
          <span data-slot="select-item-meta" className="min-w-0 text-footnote text-muted-foreground">
            {meta}
          </span>
        )}
      </span>
      <span data-menu-end-mark="" className={MENU_END_MARK_CLASS}>
        <Primitive.ItemIndicator>
          <CheckIcon15 className="size-4" />
        </Primitive.ItemIndicator>
      </span>
    </Primitive.Item>
  )
}

/**
 * The caller's class goes after the size class here; in `SelectItem` the size class goes last.
 */
export function SelectLabel({ className, ...props }: ComponentProps<typeof Primitive.Label>) {
  return (
    <Primitive.Label
      className={cn('font-medium text-footnote text-muted-foreground', MENU_LABEL_SIZE_CLASS, className)}
      {...props}
    />
  )
}

export function SelectSeparator({ className, ...props }: ComponentProps<typeof Primitive.Separator>) {
  return (
    <Primitive.Separator className={cn('h-px bg-foreground/10', MENU_SEPARATOR_SIZE_CLASS, className)} {...props} />
  )
}
