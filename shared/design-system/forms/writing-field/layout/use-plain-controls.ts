/*
 * Measures a multi-line field and joins the result with its state of use, so that `plainControls`
 * can choose its buttons. The room comes first: width, density and overflow feed that choice, and
 * the choice then decides how much space the text reserves for the buttons. Measurements are kept
 * as state, so a changed size renders the field again and the choice is made anew.
 */
import { useAutoGrow } from '@quendal/design-system/textarea/auto-grow'
import { useSizeRef } from '@quendal/design-system/use-size-ref'
import { useMediaQuery } from '@quendal/kit/media-query'
import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import type { FieldMenu } from '../menu/use-field-menu'
import type { ProTextareaProps } from '../types'
import type { WritingField } from '../use-writing-field'
import { fieldControlSizes } from './fold-controls'
import { type PlainShape, plainLineHeight, plainReserves, plainShape } from './plain-box'
import { plainControls } from './plain-controls'
import { useOffsetSize } from './use-offset-size'

const SMALL_FONT_PX = 14
/**
 * A text 102 pixels high in a box of 100 still counts as fitting; at 103 it overflows.
 */
const OVERFLOW_SLACK_PX = 2

/** Which controls a multi-line field shows, as its room and its use have it. */
export function usePlainControls(props: ProTextareaProps, field: WritingField, menu: FieldMenu) {
  const { controlsHost, audioSettings = 'menu', menuActions = 'all', enableVoice = true } = props
  const { sending, dictation, disabled } = field
  const shape = plainShape(props)
  const room = usePlainRoom(props, field, shape)
  const { coarse, dense } = room
  const shown = plainControls({
    controls: shape.controls,
    hasControlsHost: Boolean(controlsHost),
    hasLineEditor: Boolean(props.editor?.singleLine),
    fieldWidth: room.fieldWidth,
    sizes: fieldControlSizes({ touchGrow: shape.touchGrow, dense, coarse }),
    disabled,
    sendable: props.onSubmit !== undefined,
    showsSend: sending.showsButton,
    expandable: shape.expandable,
    overflows: room.overflows,
    enableVoice,
    hasAudioSettings: audioSettings === 'menu',
    hasMicrophone: dictation.isOffered,
    voiceRuns: dictation.isRunning,
    hasMenuActions: menuActions !== 'none',
    hasMenuItems: field.hasMenuItems,
    menuFromKeyboard: menu.isOfKeys,
  })
  const isInUse = field.isHovered || field.isFocused || dictation.isRunning
  // A hero field or one whose buttons are drawn into a given element is engaged without being
  // hovered or focused. A host that is truthy but no element counts for `hasControlsHost` above,
  // yet doesn't engage the field.
  const isEngaged = !disabled && (shape.isHero || controlsHost instanceof Element || isInUse)
  return {
    ...shape,
    room,
    shown,
    reserves: plainReserves(shape, room, shown),
    isEngaged,
    showsPlane: coarse || isEngaged || menu.isOpen || dictation.isRunning,
  }
}

export type PlainControls = ReturnType<typeof usePlainControls>

function usePlainRoom(props: ProTextareaProps, field: WritingField, shape: PlainShape) {
  const { elementRef, text } = field
  const [fieldWidth, setFieldWidth] = useState(0)
  const [hasSmallFont, setSmallFont] = useState(false)
  const widthProbe = useSizeRef<HTMLSpanElement>((probe) => {
    setFieldWidth(probe.offsetWidth)
    const font = elementRef.current && getComputedStyle(elementRef.current).fontSize
    setSmallFont(font ? Number.parseFloat(font) < SMALL_FONT_PX : false)
  })
  const cluster = useOffsetSize<HTMLDivElement>()
  const coarse = useMediaQuery('(pointer: coarse)')
  // A small font makes an inline field dense even under a finger, while the caller's wish for
  // density yields to a coarse pointer.
  const dense = (shape.isInline && hasSmallFont) || (props.controlDensity === 'dense' && !coarse)

  // With buttons 38 pixels high and a normal font, an inline line is max(44, 38 + 6) = 44 high;
  // buttons of 50 raise it to 56.
  const lineHeight = plainLineHeight(shape, { cluster, dense, hasSmallFont })
  // An inline field never gets lower than its buttons need, so a `minHeight` of 30 becomes 44
  // there. Otherwise the caller's value passes unchanged, even when undefined.
  const minHeight = shape.isInline ? Math.max(props.minHeight ?? 0, lineHeight) : props.minHeight
  useAutoGrow(elementRef, {
    value: text,
    autoGrow: props.autoGrow && !props.editor,
    minHeight,
    maxHeight: props.maxHeight,
    withBorders: true,
  })
  // Read once the text has grown, or it would still overflow.
  const overflows = useOverflow(field, shape.expandable)
  return { widthProbe, fieldWidth, cluster, coarse, dense, lineHeight, minHeight, overflows }
}

/** Whether the text is larger than its field, which changes with both. */
function useOverflow({ element, elementRef, text }: WritingField, isAsked: boolean): boolean {
  const [overflows, setOverflows] = useState(false)
  // As an effect event this sees the latest `isAsked` without being a dependency, so the observer
  // needn't be set up again for each text.
  const read = useEffectEvent(() => {
    const at = elementRef.current
    setOverflows(isAsked && at !== null && at.scrollHeight > at.clientHeight + OVERFLOW_SLACK_PX)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the text changes what is read from the page.
  useLayoutEffect(() => read(), [text, isAsked])
  // The observer catches a box that changes size under the same text. It can't replace the layout
  // effect above, because text added to a field at its full height leaves the box as it was.
  // Depending on `element` rather than the ref moves the observer along when the element is
  // replaced.
  useEffect(() => {
    if (!element || !isAsked) return
    const sizes = new ResizeObserver(() => read())
    sizes.observe(element)
    return () => sizes.disconnect()
  }, [element, isAsked])
  return overflows
}
