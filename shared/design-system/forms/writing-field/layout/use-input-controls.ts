import { isGiven } from '@quendal/design-system/children'
import { isTouchHost } from '@quendal/design-system/input-mode'
import { useTouchBox } from '@quendal/design-system/touch-box'
import { useSizeRef } from '@quendal/design-system/use-size-ref'
import { useMediaQuery } from '@quendal/kit/media-query'
import { type RefObject, useState } from 'react'
import { useFieldMenu } from '../menu/use-field-menu'
import type { ProInputProps } from '../types'
import type { InputField } from '../use-input-field'
import { fieldControlSizes } from './fold-controls'
import { inputControls } from './input-controls'
import { useOffsetSize } from './use-offset-size'

/** A wider field shows its buttons under the mouse, a narrower one while it is written in. */
const WIDE_PX = 260
const DENSE_BELOW_PX = 34
const TALL_PX = 44

/** Which controls a one-line field shows, as its room and its use have it. */
export function useInputControls(props: ProInputProps, field: InputField) {
  const { disabled, dictation } = field
  const menu = useFieldMenu(field.elementRef)
  const room = useInputRoom(field.elementRef)
  const shown = inputControls({
    fieldWidth: room.width,
    sizes: room.sizes,
    hasGlyph: isGiven(props.startIcon),
    disabled,
    sendable: props.onSubmit !== undefined,
    clearable: field.isClearable,
    hasMenuItems: field.hasMenuItems || field.sending.isFilled,
    hasMicrophone: dictation.isOffered,
    voiceRuns: dictation.isRunning,
    menuFromKeyboard: menu.isOfKeys,
  })
  // A finger hovers over nothing, so there the keyboard's presence shows them.
  const isNarrow = room.width > 0 && room.width < WIDE_PX
  const isWanted = !disabled && (isNarrow || room.coarse || isTouchHost() ? field.isFocused : field.isHovered)
  return { menu, room, shown, isWanted, showsPlane: isWanted || dictation.isRunning || menu.isOpen }
}

export type InputControls = ReturnType<typeof useInputControls>

function useInputRoom(elementRef: RefObject<HTMLElement | null>) {
  const [{ width, height }, setBox] = useState({ width: 0, height: 0 })
  // The frame, not the input: that one gives way to the buttons, which fold and show by this width.
  const frameRef = useSizeRef<HTMLLabelElement>((frame) => {
    const { width } = frame.getBoundingClientRect()
    const height = elementRef.current?.getBoundingClientRect().height ?? 0
    setBox((last) => (last.width === width && last.height === height ? last : { width, height }))
  })
  const cluster = useOffsetSize<HTMLDivElement>()
  const plane = useOffsetSize<HTMLDivElement>()

  const coarse = useMediaQuery('(pointer: coarse)')
  const inTouchBox = useTouchBox(undefined)
  const touchGrow = inTouchBox || (coarse && height >= TALL_PX)
  const dense = height > 0 && height < DENSE_BELOW_PX
  const sizes = fieldControlSizes({ touchGrow, dense, coarse: coarse || inTouchBox })
  return { frameRef, width, cluster, plane, coarse, touchGrow, dense, sizes }
}
