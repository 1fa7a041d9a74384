import { ADDRESS_CHANGE_EVENT, wholeAddress } from '@quendal/data-table/rules/address/page-address'
import { FORMAT_FIELDS } from '@quendal/kit/format-time/formats-in-address'
import { createListeners } from '@quendal/kit/listeners'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { useSyncExternalStore } from 'react'
import { keepLeftOff, keepScrollOf, restoreLeftOff } from './left-off'

/** What the page was opened for. All else in its address was written by what it shows. */
const OPENED_FOR = ['applet', 'company', 'org', ...FORMAT_FIELDS]
const PLACE_KEY = 'path'
const STEP_KEY = 'builtPageStep'

/** One entry of the page's history. */
export interface PageStep {
  readonly id: string
  /** Where in the app the page is: a path of the company's site, or of the applet. */
  readonly place: string
}

const changes = createListeners('A reader of the page history threw')

let current: PageStep = { id: '', place: '/' }
let scrolledTo = 0

/** The same object for as long as the page stays at that step. */
function currentStep(): PageStep {
  const id = textFieldOf(history.state, STEP_KEY)
  const place = new URLSearchParams(location.search).get(PLACE_KEY) || '/'
  if (current.id !== id || current.place !== place) current = { id, place }
  return current
}

/** What an address says beside the place. */
type Written = readonly (readonly [string, string])[]

/** By place, the last step there, and what its address said beside the place. */
const lastVisits = new Map<string, { readonly step: string; readonly written: Written }>()

function noteVisit(): void {
  const { id, place } = currentStep()
  const written = [...new URLSearchParams(location.search)].filter(
    ([key]) => key !== PLACE_KEY && !OPENED_FOR.includes(key),
  )
  lastVisits.set(place, { step: id, written })
}

const stateFor = (id: string) => ({ ...(isRecord(history.state) ? history.state : null), [STEP_KEY]: id })

/** Links to a part of the page add entries of their own, which nobody has marked. */
function markedStep(): PageStep {
  if (!textFieldOf(history.state, STEP_KEY)) history.replaceState(stateFor(crypto.randomUUID()), '')
  return currentStep()
}

/**
 * Writes path, query and fragment of the page. Both throw when the engine refuses, as it does after 100 writes within
 * ten seconds.
 */
export const pageNavigator = {
  push(address: string): void {
    keepLeftOff(markedStep().id, window.scrollY)
    noteVisit()
    history.pushState({ [STEP_KEY]: crypto.randomUUID() }, '', wholeAddress(address))
    noteVisit()
    changes.tell()
  },
  replace(address: string): void {
    history.replaceState(history.state, '', wholeAddress(address))
    noteVisit()
    changes.tell()
  },
}

export interface GoOptions {
  /** Shows the place as the person last left it: sorted, filtered and scrolled. Otherwise it begins anew. */
  readonly asLeft?: boolean
}

function addressOf(place: string, written: Written = []): string {
  const query = new URLSearchParams(location.search)
  const next = new URLSearchParams(OPENED_FOR.flatMap((key) => query.getAll(key).map((value) => [key, value])))
  for (const [key, value] of written) next.append(key, value)
  next.set(PLACE_KEY, place)
  return `${location.pathname}?${next}`
}

/**
 * Goes to another place of the app in a new page. Until that has come, this one stays as it is, also for whoever is asked
 * about something unsaved and doesn't leave.
 */
export const loadPlace = (place: string): void => location.assign(addressOf(place))

/** Goes to another place of the app as a step of its own. What the place before wrote into the address stays there. */
export function goToPlace(place: string, { asLeft = false }: GoOptions = {}): void {
  const last = asLeft ? lastVisits.get(place) : undefined
  pageNavigator.push(addressOf(place, last?.written))
  if (last) keepScrollOf(last.step, currentStep().id)
  window.dispatchEvent(new Event(ADDRESS_CHANGE_EVENT))
}

/** After Back, Forward and links to a part of the page. The page still shows the step before. */
function walked(): void {
  const before = current
  keepLeftOff(before.id, scrolledTo)
  const step = markedStep()
  noteVisit()
  changes.tell()
  // Another place is drawn first, and then restored by whoever draws it.
  if (step.place === before.place) requestAnimationFrame(() => restoreLeftOff(step.id))
}

let following: AbortController | undefined

function follow(): void {
  following = new AbortController()
  const { signal } = following
  // The engine would scroll before the place is drawn.
  history.scrollRestoration = 'manual'
  markedStep()
  window.addEventListener('popstate', walked, { signal })
  window.addEventListener('pagehide', () => keepLeftOff(markedStep().id, window.scrollY), { signal })
  const noteScroll = () => {
    scrolledTo = window.scrollY
  }
  // By the time of a step the engine may have scrolled to the part that a link names.
  window.addEventListener('scroll', noteScroll, { signal, passive: true })
}

/** Told of every step, and of what is written into the address of one. Returns the listener's removal. */
export function onPageStep(listener: () => void): () => void {
  if (changes.size === 0) follow()
  const leave = changes.subscribe(listener)
  return () => {
    leave()
    if (changes.size === 0) following?.abort()
  }
}

/** The place now, for whoever is not drawn anew with it. */
export const pagePlace = (): string => currentStep().place

/** Where the page is. Whoever draws places calls `restoreLeftOff` with the step's id once its place is drawn. */
export const usePageStep = (): PageStep => useSyncExternalStore(onPageStep, currentStep)
