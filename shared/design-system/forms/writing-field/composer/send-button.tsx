/*
 * Draws a composer's send button together with the tooltip that explains it. Whether it can be
 * pressed, whether it spins and what a press does come from `sending`, while its text, icon and
 * hint come from the caller's `props`. `textRef` is needed only to hand the keyboard back to the
 * text when the button goes off or leaves the page.
 */
import { Button } from '@quendal/design-system/control-button'
import { BusyGlyph } from '@quendal/design-system/press/busy-glyph'
import { CornerDownLeftGlyph } from '@quendal/icons/glyphs'
import { DeferredTapTooltip } from '@quendal/tap-target'
import type { RefObject } from 'react'
import { useFocusBackToText } from '../layout/use-focus-back-to-text'
import type { Sending, SendProps } from '../sending/use-sending'
import { ComposerSendKeys, composerSendKeyRows, modKeyLabel } from './send-keys'

interface ComposerSendButtonProps {
  sending: Sending
  props: SendProps
  textRef: RefObject<HTMLElement | null>
}

export function ComposerSendButton({ sending, props, textRef }: ComposerSendButtonProps) {
  const { canSend, isSpinning, voiceNote, submitLabel, press } = sending
  const { submitText, submitIcon, submitTooltip, submitKeyShortcuts, submitOnEnter = false } = props
  // Only null or undefined lets the built-in hint in, so an empty string from the caller stays.
  // The rows are asked for without `running`, so they name just Send and New line.
  const hint = submitTooltip ?? (
    <ComposerSendKeys note={voiceNote} rows={composerSendKeyRows({ submitOnEnter, mod: modKeyLabel() })} />
  )
  return (
    <DeferredTapTooltip side="top" align="end" content={hint}>
      <Button
        {...press}
        ref={useFocusBackToText(textRef, !canSend)}
        variant={submitText ? 'primary' : 'quiet'}
        capsule={Boolean(submitText)}
        icon={isSpinning ? <BusyGlyph /> : (submitIcon ?? <CornerDownLeftGlyph />)}
        disabled={!canSend}
        aria-label={voiceNote ?? submitLabel}
        aria-keyshortcuts={submitKeyShortcuts}
        data-composer-send=""
      >
        {submitText}
      </Button>
    </DeferredTapTooltip>
  )
}
