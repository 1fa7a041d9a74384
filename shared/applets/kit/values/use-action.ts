import { useCallback, useState } from 'react'
import { type ActionError, type ActionResult, toAppletError } from '../../contract'
import { useFrame } from '../frame/context'

type State = { readonly status: 'idle' | 'loading' | 'ready' | 'error'; readonly error: ActionError | null }

/** Runs a named action as the person. */
export function useAction(name: string) {
  const { channel } = useFrame()
  const [state, setState] = useState<State>({ status: 'idle', error: null })
  const run = useCallback(
    async (input?: unknown): Promise<ActionResult> => {
      setState((last) => ({ ...last, status: 'loading' }))
      let result: ActionResult
      try {
        result = await channel.surface.runAction(name, input ?? null, 'person')
      } catch (thrown) {
        result = { ok: false, error: toAppletError(thrown) }
      }
      setState(result.ok ? { status: 'ready', error: null } : { status: 'error', error: result.error })
      return result
    },
    [channel, name],
  )
  return { run, ...state }
}
