import { shownValue } from '@quendal/design-system/field-start/save-check'
import { useIsGone } from '@quendal/design-system/layers/is-gone'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { inQuotes } from '@quendal/kit/text-direction'
import { jsonOf } from '@quendal/kit/unknown-value'
import { useMemo, useState } from 'react'
import { type ActionError, type ActionResult, toAppletError } from '../../contract'
import { summaryText } from '../../jobs/readable-text'
import { joinEqualCalls } from '../equal-calls'
import { announce } from '../frame/announce'
import { useFrame } from '../frame/context'
import { useRecordPlace } from '../pages/record-place'
import { whileSaving } from '../writing-box/drafts'

type State = { readonly status: 'idle' | 'loading' | 'ready' | 'error'; readonly error: ActionError | null }

/** Runs a named action as the person, who is told of its refusal also where the part that would say so has gone. */
export function useAction(name: string) {
  const frame = useFrame()
  const { channel } = frame
  const latestFrame = useLatestRef(frame)
  const place = useRecordPlace()
  const [state, setState] = useState<State>({ status: 'idle', error: null })
  const isGone = useIsGone()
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
        if (!result.ok && isGone.current) {
          // By then the page may show another customer.
          const what = sent === null ? '' : `${inQuotes(shownValue(summaryText(sent)))}: `
          const { error } = result
          announce(latestFrame.current, { ...error, message: what + error.message }, `action(${name})`)
        }
        setState(result.ok ? { status: 'ready', error: null } : { status: 'error', error: result.error })
        return result
      }),
    [channel, isGone, latestFrame, name, place],
  )
  return { run, ...state }
}
