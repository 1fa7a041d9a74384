import { linesBelowNames, nameAsSeen } from '@quendal/kit/name-as-seen'
import { ownValue } from '@quendal/kit/own-value'
import { DEFAULT_RELATION_TOKEN } from '@quendal/records/values'
import { tellApartDetails } from '@quendal/records-ui/record-entry/tell-apart'
import { useEffect, useMemo } from 'react'
import type { AppletColumn, LabelledLink } from '../../contract'
import { useRows } from '../rows/use-rows'
import { useColumns } from '../rows/use-sources'
import { inputKindOf } from './column-types'
import { labelledLinksOf, type RowValues, rowTitleOf } from './value-text'

interface LinkTargets {
  /** Under the names of their rows. */
  readonly all: readonly LabelledLink[]
  /** Those that a name alone says. */
  readonly byName: ReadonlyMap<string, LabelledLink>
  /** What those are called that share their name, by id. */
  readonly namesakes: Namesakes
}

export type Namesakes = ReadonlyMap<string, string>

/** What links can lead to, by the alias of the source. */
export type LinkedRows = Readonly<Record<string, LinkTargets>>

/** The source whose rows the column's cells name, one in each. */
export const linkedSourceOf = (column: AppletColumn | undefined): string | undefined =>
  column && inputKindOf(column) === 'link' && !column.readOnly ? column.linksToSource : undefined

const ALL = { pageSize: 500 }
const NO_NAMESAKES: Namesakes = new Map()
const NONE: LinkTargets = { all: [], byName: new Map(), namesakes: NO_NAMESAKES }

/** What the column's cells can name. */
export const linkTargetsOf = (column: AppletColumn | undefined, linked: LinkedRows): LinkTargets =>
  ownValue(linked, linkedSourceOf(column)) ?? NONE

/**
 * What the column's links are called where several have one name: their rows would else be one group, and the orders of two
 * customers one sum. Until the linked rows are known, their ids tell them apart.
 */
export function namesakesOf(column: AppletColumn, linked: LinkedRows, rows: readonly RowValues[]): Namesakes {
  const { all, namesakes } = linkTargetsOf(column, linked)
  if (all.length > 0) return namesakes
  const names = new Map<string, string>()
  for (const row of rows) {
    for (const { id, label } of labelledLinksOf(ownValue(row, column.key))) if (label) names.set(id, label)
  }
  const lines = linesBelowNames(Array.from(names, ([id, name]) => ({ id, name, line: '' })))
  const told = [...lines].flatMap(([id, line]) => (line ? [[id, `${names.get(id)} (${line})`] as const] : []))
  return told.length > 0 ? new Map(told) : NO_NAMESAKES
}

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
    const namesakes = new Map(links.flatMap(({ id, name, label }) => (label === name ? [] : [[id, label] as const])))
    return { all, byName, namesakes }
  }, [rows, hasMore, columns])
  useEffect(() => onRead(source, targets), [source, targets, onRead])
  return null
}
