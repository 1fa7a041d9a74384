/*
 * Draws a one-line input with buttons laid over its end. The input hook supplies text, dictation
 * and sending; the controls hook takes that field and decides which buttons show, and it also owns
 * the menu. Since the buttons lie over the input instead of beside it, an empty spacer of computed
 * width inside the input keeps the text from running under them. Keys pressed in the input go to
 * the field's handler, which gets a callback for opening the menu.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Field, type FieldProps } from '@quendal/design-system/fields/field'
import { TouchBoxScopeContext } from '@quendal/design-system/touch-box'
import { XGlyph } from '@quendal/icons/glyphs'
import { TapTargetCloseButton } from '@quendal/tap-target'
import type { CSSProperties, RefObject } from 'react'
import { FieldLayout } from './layout/field-layout'
import { FocusKeeper } from './layout/focus-keeper'
import { widthForButtons } from './layout/input-controls'
import { splitPlacementClasses } from './layout/placement-classes'
import { useFocusBackToText } from './layout/use-focus-back-to-text'
import { type InputControls, useInputControls } from './layout/use-input-controls'
import { MoreMenu } from './menu/more-menu'
import { voiceRows } from './menu/use-field-menu'
import { MENU_SHORTCUTS } from './sending/composer-keys'
import { TapSendButton } from './sending/tap-send-button'
import type { ProInputProps } from './types'
import { type InputField, useInputField } from './use-input-field'
import { DictationButton } from './voice/dictation-button'

/**
 * Widths that Field takes by name; other given widths are treated as CSS.
 */
const SIZE_WORDS = ['xs', 'sm', 'md', 'lg', 'xl']

/** The one-line field with dictation, a menu, and buttons to clear and to send. */
export function ProInput(props: ProInputProps) {
  const { startIcon, hero, width } = props
  const field = useInputField(props)
  const controls = useInputControls(props, field)
  const { menu, room, shown, showsPlane } = controls
  const { voice } = field.dictation

  const { placement, own } = splitPlacementClasses(props.className)
  // Three cases: "md" is passed to Field as its width, "12rem" or 240 goes into the inline style,
  // and no width at all makes the field fill its parent.
  const sizeWord = SIZE_WORDS.find((word) => word === width)
  // The caller's style comes last, so a width in it beats the width prop.
  const style: CSSProperties = { ...(width !== undefined && !sizeWord && { width }), ...props.style }
  // A given icon comes first. Otherwise adornment 'start' puts in a blank of the same place, so
  // the text begins further in although no icon shows.
  const glyph = isGiven(startIcon) ? startIcon : props.adornment === 'start' && <span className="w-4 shrink-0" />
  // While the plane is not shown, its measured width is passed as hidden; once it shows, that is
  // 0. The second argument counts the buttons outside the plane: a field with onSubmit and no
  // clear button gives 1 + 0 = 1.
  const spacerWidth = widthForButtons(
    { cluster: room.cluster.width, hidden: showsPlane ? 0 : room.plane.width },
    Number(props.onSubmit !== undefined) + Number(shown.clear),
  )
  // The spacer, the announced shortcut and the key handler all follow the same controls as the
  // buttons, so the shortcut opens a menu only while a More button is there to anchor it.
  return (
    <FieldLayout
      props={props}
      field={field}
      placement={placement}
      hasLargeButtons={hero}
      labelPlace={{ afterGlyph: Boolean(glyph) }}
      buttons={<InputButtons props={props} field={field} controls={controls} />}
      stripClassName={cn('start-0 top-[calc(100%+0.25rem)] z-2', voice.isRecording && 'bg-primary/10')}
    >
      <Field
        {...(field.elementProps as FieldProps)}
        frameRef={room.frameRef}
        className={own}
        inputClassName={cn(props.numeric && 'text-end tabular-nums')}
        width={sizeWord}
        fill={width === undefined}
        style={style}
        icon={glyph}
        bare={props.bare}
        hero={hero}
        end={<span aria-hidden className="shrink-0" style={{ width: spacerWidth }} />}
        {...(shown.more && { 'aria-keyshortcuts': MENU_SHORTCUTS })}
        onKeyDown={(event) => field.handleKey(event, () => shown.more && menu.openByKeys())}
      />
    </FieldLayout>
  )
}

interface InputButtonsProps {
  props: ProInputProps
  field: InputField
  controls: InputControls
}

/** The buttons over the end of the text. */
function InputButtons({ props, field, controls }: InputButtonsProps) {
  // enableVoice alone decides on the audio settings row, while the voice row has its own
  // condition. The settings row can thus stand without the other, and it is disabled where no
  // openAudioSettings is given.
  const { onSubmit, enableVoice = true, auxiliaryControlsTabIndex = -1 } = props
  const { elementRef, dictation, openAudioSettings } = field
  const { menu, room, shown, isWanted, showsPlane } = controls
  // The plane stays mounted when it is not shown and only its data-shown flag changes, because its
  // ref is what the room measures. Clear and send stand outside it and do not depend on that flag.
  return (
    <TouchBoxScopeContext value={room.touchGrow}>
      <FocusKeeper
        ref={room.cluster.ref}
        data-orvek-glass-plane=""
        data-orvek-tap-dense={flag(room.dense)}
        data-place="input"
        className={cn('orvek-writing-controls', room.coarse && !room.touchGrow && '[--orvek-tap-gap:0px]')}
      >
        <div ref={room.plane.ref} data-shown={flag(showsPlane)} className="orvek-writing-plane">
          {shown.microphone && (
            <DictationButton dictation={dictation} tabIndex={auxiliaryControlsTabIndex} dense={room.dense} />
          )}
          {shown.more && (
            <MoreMenu
              {...menu.popover}
              isEngaged={isWanted}
              label={props.auxiliaryControlsLabel}
              tabIndex={auxiliaryControlsTabIndex}
              isCopied={field.isCopied}
              rows={[
                shown.rows.clear && {
                  id: 'clear',
                  icon: <XGlyph />,
                  label: 'Clear',
                  onSelect: menu.row(field.clear),
                },
                ...voiceRows(menu, dictation, { voice: shown.rows.voice, audio: enableVoice, openAudioSettings }),
              ]}
              separatorAfterRows
              field={field.api}
              Menu={field.addOns.Menu}
              registry
            />
          )}
        </div>
        {shown.clear && <ClearButton textRef={elementRef} onClear={field.clear} />}
        {onSubmit && <TapSendButton sending={field.sending} textRef={elementRef} />}
      </FocusKeeper>
    </TouchBoxScopeContext>
  )
}

/**
 * A component of its own because it calls a hook, and the button is drawn only at times; in
 * InputButtons that hook would have to run on every draw.
 */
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
