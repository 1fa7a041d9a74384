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
 * For what holds the rows, or their cards. A press does nothing that was meant for the row which stood there before: what others
 * add comes at any moment, and a switch saves itself.
 */
export function useMovedRows() {
  const table = useTable<unknown>()
  const { rows, query, grid } = table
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
  const isForOther = ({ target, nativeEvent }: MouseEvent) => {
    const row = target instanceof Element ? target.closest<HTMLElement>('[data-orvek-row-key]') : null
    return moved.isForOther(nativeEvent, row?.dataset.orvekRowKey)
  }
  return {
    onClickCapture(event: MouseEvent) {
      if (isForOther(event)) event.stopPropagation()
    },
    /** A cell is selected as the mouse goes down. What is typed next must go into no other one either. */
    onMouseDownCapture(event: MouseEvent) {
      if (!grid.isOn || !isForOther(event)) return
      event.stopPropagation()
      event.preventDefault()
      grid.controller.drop()
    },
  }
}
