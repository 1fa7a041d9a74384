import { isUuid } from '@quendal/kit/format/ids'
import { sharedContext } from '@quendal/kit/shared-context'
import { useContext, useState } from 'react'
import type { AppletPage } from '../../contract'

/** The place of one record, where the path of the page names one. */
export interface RecordPlace {
  /** Its id; empty where there is none. */
  readonly record: string
  /** Something was written there, or an AI job was asked. */
  hasBegun: boolean
}

export const RecordPlaceContext = sharedContext<RecordPlace | null>('quendal.applets.record-place', null)

/** Null for what is drawn outside of the applet's pages. */
export const useRecordPlace = () => useContext(RecordPlaceContext)

/**
 * Once somebody has begun something for a record, the page is drawn anew for the next one: the reply to one customer would else
 * stand there. Until then it stays as it is, with the list that it may show beside the record. `key` changes when it is to be
 * drawn anew.
 */
export function usePlaceOf(page: AppletPage | undefined, params: Readonly<Record<string, string>> = {}) {
  const path = page?.path ?? ''
  const record = Object.values(params).filter(isUuid).join('/')
  const [last, setLast] = useState(() => ({ path, record, place: { record, hasBegun: false }, drawn: 0 }))
  let shown = last
  if (last.path !== path || last.record !== record) {
    // What is written at "/orders/new" belongs to the record that gets its id there.
    const isSame = last.path === path && last.record === ''
    const place = isSame ? last.place : { record, hasBegun: false }
    shown = { path, record, place, drawn: last.drawn + (last.place.hasBegun && !isSame ? 1 : 0) }
    setLast(shown)
  }
  return { place: shown.place, key: `${path} ${shown.drawn}` }
}

const WRITTEN_IN = 'textarea, [contenteditable], form :is(input, select)'

/** A search beside the record is no part of it. */
export function noteInput({ target }: { readonly target: EventTarget }, place: RecordPlace): void {
  if (target instanceof Element && target.closest(WRITTEN_IN)) place.hasBegun = true
}
