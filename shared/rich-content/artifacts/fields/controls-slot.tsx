import { useInKindChat } from '@quendal/rich-content/blocks/kind-chat/context'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { use, useEffect, useLayoutEffect, useState } from 'react'
import { useBlockMenuRow } from '../../blocks/menu/scope'
import { useBlockEdit, useBlockEditOffered } from './block-edit'
import { ControlsOwnershipContext } from './controls-ownership'
import { LatePanelButton, useControlsPanelReady } from './late-panel'
import { ControlsAnchor, ControlsButton, controlsMenuRow } from './trigger'
import type { BlockControlsModel } from './use-block-controls'

interface BlockControlsSlotProps {
  controls: BlockControlsModel | null | undefined
  /** Names the panel. */
  title?: string
  /**
   * The frame around the views draws this slot, unless a view inside claims the Controls. So it claims nothing itself.
   */
  host?: boolean
  /** Draws only the place that the panel opens from. */
  anchorOnly?: boolean
}

export function BlockControlsSlot({ controls, title, host = false, anchorOnly = false }: BlockControlsSlotProps) {
  const isUnified = useUnifiedBlocks()
  const inline = useInKindChat() && isUnified && !anchorOnly
  const isOffered = useBlockEditOffered()
  const hasEdit = useBlockEdit() !== undefined
  const isPending = isUnified && isOffered && !hasEdit
  const [wasShown, setWasShown] = useState(false)
  if ((controls || isPending) && !wasShown) setWasShown(true)
  const holdsPlace = isUnified && (isPending || wasShown)

  const ownership = use(ControlsOwnershipContext)
  const claims = !host && (Boolean(controls) || holdsPlace)
  useLayoutEffect(() => (claims ? ownership?.claim() : undefined), [claims, ownership])

  const drawsOnlyAnchor = anchorOnly || inline
  if (controls) return <PanelTrigger {...{ controls, title, inline }} anchorOnly={drawsOnlyAnchor} />
  if (!holdsPlace) return null
  return (
    <DisabledControlsSlot
      pending={!hasEdit}
      reason={hasEdit ? 'Nothing here to change' : 'Controls open when the answer finishes'}
      anchorOnly={drawsOnlyAnchor}
    />
  )
}

interface PanelTriggerProps {
  controls: BlockControlsModel
  title: string | undefined
  anchorOnly: boolean
  inline: boolean
}

/** A light button until it is pressed, unless the panel's code is there already. */
function PanelTrigger(props: PanelTriggerProps) {
  const [isPressed, setPressed] = useState(false)
  const [isFocused, setFocused] = useState(false)
  const { ready, warm } = useControlsPanelReady(isPressed, () => setPressed(false))
  // Not as soon as the code arrives: a button that is exchanged between the two halves of a press never hears of it.
  const [isExchanged, setExchanged] = useState(ready)
  if (ready && isPressed && !isExchanged) setExchanged(true)
  // The panel's own button has taken over the press and the focus, and would repeat them when it is drawn anew.
  useEffect(() => {
    if (!isExchanged) return
    setPressed(false)
    setFocused(false)
  }, [isExchanged])
  if (isExchanged) return <LatePanelButton {...props} openOnMount={isPressed} focusOnMount={isFocused} />
  return (
    <ControlsPlaceholderButton
      anchorOnly={props.anchorOnly}
      inline={props.inline}
      isPressed={isPressed}
      onPress={() => setPressed(true)}
      onFocusChange={setFocused}
      warm={warm}
    />
  )
}

interface PlaceholderProps {
  anchorOnly: boolean
  inline: boolean
  /** Somebody has pressed it, and the panel is still loading. */
  isPressed: boolean
  onPress(): void
  onFocusChange(isFocused: boolean): void
  /** Begins to load the panel. */
  warm(): void
}

function ControlsPlaceholderButton(props: PlaceholderProps) {
  const { anchorOnly, inline, isPressed, onPress, onFocusChange, warm } = props
  useBlockMenuRow(controlsMenuRow({ run: onPress }))
  if (anchorOnly) return <ControlsAnchor inline={inline} />
  return (
    <ControlsButton
      aria-haspopup="dialog"
      busy={isPressed}
      onPointerEnter={warm}
      onPointerDown={warm}
      onFocus={() => {
        onFocusChange(true)
        warm()
      }}
      onBlur={() => onFocusChange(false)}
      onClick={onPress}
    />
  )
}

interface DisabledControlsSlotProps {
  reason: string
  /** The Controls may still come, as when an answer ends. */
  pending?: boolean
  anchorOnly?: boolean
}

/** Holds the place while a block can't be changed, and says why. */
export function DisabledControlsSlot({ reason, pending = false, anchorOnly = false }: DisabledControlsSlotProps) {
  useBlockMenuRow(pending && controlsMenuRow({ disabled: true, reason, run: () => {} }))
  return anchorOnly ? null : <ControlsButton disabledReason={reason} />
}
