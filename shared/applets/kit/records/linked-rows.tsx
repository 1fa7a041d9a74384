import { nameAsSeen } from '@quendal/kit/name-as-seen'
import { ownValue } from '@quendal/kit/own-key'
import { DEFAULT_RELATION_TOKEN } from '@quendal/records/values'
import { tellApartDetails } from '@quendal/records-ui/record-entry/tell-apart'
import { useEffect, useMemo } from 'react'
import type { AppletColumn, LabelledLink } from '../../contract'
import { useRows } from '../rows/use-rows'
import { useColumns } from '../rows/use-sources'
import { inputKindOf } from './column-types'
import { rowTitleOf } from './value-text'

interface LinkTargets {
  /** Under the names of their rows. */
  readonly all: readonly LabelledLink[]
  /** Those that a name alone says. */
  readonly byName: ReadonlyMap<string, LabelledLink>
}

/** What links can lead to, by the alias of the source. */
export type LinkedRows = Readonly<Record<string, LinkTargets>>

/** The source whose rows the column's cells name, one in each. */
export const linkedSourceOf = (column: AppletColumn | undefined): string | undefined =>
  column && inputKindOf(column) === 'link' && !column.readOnly ? column.linksToSource : undefined

const ALL = { pageSize: 500 }
const NONE: LinkTargets = { all: [], byName: new Map() }

/** What the column's cells can name. */
export const linkTargetsOf = (column: AppletColumn | undefined, linked: LinkedRows): LinkTargets =>
  ownValue(linked, linkedSourceOf(column)) ?? NONE

interface LinkedSourceProps {
  readonly source: string
  readonly onRead: (source: string, targets: LinkTargets) => void
}

/**
 * Reads the rows that links lead to, and draws nothing. Only a part of them would refuse good names, so of longer lists
 * there are none, and such a link is changed in its row's page.
 */
export function LinkedSource({ source, onRead }: LinkedSourceProps) {
  const { rows, hasMore } = useRows(source, ALL)
  const { columns } = useColumns(source)
  const targets = useMemo(() => {
    if (hasMore || rows.length === 0) return NONE
    const titleColumn = columns.find(({ title }) => title)
    const named = rows.map((row) => ({ id: row._id, name: rowTitleOf(row, titleColumn), document: row }))
    const details = tellApartDetails(named)
    const links = named.map(({ id, name }) => {
      const detail = details.get(id)
      return { id, name, label: detail ? `${name} (${detail})` : name }
    })
    // Of two with one name nobody could say which is meant, also where only one of them has more to tell.
    const words = links.flatMap(({ name, label }) => [...new Set([name, label].map(nameAsSeen))])
    const alike = Map.groupBy(words, (word) => word)
    const clear = links.filter(({ label }) => alike.get(nameAsSeen(label))?.length === 1)
    const linkTo = (id: string, label: string) => ({ token: DEFAULT_RELATION_TOKEN, id, label })
    const all = links.map(({ id, name }) => linkTo(id, name))
    const byName = new Map(clear.map(({ id, label }) => [label, linkTo(id, label)]))
    return { all, byName }
  }, [rows, hasMore, columns])
  useEffect(() => onRead(source, targets), [source, targets, onRead])
  return null
}
