import { onPersonChange } from '@quendal/auth/custody/person-change'
import { createListeners } from '@quendal/kit/listeners'
import { isRecord } from '@quendal/kit/unknown-value'
import { useCallback, useEffect, useSyncExternalStore } from 'react'
import type { DirectiveHost, RecordTarget } from './host'
import { useRecordRevision } from './record-revisions'

type Reader = NonNullable<DirectiveHost['readRecord']>

export interface RecordValues {
  readonly status: 'idle' | 'loading' | 'ready' | 'unavailable'
  readonly values?: Readonly<Record<string, unknown>>
}

const IDLE: RecordValues = { status: 'idle' }
const LOADING: RecordValues = { status: 'loading' }
const UNAVAILABLE: RecordValues = { status: 'unavailable' }

/** One record, read once for all that show it. */
class ReadRecord {
  state = LOADING
  readonly listeners = createListeners('[kind-directives] a view of a record threw')
  #revision = -1
  #reads = 0

  constructor(
    private readonly reader: Reader,
    private readonly target: RecordTarget,
  ) {}

  /** Reads the record, unless that has been done since it changed last. */
  ensure(revision: number): void {
    if (revision === this.#revision) return
    this.#revision = revision
    void this.read()
  }

  async read(): Promise<void> {
    const read = ++this.#reads
    this.#set(LOADING)
    // A record that can't be read is shown without its values.
    const values = await Promise.try(this.reader, this.target).catch(() => undefined)
    if (read === this.#reads) this.#set(isRecord(values) ? { status: 'ready', values } : UNAVAILABLE)
  }

  #set(state: RecordValues): void {
    this.state = state
    this.listeners.tell()
  }
}

/** The records that somebody shows. */
const held = new Map<Reader, Map<string, ReadRecord>>()

onPersonChange(() => {
  for (const records of held.values()) for (const record of records.values()) void record.read()
})

const keyOf = ({ noun, id }: RecordTarget) => JSON.stringify([noun, id])

const heldRecord = (reader: Reader, key: string) => held.get(reader)?.get(key)

function follow(reader: Reader, target: RecordTarget, listener: () => void): () => void {
  const key = keyOf(target)
  const records = held.get(reader) ?? new Map<string, ReadRecord>()
  const record = records.get(key) ?? new ReadRecord(reader, target)
  held.set(reader, records.set(key, record))
  const stop = record.listeners.subscribe(listener)
  return () => {
    stop()
    if (record.listeners.size > 0 || records.get(key) !== record) return
    records.delete(key)
    if (records.size === 0) held.delete(reader)
  }
}

/** The record's values as they are shown; nothing while it isn't. */
export const shownValues = (reader: Reader, target: RecordTarget): RecordValues['values'] =>
  heldRecord(reader, keyOf(target))?.state.values

const followNothing = () => () => {}

/** The values of a record now, by the host's reader. They are read again when the record may have changed. */
export function useRecordValues(reader: Reader | undefined, target: RecordTarget | undefined): RecordValues {
  const { noun = '', id = '' } = target ?? {}
  const isAsked = reader !== undefined && target !== undefined
  const subscribe = useCallback(
    (listener: () => void) => (isAsked ? follow(reader, { noun, id }, listener) : followNothing()),
    [isAsked, reader, noun, id],
  )
  const read = () => (isAsked ? (heldRecord(reader, keyOf({ noun, id }))?.state ?? LOADING) : IDLE)
  const state = useSyncExternalStore(subscribe, read, () => IDLE)
  const revision = useRecordRevision(id)
  useEffect(() => {
    if (isAsked) heldRecord(reader, keyOf({ noun, id }))?.ensure(revision)
  }, [isAsked, reader, noun, id, revision])
  return state
}

/** Has the host read the record ahead of use, unless it is shown already. */
export function warmRecord(reader: Reader, target: RecordTarget): void {
  if (heldRecord(reader, keyOf(target))) return
  // A failure doesn't matter here, since the record is read again when it is needed.
  Promise.try(reader, target).catch(() => {})
}
