import { isUuid } from '@quendal/kit/format/ids'
import { globalSlot } from '@quendal/kit/global-slot'
import { sharedContext } from '@quendal/kit/shared-context'
import { stableJson } from '@quendal/kit/stable-json'
import { useContext, useLayoutEffect, useState } from 'react'
import type { AppletPage, AppletRoute } from '../../contract'

/** The place of one record, where the path of the page names one. */
export interface RecordPlace {
  /** Its id; empty where there is none. */
  readonly record: string
  /** Something was written there, or an AI job was asked. */
  hasBegun: boolean
  /** The fields in which something was written that was neither saved nor sent since. Another list after each change. */
  written: readonly Element[]
}

export const RecordPlaceContext = sharedContext<RecordPlace | null>('quendal.applets.record-place', null)

/** Null for what is drawn outside of the applet's pages. */
export const useRecordPlace = () => useContext(RecordPlaceContext)

/** A page as the person has it, or has left it. */
interface Visit {
  readonly page: AppletPage | undefined
  readonly route: AppletRoute | undefined
  readonly record: string
  readonly place: RecordPlace
  /** Changes when the page is to be drawn anew. */
  readonly key: string
}

const WRITTEN_IN = 'textarea, [contenteditable], form :is(input, select)'

/** A search alone is no form. */
function isHalfWritten({ written }: RecordPlace): boolean {
  const fields = written.filter((field) => field.isConnected && (!('value' in field) || field.value !== ''))
  return fields.length > 1 || fields.some((field) => field.closest(WRITTEN_IN))
}

/** Each stays drawn as a whole. */
const MOST_LEFT = 5

/**
 * Once somebody has begun something for a record, the page is drawn anew for the next one: the reply to one customer would else
 * stand there. Until then it stays as it is, with the list that it may show beside the record.
 *
 * Whoever looks at another page by the navigation finds their half-written form when they come back. A page that is left in any
 * other way, as by "Save" or "Cancel", begins anew. So does one to which the applet leads, unless its path names the record: the
 * form may be meant for something else by then.
 */
export function useVisits(page?: AppletPage, params: Readonly<Record<string, string>> = {}, route?: AppletRoute) {
  const record = Object.values(params).filter(isUuid).join('/')
  const begin = (key: string): Visit => ({
    ...{ page, route, record, key },
    place: { record, hasBegun: false, written: [] },
  })
  const [last, setLast] = useState(() => ({
    shown: begin('0'),
    left: [] as readonly Visit[],
    drawn: 0,
    /** The path that was chosen in the navigation, until the person is there. */
    chosen: undefined as string | undefined,
  }))

  function next(): typeof last {
    const { shown, left, chosen } = last
    const isSamePage = shown.page?.path === page?.path
    // What is written at "/orders/new" belongs to the record that gets its id there.
    const isSame = isSamePage && (shown.record === record || shown.record === '')
    if (isSame || (isSamePage && !shown.place.hasBegun)) {
      const place = isSame ? shown.place : begin('').place
      return { ...last, shown: { ...shown, page, route, record, place } }
    }
    const drawn = last.drawn + 1
    const isChosen = page !== undefined && page.path === chosen
    const isBack = (one: Visit) => (isChosen || record !== '') && stableJson(one.route) === stableJson(route)
    const halfWritten = left.filter(({ place }) => isHalfWritten(place))
    const others = halfWritten.filter((one) => one.page?.path !== page?.path)
    return {
      shown: halfWritten.find(isBack) ?? begin(String(drawn)),
      left: isChosen && isHalfWritten(shown.place) ? [shown, ...others].slice(0, MOST_LEFT) : others,
      drawn,
      chosen: undefined,
    }
  }
  const hasMoved = last.shown.page !== page || last.shown.record !== record || last.shown.route !== route
  const now = hasMoved ? next() : last
  if (hasMoved) setLast(now)

  const { place } = now.shown
  useLayoutEffect(() => {
    const places = shownPlaces()
    places.add(place)
    return () => void places.delete(place)
  }, [place])
  const choose = (path: string) => setLast((before) => ({ ...before, chosen: path }))
  return { shown: now.shown, left: now.left, choose }
}

const shownPlaces = () => globalSlot('quendal.applets.shown-places', () => new Set<RecordPlace>())

/**
 * To be called when something is being saved or sent, which may be what is written in the page. The answered function is for when
 * it has arrived.
 */
export function noteSending(): () => void {
  const sent = [...shownPlaces()].map((place) => ({ place, written: place.written }))
  return () => {
    // Whoever has written on meanwhile has not sent that.
    for (const { place, written } of sent) if (place.written === written) place.written = []
  }
}

/** A search beside the record is no part of it. */
export function noteInput({ target }: { readonly target: EventTarget }, place: RecordPlace): void {
  if (!(target instanceof Element)) return
  if (target.closest(WRITTEN_IN)) place.hasBegun = true
  place.written = [...new Set([...place.written, target])]
}
