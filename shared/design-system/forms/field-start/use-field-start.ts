/*
 * Keeps the start of an edit in a ref, so noting it causes no render. The effect follows the value
 * until editing begins, then compares against the start; `started` and `restart` work on the same
 * ref.
 */
import { toast } from '@quendal/kit/notify'
import { inQuotes } from '@quendal/kit/text-direction'
import { useEffect, useRef } from 'react'
import { isSameValue, noticeIdOf, shownValue } from './save-check'

/** Holds what a field had when editing began, and tells when it changes elsewhere. What was typed stays. */
export function useFieldStart<Value>(id: string, value: Value, editing: boolean) {
  const state = useRef({
    started: value,
    announced: undefined as { readonly value: Value } | undefined,
    editing: false,
  })

  useEffect(() => {
    const field = state.current
    if (!editing || !field.editing) {
      state.current = { started: value, announced: undefined, editing }
      return
    }
    // With a start of `a`, a change to `b` is told once, and a later `c` replaces that notice
    // under the same id.
    if (isSameValue(value, field.started) || (field.announced && isSameValue(value, field.announced.value))) return
    field.announced = { value }
    toast.info('Changed elsewhere', { id: noticeIdOf(id), description: `Newer: ${inQuotes(shownValue(value))}` })
  }, [id, value, editing])

  return {
    started: (): Value => state.current.started,
    restart(from: Value): void {
      state.current = { ...state.current, started: from, announced: undefined }
    },
  }
}
