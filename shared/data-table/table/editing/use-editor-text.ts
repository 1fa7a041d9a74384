import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useRef, useState } from 'react'
import type { EditorProps } from './editor-props'
import { wayOfEnter, wayOut } from './way-out'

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
      const { key } = event
      const way = takesTab ? wayOut(event, seed) : undefined
      if (key === 'Escape') {
        event.preventDefault()
        close('stay')
      } else if (key === 'Enter') {
        event.preventDefault()
        // The Enter that opened the editor may still be held.
        if (!event.repeat) finish(wayOfEnter(event))
      } else if (way) {
        event.preventDefault()
        finish(way)
      }
    },
  }
}
