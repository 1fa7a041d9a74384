import { stringHash53 } from '@quendal/code-runtime/transform/string-hash-53'
import { shownValue } from '@quendal/design-system/field-start/save-check'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { toast } from '@quendal/kit/notify'
import { inQuotes } from '@quendal/kit/text-direction'
import { useCallback, useContext, useEffect, useRef } from 'react'
import type { WritingBoxProps } from '../../contract'
import { useFrame } from '../frame/context'
import { hasPressedAt, useRoute } from '../pages/navigation'
import { useRecordPlace } from '../pages/record-place'
import { isInAnotherBox, noteWritten } from './drafts'
import { FormWords } from './form-words'
import { PlainWritingBox } from './plain-writing-box'
import { useKeptWords } from './words'
import { wordsBefore } from './words-before'

const OFFERED_FOR_MS = 20_000
/** By then the fields ahead of the box are mostly there, which tell whose record it is. */
const OFFERED_AFTER_MS = 1000
/** In letters. */
const [NEAR, FAR_AHEAD] = [100, 2000]

/**
 * Tells whose record the box belongs to: by the words right before it, those further up, and the fields ahead. Further
 * up, digits are left out, since counts and times change there.
 */
function recordAt(box: HTMLElement | null): string {
  const fields = [...(box?.ownerDocument.querySelectorAll<HTMLInputElement>('input, select') ?? [])]
  const isAhead = (field: Element) => box && field.compareDocumentPosition(box) & Node.DOCUMENT_POSITION_FOLLOWING
  const values = fields.filter(isAhead).map(({ value }) => value)
  const said = wordsBefore(box, FAR_AHEAD)
  return stringHash53(JSON.stringify([said.slice(-NEAR), said.replaceAll(/\p{Nd}+/gu, ''), values]))
}

/** A box for longer texts, which gives back what was in it when the page was left. */
export function WritingBox(props: WritingBoxProps) {
  const { value, onValueChange, id, label, placeholder, name } = props
  const words = useKeptWords(id || label || placeholder || name)
  /** The box itself may still be loading. */
  const place = useRef<HTMLSpanElement>(null)
  /** The words that are in the box: those that the person has changed, or got back. */
  const touched = useRef<typeof words>(undefined)
  const { channel } = useFrame()
  const record = useRecordPlace()
  const latest = useLatestRef({ value, onValueChange, route: useRoute() })
  const write = useCallback(
    (held: typeof words, text: string) => {
      touched.current = held
      if (record) record.hasBegun = true
      if (held) noteWritten(held)
      held?.write(text, undefined, { saidBefore: recordAt(place.current) })
      latest.current.onValueChange(text)
    },
    [latest, record],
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
    const { saidBefore } = words.find(ids[0] ?? '') ?? {}
    const hasPressed = () => hasPressedAt(channel, latest.current.route)
    const belongsHere = () => !latest.current.value && !hasPressed() && saidBefore === recordAt(place.current)
    const arrivals = new MutationObserver(() => belongsHere() && giveBack())
    let offering: ReturnType<typeof setTimeout> | undefined
    const stop = () => {
      clearTimeout(offering)
      arrivals.disconnect()
      toast.dismiss(offer)
    }
    const giveBack = () => {
      stop()
      // Somebody may have begun to write before they take it.
      write(words, [draft, latest.current.value].filter(Boolean).join('\n'))
    }
    if (form) return giveBack()
    if (isInAnotherBox(words)) return
    if (belongsHere()) return giveBack()
    arrivals.observe(document, { childList: true, characterData: true, subtree: true })
    // This may be the box of another record, and whoever saves that one would write it there too.
    offering = setTimeout(
      () =>
        toast.info('Not saved yet', {
          id: offer,
          description: inQuotes(shownValue(draft)),
          duration: OFFERED_FOR_MS,
          action: { label: 'Put it here', onClick: giveBack },
        }),
      hasPressed() ? 0 : OFFERED_AFTER_MS,
    )
    return stop
  }, [words, form, latest, write, channel])

  return (
    <>
      <span ref={place} hidden />
      <PlainWritingBox {...props} onValueChange={(text) => write(words, text)} />
    </>
  )
}
