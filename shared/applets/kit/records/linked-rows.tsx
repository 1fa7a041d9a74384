import { DEFAULT_RELATION_TOKEN } from '@quendal/records/values'
import { tellApartDetails } from '@quendal/records-ui/record-entry/tell-apart'
import { useEffect, useMemo } from 'react'
import type { AppletColumn, LabelledLink } from '../../contract'
import { useRows } from '../rows/use-rows'
import { useColumns } from '../rows/use-sources'
import { inputKindOf } from './column-types'
import { rowTitleOf } from './value-text'

/** What the links in cells can lead to: by the alias of the source, then by the name of the row. */
export type LinkedRows = Readonly<Record<string, ReadonlyMap<string, LabelledLink>>>

/** The source whose rows the column's cells name, one in each. */
export const linkedSourceOf = (column: AppletColumn | undefined): string | undefined =>
  column && inputKindOf(column) === 'link' && !column.readOnly ? column.linksToSource : undefined

const ALL = { pageSize: 500 }
const NONE: ReadonlyMap<string, LabelledLink> = new Map()

interface LinkedSourceProps {
  readonly source: string
  readonly onRead: (source: string, rows: ReadonlyMap<string, LabelledLink>) => void
}

/**
 * Reads the rows that links lead to, and draws nothing. Only a part of them would refuse good names, so of longer lists
 * there are none, and such a link is changed in its row's page.
 */
export function LinkedSource({ source, onRead }: LinkedSourceProps) {
  const { rows, hasMore } = useRows(source, ALL)
  const { columns } = useColumns(source)
  const byName = useMemo(() => {
    if (hasMore || rows.length === 0) return NONE
    const titleColumn = columns.find(({ title }) => title)
    const named = rows.map((row) => ({ id: row._id, name: rowTitleOf(row, titleColumn), document: row }))
    const details = tellApartDetails(named)
    const links = named.map(({ id, name }) => {
      const detail = details.get(id)
      return { token: DEFAULT_RELATION_TOKEN, id, label: detail ? `${name} (${detail})` : name }
    })
    // Of two with one name nobody could say which is meant.
    const alike = Map.groupBy(links, ({ label }) => label.toLowerCase())
    return new Map([...alike.values()].flatMap(([link, other]) => (link && !other ? [[link.label, link]] : [])))
  }, [rows, hasMore, columns])
  useEffect(() => onRead(source, byName), [source, byName, onRead])
  return null
}
