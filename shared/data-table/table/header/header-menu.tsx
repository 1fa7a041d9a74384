// The menu of a column's header. It loads when a header is first approached.

import { MARKER_WORDS } from '@quendal/data-table/rules/columns/markers'
import type { ColumnFilter } from '@quendal/data-table/rules/filters/column-filter'
import { withNegation } from '@quendal/data-table/rules/filters/edit-filters'
import { tableLookMarks, useTableDensity } from '@quendal/data-table/table/look/table-look'
import { Button } from '@quendal/design-system/control-button'
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { PopoverContent } from '@quendal/design-system/popover'
import { Separator } from '@quendal/design-system/separator'
import { ArrowDownGlyph, ArrowUpGlyph, XGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useState } from 'react'
import { ColumnFilterEditor } from './filters/column-filter-editor'
import type { ColumnHeaderProps } from './header-props'
import { HeaderMenuItems } from './menu-items'

export { Popover, PopoverTrigger } from '@quendal/design-system/popover'

interface HeaderMenuProps {
  /** The same as its button's. */
  name?: string
  header: ColumnHeaderProps
  onClose(): void
}

function focusFilterField(event: Event): void {
  const panel = event.currentTarget as HTMLElement
  const field = panel.querySelector<HTMLElement>('[data-orvek-filter-autofocus]')
  if (!field) return
  event.preventDefault()
  focusInPlace(field)
}

export function HeaderMenuPanel(props: HeaderMenuProps) {
  return (
    <PopoverContent
      data-orvek-header-popover=""
      aria-label={props.name}
      {...tableLookMarks(useTableDensity())}
      sizing="content"
      padding="sm"
      textSize="sm"
      align="start"
      collisionPadding={8}
      onOpenAutoFocus={focusFilterField}
      // React's events also rise through the page's own tree, where the header would sort by them.
      onClick={(event) => event.stopPropagation()}
    >
      <HeaderMenuBody {...props} />
    </PopoverContent>
  )
}

function HeaderMenuBody({ header, onClose }: HeaderMenuProps) {
  const { sortable, sortRefusal, filterKind, menuItems = [], MenuIcon } = header
  const refusal = !sortable && sortRefusal?.trim()
  const sections: (ReactNode | false)[] = [
    sortable && <SortButtons key="sort" header={header} onClose={onClose} />,
    filterKind && <FilterSection key="filter" header={header} onClose={onClose} />,
    refusal && (
      <p key="refusal" data-orvek-sort-refusal="" className="max-w-80 px-1 text-footnote text-muted-foreground">
        {refusal}
      </p>
    ),
    menuItems.length > 0 && (
      <div key="items" data-orvek-header-menu="consumer">
        <HeaderMenuItems items={menuItems} MenuIcon={MenuIcon} onDone={onClose} />
      </div>
    ),
  ]
  return (
    <div className="flex min-w-0 flex-col gap-2">
      {sections.filter(Boolean).map((section, place) => [
        // biome-ignore lint/suspicious/noArrayIndexKey: a line belongs to its place.
        place > 0 && <Separator key={`line ${place}`} />,
        section,
      ])}
    </div>
  )
}

function SortButtons({ header, onClose }: HeaderMenuProps) {
  const { marker, isSorted, sortDirection, onSortAsc, onSortDesc, onClearSort } = header
  const words = marker && MARKER_WORDS[marker]
  const rows = [
    {
      direction: 'asc',
      icon: <ArrowUpGlyph />,
      label: words ? `${words.label} last` : 'Sort ascending',
      onClick: onSortAsc,
    },
    {
      direction: 'desc',
      icon: <ArrowDownGlyph />,
      label: words ? `${words.label} first` : 'Sort descending',
      onClick: onSortDesc,
    },
  ]
  return (
    <div className="flex flex-col">
      {rows.map(({ direction, icon, label, onClick }) => (
        <Button
          key={direction}
          variant="quiet"
          placement="row"
          data-row-size="menu"
          data-row-inset="tight"
          icon={icon}
          pressed={Boolean(isSorted) && sortDirection === direction}
          onClick={() => onClick?.()}
        >
          {label}
        </Button>
      ))}
      {isSorted && (
        <Button
          variant="quiet"
          placement="row"
          data-row-size="menu"
          data-row-inset="tight"
          data-orvek-clear-sort=""
          icon={<XGlyph />}
          onClick={() => {
            onClose()
            onClearSort?.()
          }}
        >
          {words ? `Clear ${words.lowerLabel} sort` : 'Clear sort'}
        </Button>
      )}
    </div>
  )
}

