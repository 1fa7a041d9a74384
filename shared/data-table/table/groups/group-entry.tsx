import { GroupRow } from '@quendal/data-table/around/group-rows/group-row'
import { type RowEntry, useTable } from '@quendal/data-table/table/core/table-model'

type GroupEntryOf<Row> = Extract<RowEntry<Row>, { kind: 'group' }>

/** The head of a group among the rows. */
export function GroupEntry<Row>({ entry }: { entry: GroupEntryOf<Row> }) {
  const { grouping } = useTable()
  const { group, level, continued, collapsed } = entry
  return (
    <GroupRow
      groupKey={group.key}
      label={group.label}
      depth={level}
      continued={continued}
      collapsed={collapsed}
      onToggle={() => grouping.toggle(group.key)}
    />
  )
}
