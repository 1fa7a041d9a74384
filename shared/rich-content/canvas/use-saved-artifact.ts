import { useReloadKey } from '@quendal/design-system/reload'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { readFailureText } from '@quendal/rich-content/blocks/state/doors'
import { currentPerson, subscribePerson } from '@quendal/rich-content/blocks/state/person'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { readSavedArtifact, type SavedArtifactRow, type SavedVersion } from './saved-artifact'

/** Sent by the application's canvas, with the first and the newest version of what has changed. */
export const CANVAS_ITEM_UPDATED_EVENT = 'orvek:canvas-item-updated'

const NOT_AVAILABLE = 'This saved artifact is not available.'
const UNREADABLE = 'The saved artifact could not be read.'

type Row = SavedArtifactRow | null

export interface SavedArtifact {
  readonly row: Row
  readonly loading: boolean
  readonly error: string | null
  /** Its promise ends with the read, and rejects when that fails. */
  refetch(): Promise<void>
}

/** How the last read ended, and what it was asked for. */
interface ReadEnd {
  readonly asked: string
  readonly key: number
  readonly row: Row
  readonly error: string | null
}

/** An artifact that was saved in the canvas. It is read again whenever the canvas says that it has changed. */
export function useSavedArtifact(
  id: string | null | undefined,
  { resolve = 'latest' }: { readonly resolve?: SavedVersion } = {},
): SavedArtifact {
  const { key, reload, settle } = useReloadKey()
  const person = useSyncExternalStore(subscribePerson, currentPerson)
  const asked = JSON.stringify([id, resolve, person])
  const [end, setEnd] = useState<ReadEnd>()

  useEffect(() => {
    if (!id) {
      settle(key)
      return
    }
    let isCurrent = true
    const endWith = (error: string | null, failure: unknown, rowAfter: (before: Row) => Row) => {
      if (isCurrent) {
        setEnd((before) => ({ asked, key, error, row: rowAfter(before?.asked === asked ? before.row : null) }))
      }
      settle(key, isCurrent ? failure : undefined)
    }
    readSavedArtifact(id, resolve).then(
      (row) => endWith(row ? null : NOT_AVAILABLE, row ? undefined : new Error(NOT_AVAILABLE), () => row),
      // What was read of the same artifact before stays beside the error.
      (failure: unknown) =>
        endWith(readFailureText(failure) || UNREADABLE, failure ?? new Error(UNREADABLE), (before) => before),
    )
    return () => {
      isCurrent = false
    }
  }, [id, resolve, asked, key, settle])

  useEffect(() => {
    if (!id) return
    const readAgain = ({ detail }: Event & { readonly detail?: unknown }) => {
      const isMine = [textFieldOf(detail, 'rootId'), textFieldOf(detail, 'latestId')].includes(id)
      // A failure stands in the state.
      if (isMine) reload().catch(() => {})
    }
    window.addEventListener(CANVAS_ITEM_UPDATED_EVENT, readAgain)
    return () => window.removeEventListener(CANVAS_ITEM_UPDATED_EVENT, readAgain)
  }, [id, reload])

  const known = end?.asked === asked ? end : undefined
  const loading = Boolean(id) && known?.key !== key
  return { row: known?.row ?? null, loading, error: loading ? null : (known?.error ?? null), refetch: reload }
}
