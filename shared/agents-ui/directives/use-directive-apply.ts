import type { DecodedDirective } from '@quendal/content-ir/directives'
import { useConversationScope } from '@quendal/icons/directives'
import { useEffect, useInsertionEffect, useState, useSyncExternalStore } from 'react'
import { DirectiveApply } from './apply'
import { type ApplyState, subscribeOutcomes } from './apply-state'
import type { ValuesBefore } from './host'
import { useDirectives } from './host'

/** Where a card stands: it waits to hear whether the directive has run, offers to run it, or shows what it changed. */
export type CardPhase =
  { readonly at: 'pending' | 'open' } | { readonly at: 'applied'; readonly before: ValuesBefore | null }

export function phaseOf(state: ApplyState): CardPhase {
  if (state.status === 'checking' || state.status === 'finishing') return { at: 'pending' }
  return state.status === 'applied' && state.failed === 0 ? { at: 'applied', before: state.before } : { at: 'open' }
}

/** The applying of a directive, for the life of one card. */
export function useDirectiveApply(directive: DecodedDirective) {
  const host = useDirectives()
  const { conversationId } = useConversationScope()
  const [apply] = useState(() => new DirectiveApply(directive, conversationId, host))
  useInsertionEffect(() => {
    apply.host = host
  })
  const { applyState, reportError } = host
  // The host brings another `applyState` when the conversation's ledger has changed.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the check reads both from the host.
  useEffect(() => apply.check(), [apply, applyState, reportError])

  const subscribe = useState(() => (listener: () => void) => {
    const stops = [apply.subscribe(listener), subscribeOutcomes(listener)]
    return () => {
      for (const stop of stops) stop()
    }
  })[0]
  const read = () => apply.shown(host.confirm)
  const state = useSyncExternalStore(subscribe, read, read)
  const isAskedAgain = useSyncExternalStore(subscribe, apply.isAskedAgain, apply.isAskedAgain)
  return { apply, state, isAskedAgain }
}

const SECOND_MS = 1000

/** Whole seconds since the time, counted while there is one. */
export function useElapsedSeconds(startedAt: number | undefined): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    if (startedAt === undefined) return
    const tick = () => setNow(Date.now())
    const timer = setInterval(tick, SECOND_MS)
    return () => clearInterval(timer)
  }, [startedAt])
  return startedAt === undefined ? 0 : Math.max(0, Math.round((now - startedAt) / SECOND_MS))
}
