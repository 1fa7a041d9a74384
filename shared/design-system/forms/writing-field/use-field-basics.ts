/*
 * Joins what a one-line and a many-line field share into one hook. The props first lose the
 * field's own names, and the rest is split between the element and the add-ons. The text state
 * comes next, and its reader and writer go to both dictation and sending, so that they work on the
 * same text. Dictation has to ask about a waiting send, and sending needs the dictation, so the
 * state of that send is made before either. The caller spreads `textProps` on its element and has
 * to attach `handleKey` itself, as it is not among them.
 */
import { isGiven } from '@quendal/design-system/children'
import {
  type FieldApi,
  resolveWritingFieldAddOns,
  splitAddOnProps,
  useWritingFieldAddOns,
} from '@quendal/design-system/writing-add-ons'
import { type FocusEvent, type KeyboardEvent, type ReactNode, type RefObject, useId, useState } from 'react'
import { STAND_IN_UNCONFIGURED } from '../../base/host-fallback'
import { withoutOwnProps } from './own-props'
import { enterAct, isMenuShortcut } from './sending/composer-keys'
import { type SendProps, useSending, useVoiceSend } from './sending/use-sending'
import { type FieldTextProps, type TextHandle, useFieldText } from './text/use-field-text'
import { type DictationField, type DictationProps, useDictation } from './voice/use-dictation'

interface Elements {
  textarea: HTMLTextAreaElement
  input: HTMLInputElement
}

interface BasicProps<Element extends Elements[keyof Elements]>
  extends FieldTextProps<Element>,
    SendProps,
    DictationProps {
  id?: string | undefined
  disabled?: boolean | undefined
  placeholder?: string | undefined
  floatingLabel?: ReactNode
  auxiliaryControlsLabel?: string
  showCopyButton?: boolean
  onKeyDown?(event: KeyboardEvent<Element>): void
  onEnterKey?(event: KeyboardEvent<Element>): void
  onFocus?(event: FocusEvent<Element>): void
  onBlur?(event: FocusEvent<Element>): void
}

/**
 * Tells the shared hook which element it serves. `kind` fixes the type of the ref and of the
 * events, and whether Enter may make a new line.
 */
interface FieldKind<Kind extends keyof Elements, Own extends string> {
  readonly kind: Kind
  readonly elementRef: RefObject<Elements[Kind] | null>
  readonly editor?: RefObject<TextHandle | null> | undefined
  /** The names of the properties that neither the element nor the add-ons get. */
  readonly ownProps: Readonly<Record<Own, true>>
  readonly voiceLabel?: string | undefined
  readonly joinTranscript?: DictationField['join']
}

/** What a field of one line and one of many stand on: the text, its keys, its dictation and its sending. */
export function useFieldBasics<
  Kind extends keyof Elements,
  Props extends BasicProps<Elements[Kind]>,
  Own extends string,