const MATCH_MODES = [
  { value: 'include', label: 'Include' },
  { value: 'exclude', label: 'Exclude' },
]

const isNegated = (filter: ColumnFilter | undefined) =>
  filter !== undefined && 'negated' in filter && Boolean(filter.negated)

/** An excluded equality without a comparison is one of its own, "does not equal"; it would else be excluded twice. */
function inPlainWords(filter: ColumnFilter | undefined): ColumnFilter | undefined {
  const isOldForm = filter?.kind === 'number' && !filter.op && filter.negated && filter.min === filter.max
  return isOldForm ? { kind: 'number', op: 'ne', min: filter.min, max: filter.max } : filter
}

function FilterSection({ header, onClose }: HeaderMenuProps) {
  const { filterKind = 'text', filterApplyLabel, filterShowCancel, filterFooterHint, facets } = header
  const isStaged = filterKind === 'text' || Boolean(filterApplyLabel || filterShowCancel || filterFooterHint)
  const [draft, setDraft] = useState(header.filterValue)
  const value = inPlainWords(isStaged ? draft : header.filterValue)
  const [negated, setNegated] = useState(isNegated(value))

  const change = (filter: ColumnFilter | undefined) => {
    const next = withNegation(filter, Boolean(header.allowNegation) && negated)
    if (isStaged) setDraft(next)
    else header.onFilterChange?.(next)
  }
  const apply = () => {
    onClose()
    header.onFilterChange?.(draft)
  }
  const hasValues = (facets?.values.length ?? 0) + (facets?.blank ?? 0) > 0
  const offersNegation = header.allowNegation && (filterKind !== 'date' || (value?.kind !== 'date' && hasValues))
  return (
    <div className="flex min-w-0 flex-col gap-2">
      <ColumnFilterEditor
        kind={filterKind}
        value={value}
        onChange={change}
        options={header.selectOptions}
        single={header.selectSingle}
        allowCustom={header.selectAllowCustom}
        allowNullModes={header.allowNullModes}
        valueClass={header.filterValueClass}
        valueLabel={header.filterValueLabel}
        unit={header.filterUnit}
        facets={facets}
        facetsLoading={header.facetsLoading}
        facetsError={header.facetsError}
        rowNoun={header.rowNoun}
        marker={header.marker}
        onSubmit={isStaged ? apply : undefined}
      />
      {offersNegation && (
        <SegmentedControl
          fill
          aria-label="Match mode"
          value={negated ? 'exclude' : 'include'}
          data={MATCH_MODES}
          onValueChange={(mode) => {
            setNegated(mode === 'exclude')
            const next = withNegation(value, mode === 'exclude')
            if (isStaged) setDraft(next)
            else if (next) header.onFilterChange?.(next)
          }}
        />
      )}
      {isStaged && (
        <div className="flex flex-wrap items-center justify-end gap-2">
          {filterFooterHint && (
            <span className="min-w-0 flex-1 text-footnote text-muted-foreground">{filterFooterHint}</span>
          )}
          {(filterShowCancel ?? filterKind === 'text') && (
            <Button size="sm" onClick={() => onClose()}>
              Cancel
            </Button>
          )}
          <Button size="sm" variant="primary" onClick={apply}>
            {filterApplyLabel || 'Apply'}
          </Button>
        </div>
      )}
    </div>
  )
}
