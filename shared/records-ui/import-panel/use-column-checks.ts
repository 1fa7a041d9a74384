/*
 * Keeps the checks of the import's columns in step with the mapping and the rows. Three hooks find
 * out what linked names mean, which choices the fields have and how date cells read; `useVerdicts`
 * takes such findings and gives a verdict for each column. The column lists may be new arrays at
 * each draw, so effects and memos compare them by string keys. Names and choices already held are
 * not asked for again while they still apply.
 */
import type { RecordsClient, RecordsError, TableField } from '@quendal/records'
import { businessZoneOf, fieldKind } from '@quendal/records/field-kinds'
import { useEffect, useMemo, useReducer, useState } from 'react'
import { sharedFieldOptions } from '../reads'
import { type ChoiceIndex, type RelationNameIndex, readDatesInRows } from '../typed-values'
import type { DateColumnToWrite, LinkColumn, NameIndexes } from './import-job'
import { ColumnVerdicts, choiceIndexFrom, isChoiceField } from './judge-column'
import type { ImportRow } from './plan'
import { matchNames } from './settle-links'

/**
 * Sending a column to another field, or pointing the field at another table, changes the key, so
 * the old index is no longer found.
 */
const linkKey = ({ header, field }: LinkColumn) => JSON.stringify([header, field.key, field.relation_target])

interface Matched {
  /**
   * The very array of rows that `byLink` was found for, compared by identity.
   */
  readonly rows?: unknown
  readonly byLink: ReadonlyMap<string, RelationNameIndex>
  readonly error?: RecordsError
}

/** The records that the names in linked columns mean. */
export function useMatchedNames(client: RecordsClient, links: readonly LinkColumn[], rows: readonly ImportRow[]) {
  const [matched, setMatched] = useState<Matched>({ byLink: new Map() })
  // For any other array of rows the held indexes count as unknown, and all names are looked up
  // again.
  const known = matched.rows === rows ? matched.byLink : undefined
  const names: NameIndexes = new Map(
    links.flatMap((link) => {
      const index = known?.get(linkKey(link))
      return index ? [[link.header, index] as const] : []
    }),
  )
  // Replaces the whole state, which also clears a former error. Links that are not in the current
  // list are dropped.
  const keepNames = (found: NameIndexes) => {
    const byLink = links.flatMap((link) => {
      const index = found.get(link.header)
      return index ? [[linkKey(link), index] as const] : []
    })
    setMatched({ rows, byLink: new Map(byLink) })
  }
  const key = links.map(linkKey).join('\n')
  // biome-ignore lint/correctness/useExhaustiveDependencies: names are looked up when the linked columns or the rows change.
  useEffect(() => {
    let isCurrent = true
    // The known names are handed along, so with two of three links known only the third is asked
    // for.
    if (names.size < links.length) {
      void matchNames(client, links, rows, names).then((found) => {
        if (!isCurrent) return
        if (found.ok) keepNames(found.data)
        else setMatched((now) => ({ ...now, error: found.error }))
      })
    }
    return () => {
      isCurrent = false
    }
  }, [key, rows])
  // An error matters only while names are missing; it disappears once the remaining links are all
  // known.
  return { names, keepNames, error: names.size < links.length ? matched.error : undefined }
}

interface MappedColumn {
  readonly header: string
  readonly field: TableField
}

/** The choices of the fields that columns go into, by field id. */
export function useChoices(client: RecordsClient, mapped: readonly MappedColumn[]) {
  const [options, setOptions] = useState<ReadonlyMap<string, ChoiceIndex>>(new Map())
  // Builds on the latest state, since several fields may be read at once and each answer must keep
  // the others. The map is copied because React needs a new object to notice the change.
  const keepOptions = (fieldId: string, index: ChoiceIndex) => setOptions((now) => new Map(now).set(fieldId, index))
  const unread = mapped.flatMap(({ field }) => (isChoiceField(field) && !options.has(field.id) ? field.id : []))
  const key = unread.join()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the fields are named by their key.
  useEffect(() => {
    // Two columns may go into one field, whose choices need just one read.
    for (const fieldId of new Set(unread)) {
      void sharedFieldOptions(client, fieldId).then((read) => {
        if (read.ok) keepOptions(fieldId, choiceIndexFrom(read.data))
      })
    }
  }, [client, key])
  return { options, keepOptions, isRead: unread.length === 0 }
}

/** The columns whose cells are written as dates. Their order of day and month is that of all rows in `orderRows`. */
export function useDateColumns(
  mapped: readonly MappedColumn[],
  newDates: readonly { readonly header: string; readonly withTime: boolean }[],
  rows: readonly ImportRow[],
  orderRows: readonly ImportRow[],
): Omit<DateColumnToWrite, 'unread'>[] {
  // A field of the datetime kind may still be written without a time, depending on its config. New
  // date fields have no zone yet, so none is passed on for them.
  const wanted = [
    ...mapped.flatMap(({ header, field }) =>
      fieldKind(field) === 'datetime'
        ? [{ header, withTime: field.config?.kind === 'datetime', zone: businessZoneOf(field) }]
        : [],
    ),
    ...newDates.map((date) => ({ ...date, zone: undefined })),
  ]
  const key = JSON.stringify(wanted)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the wanted columns are named by their key.
  return useMemo(
    () =>
      wanted.map(({ header, withTime, zone }) => {
        // "03/04/2024" alone fits both orders, so the reading rests on `orderRows` and not on the
        // few rows that may be sent.
        const read = readDatesInRows(orderRows, header, { withTime, ...(zone && { zone }) })
        if (orderRows === rows) return { header, withTime, read }
        const cells = new Set(rows.map((row) => row[header] ?? ''))
        // Unread cells that occur only in the other rows are dropped, as they do not concern what
        // is sent.
        return { header, withTime, read: { ...read, unread: read.unread.filter((cell) => cells.has(cell)) } }
      }),
    [key, rows, orderRows],
  )
}

/** What the store would do with each column that goes into a field. */
export function useVerdicts(
  mapped: readonly MappedColumn[],
  rows: readonly ImportRow[],
  options: ReadonlyMap<string, ChoiceIndex>,
  names: NameIndexes,
  dates: readonly DateColumnToWrite[],
) {
  // Made once and kept for the life of the component, so the same judge serves each draw.
  const [judge] = useState(() => new ColumnVerdicts())
  // The count itself is not used. Raising it draws the component again, which asks the judge anew.
  const [, drawAgain] = useReducer((count: number) => count + 1, 0)
  // Each draw may have asked for more.
  useEffect(() => void judge.judgeWaiting(drawAgain))
  return mapped.map(({ header, field }) => {
    const verdict = judge.of(header, field, rows, { options: options.get(field.id), names: names.get(header) })
    // Where unread dates are to be left empty, their refusals no longer apply. If "soon" and "n/a"
    // are refused and only "soon" is an unread date, "n/a" stays refused.
    const emptied = dates.find((date) => date.header === header && date.unread === 'empty')?.read.unread
    if (!emptied?.length || verdict.refusals.length === 0) return verdict
    const isEmptied = new Set(emptied.map((cell) => cell.trim()))
    return { ...verdict, refusals: verdict.refusals.filter(({ raw }) => !isEmptied.has(raw)) }
  })
}