>(props: Props, { kind, elementRef, editor, ownProps, voiceLabel, joinTranscript }: FieldKind<Kind, Own>) {
  const { disabled = false, readOnly = false, showCopyButton = true, onSubmit, onEnterKey } = props
  const addOns = useWritingFieldAddOns()
  const { useVoice, useFormatting, useOpenAudioSettings, notify } = resolveWritingFieldAddOns(addOns)
  const openAudioSettings = useOpenAudioSettings()
  // Own names go before the split, so neither `dom` nor `addOnProps` can hold one of them.
  const { dom, addOnProps } = splitAddOnProps(withoutOwnProps(props, ownProps), addOns.propNames)

  const ownId = useId()
  const hasLabel = isGiven(props.floatingLabel)
  // The caller's id wins. Without one, the generated id is used only beside a floating label;
  // otherwise the id stays undefined, and dictation then passes no `instanceId` to the recorder.
  const id = props.id ?? (hasLabel ? ownId : undefined)
  const [isHovered, setHovered] = useState(false)
  const [isFocused, setFocused] = useState(false)

  const field = useFieldText(props, elementRef, editor)
  const { text, getText, write } = field
  // Has to stand before useDictation, whose `isLate` and `isSendWaiting` read it, while useSending
  // below takes both results.
  const voiceSend = useVoiceSend()
  const dictation = useDictation(props, {
    id,
    label: voiceLabel,
    buttonLabel: props.auxiliaryControlsLabel,
    disabled,
    readOnly,
    text,
    getText,
    write,
    useVoice,
    notify,
    // Wrapped, so that `send` is looked up when a transcript arrives and not when the field is
    // drawn.
    isLate: () => voiceSend.send.isLate,
    isSendWaiting: voiceSend.send.isWaiting,
    ...(joinTranscript && { join: joinTranscript }),
  })
  const sending = useSending({ ...props, text, getText, write }, voiceSend, dictation)

  /** `openMenu` is missing where the field has no menu. */
  function handleKey(event: KeyboardEvent<Elements[Kind]>, openMenu?: () => void): void {
    setHovered(false)
    props.onKeyDown?.(event)
    // The caller's handler has already run, so preventing the default there stops the menu, the
    // new line and the send alike. A key that takeBack claims also ends here.
    if (event.defaultPrevented || sending.takeBack(event)) return
    if (openMenu && isMenuShortcut(event)) {
      event.preventDefault()
      openMenu()
      return
    }
    const act = enterAct(event, {
      isCallers: onEnterKey !== undefined,
      hasLines: kind === 'textarea',
      sends: onSubmit !== undefined,
      submitOnEnter: props.submitOnEnter,
      submitOnCmdEnter: props.submitOnCmdEnter,
    })
    // Without an act the key keeps its usual effect in the browser, which is why the default is
    // prevented only after this.
    if (!act) return
    event.preventDefault()
    // The caller's handler finds `defaultPrevented` already true, so it need not prevent the
    // browser's new line itself.
    if (act === 'tell-caller') onEnterKey?.(event)
    else if (act === 'new-line') field.insert('\n')
    // A held key repeats, and its owner may not have emptied the field yet.
    else if (!event.repeat) sending.send()
  }

  const api: FieldApi = {
    kind,
    text,
    getText,
    write,
    getSelection: field.getSelection,
    // Read at the time of the call, so it answers null while no element is mounted.
    getElement: () => elementRef.current,
    addOnProps,
    showCopyButton,
    // Does nothing here. The one-line field puts a function that shows its copied mark in its
    // place.
    flashCopied() {},
  }
  // While a send waits, `textProps.readOnly` is true, yet the `readOnly` returned beside it stays
  // the caller's own value. A floating label takes the place of the placeholder, which is then
  // left out.
  return {
    ...field,
    api,
    id,
    dom,
    textProps: {
      id,
      value: text,
      readOnly: readOnly || sending.isWaiting,
      placeholder: hasLabel ? undefined : props.placeholder,
      onChange: field.onChange,
      onFocus(event: FocusEvent<Elements[Kind]>) {
        setFocused(true)
        props.onFocus?.(event)
      },
      onBlur(event: FocusEvent<Elements[Kind]>) {
        setFocused(false)
        // Leaving the field drops what sending remembers of the last send, before the caller's
        // onBlur runs.
        sending.forgetSent()
        props.onBlur?.(event)
      },
    },
    handleKey,
    isHovered,
    setHovered,
    isFocused,
    setFocused,
    disabled,
    readOnly,
    dictation,
    sending,
    addOns,
    useFormatting,
    /** Whether the menu has anything but the field's own buttons. */
    hasMenuItems:
      showCopyButton ||
      (addOns.Menu !== undefined && addOns.menuHasItems?.(kind, addOnProps, showCopyButton) !== false),
    /** Nothing where no host opens them. */
    openAudioSettings: addOns.useOpenAudioSettings ? openAudioSettings : undefined,
    /** Marks a page whose host brings no add-ons. */
    hostMark: addOns.Menu && addOns.useVoice ? undefined : STAND_IN_UNCONFIGURED,
  }
}
