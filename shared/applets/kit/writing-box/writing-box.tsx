import { shownValue } from '@quendal/design-system/field-start/save-check'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { toast } from '@quendal/kit/notify'
import { useCallback, useContext, useEffect, useRef } from 'react'
import type { WritingBoxProps } from '../../contract'
import { useRoute } from '../pages/navigation'
import { noteWritten, writtenOn } from './drafts'
import { FormWords } from './form-words'
import { PlainWritingBox } from './plain-writing-box'
import { useKeptWords } from './words'

const OFFERED_FOR_MS = 20_000

/** A box for longer texts, which gives back what was in it when the page was left. */
export function WritingBox(props: WritingBoxProps) {
  const { value, onValueChange, id, label, placeholder, name } = props
  const words = useKeptWords(id || label || placeholder || name)
  /** The words that are in the box: those that the person has changed, or got back. */
  const touched = useRef<typeof words>(undefined)
  const latest = useLatestRef({ value, onValueChange, visit: useRoute() })
  const take = useCallback(
    (held: typeof words) => {
      touched.current = held
      if (held) noteWritten(held, latest.current.visit)
    },
    [latest],
  )

  useEffect(
    () => () => {
      if (touched.current) noteWritten(touched.current, latest.current.visit, false)
    },
    [latest],
  )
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
    const giveBack = () => {
      // Somebody may have begun to write before they take it.
      const text = [draft, latest.current.value].filter(Boolean).join('\n')
      take(words)
      words.write(text)
      latest.current.onValueChange(text)
    }
    const written = form ? undefined : writtenOn(words, latest.current.visit)
    if (!written) return giveBack()
    if (written.isShown) return
    // This may be the box of another record, and whoever saves that one would write it there too.
    const id = `unsaved:${words.name}`
    toast.info('Not saved yet', {
      id,
      description: `“${shownValue(draft)}”`,
      duration: OFFERED_FOR_MS,
      action: { label: 'Put it here', onClick: giveBack },
    })
    return () => void toast.dismiss(id)
  }, [words, form, latest, take])

  function change(text: string): void {
    take(words)
    words?.write(text)
    onValueChange(text)
  }
  return <PlainWritingBox {...props} onValueChange={change} />
}
