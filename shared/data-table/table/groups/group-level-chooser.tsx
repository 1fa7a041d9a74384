import { useTable } from '@quendal/data-table/model/table-model'
import { Select } from '@quendal/design-system/control-select'
import { createPortal } from 'react-dom'
import { groupableColumns, levelChoices } from './group-levels'
import { GroupingMenu } from './grouping-menu'

/** By which columns the rows are grouped, for the toolbar. */
export function GroupLevelChooser() {
  const { settings, columns, grouping, rows } = useTable()
  const own = settings.grouping
  const options = groupableColumns(columns.all)
  const groupKeys = rows.groups.flatMap((group) => [...(group.ancestors ?? []).map(({ key }) => key), group.key])
  const canChoose = own?.onColumnIdChange !== undefined && options.length > 0
  if (!own || !(canChoose || groupKeys.length > 0)) return null

  const then = own.thenColumnIds ?? []
  const further = own.columnId && own.onThenColumnIdsChange ? levelChoices(options, own.columnId, then) : []
  const chooser = (
    <div data-orvek-table-group-by="" className="flex min-w-0 flex-wrap items-center gap-1">
      <GroupingMenu
        value={own.columnId}
        options={options}
        onChange={own.onColumnIdChange && ((id) => own.onColumnIdChange?.(id))}
        groupKeys={[...new Set(groupKeys)]}
        collapsed={[...grouping.collapsed]}
        onCollapsedChange={(keys) => grouping.setCollapsed(new Set(keys))}
      />
      {further.map(({ name, value, options: choices, choose }) => (
        <Select
          key={name}
          aria-label={name}
          align="end"
          value={value}
          options={[...choices]}
          onValueChange={(next) => own.onThenColumnIdsChange?.(choose(next))}
        />
      ))}
    </div>
  )
  return own.menuPortalInto ? createPortal(chooser, own.menuPortalInto) : chooser
}
