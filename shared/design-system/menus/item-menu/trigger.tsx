// The trigger of an item menu without the menu, so that a list with many of them stays light.
import type { Word } from '@quendal/design-system/attributes'
import { type DropdownLink, useDropdownLink } from '@quendal/design-system/dropdown-menu/link'
import { triggerMarks, useTriggerHandlers } from '@quendal/design-system/dropdown-menu/use-trigger-handlers'
import { focusedElement, focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { useChosenAtOpening } from '@quendal/design-system/layers/use-chosen-at-opening'
import { useOpenState } from '@quendal/design-system/layers/use-open-state'
import { useRowMenuActions, useTableRowBrivel } from '@quendal/design-system/table-contexts'
import { useIsMobile } from '@quendal/kit/media-query'
import { Slot } from 'radix-ui'
import { type ReactElement, type ReactNode, type SyntheticEvent, useCallback, useEffect, useRef, useState } from 'react'
import type { DropdownPlace } from './dropdown-form'
import type { ItemMenuConfig, Thunk } from './entries'

const ARM_DELAY_MS = 150

export type ItemMenuForm = 'dropdown' | 'drawer'

export interface ItemMenuProps extends DropdownPlace {
  /** A function is called only while the menu is open. */
  config: Thunk<ItemMenuConfig>
  /** The trigger. It is the same element from idle to open. */
  children: ReactElement
  open?: boolean
  onOpenChange?(open: boolean): void
  /** "auto" is the drawer on narrow viewports. */
  presentation?: Word<'auto' | ItemMenuForm>
  /** "focus" also gives the trigger the keyboard, when nothing has it. */
  startArmed?: boolean | 'focus'
}

export interface ItemMenuPanelProps {
  config: Thunk<ItemMenuConfig>
  form: ItemMenuForm
  link: DropdownLink
  open: boolean
  setOpen(open: boolean): void
  place: DropdownPlace
}

interface ItemMenuTriggerProps extends ItemMenuProps {
  /** Drawn once the trigger is approached. */
  drawPanel(panel: ItemMenuPanelProps): ReactNode
  /** Called when the pointer comes, long before the menu is wanted. */
  onApproach?(): void
  /** Called with the form in which the menu would open now. */
  onForm?(form: ItemMenuForm): void
  /** The menu can't be shown yet. */
  isLoading?: boolean
}

function refuseWhenOff(event: SyntheticEvent): void {
  if (event.currentTarget.matches(':disabled, [aria-disabled="true"]')) event.preventDefault()
}

export function ItemMenuTrigger({
  config,
  children,
  presentation,
  startArmed,
  open: given,
  onOpenChange,
  drawPanel,
  onApproach,
  onForm,
  isLoading = false,
  ...place
}: ItemMenuTriggerProps) {
  const [open, setOpen] = useOpenState({ open: given, onOpenChange })
  const [armed, setArmed] = useState(Boolean(startArmed))
  if (open && !armed) setArmed(true)
  const isMobile = useIsMobile()
  const formNow =
    presentation === 'drawer' || (isMobile && presentation !== 'dropdown') ? ('drawer' as const) : ('dropdown' as const)
  const formAtOpening = useChosenAtOpening(open, formNow)
  const form = open ? formAtOpening : formNow
  const link = useDropdownLink()
  const armTimer = useRef<number>(undefined)
  const cancelArming = useCallback(() => window.clearTimeout(armTimer.current), [])

  useRowMenuActions()
  const brivel = useTableRowBrivel()
  const activate = brivel?.activate
  useEffect(() => void activate?.(), [activate])
  useEffect(() => cancelArming, [cancelArming])
  useEffect(() => {
    if (startArmed === 'focus' && !focusedElement()) focusInPlace(link.trigger.current)
  }, [startArmed, link])
  useEffect(() => onForm?.(form), [onForm, form])

  const handlers = useTriggerHandlers<HTMLElement>(
    { open, setOpen, onClickAlone: form === 'drawer' },
    {
      onPointerDown: refuseWhenOff,
      onKeyDown: refuseWhenOff,
      onClick(event) {
        refuseWhenOff(event)
        // The row behind would take the press too.
        event.stopPropagation()
        // The drawer gives the keyboard back to what had it.
        if (form === 'drawer') focusInPlace(event.currentTarget)
      },
    },
  )

  const isWaiting = open && isLoading
  return (
    <>
      <Slot.Root
        ref={link.trigger}
        id={link.triggerId}
        data-item-menu-trigger={armed ? (form === 'drawer' ? form : undefined) : 'idle'}
        {...triggerMarks(open, form === 'dropdown' ? link.contentId : undefined)}
        {...(isWaiting && { 'aria-busy': true, 'data-item-menu-busy': '' })}
        {...handlers}
        onFocus={() => setArmed(true)}
        onPointerLeave={cancelArming}
        onPointerEnter={({ pointerType }) => {
          cancelArming()
          if (pointerType === 'touch') return
          onApproach?.()
          if (!armed) armTimer.current = window.setTimeout(() => setArmed(true), ARM_DELAY_MS)
        }}
      >
        {children}
      </Slot.Root>
      {armed && drawPanel({ config, form, link, open, setOpen, place })}
    </>
  )
}
