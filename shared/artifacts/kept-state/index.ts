import { useArtifactBlockState } from '@quendal/rich-content/blocks/claims/artifact-block-state'
import { useCallback, useEffect, useMemo, useState } from 'react'

/** What is stored, by the names of its entries. Anybody may have written it. */
type Entries = Readonly<Record<string, unknown>>

const LONGEST_WAIT_MS = 2000
const NOTHING: Entries = Object.freeze({})

export interface KeptState<State> {
  /** False while the state is read. A silent service holds nobody up: it turns true after two seconds. */
  readonly ready: boolean
  /** The newest one, whichever window has changed it. */
  readonly state: State
  /**
   * Answers the entries to change; null removes one. It may be asked again for what another window has stored meanwhile, so
   * it says what shall be, and not by how much.
   */
  change(entriesOf: (now: State) => Entries): void
  /** Why the state could not be stored, in words. */
  readonly saveError: string | null
  /** The state is stored with a message. Otherwise it lasts only until the page closes. */
  readonly hosted: boolean
}

/**
 * Keeps what a person does in an artifact, so that it is there again after a reload and in other windows. `read` makes
 * a state of whatever is stored; define it outside of the component. The options tell the application around what the
 * state belongs to.
 */
export function useKeptState<State>(
  read: (stored: Entries) => State,
  options?: {
    readonly title?: string
    readonly data?: unknown
    /**
     * Answers what the application around shall know of a stored state. It asks whenever a state was read or written.
     */
    readonly remark?: (stored: Entries) => unknown
  },
): KeptState<State> {
  const { state: stored = NOTHING, loaded, patch, update, saveError, hosted } = useArtifactBlockState(options)
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    if (loaded) return
    const timer = setTimeout(() => setLate(true), LONGEST_WAIT_MS)
    return () => clearTimeout(timer)
  }, [loaded])

  const state = useMemo(() => read(stored), [read, stored])
  const change = useCallback(
    (entriesOf: (now: State) => Entries) => {
      if (update) update((now) => entriesOf(read(now)))
      else patch(entriesOf(read(stored)))
    },
    [update, patch, read, stored],
  )
  return { ready: loaded || isLate, state, change, saveError: saveError?.message ?? null, hosted }
}
