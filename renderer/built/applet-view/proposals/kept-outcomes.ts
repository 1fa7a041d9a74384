// What a person has applied of an answer's proposals is kept with the answer, as its ticks are. Nobody would know after a
// reload else whether it was done.
import type { ApplyRequest, ApplyStateAnswer, ConfirmAnswer, DirectiveHost } from '@quendal/agents-ui/directives'
import { createListeners, type Listeners } from '@quendal/kit/listeners'
import { nap } from '@quendal/kit/nap'
import { blockStateHash, useStoredBlockState } from '@quendal/rich-content/blocks/state'
import { useEffect, useMemo, useRef } from 'react'

/** A silent service holds nobody up: after this the proposal is offered. */
const LONGEST_WAIT_MS = 2000
const PLACE = 'proposals'

/** By the contents of what was proposed. */
type Outcomes = Readonly<Record<string, ApplyStateAnswer>>
const NONE: Outcomes = Object.freeze({})

const keyOf = ({ __kind, items }: ApplyRequest): string => blockStateHash([__kind, items])

type Confirm = NonNullable<DirectiveHost['confirm']>
type AppliedNews = Pick<Listeners<[ApplyRequest, ConfirmAnswer]>, 'subscribe'>

/** The same `confirm`, and where one hears of all that it has applied wholly. */
export function withNews(confirm: Confirm): { readonly confirm: Confirm; readonly news: AppliedNews } {
  const news = createListeners<[ApplyRequest, ConfirmAnswer]>('A listener of applied proposals threw')
  return {
    news,
    async confirm(request) {
      const answer = await confirm(request)
      if (answer.failed === 0) news.tell(request, answer)
      return answer
    },
  }
}

/** Says of each proposal in the message whether it was applied, in this window or before. */
export function useKeptOutcomes(
  messageId: string | undefined,
  news: AppliedNews,
): NonNullable<DirectiveHost['applyState']> {
  const { state, loaded, update } = useStoredBlockState({
    ...{ kind: PLACE, blockKey: PLACE, initial: NONE },
    messageId: messageId ?? '',
  })
  /** The proposals whose cards stand in this message. */
  const shown = useRef(new Set<string>())
  useEffect(
    () =>
      news.subscribe((request, { message, records, before }) => {
        const key = keyOf(request)
        if (!shown.current.has(key)) return
        const copies = request.force ? (state[key]?.copies ?? 1) + 1 : 1
        update((now) => ({ ...now, [key]: { state: 'applied', copies, message, records, before } }))
      }),
    [news, state, update],
  )
  return useMemo(
    () => async (request) => {
      const key = keyOf(request)
      shown.current.add(key)
      if (!loaded) await nap(LONGEST_WAIT_MS)
      return state[key] ?? { state: 'none' }
    },
    [state, loaded],
  )
}
