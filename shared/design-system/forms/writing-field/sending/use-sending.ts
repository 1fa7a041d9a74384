import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { runReported } from '@quendal/design-system/press/run-reported'
import {
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { hasContent } from '../text/shown-text'
import type { Dictation } from '../voice/use-dictation'
import { isUndo } from './composer-keys'
import { SendGuard } from './send-guard'
import { VoiceSend, type VoiceSendHost } from './voice-send'

export interface SendProps {
  /** Makes the field sendable. */
  onSubmit?(): unknown
  submitDisabled?: boolean
  isSubmitting?: boolean
  allowEmptySubmit?: boolean
  /** What the send button does while there is nothing to send. */
  submitWhenEmpty?: 'disabled' | 'hidden' | 'hint'
  onEmptySubmitPress?(): void
  submitLabel?: string
  /** A caption that can be read on the button. */
  submitText?: string
  submitIcon?: ReactNode
  submitTooltip?: ReactNode
  submitKeyShortcuts?: string
  submitOnCmdEnter?: boolean
  submitOnEnter?: boolean
  /** A send begins to wait for a dictation. */
  onVoiceSubmitPress?(): void
  onLateTranscriptDone?(): void
}

interface SendField extends SendProps {
  readonly disabled?: boolean | undefined
  readonly text: string
  getText(): string
  write(text: string): boolean
}

/** The part of sending that a dictation has to know of before it is there. */
export function useVoiceSend() {
  const [held] = useState(() => {
    const host: { current: VoiceSendHost | undefined } = { current: undefined }
    const idle: VoiceSendHost = { submit() {}, canStillSend: () => false, stopDictation() {} }
    return { host, send: new VoiceSend(() => host.current ?? idle) }
  })
  useEffect(() => () => held.send.dispose(), [held])
  return held
}

/** When a field sends, and what its send button says and does. */
export function useSending(
  field: SendField,
  { host, send: voiceSend }: ReturnType<typeof useVoiceSend>,
  dictation: Dictation,
) {
  const { onSubmit, submitLabel = 'Send', allowEmptySubmit, submitWhenEmpty = 'disabled', text } = field
  const isWaiting = useSyncExternalStore(voiceSend.subscribe, voiceSend.isWaiting, () => false)
  const [guard] = useState(() => new SendGuard(submitLabel))
  const { recording, transcribing, starting, isBusy, isAway, voice, place } = dictation

  /** The text of the last send, until the person writes anew or goes elsewhere. */
  const sentText = useRef('')

  const latest = useLatestRef({ field, voice })
  useLayoutEffect(() => {
    host.current = {
      submit() {
        sentText.current = latest.current.field.getText()
        guard.follow(runReported(() => latest.current.field.onSubmit?.()))
      },
      canStillSend() {
        const { getText, allowEmptySubmit, submitDisabled, disabled } = latest.current.field
        return (hasContent(getText()) || Boolean(allowEmptySubmit)) && !submitDisabled && !disabled
      },
      stopDictation: () => latest.current.voice.stopDictation(),
      onWaiting: () => latest.current.field.onVoiceSubmitPress?.(),
      onLateTranscriptDone: () => latest.current.field.onLateTranscriptDone?.(),
    }
  }, [host, latest, guard])
  useLayoutEffect(() => guard.setJob(submitLabel), [guard, submitLabel])
  useLayoutEffect(() => {
    guard.textChanged()
    if (text) sentText.current = ''
  }, [guard, text])
  // biome-ignore lint/correctness/useExhaustiveDependencies: another chat knows nothing of this one's message.
  useLayoutEffect(() => {
    guard.textChanged()
    sentText.current = ''
  }, [guard, place])
  useLayoutEffect(() => {
    voiceSend.update({ recording, transcribing, starting, place, away: isAway })
  }, [voiceSend, recording, transcribing, starting, place, isAway])

  const isFilled = hasContent(text)
  const isHeldBack = Boolean(field.submitDisabled || field.isSubmitting || field.disabled || isWaiting)
  const canSend = Boolean(onSubmit) && (isFilled || Boolean(allowEmptySubmit) || isBusy) && !isHeldBack
  const hints =
    submitWhenEmpty === 'hint' && Boolean(field.onEmptySubmitPress && onSubmit) && !canSend && !isFilled && !isHeldBack

  function send(): void {
    if (canSend && !guard.repeats) voiceSend.send()
  }

  /** Undo, in a field that a send has emptied, brings the text back. The browser has no history of it. */
  function takeBack(event: KeyboardEvent): boolean {
    if (!isUndo(event) || !sentText.current || field.getText() !== '') return false
    event.preventDefault()
    return field.write(sentText.current)
  }

  return {
    takeBack,
    forgetSent() {
      sentText.current = ''
    },
    canSend,
    isWaiting,
    isFilled,
    /** Working, or about to. */
    isSpinning: Boolean(field.isSubmitting || isWaiting),
    /** An empty field's button can be pressed, and then says what is missing. */
    hints,
    showsButton: Boolean(onSubmit) && (submitWhenEmpty !== 'hidden' || isFilled || Boolean(allowEmptySubmit) || isBusy),
    /** What the button says about a dictation that a send has to wait for. */
    voiceNote: isWaiting ? 'Finishing your recording, then sending' : isBusy ? 'Stop recording and send' : undefined,
    submitLabel,
    send,
    /** For the send button, whichever draws it. */
    press: {
      onPointerDown: () => guard.pointerDown(),
      onMouseDown: ({ detail }: MouseEvent) => guard.mouseDown(detail),
      onKeyDown(event: KeyboardEvent) {
        guard.keyDown(event.key, event.repeat)
      },
      onKeyUp: ({ key }: KeyboardEvent) => guard.keyUp(key),
      onBlur: () => guard.blur(),
      onClick({ detail }: MouseEvent): void {
        if (hints) field.onEmptySubmitPress?.()
        else if (guard.allows(detail) && canSend) {
          guard.sent()
          send()
        }
      },
    },
  }
}

export type Sending = ReturnType<typeof useSending>
