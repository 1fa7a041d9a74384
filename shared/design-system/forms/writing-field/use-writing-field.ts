/*
 * Builds the multi-line field on the shared hook. The textarea is kept both in a ref and in state:
 * the ref serves reads at any moment, while the state causes a new draw once the element is there,
 * so that the check for long runs, the formatting and the voice methods can start on it. All three
 * do their work from the same element and follow it if it is replaced.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { type ComponentProps, useLayoutEffect, useRef, useState } from 'react'
import { OWN_TEXTAREA_PROPS } from './own-props'
import { useLongRuns } from './text/long-runs'
import type { ProTextareaProps, WritingOperations, WritingTextarea } from './types'
import { useFieldBasics } from './use-field-basics'

type ElementProps = ComponentProps<'textarea'> & { [name: `data-${string}`]: unknown }

/** What both faces of the multi-line field stand on. */
export function useWritingField(props: ProTextareaProps) {
  const { floatingLabel, auxiliaryControlsLabel, editor, rows, submitOnEnter = false } = props
  const elementRef = useRef<WritingTextarea>(null)
  const [element, setElement] = useState<HTMLTextAreaElement | null>(null)
  const { dom, textProps, useFormatting, ...basics } = useFieldBasics(props, {
    kind: 'textarea',
    elementRef,
    editor: editor?.handle,
    ownProps: OWN_TEXTAREA_PROPS,
    voiceLabel: typeof floatingLabel === 'string' ? floatingLabel : auxiliaryControlsLabel,
  })
  const { text, dictation, disabled, readOnly, api } = basics
  const hasLongRun = useLongRuns(element, text)

  // The caller's choice wins. Otherwise formatting needs a field without an editor that does not
  // submit on Enter, and with two or more rows or none given: `rows={1}` turns it off, `rows={2}`
  // leaves it on.
  const formats = props.markdownFormatting ?? (!editor && !submitOnEnter && (rows === undefined || rows >= 2))
  useFormatting(element, formats, api.addOnProps)

  // The element's methods outlive many draws, so they fetch the dictation through this ref.
  // Captured directly, it would stay that of the draw in which the element was set.
  const operations = useLatestRef({ dictation })
  useLayoutEffect(() => {
    const voice = () => operations.current.dictation.voice
    if (!element) return
    Object.assign(element, {
      requestClose: () => voice().requestClose(),
      isTranscribing: () => voice().isTranscribing,
      isDictating: () => voice().isRecording,
      startDictation: () => operations.current.dictation.startDictation(),
      stopDictation: () => voice().stopDictation(),
    } satisfies Partial<WritingTextarea> & WritingOperations)
  }, [element, operations])

  // `textProps` comes after `dom`, so the value and the handlers of the shared hook win over the
  // same names in the caller's props.
  const elementProps: ElementProps = {
    ...dom,
    ref: useMergedRefs(useMergedRefs(elementRef, setElement), props.ref),
    ...textProps,
    disabled,
    'data-kind-source': readOnly ? undefined : 'explicit',
  }
  return { ...basics, element, elementRef, elementProps, hasLongRun }
}

export type WritingField = ReturnType<typeof useWritingField>
