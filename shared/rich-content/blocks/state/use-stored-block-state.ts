import { useLatestRef } from '@quendal/design-system/layers'
import { isUuid } from '@quendal/kit/format'
import { useHostHook } from '@quendal/kit/host-hook'
import { useKindStandInOptions } from '@quendal/rich-content/blocks/kind-stand-in/options'
import { readHostCapability } from '@quendal/rich-content/store'
import { useCallback, useEffect, useId, useSyncExternalStore } from 'react'
import { type BlockPlace, BlockState, type ReadOptions, type StateChange } from './block-state'
import type { BlockStateRow } from './doors'
import { currentPerson, subscribePerson } from './person'

const states = new Map<string, BlockState>()

const keyOf = ({ person, messageId, blockKey }: BlockPlace, component: string) =>
  JSON.stringify([person, messageId ?? component, blockKey])

/** The state at a place of the page; one that isn't stored yet is still there when its block comes back. */
function blockStateAt(place: BlockPlace, component: string): BlockState {
  const key = keyOf(place, component)
  const known = states.get(key)
  if (known) return known
  const created = new BlockState(place, {
    keep: (state) => void (states.has(key) || states.set(key, state)),
    drop: (state) => void (states.get(key) === state && states.delete(key)),
  })
  states.set(key, created)
  return created
}

export interface StoredBlockStateOptions<State> {
  kind: string
  /** Names the block within its message. */
  blockKey: string
  /** Other keys under which the state may have been saved before, in the order of preference. */
  fallbackKeys?: readonly string[]
  /** The state before anything is read or set. */
  initial: State
  /** By default that of the record around. Only a UUID counts. */
  messageId?: string
  /** Given the block's row after a read, and the response to each write. */
  onRow?(row: BlockStateRow | unknown): unknown
}

export interface StoredBlockState<State> {
  readonly state: State
  set(state: State): void
  /** For changes that can be made again to a newer state: they say what shall be, not by how much. */
  update(change: (state: State) => State): void
  readonly saveError: string | null
  /** Whether the store is known to hold this block's state. */
  readonly saved: 'saved' | 'local'
  /** The first read has ended, or there is nothing to read. */
  readonly loaded: boolean
}

const noHostState = () => undefined

/** A state that the person gives to a block of a message, such as its ticks. It is stored with the message. */
export function useStoredBlockState<State>(options: StoredBlockStateOptions<State>): StoredBlockState<State> {
  const { kind, blockKey, fallbackKeys = [], initial, onRow } = options
  const hosted = useHostHook(() => readHostCapability('useBlockState'), noHostState)(blockKey, initial)
  const around = useKindStandInOptions().messageId
  const messageId = options.messageId ?? around
  const person = useSyncExternalStore(subscribePerson, currentPerson)
  const place = { person, messageId: !hosted && isUuid(messageId) ? messageId : undefined, blockKey }
  const block = blockStateAt(place, useId())
  const { own, saveError, saved, loaded } = useSyncExternalStore(block.subscribe, () => block.snapshot)

  const latest = useLatestRef<ReadOptions & { kind: string }>({ kind, fallbackKeys, initial, onRow })
  useEffect(() => {
    block.kind = latest.current.kind
    block.onWritten = (response) => latest.current.onRow?.(response as BlockStateRow)
  }, [block, latest])

  const fallbacks = fallbackKeys.join('|')
  // biome-ignore lint/correctness/useExhaustiveDependencies: other fallback keys can lead to another state.
  useEffect(() => {
    const read = () => void block.read(latest.current)
    const readWhenVisible = () => document.visibilityState === 'visible' && read()
    read()
    window.addEventListener('focus', read)
    document.addEventListener('visibilitychange', readWhenVisible)
    return () => {
      window.removeEventListener('focus', read)
      document.removeEventListener('visibilitychange', readWhenVisible)
    }
  }, [block, latest, fallbacks])

  const hostedSet = hosted?.[1]
  const hostedState = useLatestRef(hosted?.[0])
  const update = useCallback(
    (change: (state: State) => State) => {
      if (!hostedSet) {
        block.update(change as StateChange, latest.current.initial)
        return
      }
      hostedState.current = change(hostedState.current as State)
      hostedSet(hostedState.current)
    },
    [block, latest, hostedSet, hostedState],
  )

  if (hosted)
    return { state: hosted[0] as State, set: hosted[1], update, saveError: null, saved: 'saved', loaded: true }
  return { state: own ? (own.state as State) : initial, set: block.set, update, saveError, saved, loaded }
}
