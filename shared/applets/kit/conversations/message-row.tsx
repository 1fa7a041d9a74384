import { ProTextarea } from '@quendal/design-system/writing-field'
import { composerKeyIntent, submitsMessage } from '@quendal/design-system/writing-field/sending/composer-keys'
import type { KeyboardEvent, ReactNode } from 'react'
import type { useMessageBox } from './use-message-box'

const LINE_PX = 24
const MOST_LINES = 10

interface MessageRowProps {
  readonly box: Pick<ReturnType<typeof useMessageBox>, 'text' | 'write'>
  readonly label: string
  readonly placeholder: string
  /** How many lines it has while less is written. */
  readonly rows: number
  readonly onSend: () => unknown
  /** The button inside the box. */
  readonly children: ReactNode
}

/** The box of a message, which grows with it and holds its button. */
export function MessageRow({ box, label, placeholder, rows, onSend, children }: MessageRowProps) {
  /** Enter sends. A held key sends once, and one that ends a composition nothing. */
  function press(event: KeyboardEvent): void {
    const { key, shiftKey, metaKey, ctrlKey, repeat, nativeEvent } = event
    const { isComposing, keyCode } = nativeEvent
    const pressed = { key, shiftKey, metaKey, ctrlKey, isComposing, keyCode }
    if (!submitsMessage(composerKeyIntent(pressed, { submitOnEnter: true }))) return
    event.preventDefault()
    if (!repeat) void onSend()
  }
  return (
    <ProTextarea
      appearance="chat"
      composerOneRow
      aria-label={label}
      placeholder={placeholder}
      minHeight={rows * LINE_PX}
      maxHeight={MOST_LINES * LINE_PX}
      value={box.text}
      onChange={({ currentTarget }) => box.write(currentTarget.value)}
      onKeyDown={press}
      beforeSubmit={children}
    />
  )
}
