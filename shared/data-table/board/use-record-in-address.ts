import { TEXT_PARAM, useAddressParam } from '@quendal/data-table/model/address/use-address-params'
import { opensInWindow } from '@quendal/data-table/model/row-destination'
import type { TableBase } from '@quendal/data-table/model/table-base'
import { useIsPagesRecordId } from '@quendal/design-system/pages-record-id'
import { useEffect, useRef } from 'react'

const PARAM = 'record'

/** Whether the table may hold the record that the page's address names. */
export type RecordIdPart = 'none' | 'if-held' | 'always'

export function useRecordIdPart(recordIdParam: boolean | undefined, isNested: boolean): RecordIdPart {
  const isPages = useIsPagesRecordId()
  if (isNested || !isPages || recordIdParam === false) return 'none'
  return recordIdParam ? 'always' : 'if-held'
}

/**
 * Opens the record that the page's address names, once. A table that asks for it opens it also without having it, and then
 * says that it isn't there. The name goes from the address when the record is closed, or a reload would open it again.
 */
export function useRecordInAddress<Row>({ settings, rows, open }: TableBase<Row>, part: RecordIdPart): void {
  const [id, setId] = useAddressParam(PARAM, TEXT_PARAM)
  const opened = useRef('')
  const { idOf, loaded, isPending } = rows
  const isOpen = open.activeId === id || open.windowId === id

  useEffect(() => {
    if (isOpen || opened.current !== id || id === '') return
    opened.current = ''
    setId('', { history: 'replace' })
  }, [isOpen, id, setId])

  // biome-ignore lint/correctness/useExhaustiveDependencies: how a row opens may change at every draw.
  useEffect(() => {
    if (part === 'none' || id === '' || opened.current === id || isPending) return
    if (part === 'if-held' && !loaded.some((row) => idOf(row) === id)) return
    opened.current = id
    if (opensInWindow(settings)) open.setWindowId(id)
    else open.setActiveId(id)
  }, [part, id, loaded, isPending])
}
