/*
 * Builds the one-line field on the shared hook. Values are brought into one line before they enter
 * it, and transcripts are joined with a space. The result adds what only this field has: a clear
 * action, a copied mark that goes out by itself, and voice methods set on the input element.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { OWN_INPUT_PROPS } from './own-props'
import { inOneLine, shownText } from './text/shown-text'
import type { ProInputProps, WritingInput } from './types'
import { useFieldBasics } from './use-field-basics'

const COPIED_MS = 450

/**
 * Undefined stays undefined, so a value that was not given does not turn into an empty text.
 */
const lineOf = (value: unknown) => (value === undefined ? undefined : inOneLine(shownText(value)))

/**
 * "Buy" and "milk" give "Buy milk". "Buy " gives the same without a second space, and an empty
 * text gives just "milk".
 */
const joinTranscript = (text: string, transcript: string): string =>
  text === '' || text.endsWith(' ') ? text + transcript : `${text} ${transcript}`

/** What the one-line field stands on. */
export function useInputField(props: ProInputProps) {
  const { type = 'text' } = props
  const elementRef = useRef<WritingInput>(null)
  const { dom, textProps, api, ...basics } = useFieldBasics(
    { ...props, value: lineOf(props.value), defaultValue: lineOf(props.defaultValue) },
    { kind: 'input', elementRef, ownProps: OWN_INPUT_PROPS, joinTranscript },
  )
  const { dictation, write, sending, disabled, readOnly } = basics
  const copied = useBriefMark(COPIED_MS)

  // The methods are put on the element once and read the voice through this ref, so they act on
  // the current state and not on that of the first draw.
  const latestVoice = useLatestRef(dictation.voice)
  useLayoutEffect(() => {
    if (!elementRef.current) return
    Object.assign(elementRef.current, {
      requestClose: () => latestVoice.current.requestClose(),
      isTranscribing: () => latestVoice.current.isTranscribing,
    })
  }, [latestVoice])

  // `size` is taken out here so that it does not reach the input as an attribute.
  const { size: _noAttribute, ...elementProps } = dom
  return {
    ...basics,
    api: { ...api, addOnProps: { ...api.addOnProps, type }, flashCopied: copied.show },
    isCopied: copied.isShown,
    elementRef,
    elementProps: { ...elementProps, ref: useMergedRefs(elementRef, props.ref), ...textProps, type },
    isClearable: Boolean(props.clearable) && sending.isFilled && !disabled && !readOnly,
    clear(): void {
      // A caller with its own onClear has to empty the text itself, since nothing is written here
      // then.
      if (props.onClear) props.onClear()
      else write('')
      // A press on the button alone gives nobody the keyboard.
      elementRef.current?.focus()
    },
  }
}

export type InputField = ReturnType<typeof useInputField>

/** A mark that shows for a moment. Shown again meanwhile, it stays no longer. */
function useBriefMark(ms: number) {
  const [isShown, setShown] = useState(false)
  useEffect(() => {
    // Showing a mark that is already shown changes no state, so this effect does not run again and
    // the first timer keeps its end.
    if (!isShown) return
    const timer = setTimeout(() => setShown(false), ms)
    return () => clearTimeout(timer)
  }, [isShown, ms])
  return { isShown, show: () => setShown(true) }
}
