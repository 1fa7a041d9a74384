import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { useKeyboardHint } from '@quendal/design-system/writing-field/sending/composer-keys'
import { type RefObject, useRef } from 'react'
import { plainJobError } from '../../jobs/plain-job-error'
import { ArrivingButton } from '../arriving-button'
import { announce } from '../frame/announce'
import { useFrame } from '../frame/context'
import { isAnswering } from './job-conversation'
import { MessageRow } from './message-row'
import type { Conversation } from './use-job-conversation'
import { useMessageBox } from './use-message-box'

interface ConversationComposerProps {
  readonly conversation: Conversation
  readonly placeholder?: string
  readonly sendLabel?: string
  readonly rows?: number
  /** For the message that begins the conversation. */
  readonly first?: FirstMessage
}

interface FirstMessage {
  /** What goes with it. */
  readonly variables: () => Readonly<Record<string, unknown>>
  readonly disabled: boolean
  /** Whether the person agrees to what the sending is called. */
  readonly agrees?: () => Promise<boolean>
}

interface StopButtonProps {
  readonly onStop: () => unknown
  /** Takes the keyboard over when there is nothing more to stop. */
  readonly field: RefObject<HTMLTextAreaElement | null>
}

function StopButton({ onStop, field }: StopButtonProps) {
  const button = useRef<HTMLButtonElement>(null)
  useNextFocus(button, 'button', field)
  return (
    <ArrivingButton ref={button} variant="outline" onClick={onStop}>
      Stop
    </ArrivingButton>
  )
}

/** It keeps its text to itself, so that typing draws nothing else anew. */
export function ConversationComposer({
  conversation,
  placeholder,
  sendLabel = 'Send',
  rows = 2,
  first,
}: ConversationComposerProps) {
  const box = useMessageBox(conversation)
  const field = useRef<HTMLTextAreaElement>(null)
  const hasKeyboard = useKeyboardHint()
  const frame = useFrame()
  const latest = useLatestRef(conversation)

  async function send(): Promise<void> {
    if (!first?.disabled && (!first?.agrees || (await first.agrees()))) await box.submit(first?.variables())
  }

  async function stop(): Promise<void> {
    const stopped = await conversation.stop()
    // An answer that has ended meanwhile can't be stopped, which is no failure.
    if (stopped.ok || !isAnswering(latest.current.status)) return
    announce(frame, plainJobError(stopped.error), 'conversation.stop')
  }
  return (
    <MessageRow
      ref={field}
      box={box}
      label={placeholder || 'Reply'}
      placeholder={placeholder || (hasKeyboard ? 'Reply — Enter sends, Shift+Enter for a new line' : 'Reply')}
      rows={rows}
      onSend={send}
    >
      {isAnswering(conversation.status) ? (
        <StopButton onStop={stop} field={field} />
      ) : (
        <ArrivingButton variant="primary" disabled={first?.disabled || !box.text.trim()} onClick={() => void send()}>
          {sendLabel}
        </ArrivingButton>
      )}
    </MessageRow>
  )
}
