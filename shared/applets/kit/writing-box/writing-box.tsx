import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect, useRef } from 'react'
import type { WritingBoxProps } from '../../contract'
import { PlainWritingBox } from './plain-writing-box'
import { useKeptWords } from './words'

/** A box for longer texts, which gives back what was in it when the page was left. */
export function WritingBox(props: WritingBoxProps) {
  const { value, onValueChange, id, label, placeholder, name } = props
  const words = useKeptWords(id || label || placeholder || name)
  /** The words that the person has changed since the box was drawn. */
  const touched = useRef<typeof words>(undefined)
  const latest = useLatestRef({ value, onValueChange })

  useEffect(() => {
    const draft = words?.field.text
    if (draft && !latest.current.value) latest.current.onValueChange(draft)
  }, [words, latest])
  useEffect(() => {
    // As after the text was sent.
    if (value === '') touched.current?.write('')
  }, [value])

  function change(text: string): void {
    touched.current = words
    words?.write(text)
    onValueChange(text)
  }
  return <PlainWritingBox {...props} onValueChange={change} />
}
