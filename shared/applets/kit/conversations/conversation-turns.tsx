import { memo, type ReactNode } from 'react'
import { JobRunFace } from '../jobs/job-run-face'
import { runViewOf } from '../jobs/job-session'
import type { ConversationTurn } from './job-conversation'
import type { Conversation } from './use-job-conversation'

interface ConversationTurnsProps {
  readonly conversation: Pick<Conversation, 'turns'>
  /** What the answers are called. */
  readonly label?: string
  readonly renderUser?: (text: string, index: number) => ReactNode
}

interface TurnProps extends Pick<ConversationTurnsProps, 'label' | 'renderUser'> {
  readonly turn: ConversationTurn
  readonly index: number
}

const Bubble = ({ text }: { readonly text: string }) => (
  <div className="wrap-anywhere max-w-[85%] self-end whitespace-pre-wrap rounded-2xl bg-muted px-4 py-2">{text}</div>
)

/** A turn is drawn again only when something has come of it: people type below hundreds of them. */
const Turn = memo(function Turn({ turn, index, label, renderUser }: TurnProps) {
  const { userInput, run, answer, retry } = turn
  return (
    <>
      {renderUser ? renderUser(userInput, index) : userInput.trim() && <Bubble text={userInput} />}
      <JobRunFace view={runViewOf({ ...run, answer, ...(run.status === 'error' && { retry }) }, label)} />
    </>
  )
})

export const ConversationTurns = ({ conversation, label, renderUser }: ConversationTurnsProps) => (
  <div data-applet-conversation="" className="flex min-w-0 flex-col gap-4">
    {conversation.turns.map((turn, index) => (
      <Turn key={turn.id} {...{ turn, index, label, renderUser }} />
    ))}
  </div>
)
