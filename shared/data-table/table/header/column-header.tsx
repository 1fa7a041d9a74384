import { MARKER_WORDS } from '@quendal/data-table/rules/columns/markers'
import { columnFilterActive } from '@quendal/data-table/rules/filters/match-column'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { createDeferredFace, createDeferredLoader } from '@quendal/design-system/deferred-face'
import { ArrowDownGlyph, ArrowUpGlyph, ChevronDownGlyph, FunnelGlyph, XGlyph } from '@quendal/icons/glyphs'
import { useRef, useState } from 'react'
import { HeaderButton, HeaderLabel, IDLE_TOOL_CLASS, LabelText, useHeaderDrag } from './header-label'
import type { ColumnHeaderProps } from './header-props'

export type { ColumnHeaderProps }

/** A table has many headers, and most menus are never opened. */
const menu = createDeferredFace({
  name: 'column-header-menu',
  loader: createDeferredLoader(() => import('./header-menu')),
  root: (module) => module.Popover,
  trigger: (module) => module.PopoverTrigger,
  haspopup: 'dialog',
  press: 'click',
})
const MenuPanel = menu.Part('HeaderMenuPanel', 'HeaderMenuPanel')

function menuName({ marker, labelText, filterKind, sortable }: ColumnHeaderProps): string {
  const name = marker ? MARKER_WORDS[marker].label : labelText
  if (filterKind) return `Sort or filter ${name || 'column'}`
  if (sortable) return `Sort ${name || 'column'}`
  return name ? `${name} column options` : 'Column options'
}

const hasMenu = ({ filterKind, sortable, menuItems = [], sortRefusal }: ColumnHeaderProps) =>
  Boolean(filterKind || sortable || menuItems.length > 0 || sortRefusal?.trim())

function useMenuState({ onFilterOpen, onFilterClose }: ColumnHeaderProps) {
  const [open, setOpen] = useState(false)
  const onOpenChange = (next: boolean) => {
    if (next === open) return
    setOpen(next)
    if (next) onFilterOpen?.()
    else onFilterClose?.()
  }
  return { open, onOpenChange, onClose: () => onOpenChange(false) }
}

const TRIGGER_MARKS = { 'data-orvek-canonical-signature': 'column-menu', 'data-orvek-table-header-tool': 'menu' }

/** The head of one column: its label, which sorts, and its menu. */
export function ColumnHeader(props: ColumnHeaderProps) {
  return props.compact ? <CompactHeader {...props} /> : <FullHeader {...props} />
}

function FullHeader(props: ColumnHeaderProps) {
  const { align = 'left', className, filterKind, sortable, filterValue, onFilterChange, labelText } = props
  const { open, onOpenChange, onClose } = useMenuState(props)
  const trigger = useRef<HTMLButtonElement>(null)
  const isFiltered = columnFilterActive(filterValue)
  const isActive = isFiltered || open
  const name = menuName(props)
  const clearName = labelText ? `Clear ${labelText} filter` : 'Clear this filter'
  return (
    <div
      data-orvek-table-header-align={align}
      className={cn(
        'group/header flex min-w-0 items-center gap-0.5',
        align === 'right' && 'flex-row-reverse',
        align === 'center' && 'justify-center',
        className,
      )}
    >
      <HeaderLabel {...props} />
      {hasMenu(props) && (
        <menu.Root open={open} onOpenChange={onOpenChange}>
          <menu.Trigger asChild>
            <Button
              ref={trigger}
              variant="quiet"
              placement="cell-glyph"
              {...TRIGGER_MARKS}
              data-orvek-tool-state={isActive ? 'active' : 'idle'}
              glyphTone={isFiltered ? 'primary' : undefined}
              icon={filterKind || sortable ? <FunnelGlyph /> : <ChevronDownGlyph />}
              aria-label={name}
              title={name}
              className={cn(!isActive && IDLE_TOOL_CLASS)}
            />
          </menu.Trigger>
          <MenuPanel name={name} header={props} onClose={onClose} />
        </menu.Root>
      )}
      {isFiltered && (
        <Button
          variant="quiet"
          placement="cell-glyph"
          icon={<XGlyph />}
          aria-label={clearName}
          title={clearName}
          onClick={() => {
            onFilterChange?.(undefined)
            // This button goes with the filter.
            trigger.current?.focus()
          }}
        />
      )}
    </div>
  )
}

/** The label alone opens the menu; what sorts and filters stands in its corners. */
function CompactHeader(props: ColumnHeaderProps) {
  const { className, isSorted, sortDirection, filterValue } = props
  const { open, onOpenChange, onClose } = useMenuState(props)
  const drag = useHeaderDrag(props)
  const isFiltered = columnFilterActive(filterValue)
  if (!hasMenu(props)) {
    return (
      <span
        ref={drag.ref}
        onPointerDown={drag.onPointerDown}
        title={drag.hint}
        className={cn('inline-flex min-w-0', className)}
      >
        <LabelText {...props} />
      </span>
    )
  }
  const SortGlyph = sortDirection === 'desc' ? ArrowDownGlyph : ArrowUpGlyph
  return (
    <menu.Root open={open} onOpenChange={onOpenChange}>
      <menu.Trigger asChild>
        <HeaderButton
          ref={drag.ref}
          onPointerDown={drag.onPointerDown}
          dragDescribedBy={drag.describedBy}
          {...TRIGGER_MARKS}
          data-orvek-tool-state={isFiltered || isSorted || open ? 'active' : 'idle'}
          aria-label={menuName(props)}
          title={`Canonical Orvek table · ${menuName(props)}`}
          className={cn('relative', className)}
        >
          <LabelText {...props} />
          {isSorted && <SortGlyph aria-hidden className="absolute end-0 top-0 size-2.5!" />}
          {isFiltered && <span aria-hidden className="absolute end-0.5 bottom-0.5 size-1.5 rounded-full bg-primary" />}
        </HeaderButton>
      </menu.Trigger>
      {drag.description}
      <MenuPanel name={menuName(props)} header={props} onClose={onClose} />
    </menu.Root>
  )
}
