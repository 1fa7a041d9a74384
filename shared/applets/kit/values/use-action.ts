import { jsonOf } from '@quendal/kit/unknown-value'
import { useMemo, useState } from 'react'
import { type ActionError, type ActionResult, toAppletError } from '../../contract'
import { joinEqualCalls } from '../equal-calls'
import { useFrame } from '../frame/context'
import { useRecordPlace } from '../pages/record-place'
import { whileSaving } from '../writing-box/drafts'

type State = { readonly status: 'idle' | 'loading' | 'ready' | 'error'; readonly error: ActionError | null }

/** Runs a named action as the person. */
export function useAction(name: string) {
  const { channel } = useFrame()
  const place = useRecordPlace()
  const [state, setState] = useState<State>({ status: 'idle', error: null })
  const run = useMemo(
    () =>
      joinEqualCalls(async (input?: unknown): Promise<ActionResult> => {
        if (place) place.hasBegun = true
        setState((last) => ({ ...last, status: 'loading' }))
        // With `onClick={action.run}` the press itself is handed over.
        const sent = jsonOf(input) === undefined ? null : input
        let result: ActionResult
        try {
          result = await whileSaving(sent, () => channel.surface.runAction(name, sent, 'person'))
        } catch (thrown) {
          result = { ok: false, error: toAppletError(thrown) }
        }
        setState(result.ok ? { status: 'ready', error: null } : { status: 'error', error: result.error })
        return result
      }),
    [channel, name, place],
  )
  return { run, ...state }
}
