import { ArchivedSection } from '@quendal/design-system/archived-section'
import { Button } from '@quendal/design-system/control-button'
import { countedNoun } from '@quendal/kit/format'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { useState } from 'react'
import { formatDay } from '../days'
import { useRowWrites } from '../rows/use-row-writes'
import { useRows } from '../rows/use-rows'
import { useColumns } from '../rows/use-sources'
import { type RowValues, rowTitleOf } from './value-text'

/** When a row was put away, and by whom. */
export function archivedLine(row: RowValues): string {
  const day = formatDay(row._archived_at, { day: 'numeric', month: 'short', year: 'numeric' })
  const name = textFieldOf(row, '_archived_by_name').trim()
  return ['Archived', day, name && `by ${name}`].filter(Boolean).join(' ')
}

export const isArchived = (row: RowValues): boolean => Boolean(row._archived_at)

interface RestoreButtonProps {
  readonly source: string
  readonly id: string
  readonly title: string
}

export function RestoreButton({ source, id, title }: RestoreButtonProps) {
  const { restore } = useRowWrites(source)
  // The person has heard of a refusal by the time that it is thrown.
  const bringBack = () => restore(id).catch(() => undefined)
  return (
    <Button variant="outline" size="sm" aria-label={`Restore ${title}`} onClick={bringBack}>
      Restore
    </Button>
  )
}

interface ArchivedRowsProps {
  readonly source: string
  /** The column that names the rows, where it is not the source's own. */
  readonly titleField?: string
  readonly label?: string
}

const PAGE = 200

/** What has been put away of a source, with a way back for each row. */
export function ArchivedRows({ source, titleField, label }: ArchivedRowsProps) {
  const { rows, total, hasMore, loadMore } = useRows(source, { archived: true, pageSize: PAGE })
  const { columns } = useColumns(source)
  const [isOpen, setIsOpen] = useState(false)
  const titleColumn = columns.find(({ key, title }) => (titleField ? key === titleField : title))
  const count = total ?? rows.length
  return (
    <ArchivedSection count={count} open={isOpen} onOpenChange={setIsOpen} label={label}>
      <ul className="divide-y">
        {rows.map((row) => (
          <li key={row._id} className="flex min-w-0 items-center gap-3 px-1.5 py-1.5">
            <span className="wrap-anywhere min-w-0 flex-1">{rowTitleOf(row, titleColumn)}</span>
            <span className="shrink-0 text-footnote text-muted-foreground max-sm:hidden">{archivedLine(row)}</span>
            <RestoreButton source={source} id={row._id} title={rowTitleOf(row, titleColumn)} />
          </li>
        ))}
      </ul>
      {hasMore && (
        <Button variant="quiet" className="self-start" onClick={loadMore}>
          Show more of {countedNoun(count, 'row')}
        </Button>
      )}
    </ArchivedSection>
  )
}
