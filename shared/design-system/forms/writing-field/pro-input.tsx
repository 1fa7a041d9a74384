import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Field, type FieldProps } from '@quendal/design-system/fields/field'
import { isTouchHost } from '@quendal/design-system/input-mode'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { TouchBoxScopeContext, useTouchBox } from '@quendal/design-system/touch-box'
import { useSizeRef } from '@quendal/design-system/use-size-ref'
import {
  type FieldApi,
  resolveWritingFieldAddOns,
  splitAddOnProps,
  useWritingFieldAddOns,
} from '@quendal/design-system/writing-add-ons'
import { XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { useMediaQuery } from '@quendal/kit/media-query'
import { useMergedRefs } from '@quendal/kit/refs'
import { STAND_IN_UNCONFIGURED } from '@quendal/kit/stand-in'
import { TapTargetCloseButton, TapTargetDoneButton, TapTargetMoreButton } from '@quendal/tap-target'
import {
  type CSSProperties,
  type KeyboardEvent,
  type RefObject,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { FieldLayout } from './layout/field-layout'
import { FocusKeeper } from './layout/focus-keeper'
import { fieldControlSizes, foldFieldControls } from './layout/fold-controls'
import { splitPlacementClasses } from './layout/placement-classes'
import { useFocusBackToText } from './layout/use-focus-back-to-text'
import type { FieldMenuRowRecord } from './menu/field-menu'
import { MoreMenu } from './menu/more-menu'
import { useFieldMenu, voiceRows } from './menu/use-field-menu'
import { OWN_INPUT_PROPS, withoutOwnProps } from './own-props'
import { composerKeyIntent, isMenuShortcut, MENU_SHORTCUTS, submitsMessage } from './sending/composer-keys'
import { TapSendButton } from './sending/tap-send-button'
import { useSending, useVoiceSend } from './sending/use-sending'
import { hasContent, inOneLine, shownText } from './text/shown-text'
import { useFieldText } from './text/use-field-text'
import type { ProInputProps, WritingInput } from './types'
import { DictationButton } from './voice/dictation-button'
import { useDictation } from './voice/use-dictation'

/** A wider field shows its buttons under the mouse, a narrower one while it is written in. */
const WIDE_PX = 260
const DENSE_BELOW_PX = 34
const TALL_PX = 44
const COPIED_MS = 450
const SIZE_WORDS = ['xs', 'sm', 'md', 'lg', 'xl']

const joinTranscript = (text: string, transcript: string): string =>
  text === '' || text.endsWith(' ') ? text + transcript : `${text} ${transcript}`

/** The one-line field with dictation, a menu, and buttons to clear and to send. */
export function ProInput(props: ProInputProps) {
  const {
    disabled = false,
    readOnly = false,
    floatingLabel,
    auxiliaryControlsLabel: label,
    onSubmit,
    startIcon,
  } = props
  const { enableVoice = true, showCopyButton = true, auxiliaryControlsTabIndex = -1, type = 'text', hero } = props
  const addOns = useWritingFieldAddOns()
  const { useVoice, useOpenAudioSettings, notify } = resolveWritingFieldAddOns(addOns)
  const openAudioSettings = useOpenAudioSettings()
  const { dom, addOnProps } = splitAddOnProps(withoutOwnProps(props, OWN_INPUT_PROPS), addOns.propNames)
  const { className, style, size: _noAttribute, ref: _merged, ...elementProps } = dom

  const elementRef = useRef<WritingInput>(null)
  const ownId = useId()
  const id = props.id ?? (isGiven(floatingLabel) ? ownId : undefined)
  const [isHovered, setHovered] = useState(false)
  const [isFocused, setFocused] = useState(false)
  const menu = useFieldMenu(elementRef)
  const copied = useBriefMark(COPIED_MS)

  const lineOf = (value: unknown) => (value === undefined ? undefined : inOneLine(shownText(value)))
  const field = useFieldText(
    { ...props, value: lineOf(props.value), defaultValue: lineOf(props.defaultValue) },
    elementRef,
  )
  const { text, getText, write } = field
  const voiceSend = useVoiceSend()
  const dictation = useDictation(props, {
    id,
    buttonLabel: label,
    disabled,
    readOnly,
    text,
    getText,
    write,
    useVoice,
    notify,
    isLate: () => false,
    isSendWaiting: voiceSend.send.isWaiting,
    join: joinTranscript,
  })
  const { voice, isRunning } = dictation
  const sending = useSending({ ...props, text, getText, write }, voiceSend, dictation)

  const latestVoice = useLatestRef(voice)
  useLayoutEffect(() => {
    if (!elementRef.current) return
    Object.assign(elementRef.current, {
      requestClose: () => latestVoice.current.requestClose(),
      isTranscribing: () => latestVoice.current.isTranscribing,
    })
  }, [latestVoice])

  const [box, setBox] = useState({ width: 0, height: 0 })
  const [clusterWidth, setClusterWidth] = useState(0)
  const [planeWidth, setPlaneWidth] = useState(0)
  // The frame, not the input: that one gives way to the buttons, which fold and show by this width.
  const measureBox = useSizeRef<HTMLLabelElement>((frame) => {
    const { width } = frame.getBoundingClientRect()
    const height = elementRef.current?.getBoundingClientRect().height ?? 0
    setBox((last) => (last.width === width && last.height === height ? last : { width, height }))
  })
  const measureCluster = useSizeRef<HTMLDivElement>(({ offsetWidth }) => setClusterWidth(offsetWidth))
  const measurePlane = useSizeRef<HTMLDivElement>(({ offsetWidth }) => setPlaneWidth(offsetWidth))

  const coarse = useMediaQuery('(pointer: coarse)')
  const inTouchBox = useTouchBox(undefined)
  const touchGrow = inTouchBox || (coarse && box.height >= TALL_PX)
  const dense = box.height > 0 && box.height < DENSE_BELOW_PX
  const isFilled = hasContent(text)
  const isClearable = Boolean(props.clearable) && isFilled && !disabled && !readOnly
  const hasMenuItems =
    showCopyButton ||
    (addOns.Menu !== undefined && addOns.menuHasItems?.('input', addOnProps, showCopyButton) !== false) ||
    isFilled
  const fold = foldFieldControls({
    fieldWidth: box.width,
    sizes: fieldControlSizes({ touchGrow, dense, coarse: coarse || inTouchBox }),
    allowance: isGiven(startIcon) ? 40 : 16,
    send: onSubmit !== undefined,
    menuItems: !disabled && hasMenuItems,
    microphone: dictation.isOffered,
    clear: isClearable,
  })
  const showsMicrophone = dictation.isOffered && (fold.microphone === 'inline' || isRunning)
  const hasVoiceRow = dictation.isOffered && (!showsMicrophone || menu.isOfKeys)
  const hasClearRow = isClearable && (!fold.clear || menu.isOfKeys)
  const showsMore = !disabled && (hasMenuItems || hasVoiceRow || hasClearRow)
  // A finger hovers over nothing, so there the keyboard's presence shows them.
  const isNarrow = box.width > 0 && box.width < WIDE_PX
  const isWanted = !disabled && (isNarrow || coarse || isTouchHost() ? isFocused : isHovered)
  const showsPlane = isWanted || isRunning || menu.isOpen

  function clear(): void {
    if (props.onClear) props.onClear()
    else write('')
    // A press on the button alone gives nobody the keyboard.
    elementRef.current?.focus()
  }

  function handleKey(event: KeyboardEvent<HTMLInputElement>): void {
    setHovered(false)
    props.onKeyDown?.(event)
    if (event.defaultPrevented || sending.takeBack(event)) return
    if (isMenuShortcut(event)) {
      event.preventDefault()
      if (showsMore) menu.openByKeys()
      return
    }
    if (event.key !== 'Enter' || isImeKey(event)) return
    const hasModifier = event.metaKey || event.ctrlKey
    if (props.onEnterKey) {
      if (event.shiftKey || hasModifier) return
      event.preventDefault()
      props.onEnterKey(event)
      return
    }
    const { submitOnCmdEnter = true, submitOnEnter = false } = props
    if (!onSubmit || (hasModifier && !submitOnCmdEnter)) return
    if (!submitsMessage(composerKeyIntent(event, { submitOnEnter }))) return
    event.preventDefault()
    if (!event.repeat) sending.send()
  }

  const api: FieldApi = {
    kind: 'input',
    text,
    getText,
    write,
    getSelection: field.getSelection,
    getElement: () => elementRef.current,
    addOnProps: { ...addOnProps, type },
    showCopyButton,
    flashCopied: copied.show,
  }
  const menuRows: (FieldMenuRowRecord | false)[] = [
    hasClearRow && { id: 'clear', icon: <XGlyph />, label: 'Clear', onSelect: menu.row(clear) },
    ...voiceRows(menu, dictation, {
      voice: hasVoiceRow,
      audio: enableVoice,
      openAudioSettings: addOns.useOpenAudioSettings && openAudioSettings,
    }),
  ]
  const named = (verb: string, joint: string) => (label ? `${verb}${joint}${label}` : verb)
  const trigger = { variant: 'transparent', tabIndex: auxiliaryControlsTabIndex }

  const buttonsWidth = showsPlane ? clusterWidth : clusterWidth - planeWidth
  const inlineButtons = Number(onSubmit !== undefined) + Number(isClearable && fold.clear)
  const spacerWidth =
    clusterWidth > 0
      ? Math.max(0, Math.ceil(buttonsWidth) + 4 - 12)
      : `calc(${inlineButtons} * (var(--orvek-tap-pill-size) + var(--orvek-tap-gap)))`
  const { placement, own } = splitPlacementClasses(className)
  const sizeWord = SIZE_WORDS.find((word) => word === props.width)
  const fieldStyle: CSSProperties = {
    ...(props.width !== undefined && !sizeWord && { width: props.width }),
    ...style,
  }
  const glyph = isGiven(startIcon) ? startIcon : props.adornment === 'start' && <span className="w-4 shrink-0" />

  const buttons = (
    <TouchBoxScopeContext value={touchGrow}>
      <FocusKeeper
        ref={measureCluster}
        data-orvek-glass-plane=""
        data-orvek-tap-dense={flag(dense)}
        data-place="input"
        className={cn('orvek-writing-controls', coarse && !touchGrow && '[--orvek-tap-gap:0px]')}
      >
        <div ref={measurePlane} data-shown={flag(showsPlane)} className="orvek-writing-plane">
          {showsMicrophone && (
            <DictationButton dictation={dictation} tabIndex={auxiliaryControlsTabIndex} dense={dense} />
          )}
          {showsMore && (
            <MoreMenu
              isEngaged={isWanted}
              trigger={
                copied.isShown ? (
                  <TapTargetDoneButton {...trigger} tone="success" ariaLabel={named('Copied', ' ')} tooltip="Copied" />
                ) : (
                  <TapTargetMoreButton
                    {...trigger}
                    tone="muted"
                    ariaLabel={named('More options', ' for ')}
                    tooltip="More"
                  />
                )
              }
              {...menu.popover}
              rows={menuRows.filter((row) => row !== false)}
              separatorAfterRows
              field={api}
              Menu={addOns.Menu}
              registry
            />
          )}
        </div>
        {isClearable && fold.clear && <ClearButton textRef={elementRef} onClear={clear} />}
        {onSubmit && <TapSendButton sending={sending} textRef={elementRef} />}
      </FocusKeeper>
    </TouchBoxScopeContext>
  )

  return (
    <FieldLayout
      props={props}
      id={id}
      text={text}
      disabled={disabled}
      isFocused={isFocused}
      onHover={setHovered}
      hostMark={addOns.Menu && addOns.useVoice ? undefined : STAND_IN_UNCONFIGURED}
      placement={placement}
      hasLargeButtons={hero}
      labelPlace={{ afterGlyph: Boolean(glyph) }}
      buttons={buttons}
      voice={voice}
      stripClassName={cn('start-0 top-[calc(100%+0.25rem)] z-2', voice.isRecording && 'bg-primary/10')}
    >
      <Field
        {...(elementProps as FieldProps)}
        ref={useMergedRefs(elementRef, props.ref)}
        frameRef={measureBox}
        id={id}
        type={type}
        placeholder={isGiven(floatingLabel) ? undefined : props.placeholder}
        className={own}
        inputClassName={cn(props.numeric && 'text-end tabular-nums')}
        width={sizeWord}
        fill={props.width === undefined}
        style={fieldStyle}
        icon={glyph}
        bare={props.bare}
        hero={hero}
        end={<span aria-hidden className="shrink-0" style={{ width: spacerWidth }} />}
        {...(showsMore && { 'aria-keyshortcuts': MENU_SHORTCUTS })}
        readOnly={readOnly || sending.isWaiting}
        value={text}
        onChange={field.onChange}
        onKeyDown={handleKey}
        onFocus={(event) => {
          setFocused(true)
          props.onFocus?.(event)
        }}
        onBlur={(event) => {
          setFocused(false)
          sending.forgetSent()
          props.onBlur?.(event)
        }}
      />
    </FieldLayout>
  )
}

function ClearButton({ textRef, onClear }: { textRef: RefObject<HTMLElement | null>; onClear(): void }) {
  return (
    <TapTargetCloseButton
      ref={useFocusBackToText(textRef)}
      variant="transparent"
      tone="muted"
      ariaLabel="Clear"
      tooltip="Clear"
      onClick={() => onClear()}
    />
  )
}

/** A mark that shows for a moment. Shown again meanwhile, it stays no longer. */
function useBriefMark(ms: number) {
  const [isShown, setShown] = useState(false)
  useEffect(() => {
    if (!isShown) return
    const timer = setTimeout(() => setShown(false), ms)
    return () => clearTimeout(timer)
  }, [isShown, ms])
  return { isShown, show: () => setShown(true) }
}
