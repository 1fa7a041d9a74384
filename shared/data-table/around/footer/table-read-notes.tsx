import { useTable } from '@quendal/data-table/table/core/table-model'
import { pluralNoun } from '@quendal/kit/format'
import { ReadFailureNote, StaleReadNote } from './read-notes'

/** What a table says of a read that failed: in the place of its rows, or above those of an earlier read. */
export function TableReadNote({ place }: { place: 'rows' | 'above' }) {
  const { settings, rows } = useTable()
  const { read, grouping } = settings
  const hasRows = rows.loaded.length > 0
  if (read?.status !== 'error' || hasRows !== (place === 'above')) return null
  const { what = pluralNoun(grouping?.rowNoun ?? 'record'), error, onRetry } = read
  const Note = hasRows ? StaleReadNote : ReadFailureNote
  return <Note error={error} what={what} onRetry={onRetry && (() => onRetry())} />
}
