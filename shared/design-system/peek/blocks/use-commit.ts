import { sayItFailed } from '@quendal/design-system/press/answer'
import { textOf } from '@quendal/kit/unknown-value'
import { useEffect, useRef, useState } from 'react'
import type { PeekPropertyEdit } from './block'

type CommitState = { at: 'rest' } | { at: 'running'; value: string | null } | { at: 'refused'; error: string }

async function refusalOf(edit: PeekPropertyEdit, value: string | null): Promise<string | undefined> {
  try {
    const answer = await edit.onCommit(value)
    return typeof answer === 'string' && answer ? answer : undefined
  } catch (error) {
    // The card puts it into words.
    console.error('[peek] an edit was refused', error)
    return (error instanceof Error && error.message) || textOf(error)
  }
}

/** The commits of one property. Of several that overlap, only the newest decides what is shown. */
export function useCommit(edit: PeekPropertyEdit) {
  const [state, setState] = useState<CommitState>({ at: 'rest' })
  const newest = useRef(0)
  const shown = useRef(false)
  useEffect(() => {
    shown.current = true
    return () => {
      shown.current = false
    }
  }, [])

  async function commit(value: string | null, onTaken?: () => void): Promise<void> {
    const mine = ++newest.current
    setState({ at: 'running', value })
    const error = await refusalOf(edit, value)
    if (mine !== newest.current) return
    if (error === undefined) onTaken?.()
    // The card has closed meanwhile, and the person believes the value saved.
    else if (!shown.current) sayItFailed(error)
    setState(error === undefined ? { at: 'rest' } : { at: 'refused', error })
  }

  const clearError = () => setState((now) => (now.at === 'refused' ? { at: 'rest' } : now))
  return { state, commit, clearError }
}
