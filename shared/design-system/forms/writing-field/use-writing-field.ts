import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import {
  type FieldApi,
  resolveWritingFieldAddOns,
  splitAddOnProps,
  useWritingFieldAddOns,
} from '@quendal/design-system/writing-add-ons'
import { isImeKey } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/refs'
import { STAND_IN_UNCONFIGURED } from '@quendal/kit/stand-in'
import { type ComponentProps, type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { OWN_TEXTAREA_PROPS, withoutOwnProps } from './own-props'
import { composerKeyIntent, isMenuShortcut, submitsMessage } from './sending/composer-keys'
import { useSending, useVoiceSend } from './sending/use-sending'
import { useLongRuns } from './text/long-runs'
import { useFieldText } from './text/use-field-text'
import type { ProTextareaProps, WritingOperations, WritingTextarea } from './types'
import { useDictation } from './voice/use-dictation'

type ElementProps = ComponentProps<'textarea'> & { [name: `data-${string}`]: unknown }

/** What both faces of the multi-line field stand on: its text, its keys, its dictation and its sending. */
export function useWritingField(props: ProTextareaProps) {
  const { disabled = false, readOnly = false, floatingLabel, auxiliaryControlsLabel, editor, rows, onSubmit } = props
  const { submitOnCmdEnter = onSubmit !== undefined, submitOnEnter = false, onEnterKey } = props

  const addOns = useWritingFieldAddOns()
  const { useVoice, useFormatting, useOpenAudioSettings, notify } = resolveWritingFieldAddOns(addOns)
  const { dom, addOnProps } = splitAddOnProps(withoutOwnProps(props, OWN_TEXTAREA_PROPS), addOns.propNames)

  const elementRef = useRef<WritingTextarea>(null)
  const [element, setElement] = useState<HTMLTextAreaElement | null>(null)
  const ownId = useId()
  const id = props.id ?? (floatingLabel ? ownId : undefined)
  const [isHovered, setHovered] = useState(false)
  const [isFocused, setFocused] = useState(false)

  const field = useFieldText(props, elementRef, editor?.handle)
  const { text, getText, write, getSelection } = field
  const hasLongRun = useLongRuns(element, text)

  const voiceSend = useVoiceSend()
  const dictation = useDictation(props, {
    id,
    label: typeof floatingLabel === 'string' ? floatingLabel : auxiliaryControlsLabel,
    buttonLabel: auxiliaryControlsLabel,
    disabled,
    readOnly,
    text,
    getText,
    write,
    useVoice,
    notify,
    isLate: () => voiceSend.send.isLate,
    isSendWaiting: voiceSend.send.isWaiting,
  })
  const sending = useSending({ ...props, text, getText, write }, voiceSend, dictation)

  const formats = props.markdownFormatting ?? (!editor && !submitOnEnter && (rows === undefined || rows >= 2))
  useFormatting(element, formats, addOnProps)
  const openAudioSettings = useOpenAudioSettings()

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

  const api: FieldApi = {
    kind: 'textarea',
    text,
    getText,
    write,
    getSelection,
    getElement: () => elementRef.current,
    addOnProps,
    showCopyButton: props.showCopyButton ?? true,
    flashCopied() {},
  }

  /** `openMenu` is missing where the field has no menu. */
  function handleKey(event: KeyboardEvent<HTMLTextAreaElement>, openMenu?: () => void): void {
    setHovered(false)
    props.onKeyDown?.(event)
    if (event.defaultPrevented || sending.takeBack(event)) return
    if (openMenu && isMenuShortcut(event)) {
      event.preventDefault()
      if (!disabled) openMenu()
      return
    }
    if (event.key !== 'Enter' || isImeKey(event)) return
    const hasModifier = event.metaKey || event.ctrlKey
    if (onEnterKey) {
      if (event.shiftKey) return
      event.preventDefault()
      if (hasModifier) field.insert('\n')
      else onEnterKey(event)
      return
    }
    if (!onSubmit || (hasModifier && !submitOnCmdEnter)) return
    if (!submitsMessage(composerKeyIntent(event, { submitOnEnter }))) return
    event.preventDefault()
    // A held key repeats, and its owner may not have emptied the field yet.
    if (!event.repeat) sending.send()
  }

  const elementProps: ElementProps = {
    ...dom,
    ref: useMergedRefs(useMergedRefs(elementRef, setElement), props.ref),
    id,
    value: text,
    disabled,
    readOnly: readOnly || sending.isWaiting,
    placeholder: floatingLabel ? undefined : props.placeholder,
    'data-kind-source': readOnly ? undefined : 'explicit',
    onChange: field.onChange,
    onFocus(event) {
      setFocused(true)
      props.onFocus?.(event)
    },
    onBlur(event) {
      setFocused(false)
      sending.forgetSent()
      props.onBlur?.(event)
    },
  }

  return {
    ...field,
    api,
    id,
    element,
    elementRef,
    elementProps,
    handleKey,
    hasLongRun,
    isHovered,
    setHovered,
    isFocused,
    setFocused,
    disabled,
    readOnly,
    dictation,
    sending,
    addOns,
    /** Nothing where no host opens them. */
    openAudioSettings: addOns.useOpenAudioSettings ? openAudioSettings : undefined,
    hostMark: addOns.Menu && addOns.useVoice ? undefined : STAND_IN_UNCONFIGURED,
  }
}

export type WritingField = ReturnType<typeof useWritingField>
