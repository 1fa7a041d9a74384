import { Button } from '@quendal/design-system/control-button'
import { useKeyboardHint } from '@quendal/design-system/writing-field/sending/composer-keys'
import { isAnswering } from './job-conversation'
import { MessageRow } from './message-row'
import type { Conversation } from './use-job-conversation'
import { useMessageBox } from './use-message-box'

export interface ConversationComposerProps {
  readonly conversation: Conversation
  readonly placeholder?: string
  readonly sendLabel?: string
  readonly rows?: number
}

/** The box for the next message. */
export function ConversationComposer({
  conversation,
  placeholder,
  sendLabel = 'Send',
  rows = 2,
}: ConversationComposerProps) {
  const box = useMessageBox(conversation)
  const hasKeyboard = useKeyboardHint()
  return (
    <MessageRow
      box={box}
      label={placeholder || 'Reply'}
      placeholder={placeholder || (hasKeyboard ? 'Reply — Enter sends, Shift+Enter for a new line' : 'Reply')}
      rows={rows}
      onSend={box.submit}
    >
      {isAnswering(conversation.status) ? (
        <Button variant="outline" onClick={() => void conversation.stop()}>
          Stop
        </Button>
      ) : (
        <Button variant="primary" disabled={!box.text.trim()} onClick={() => void box.submit()}>
          {sendLabel}
        </Button>
      )}
    </MessageRow>
  )
}
