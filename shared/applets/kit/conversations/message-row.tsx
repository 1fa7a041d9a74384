import { composerKeyIntent, submitsMessage } from '@quendal/design-system/writing-field/sending/composer-keys'
import type { KeyboardEvent, ReactNode } from 'react'
import { PlainWritingBox } from '../writing-box/plain-writing-box'
import type { useMessageBox } from './use-message-box'

interface MessageRowProps {
  readonly box: Pick<ReturnType<typeof useMessageBox>, 'text' | 'write'>
  readonly label: string
  readonly placeholder: string
  readonly rows: number
  readonly onSend: () => unknown
  /** The button beside the box. */
  readonly children: ReactNode
}

/** The box of a message with its button, which has a line of its own where there is no room. */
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
    <div className="flex min-w-0 flex-wrap items-end justify-end gap-2">
      <div className="min-w-0 flex-1 basis-52 *:w-full">
        <PlainWritingBox
          label={label}
          placeholder={placeholder}
          rows={rows}
          value={box.text}
          onValueChange={box.write}
          onKeyDown={press}
        />
      </div>
      {children}
    </div>
  )
}
