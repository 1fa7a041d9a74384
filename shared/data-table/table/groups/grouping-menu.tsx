import type { ColumnChoice } from '@quendal/data-table/rules/columns/column'
import { Button } from '@quendal/design-system/control-button'
import {
  DeferredDropdownMenu,
  DeferredDropdownMenuContent,
  DeferredDropdownMenuItem,
  DeferredDropdownMenuRadioGroup,
  DeferredDropdownMenuRadioItem,
  DeferredDropdownMenuSeparator,
  DeferredDropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu/deferred'
import { ListTreeGlyph } from '@quendal/icons/glyphs'

const NO_GROUPING = '__orvek_no_grouping__'

interface GroupingMenuProps {
  /** The id of the column whose values make the groups. */
  value?: string | null
  options: readonly ColumnChoice[]
  /** Absent where the grouping can't be changed. */
  onChange?(columnId: string | null): void
  /** Of the groups that are shown. */
  groupKeys?: readonly string[]
  collapsed?: readonly string[]
  onCollapsedChange?(keys: readonly string[]): void
}

/** Chooses the column that groups the rows, and opens or closes all groups at once. */
export function GroupingMenu(props: GroupingMenuProps) {
  const { value, options, onChange, groupKeys = [], collapsed = [], onCollapsedChange } = props
  const chosen = onChange && options.find((option) => option.value === value)
  const description = chosen && `Group by: ${chosen.label}`
  const folded = new Set(collapsed)
  const foldedHere = groupKeys.filter((key) => folded.has(key)).length
  const foldsGroups = groupKeys.length > 0 && onCollapsedChange !== undefined
  return (
    <DeferredDropdownMenu>
      <DeferredDropdownMenuTrigger asChild>
        <Button
          variant="outline"
          icon={chosen && <ListTreeGlyph />}
          // The name holds what can be read, or nobody could press the button by saying it.
          aria-label={chosen && `Grouping: ${chosen.label}`}
          aria-description={description}
          title={description}
          maxWidth="md"
        >
          {chosen ? chosen.label : onChange ? 'Group by' : 'Groups'}
        </Button>
      </DeferredDropdownMenuTrigger>
      <DeferredDropdownMenuContent align="start">
        {onChange && (
          <DeferredDropdownMenuRadioGroup
            value={chosen?.value ?? NO_GROUPING}
            onValueChange={(next) => onChange(next === NO_GROUPING ? null : next)}
          >
            <DeferredDropdownMenuRadioItem value={NO_GROUPING}>No groups</DeferredDropdownMenuRadioItem>
            {options.map((option) => (
              <DeferredDropdownMenuRadioItem key={option.value} value={option.value}>
                {option.label}
              </DeferredDropdownMenuRadioItem>
            ))}
          </DeferredDropdownMenuRadioGroup>
        )}
        {onChange && foldsGroups && <DeferredDropdownMenuSeparator />}
        {foldsGroups && (
          <>
            <DeferredDropdownMenuItem
              disabled={foldedHere === groupKeys.length}
              onSelect={() => onCollapsedChange([...new Set([...collapsed, ...groupKeys])])}
            >
              Collapse all
            </DeferredDropdownMenuItem>
            <DeferredDropdownMenuItem
              disabled={foldedHere === 0}
              onSelect={() => onCollapsedChange(collapsed.filter((key) => !groupKeys.includes(key)))}
            >
              Expand all
            </DeferredDropdownMenuItem>
          </>
        )}
      </DeferredDropdownMenuContent>
    </DeferredDropdownMenu>
  )
}
