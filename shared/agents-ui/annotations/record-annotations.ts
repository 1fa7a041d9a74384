import { onPersonChange } from '@quendal/auth/custody/person-change'
import { createListeners } from '@quendal/kit/listeners'
import { messageOf } from '@quendal/kit/message-of'
import { isNetworkFailure } from '@quendal/kit/net-errors'
import { fieldOf } from '@quendal/kit/unknown-value'
import { useCallback, useSyncExternalStore } from 'react'
import { annotationAccess, canActOn, canComment } from '../host/annotation-access'
import { readCommentThreads } from './comments'
import type { AnnotationItem, AnnotationSource } from './items'
import { readHighlightsAndLinks, type TitlesLookup } from './notes-and-links'
import { watchHidden, whenVisible } from './visibility'

export interface AnnotationSnapshot {
  readonly confirmed: readonly AnnotationItem[]
  /** Whether threads can be resolved. */
  readonly doors: boolean
  readonly canEdit: boolean
  readonly canComment: boolean
  /** Whether `canComment` has been found out. */
  readonly commentAccessKnown: boolean
  readonly error: string | null
  readonly loading: boolean
}

export interface RefreshOptions {
  /** Reads again, whatever has been read. */
  readonly force?: boolean
  describeFailure?(failure: unknown): string
}

const UNREAD: AnnotationSnapshot = Object.freeze({
  confirmed: [],
  doors: true,
  canEdit: false,
  canComment: false,
  commentAccessKnown: false,
  error: null,
  loading: false,
})

/** Records that nobody shows any more are forgotten beyond this number. */
const MOST_KEPT = 50

const noTitles: TitlesLookup = () => Promise.resolve(new Map())

/** Whether the request was cut off, as browsers do when they put a page to sleep. */
function isCutOff(failure: unknown): boolean {
  const raw = fieldOf(failure, 'raw') ?? failure
  return isNetworkFailure(raw) || isNetworkFailure(fieldOf(raw, 'cause')) || fieldOf(raw, 'code') === ''
}

const answerOf = <Value>(settled: PromiseSettledResult<Value>): Value | undefined =>
  settled.status === 'fulfilled' ? settled.value : undefined

class RecordAnnotations {
  source: AnnotationSource | undefined
  snapshot = UNREAD
  readonly listeners = createListeners('[annotations] a view of a record threw')
  #inFlight: Promise<void> | undefined
  #isFresh = false
  #sequence = 0

  get isIdle(): boolean {
    return this.listeners.size === 0 && !this.#inFlight
  }

  refresh(source: AnnotationSource, { force = false, describeFailure }: RefreshOptions): Promise<void> {
    this.source = source
    if (!force && this.#inFlight) return this.#inFlight
    if (!force && this.#isFresh) return Promise.resolve()
    const read = this.#read(source, ++this.#sequence, describeFailure ?? messageOf).finally(() => {
      if (this.#inFlight === read) this.#inFlight = undefined
    })
    this.#inFlight = read
    return read
  }

  /** Forgets everything, since another person has taken over the page. */
  forget(): void {
    this.#sequence++
    this.#isFresh = false
    this.#inFlight = undefined
    this.#set(UNREAD)
    if (this.source && this.listeners.size > 0) void this.refresh(this.source, { force: true })
  }

  async #read(source: AnnotationSource, sequence: number, describe: (failure: unknown) => string): Promise<void> {
    this.#set({ ...this.snapshot, error: null, loading: true })
    const { token, id } = source
    const page = watchHidden()
    const [comments, others, editing, commenting] = await Promise.allSettled([
      readCommentThreads(source),
      readHighlightsAndLinks(source, annotationAccess().titlesOf ?? noTitles),
      source.save ? canActOn(token, id, 'editor') : false,
      canComment(token, id),
    ])
    page.stop()
    if (sequence !== this.#sequence) return

    const failures = [comments, others].flatMap((settled) => (settled.status === 'rejected' ? [settled.reason] : []))
    this.#isFresh = failures.length === 0
    if (page.wasHidden() && failures.length > 0 && failures.every(isCutOff)) {
      console.warn('[annotations] read dropped while the tab was hidden; reading again when visible:', failures[0])
      void whenVisible().then(() => {
        if (sequence === this.#sequence && this.source) return this.refresh(this.source, { force: true })
      })
      return
    }
    const threads = answerOf(comments)
    const found = answerOf(others)
    this.#set({
      confirmed: [...(threads?.items ?? []), ...(found?.highlights ?? []), ...(found?.links ?? [])],
      doors: threads?.collaborationDoors ?? this.snapshot.doors,
      canEdit: answerOf(editing) === true,
      canComment: answerOf(commenting) === true,
      commentAccessKnown: true,
      error: failures.map(describe).join(' ') || null,
      loading: false,
    })
  }

  #set(snapshot: AnnotationSnapshot): void {
    this.snapshot = snapshot
    this.listeners.tell()
  }
}

const records = new Map<string, RecordAnnotations>()

onPersonChange(() => {
  for (const record of records.values()) record.forget()
})

function recordOf(recordKey: string): RecordAnnotations {
  const known = records.get(recordKey)
  if (known) return known
  if (records.size >= MOST_KEPT) {
    const idle = [...records].find(([, record]) => record.isIdle)
    if (idle) records.delete(idle[0])
  }
  const record = new RecordAnnotations()
  records.set(recordKey, record)
  return record
}

/** The key of a record among those whose notes and comments are kept. */
export const annotationsKeyOf = ({ token, id }: Pick<AnnotationSource, 'token' | 'id'>): string => `${token}:${id}`

/** Reads a record's notes, comments and links, unless that has been done. It never rejects: failures stand in the snapshot. */
export const refreshAnnotations = (
  recordKey: string,
  source: AnnotationSource,
  options: RefreshOptions = {},
): Promise<void> => recordOf(recordKey).refresh(source, options)

/** Has the notes and comments of a record read again, if anybody shows them. */
export function rereadAnnotations(target: Pick<AnnotationSource, 'token' | 'id'>): void {
  const record = records.get(annotationsKeyOf(target))
  if (record?.source && record.listeners.size > 0) void record.refresh(record.source, { force: true })
}

export function useAnnotations(recordKey: string): AnnotationSnapshot {
  const subscribe = useCallback(
    (listener: () => void) => recordOf(recordKey).listeners.subscribe(listener),
    [recordKey],
  )
  const read = () => records.get(recordKey)?.snapshot ?? UNREAD
  return useSyncExternalStore(subscribe, read, () => UNREAD)
}
