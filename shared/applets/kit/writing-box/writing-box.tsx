import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useContext, useEffect, useRef } from 'react'
import type { WritingBoxProps } from '../../contract'
import { writtenBoxes } from './drafts'
import { FormWords } from './form-words'
import { PlainWritingBox } from './plain-writing-box'
import { useKeptWords } from './words'

/** A box for longer texts, which gives back what was in it when the page was left. */
export function WritingBox(props: WritingBoxProps) {
  const { value, onValueChange, id, label, placeholder, name } = props
  const words = useKeptWords(id || label || placeholder || name)
  /** The words that are in the box: those that the person has changed, or got back. */
  const touched = useRef<typeof words>(undefined)
  const latest = useLatestRef({ value, onValueChange })
  const take = useCallback((held: typeof words) => {
    touched.current = held
    if (held) writtenBoxes().add(held)
  }, [])

  useEffect(() => {
    // The box was emptied, as it is after the text was sent.
    if (value === '') touched.current?.write('')
  }, [value])
  const form = useContext(FormWords)
  useEffect(() => {
    if (!words) return
    form?.add(words)
    const draft = words.field.text
    if (!draft || latest.current.value) return
    take(words)
    latest.current.onValueChange(draft)
  }, [words, form, latest, take])

  function change(text: string): void {
    take(words)
    words?.write(text)
    onValueChange(text)
  }
  return <PlainWritingBox {...props} onValueChange={change} />
}
