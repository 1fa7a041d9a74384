import { QUIET_BOX } from '@quendal/data-table/table/rows/quiet-box'
import type { DataAttributes } from '@quendal/design-system/attributes'
import { Checkbox } from '@quendal/design-system/checkbox'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { isRowPress } from '@quendal/design-system/rows/row-opening'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import type { MouseEvent, ReactNode } from 'react'

export interface GroupSelection {
  readonly state: boolean | 'indeterminate'
  readonly label: string
  onToggle(): void
}

export interface GroupHead {
  groupKey: string
  label: string
  /** In the label's place. */
  labelSlot?: ReactNode
  summary?: ReactNode
  collapsed: boolean
  collapsible?: boolean
  /** The outermost groups have 0. */
  depth?: number
  select?: GroupSelection
  onToggle?(): void
}

export function GroupSelectBox({ select: { state, label, onToggle } }: { select: GroupSelection }) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the tick box's presses from the row.
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys don't press the row.
    <span
      data-orvek-table-selection-target=""
      data-orvek-table-group-select=""
      className="inline-flex shrink-0 align-middle"
      onClick={stopPropagation}
    >
      <Checkbox size="sm" className={QUIET_BOX} aria-label={label} checked={state} onCheckedChange={() => onToggle()} />
    </span>
  )
}

interface GroupToggleProps extends Pick<GroupHead, 'label' | 'collapsed' | 'onToggle'> {
  className?: string
}

function GroupToggle({ label, collapsed, onToggle, className }: GroupToggleProps) {
  return (
    <Button
      variant="quiet"
      placement="cell-glyph"
      data-orvek-table-group-toggle=""
      icon={<ChevronRightGlyph className={collapsed ? 'rtl:rotate-180' : 'rotate-90'} />}
      aria-label={`${collapsed ? 'Show' : 'Hide'} ${label}`}
      aria-expanded={!collapsed}
      className={className}
      onClick={(event) => {
        event.stopPropagation()
        onToggle?.()
      }}
    />
  )
}

/** The marks of a group's head, and the press anywhere on it that folds the group. */
export function groupHeadProps({ collapsed, collapsible = true, onToggle }: GroupHead): DataAttributes & {
  onClick?(event: MouseEvent<HTMLElement>): void
} {
  return {
    'data-orvek-table-group-collapsed': String(collapsed),
    ...(collapsible && {
      'data-clickable': '',
      onClick(event) {
        if (isRowPress(event)) onToggle?.()
      },
    }),
  }
}

interface GroupLabelProps {
  head: GroupHead
  /** Where it has no place of its own. */
  showsSelect?: boolean
  countClassName?: string
}

export function GroupLabel({ head, showsSelect, countClassName }: GroupLabelProps) {
  const { label, labelSlot, summary, collapsed, collapsible = true, select, onToggle } = head
  return (
    <span className="flex min-w-0 items-center gap-1.5">
      {showsSelect && select && <GroupSelectBox select={select} />}
      {collapsible && <GroupToggle label={label} collapsed={collapsed} onToggle={onToggle} />}
      <span data-orvek-table-group-label="" dir="auto" className="min-w-0 truncate">
        {labelSlot ?? <strong className="font-semibold">{label}</strong>}
      </span>
      {summary && (
        <span
          data-orvek-table-group-count=""
          // It gives way before the name does.
          className={cn('min-w-0 shrink-[99] truncate text-footnote text-muted-foreground', countClassName)}
        >
          {summary}
        </span>
      )}
    </span>
  )
}
