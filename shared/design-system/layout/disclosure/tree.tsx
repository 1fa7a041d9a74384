import { cn } from '@quendal/design-system/cn'
import { Button, type ButtonProps } from '@quendal/design-system/control-button'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import type { CSSProperties } from 'react'

const FIRST_INSET_PX = 4
const LEVEL_INSET_PX = 16

/** How far the row of a tree begins from its edge. */
export const treeIndentStyle = (depth: number): CSSProperties => ({
  paddingInlineStart: FIRST_INSET_PX + LEVEL_INSET_PX * Math.max(0, depth),
})

const chevron = (expanded: boolean) => (
  <ChevronRightGlyph className={cn('size-3.5', expanded ? 'rotate-90' : 'rtl:-scale-x-100')} />
)

export interface TreeDisclosureButtonProps extends ButtonProps {
  expanded: boolean
  /** What it opens. */
  label?: string
  /** False where the row itself can be opened by key. */
  focusable?: boolean
}

export function TreeDisclosureButton({
  expanded,
  label,
  focusable = true,
  className,
  ...props
}: TreeDisclosureButtonProps) {
  const name = [expanded ? 'Collapse' : 'Expand', label].filter(Boolean).join(' ')
  return (
    <Button
      variant="quiet"
      placement="cell-glyph"
      icon={chevron(expanded)}
      data-tree-disclosure=""
      data-state={expanded ? 'open' : 'closed'}
      {...(focusable ? { 'aria-label': name, 'aria-expanded': expanded } : { tabIndex: -1, 'aria-hidden': true })}
      className={cn('size-4', className)}
      {...props}
    />
  )
}

export interface TreeDisclosureProps extends Pick<TreeDisclosureButtonProps, 'label' | 'focusable' | 'className'> {
  expandable: boolean
  expanded?: boolean
  /** Missing where the whole row opens. */
  onToggle?(): void
}

/** The last thing in the row of a tree. It keeps its place in rows that hold nothing. */
export function TreeDisclosure(props: TreeDisclosureProps) {
  const { expandable, expanded = false, onToggle, label, focusable, className } = props
  const classes = cn('ms-auto size-4 shrink-0', className)
  if (expandable && onToggle) {
    return (
      <TreeDisclosureButton
        expanded={expanded}
        label={label}
        focusable={focusable}
        className={classes}
        onClick={(event) => {
          event.stopPropagation()
          onToggle()
        }}
      />
    )
  }
  return (
    <span data-tree-disclosure="" aria-hidden className={cn('grid place-items-center text-muted-foreground', classes)}>
      {expandable && chevron(expanded)}
    </span>
  )
}
