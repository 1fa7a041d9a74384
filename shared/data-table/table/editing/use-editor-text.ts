import { isImeKey, isTabKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useRef, useState } from 'react'
import type { EditorProps } from './editor-props'

/** What is typed into an editor, and how it ends. What nobody changed is not written again. */
export function useEditorText({ seed, read, onCommit, onClose, takesTab }: EditorProps, start: string) {
  /** A field that goes also loses the keyboard, which would end the edit once more. */
  const hasEnded = useRef(false)
  const [text, setText] = useState(seed ?? start)
  const [refusal, setRefusal] = useState<string>()

  const close = (...end: Parameters<EditorProps['onClose']>) => {
    hasEnded.current = true
    onClose(...end)
  }
  const finish: EditorProps['onClose'] = (...end) => {
    if (hasEnded.current) return
    if (text === start) {
      close(...end)
      return
    }
    const typed = read(text)
    const sentence = 'refusal' in typed ? typed.refusal : onCommit(typed.value)
    setRefusal(sentence)
    if (sentence === undefined) close(...end)
  }
  return {
    text,
    refusal,
    finish,
    close,
    type(next: string) {
      setText(next)
      setRefusal(undefined)
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      if (isImeKey(event)) return
      const { key, shiftKey } = event
      if (key === 'Escape') {
        event.preventDefault()
        close('stay')
      } else if (key === 'Enter') {
        event.preventDefault()
        // The Enter that opened the editor may still be held.
        if (!event.repeat) finish('down')
      } else if (takesTab && isTabKey(event)) {
        event.preventDefault()
        finish(shiftKey ? 'left' : 'right')
      }
    },
  }
}
