import { Button } from '@quendal/design-system/control-button'
import { nearestScrollContainer } from '@quendal/design-system/nearest-scroll-container'
import { withNumbersInOrder } from '@quendal/kit/written-number/whole-numbers'
import { memo, type ReactNode, useLayoutEffect, useRef } from 'react'
import type { AppletResult } from '../../contract'
import { plainJobError } from '../../jobs/plain-job-error'
import { announce } from '../frame/announce'
import { useFrame } from '../frame/context'
import { JobRunFace } from '../jobs/job-run-face'
import { runViewOf } from '../jobs/job-session'
import { type ConversationTurn, mayTryAgain, wasCutOff } from './conversation-turn'
import type { Conversation } from './use-job-conversation'

interface ConversationTurnsProps {
  readonly conversation: Pick<Conversation, 'turns'> & Partial<Pick<Conversation, 'hasEarlier' | 'showEarlier'>>
  /** What the answers are called. */
  readonly label?: string
  readonly renderUser?: (text: string, index: number) => ReactNode
}

interface TurnProps extends Pick<ConversationTurnsProps, 'label' | 'renderUser'> {
  readonly turn: ConversationTurn
  readonly index: number
  readonly isLast: boolean
}

const Bubble = ({ text }: { readonly text: string }) => (
  <div dir="auto" className="wrap-anywhere max-w-[85%] self-end whitespace-pre-wrap rounded-2xl bg-muted px-4 py-2">
    {withNumbersInOrder(text)}
  </div>
)

/** A turn is drawn again only when something has come of it: people type below hundreds of them. */
const Turn = memo(function Turn({ turn, index, isLast, label, renderUser }: TurnProps) {
  const { userInput, run, answer, retry } = turn
  const again = { retry, retryLabel: wasCutOff(turn) ? 'Continue' : undefined }
  return (
    <>
      {renderUser ? renderUser(userInput, index) : userInput.trim() && <Bubble text={userInput} />}
      <JobRunFace view={runViewOf({ ...run, answer, ...(mayTryAgain(turn, isLast) && again) }, label)} />
    </>
  )
})

export function ConversationTurns({ conversation, label, renderUser }: ConversationTurnsProps) {
  const { turns, hasEarlier, showEarlier } = conversation
  const frame = useFrame()
  const box = useRef<HTMLDivElement>(null)
  /** How high all turns were before earlier ones came on top of them. */
  const heightBefore = useRef<number>(undefined)
  const firstId = turns[0]?.id
  const lastId = turns.at(-1)?.id
  const lastIdBefore = useRef(lastId)
  // biome-ignore lint/correctness/useExhaustiveDependencies: earlier turns have come when another one is the first.
  useLayoutEffect(() => {
    const scroller = nearestScrollContainer(box.current)
    // What was in view stays there.
    if (scroller && box.current && heightBefore.current !== undefined)
      scroller.scrollTop += box.current.offsetHeight - heightBefore.current
    heightBefore.current = undefined
  }, [firstId])
  useLayoutEffect(() => {
    if (lastIdBefore.current === lastId) return
    lastIdBefore.current = lastId
    // Whoever has scrolled up and asks something wants to see that it was heard.
    const scroller = nearestScrollContainer(box.current)
    if (scroller) scroller.scrollTop = scroller.scrollHeight
  }, [lastId])

  async function readEarlier(): Promise<AppletResult> {
    heightBefore.current = box.current?.offsetHeight
    const read = (await showEarlier?.()) ?? { ok: true, data: null }
    if (!read.ok) announce(frame, plainJobError(read.error), 'conversation.showEarlier', readEarlier)
    return read
  }
  return (
    <div ref={box} data-applet-conversation="" className="flex min-w-0 flex-col gap-4">
      {hasEarlier && (
        <Button variant="quiet" className="self-center" onClick={readEarlier}>
          Show earlier messages
        </Button>
      )}
      {turns.map((turn, index) => (
        <Turn key={turn.id} {...{ turn, index, label, renderUser }} isLast={index === turns.length - 1} />
      ))}
    </div>
  )
}
