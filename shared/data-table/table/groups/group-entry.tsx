import { useTable } from '@quendal/data-table/model/table-model'
import { columnId } from '@quendal/data-table/rules/columns/read-column'
import type { HeadEntry } from '@quendal/data-table/rules/grouping/row-entries'
import { columnAlign } from '@quendal/data-table/table/cells/column-align'
import { useRowBasis } from '@quendal/data-table/table/rows/row-basis'
import { ownValue } from '@quendal/kit/own-value'
import type { GroupSelection } from './group-parts'
import { GroupRow } from './group-row'
import { useGroupHead } from './use-group-head'

/** The head of a group among the rows: its name, how many rows it has, and what its columns come to. */
export function GroupEntry<Row>({ entry }: { entry: HeadEntry<Row> }) {
  const { grouping, selection } = useTable<Row>()
  const { columns, spacers, hasActions } = useRowBasis<Row>()
  const { group, level, continued, collapsed } = entry
  const { summary, facts, label, scope, select } = useGroupHead(group)
  const [first, ...others] = columns
  return (
    <GroupRow
      groupKey={group.key}
      label={group.label}
      labelSlot={label}
      summary={summary}
      depth={level}
      continued={continued}
      collapsed={collapsed}
      labelColumnId={first && columnId(first)}
      cells={others.map((column) => {
        const id = columnId(column)
        const align = columnAlign(column)
        const content = ownValue(facts?.aggregates ?? {}, id) ?? ownValue(group.aggregates, id)?.label
        return { id, align: align === 'left' ? undefined : align, content, aggregate: Boolean(content) }
      })}
      leadingCols={selection.settings ? 1 : 0}
      spacers={spacers}
      showActionsCol={hasActions}
      select={select as GroupSelection | undefined}
      dataAttributes={{ 'data-orvek-table-group-scope': scope, 'data-orvek-table-group-level': String(level) }}
      onToggle={() => grouping.toggle(group.key)}
    />
  )
}
