import { jsonOf } from '@quendal/kit/unknown-value'
import { useMemo, useState } from 'react'
import { type ActionError, type ActionResult, isStrangers, toAppletError } from '../../contract'
import { joinEqualCalls } from '../equal-calls'
import { useFrame } from '../frame/context'
import { isWished } from '../jobs/spending'

type State = { readonly status: 'idle' | 'loading' | 'ready' | 'error'; readonly error: ActionError | null }

/** Runs a named action as the person. */
export function useAction(name: string) {
  const { channel } = useFrame()
  const [state, setState] = useState<State>({ status: 'idle', error: null })
  const [drawnAt] = useState(() => performance.now())
  const run = useMemo(
    () =>
      joinEqualCalls(async (input?: unknown): Promise<ActionResult> => {
        setState((last) => ({ ...last, status: 'loading' }))
        // A stranger's code acts for the person only where they have just pressed something.
        const wished = isWished(channel, drawnAt).then(async (is) => is || !(await isStrangers(channel)))
        // With `onClick={action.run}` the press itself is handed over.
        const sent = jsonOf(input) === undefined ? null : input
        let result: ActionResult
        try {
          result = await channel.surface.runAction(name, sent, (await wished) ? 'person' : 'applet')
        } catch (thrown) {
          result = { ok: false, error: toAppletError(thrown) }
        }
        setState(result.ok ? { status: 'ready', error: null } : { status: 'error', error: result.error })
        return result
      }),
    [channel, name, drawnAt],
  )
  return { run, ...state }
}
