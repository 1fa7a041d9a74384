import { isPageInUse } from '@quendal/kit/press-age'
import { jsonOf } from '@quendal/kit/unknown-value'
import { useMemo, useState } from 'react'
import {
  type ActionCaller,
  type ActionError,
  type ActionResult,
  type AppletChannel,
  isStrangers,
  toAppletError,
} from '../../contract'
import { joinEqualCalls } from '../equal-calls'
import { useFrame } from '../frame/context'

type State = { readonly status: 'idle' | 'loading' | 'ready' | 'error'; readonly error: ActionError | null }

/** A stranger's code acts for the person only where they have just pressed something. */
const callerOf = async (channel: AppletChannel): Promise<ActionCaller> =>
  isPageInUse() || !(await isStrangers(channel)) ? 'person' : 'applet'

/** Runs a named action as the person. */
export function useAction(name: string) {
  const { channel } = useFrame()
  const [state, setState] = useState<State>({ status: 'idle', error: null })
  const run = useMemo(
    () =>
      joinEqualCalls(async (input?: unknown): Promise<ActionResult> => {
        setState((last) => ({ ...last, status: 'loading' }))
        const caller = callerOf(channel)
        // With `onClick={action.run}` the press itself is handed over.
        const sent = jsonOf(input) === undefined ? null : input
        let result: ActionResult
        try {
          result = await channel.surface.runAction(name, sent, await caller)
        } catch (thrown) {
          result = { ok: false, error: toAppletError(thrown) }
        }
        setState(result.ok ? { status: 'ready', error: null } : { status: 'error', error: result.error })
        return result
      }),
    [channel, name],
  )
  return { run, ...state }
}
