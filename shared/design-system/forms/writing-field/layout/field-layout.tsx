// What a field of one line and one of many have alike around their texts.
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import {
  FLOATING_LABEL_MARGIN_CLASS,
  FloatingLabel,
  type FloatingLabelProps,
} from '@quendal/design-system/floating-label'
import type { AriaAttributes, ReactNode } from 'react'
import { VoiceProtectionDialog } from '../menu/dialogs'
import type { WritingField } from '../use-writing-field'
import { VoiceStrip } from '../voice/strips'

interface FieldLayoutProps {
  /** What the caller says of the field. */
  props: {
    readonly floatingLabel?: ReactNode
    readonly wrapperClassName?: string | undefined
    readonly 'aria-invalid'?: AriaAttributes['aria-invalid']
    readonly enableVoice?: boolean
  }
  field: Pick<WritingField, 'id' | 'text' | 'disabled' | 'isFocused' | 'setHovered' | 'hostMark' | 'dictation'>
  /** The classes that place the whole field. */
  placement: string
  hasLargeButtons?: boolean | undefined
  /** While no button shows, the text takes their room. */
  buttonsRest?: boolean
  labelPlace?: Pick<FloatingLabelProps, 'rest' | 'afterGlyph'>
  buttons: ReactNode
  /** Places what tells of a recording. */
  stripClassName: string
  below?: ReactNode
  /** The text, with what lies on it. */
  children: ReactNode
}

export function FieldLayout({ props, field, ...layout }: FieldLayoutProps) {
  const { floatingLabel, wrapperClassName, 'aria-invalid': invalid, enableVoice = true } = props
  const { id, text, isFocused, disabled, setHovered } = field
  const { voice } = field.dictation
  const strip = voice.isRecording ? 'listening' : voice.isTranscribing ? 'finalizing' : undefined
  const hasLabel = isGiven(floatingLabel)
  return (
    <div
      data-writing-field-host={field.hostMark}
      data-orvek-touch-grow={flag(layout.hasLargeButtons)}
      data-buttons-rest={flag(layout.buttonsRest)}
      className={cn('relative', hasLabel && FLOATING_LABEL_MARGIN_CLASS, layout.placement, wrapperClassName)}
      onPointerEnter={() => setHovered(true)}
      onPointerMove={() => setHovered(true)}
      onPointerLeave={() => setHovered(false)}
    >
      {layout.children}
      {hasLabel && id && (
        <FloatingLabel
          {...layout.labelPlace}
          htmlFor={id}
          floated={isFocused || text !== ''}
          focused={isFocused}
          disabled={disabled}
          invalid={invalid === true || invalid === 'true'}
        >
          {floatingLabel}
        </FloatingLabel>
      )}
      {layout.buttons}
      <VoiceStrip shows={enableVoice ? strip : undefined} className={layout.stripClassName} />
      {voice.dialogs}
      <VoiceProtectionDialog voice={voice} />
      {layout.below}
    </div>
  )
}
