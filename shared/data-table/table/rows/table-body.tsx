import { useTable } from '@quendal/data-table/table/core/table-model'
import { GroupEntry } from '@quendal/data-table/table/groups/group-entry'
import { keepOneTabStop } from '@quendal/design-system/rows/row-stops'
import { BodyRow } from './body-row'

export function TableBody() {
  const { rows } = useTable()
  return (
    <tbody ref={keepOneTabStop}>
      {rows.entries.map((entry) =>
        entry.kind === 'group' ? (
          <GroupEntry key={`group:${entry.group.key}`} entry={entry} />
        ) : (
          <BodyRow key={entry.id} id={entry.id} row={entry.row} index={entry.index} level={entry.level} />
        ),
      )}
    </tbody>
  )
}
