import { useLatestRef } from '@quendal/design-system/layers'
import { globalSlot } from '@quendal/kit/global-slot'
import { useHostHookResult } from '@quendal/kit/host-hook'
import { sharedContext } from '@quendal/kit/shared-context'
import { isRecord, jsonOf } from '@quendal/kit/unknown-value'
import { type ReactNode, use, useCallback, useMemo } from 'react'
import { blockStateHash, useStoredBlockState } from '../state'

/** What an embedding says of the artifact that is drawn inside. */
export interface ArtifactBlock {
  readonly kind?: string
  readonly content?: unknown
  /** Earlier contents, as before an edit: a state that was saved for one of them still counts. */
  readonly strayContents?: readonly unknown[]
  readonly messageId?: string
}

type Entries = Readonly<Record<string, unknown>>

export interface ArtifactBlockStateView {
  /** Nothing while there are no entries. */
  readonly state: Entries | undefined
  readonly loaded: boolean
  /** Null removes an entry. */
  patch(changes: Entries): void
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

const ArtifactBlockContext = sharedContext<ArtifactBlock | null>('@quendal/rich-content/artifact-block', null)

export const ArtifactBlockProvider = ({ block, children }: { block: ArtifactBlock; children?: ReactNode }) => (
  <ArtifactBlockContext value={block}>{children}</ArtifactBlockContext>
)

const DEFAULT_KIND = 'artifact'
const NO_ENTRIES: Entries = Object.freeze({})

export function artifactBlockKeys({ kind = DEFAULT_KIND, content, strayContents = [] }: ArtifactBlock) {
  const keyOf = (value: unknown) => `${kind}:fp:${blockStateHash(value ?? null)}`
  const key = keyOf(content)
  return { key, strayKeys: [...new Set(strayContents.map(keyOf))].filter((stray) => stray !== key) }
}

function withChanges(state: Entries, changes: Entries): Entries {
  return Object.fromEntries(Object.entries({ ...state, ...changes }).filter(([key]) => changes[key] !== null))
}

function useOwnState(options: Entries): ArtifactBlockStateView {
  const block = use(ArtifactBlockContext)
  const { key, strayKeys } = useMemo(() => artifactBlockKeys(block ?? {}), [block])
  const {
    state: stored,
    set,
    saveError,
    saved,
    loaded,
  } = useStoredBlockState({
    kind: block?.kind ?? DEFAULT_KIND,
    blockKey: key,
    fallbackKeys: strayKeys,
    initial: NO_ENTRIES,
    // Never that of a record around: without a block of its own, every artifact there would share one state.
    messageId: block?.messageId ?? '',
    onRow: (row) => block && artifactBlockChipsSlot().sink?.({ row, block, options }),
  })
  const state = isRecord(stored) ? stored : NO_ENTRIES
  // Ahead of the state that was drawn, so that of two changes between two draws none is lost.
  const latest = useLatestRef(state)
  const patch = useCallback(
    (changes: Entries) => {
      const next = withChanges(latest.current, changes)
      if (jsonOf(next) === jsonOf(latest.current)) return
      latest.current = next
      set(next)
    },
    [latest, set],
  )
  return {
    state: Object.keys(state).length > 0 ? state : undefined,
    loaded,
    patch,
    saveError: saveError === null ? null : { code: null, message: saveError, signedOut: false },
    hosted: saved === 'saved' || Boolean(block?.messageId),
  }
}

/** What a person did in an artifact, such as the cards that were turned. It belongs to the block with this content. */
export const useArtifactBlockState = (options: Entries = NO_ENTRIES): ArtifactBlockStateView =>
  useHostHookResult(() => artifactBlockStateSlot().hook ?? useOwnState, options)
