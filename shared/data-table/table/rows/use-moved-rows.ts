import { type TableModel, useTable } from '@quendal/data-table/model/table-model'
import { MovedPlaces } from '@quendal/kit/moved-places'
import { type MouseEvent, useLayoutEffect, useRef, useState } from 'react'

/** What the person has searched, filtered and sorted by. */
export function rowsQuestion({ query, grouping, settings }: TableModel<unknown>): string {
  const { search, searchMatchMode, anyOf, columnFilters, layeredFilters, sort, page } = query.state
  return JSON.stringify([
    ...[search, searchMatchMode, anyOf, columnFilters, layeredFilters, sort, grouping.columnIds],
    settings.pagination === 'numbered' ? page : 0,
  ])
}

/**
 * To be given every press in the rows, or in their cards. One does nothing that was meant for the row which stood there before:
 * what others add comes at any moment, and a switch saves itself.
 */
export function useMovedRows() {
  const table = useTable<unknown>()
  const { rows, query } = table
  const { entries, loaded, isSettling } = rows
  const question = rowsQuestion(table)
  const isAskedElsewhere = query.answeredBy === 'source'
  const [moved] = useState(() => new MovedPlaces<string>())
  const before = useRef({ keys: [] as readonly string[], loaded, question })
  useLayoutEffect(() => {
    if (isSettling) return
    const { current } = before
    const keys = entries.map(({ key }) => key)
    const isRead = current.loaded !== loaded
    // Whoever searches, sorts or folds them waits for what moves, and may press it at once.
    if (isRead && current.question === question) moved.note(current.keys, keys)
    const isAnswered = isRead || !isAskedElsewhere
    before.current = { keys, loaded, question: isAnswered ? question : current.question }
  }, [entries, loaded, isSettling, question, isAskedElsewhere, moved])
  return (event: MouseEvent) => {
    const { target, nativeEvent } = event
    const row = target instanceof Element ? target.closest<HTMLElement>('[data-orvek-row-key]') : null
    if (moved.isForOther(nativeEvent, row?.dataset.orvekRowKey)) event.stopPropagation()
  }
}
