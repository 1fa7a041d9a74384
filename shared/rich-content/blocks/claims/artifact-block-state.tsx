import { useLatestRef } from '@quendal/design-system/layers'
import { globalSlot } from '@quendal/kit/global-slot'
import { useHostHookResult } from '@quendal/kit/host-hook'
import { createStore, type Store } from '@quendal/kit/listeners'
import { sharedContext } from '@quendal/kit/shared-context'
import { isRecord, jsonOf } from '@quendal/kit/unknown-value'
import {
  type ReactNode,
  use,
  useCallback,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { blockStateHash, useStoredBlockState } from '../state'
import { currentPerson, subscribePerson } from '../state/person'

/** What an embedding says of the artifact that is drawn inside. */
export interface ArtifactBlock {
  readonly kind?: string
  readonly content?: unknown
  /** Earlier contents, as before an edit: a state that was saved for one of them still counts. */
  readonly strayContents?: readonly unknown[]
  readonly messageId?: string
  /** How many blocks of this content stand before it in the message. */
  readonly twin?: number
  /** There is no whole text yet by which a state could be stored. What is done meanwhile is stored once there is. */
  readonly isArriving?: boolean
}

type Entries = Readonly<Record<string, unknown>>

interface ArtifactBlockStateView {
  /** Nothing while there are no entries. */
  readonly state: Entries | undefined
  readonly loaded: boolean
  /** Null removes an entry. */
  patch(changes: Entries): void
  /**
   * Patches the newest state. What another window has stored meanwhile may be newer, and is then changed in the same way, so
   * the change says what shall be, not by how much. An embedding's own keeper may lack it.
   */
  update?(change: (state: Entries) => Entries): void
  readonly saveError: { readonly code: null; readonly message: string; readonly signedOut: false } | null
  /** The state is kept with a message. */
  readonly hosted: boolean
}

type ArtifactBlockStateHook = (options: Entries) => ArtifactBlockStateView

/** An embedding that keeps these states itself puts its hook here, before the views are drawn. */
export const artifactBlockStateSlot = () =>
  globalSlot('quendal.rich-content.artifact-block-state', (): { hook: ArtifactBlockStateHook | null } => ({
    hook: null,
  }))

/** Given each stored row that was read or written for a block. */
type RowSink = (read: { row: unknown; block: ArtifactBlock; options: Entries }) => unknown

export const artifactBlockChipsSlot = () =>
  globalSlot('quendal.rich-content.artifact-block-chips', (): { sink: RowSink | null } => ({ sink: null }))

interface ProvidedBlock {
  readonly block: ArtifactBlock | null
  /** Done while the text arrived, or before it was edited, and not stored under the new text yet. */
  readonly unstored: Store<Entries>
}

const NO_ENTRIES: Entries = Object.freeze({})
const newStore = () => createStore(NO_ENTRIES, '[rich-content] a reader of an artifact’s state threw')

const ArtifactBlockContext = sharedContext<ProvidedBlock | null>('@quendal/rich-content/artifact-block', null)

export function ArtifactBlockProvider({ block, children }: { block: ArtifactBlock; children?: ReactNode }) {
  const person = useSyncExternalStore(subscribePerson, currentPerson)
  const [own, setOwn] = useState(() => ({ person, unstored: newStore() }))
  // What somebody did before another person signed in is never stored as that one's.
  if (own.person !== person) setOwn({ person, unstored: newStore() })
  const { unstored } = own
  const provided = useMemo(() => ({ block, unstored }), [block, unstored])
  return <ArtifactBlockContext value={provided}>{children}</ArtifactBlockContext>
}

const DEFAULT_KIND = 'artifact'

export function artifactBlockKeys({ kind = DEFAULT_KIND, content, strayContents = [], twin = 0 }: ArtifactBlock) {
  const place = twin > 0 ? `:${twin}` : ''
  const keyOf = (value: unknown) => `${kind}:fp:${blockStateHash(value ?? null)}${place}`
  const key = keyOf(content)
  return { key, strayKeys: [...new Set(strayContents.map(keyOf))].filter((stray) => stray !== key) }
}

function withChanges(state: Entries, changes: Entries): Entries {
  return Object.fromEntries(Object.entries({ ...state, ...changes }).filter(([key]) => changes[key] !== null))
}

/** Keeps what was done in the artifact when its text is edited, since the state is stored under the text. */
function useStateAcrossEdits(
  now: { key: string; strayKeys: readonly string[]; state: Entries },
  unstored: Store<Entries>,
) {
  const { key, strayKeys, state } = now
  const before = useRef(now)
  // Before the page is painted: else all that was done would go for a moment.
  useLayoutEffect(() => {
    const { key: earlierKey, state: earlier } = before.current
    before.current = { key, strayKeys, state }
    const isEdited = earlierKey !== key && strayKeys.includes(earlierKey)
    if (isEdited && Object.keys(earlier).length > 0) unstored.set(earlier)
  }, [key, strayKeys, state, unstored])
}

function useOwnState(options: Entries): ArtifactBlockStateView {
  const [outside] = useState((): ProvidedBlock => ({ block: null, unstored: newStore() }))
  const provided = use(ArtifactBlockContext) ?? outside
  const { block, unstored } = provided
  const { key, strayKeys } = useMemo(() => artifactBlockKeys(block ?? {}), [block])
  const {
    state: stored,
    set,
    update: updateStored,
    saveError,
    saved,
    loaded,
  } = useStoredBlockState({
    kind: block?.kind ?? DEFAULT_KIND,
    blockKey: key,
    fallbackKeys: strayKeys,
    initial: NO_ENTRIES,
    // Never that of a record around: without a block of its own, every artifact there would share one state.
    messageId: (!block?.isArriving && block?.messageId) || '',
    onRow: (row) => block && artifactBlockChipsSlot().sink?.({ row, block, options }),
  })
  const own = isRecord(stored) ? stored : NO_ENTRIES
  useStateAcrossEdits({ key, strayKeys, state: own }, unstored)
  const entries = useSyncExternalStore(unstored.subscribe, unstored.get)
  const state = useMemo(() => ({ ...own, ...entries }), [own, entries])
  const isArriving = block?.isArriving === true
  // A view that stands there isn't taken away while the state of its newer text is read.
  const [isDrawn, setDrawn] = useState(isArriving)
  if (loaded && !isDrawn) setDrawn(true)
  // Ahead of the state that was drawn, so that of two changes between two draws none is lost.
  const latest = useLatestRef(state)
  const patch = useCallback(
    (changes: Entries) => {
      const next = withChanges(latest.current, changes)
      if (jsonOf(next) === jsonOf(latest.current)) return
      latest.current = next
      unstored.set(isArriving ? next : NO_ENTRIES)
      if (!isArriving) set(next)
    },
    [latest, set, isArriving, unstored],
  )
  const update = useCallback(
    (change: (state: Entries) => Entries) => {
      const changed = (now: Entries) => withChanges(now, change(now))
      const before = unstored.get()
      latest.current = changed(latest.current)
      unstored.set(isArriving ? latest.current : NO_ENTRIES)
      if (!isArriving) updateStored((now) => changed({ ...(isRecord(now) ? now : NO_ENTRIES), ...before }))
    },
    [latest, updateStored, isArriving, unstored],
  )
  useEffect(() => {
    if (isArriving || !loaded || entries === NO_ENTRIES) return
    set(state)
    unstored.set(NO_ENTRIES)
  }, [isArriving, loaded, entries, state, set, unstored])
  return {
    state: Object.keys(state).length > 0 ? state : undefined,
    loaded: loaded || isDrawn,
    patch,
    update,
    saveError: saveError === null ? null : { code: null, message: saveError, signedOut: false },
    hosted: saved === 'saved' || Boolean(block?.messageId),
  }
}

/** What a person did in an artifact, such as the cards that were turned. It belongs to the block with this content. */
export const useArtifactBlockState = (options: Entries = NO_ENTRIES): ArtifactBlockStateView =>
  useHostHookResult(() => artifactBlockStateSlot().hook ?? useOwnState, options)
