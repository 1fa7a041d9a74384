import { shownValue } from '@quendal/design-system/field-start/save-check'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { toast } from '@quendal/kit/notify'
import { inQuotes } from '@quendal/kit/text-direction'
import { wordsBefore } from '@quendal/kit/words-before'
import { useCallback, useContext, useEffect, useRef } from 'react'
import type { WritingBoxProps } from '../../contract'
import { useFrame } from '../frame/context'
import { hasPressedAt, useRoute } from '../pages/navigation'
import { isInAnotherBox, noteWritten } from './drafts'
import { FormWords } from './form-words'
import { PlainWritingBox } from './plain-writing-box'
import { useKeptWords } from './words'

const OFFERED_FOR_MS = 20_000

/** A box for longer texts, which gives back what was in it when the page was left. */
export function WritingBox(props: WritingBoxProps) {
  const { value, onValueChange, id, label, placeholder, name } = props
  const words = useKeptWords(id || label || placeholder || name)
  /** The box itself may still be loading. */
  const place = useRef<HTMLSpanElement>(null)
  /** The words that are in the box: those that the person has changed, or got back. */
  const touched = useRef<typeof words>(undefined)
  const { channel } = useFrame()
  const latest = useLatestRef({ value, onValueChange, route: useRoute() })
  const write = useCallback(
    (held: typeof words, text: string) => {
      touched.current = held
      if (held) noteWritten(held)
      held?.write(text, undefined, { saidBefore: wordsBefore(place.current) })
      latest.current.onValueChange(text)
    },
    [latest],
  )

  useEffect(
    () => () => {
      if (words && touched.current === words) noteWritten(words, false)
    },
    [words],
  )
  useEffect(() => {
    // The box was emptied, as it is after the text was sent.
    if (value === '') touched.current?.write('')
  }, [value])
  const form = useContext(FormWords)
  useEffect(() => {
    if (!words) return
    form?.add(words)
    const { text: draft, ids } = words.field
    if (draft && draft === latest.current.value) {
      // The applet has kept the same text itself. It is gone for good once that was saved, or taken back.
      touched.current = words
      noteWritten(words)
    }
    if (!draft || latest.current.value) return
    const offer = `unsaved:${words.name}`
    const giveBack = () => {
      toast.dismiss(offer)
      // Somebody may have begun to write before they take it.
      write(words, [draft, latest.current.value].filter(Boolean).join('\n'))
    }
    if (form) return giveBack()
    if (isInAnotherBox(words)) return
    const { saidBefore } = words.find(ids[0] ?? '') ?? {}
    if (saidBefore === wordsBefore(place.current) && !hasPressedAt(channel, latest.current.route)) return giveBack()
    // This may be the box of another record, and whoever saves that one would write it there too.
    toast.info('Not saved yet', {
      id: offer,
      description: inQuotes(shownValue(draft)),
      duration: OFFERED_FOR_MS,
      action: { label: 'Put it here', onClick: giveBack },
    })
    return () => void toast.dismiss(offer)
  }, [words, form, latest, write, channel])

  return (
    <>
      <span ref={place} hidden />
      <PlainWritingBox {...props} onValueChange={(text) => write(words, text)} />
    </>
  )
}
