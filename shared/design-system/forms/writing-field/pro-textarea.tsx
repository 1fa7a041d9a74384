/*
 * Chooses how a long field looks, the chat composer or the plain face, and wraps it in the host's
 * context menu if there is one. One useWritingField state feeds either face. Expanding opens a
 * dialog with a second ProTextarea that shows the outer field's text and sends its changes back,
 * so the outer field remains the owner of the text.
 */
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { useWritingFieldAddOns } from '@quendal/design-system/writing-add-ons'
import { useCallback, useRef, useState } from 'react'
import { ComposerCard } from './composer/composer-card'
import { ExpandFieldDialog } from './menu/dialogs'
import { PlainFace } from './plain-face'
import type { ProTextareaProps, WritingTextarea } from './types'
import { useWritingField, type WritingField } from './use-writing-field'

/** The field for long texts and for messages: it takes dictation, sends, expands, and has the host's menu. */
export function ProTextarea(props: ProTextareaProps) {
  const field = useWritingField(props)
  // ContextMenu is a component and so a function: the state below takes it inside an arrow, as
  // useState would otherwise call it as an initializer.
  const { ContextMenu } = useWritingFieldAddOns()
  // Chosen at the first draw, as the add-ons' hooks are: wrapped later, the text would be a new element.
  const [Around] = useState(() => ContextMenu)
  const [isExpanded, setExpanded] = useState(false)

  const face =
    props.appearance === 'chat' ? (
      <ComposerCard field={field} props={props} />
    ) : (
      <PlainFace
        field={field}
        props={props}
        onExpand={() => setExpanded(true)}
        expandDialog={
          props.expandable &&
          !props.editor && (
            <ExpandedField field={field} props={props} isOpen={isExpanded} onClose={() => setExpanded(false)} />
          )
        }
      />
    )
  if (!Around) return face
  return (
    <HostBoundary what="context menu of a writing field" fallback={face}>
      <Around field={field.api} disabled={field.disabled}>
        {face}
      </Around>
    </HostBoundary>
  )
}

interface ExpandedFieldProps {
  field: WritingField
  props: ProTextareaProps
  isOpen: boolean
  onClose(): void
}

/** The same text in a large dialog. */
function ExpandedField({ field, props, isOpen, onClose }: ExpandedFieldProps) {
  const { elementRef } = field
  // Lets close() ask the dialog's field about its dictation; null while the dialog's text is not
  // mounted.
  const element = useRef<WritingTextarea>(null)
  /** The caret goes along, into the dialog and back. */
  const carryCaret = useCallback(
    (text: WritingTextarea | null) => {
      element.current = text
      if (!text) return
      const copy = (from: HTMLTextAreaElement | null, to: HTMLTextAreaElement | null) =>
        from && to?.setSelectionRange(from.selectionStart, from.selectionEnd)
      copy(elementRef.current, text)
      // React runs this in place of a second call with null. The callback has to stay stable, or
      // each draw would detach and attach it and copy the outer caret over the one in use.
      return () => {
        element.current = null
        copy(text, elementRef.current)
      }
    },
    [elementRef],
  )
  function close(): void {
    // With no mounted text both questions give undefined, and the dialog closes at once. During
    // dictation the field is asked instead, and its onRequestClose leads to the same onClose.
    const text = element.current
    // What is being dictated there would be lost.
    if (text?.isDictating() || text?.isTranscribing()) text.requestClose()
    else onClose()
  }
  // value only tells who holds the text: without it the change is written into the outer field,
  // with it the caller's onChange gets the event and must update value.
  const { auxiliaryControlsLabel: label, floatingLabel, placeholder, value } = props
  const { disabled, readOnly, maxLength, lang, dir, spellCheck, enableVoice, voiceOnThisComputer } = props
  return (
    <ExpandFieldDialog open={isOpen} onOpenChange={(open) => open || close()} title={label ?? floatingLabel ?? 'Text'}>
      <ProTextarea
        {...field.api.addOnProps}
        {...{ placeholder, disabled, readOnly, maxLength, lang, dir, spellCheck, enableVoice, voiceOnThisComputer }}
        ref={carryCaret}
        aria-label={label ?? (typeof floatingLabel === 'string' ? floatingLabel : 'Text')}
        value={field.text}
        onChange={(event) => (value === undefined ? field.write(event.currentTarget.value) : props.onChange?.(event))}
        onRequestClose={onClose}
        autoFocus
        className="h-[min(70dvh,40rem)] text-sm"
      />
    </ExpandFieldDialog>
  )
}
