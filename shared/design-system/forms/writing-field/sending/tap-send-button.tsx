/*
 * Draws what `useSending` has worked out: its state picks the component, look and name, and its
 * `press` handlers decide whether a click sends or hints.
 */
import { TapTargetLoadingButton, TapTargetSendButton, type TapWrapProps } from '@quendal/tap-target'
import type { RefObject } from 'react'
import { useFocusBackToText } from '../layout/use-focus-back-to-text'
import type { Sending, SendProps } from './use-sending'

interface TapSendButtonProps extends Pick<SendProps, 'submitText' | 'submitIcon' | 'submitKeyShortcuts'> {
  sending: Sending
  textRef: RefObject<HTMLElement | null>
}

/** The send button over a field. */
export function TapSendButton({ sending, textRef, submitText, submitIcon, submitKeyShortcuts }: TapSendButtonProps) {
  const { canSend, hints, isSpinning, voiceNote, submitLabel, press } = sending
  // With `hints` the button is only `aria-disabled`, so a click still reaches
  // `onEmptySubmitPress`. While a send waits for a dictation, `canSend` and `hints` are both false
  // and it is truly disabled.
  const isOff = !canSend && !hints
  // A visible `submitText` stays the same during a dictation; the note shows in the name and
  // tooltip.
  const name = voiceNote ?? submitLabel
  const look: TapWrapProps = submitText
    ? { variant: 'solid', label: submitText, tone: 'primary' }
    : { variant: 'transparent', tone: canSend || isSpinning ? 'primary' : 'muted' }
  const Button = isSpinning ? TapTargetLoadingButton : TapTargetSendButton
  return (
    <Button
      {...look}
      {...press}
      ref={useFocusBackToText(textRef, isOff)}
      icon={isSpinning ? undefined : submitIcon}
      ariaLabel={name}
      tooltip={name}
      disabled={isOff}
      aria-disabled={hints || undefined}
      aria-keyshortcuts={submitKeyShortcuts}
      data-writing-send=""
    />
  )
}
