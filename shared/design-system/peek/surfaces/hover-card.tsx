import { HoverPanel } from '@quendal/design-system/hover-card/content'
import { HoverCardRoot } from '@quendal/design-system/hover-card/root'
import { HoverCardTrigger } from '@quendal/design-system/hover-card/trigger'
import { MOTION_POPPER_AT_REST } from '@quendal/design-system/layers/motion'
import { type OpenStateProps, useOpenState } from '@quendal/design-system/layers/use-open-state'
import { type ReactElement, useState } from 'react'
import { PeekHoldContext, useHoldCount, usePeekHold } from '../card/hold'
import { PEEK_PANEL, type PeekPlacement } from './panel-look'
import { PEEK_LABEL, type PeekSurfaceProps, useShowsAsSheet } from './presentation'
import { PeekSheet } from './sheet'

export interface PeekHoverCardProps extends PeekSurfaceProps, PeekPlacement, Omit<OpenStateProps, 'defaultOpen'> {
  trigger: ReactElement
  /** The person closed it outright, and did not only leave it. */
  onDismiss?(): void
}

/** Shows its card while the pointer or the keyboard rests on the trigger, and while something in the card holds it. */
export function PeekHoverCard(props: PeekHoverCardProps) {
  const {
    trigger,
    children,
    side = 'right',
    align = 'start',
    container,
    label = PEEK_LABEL,
    sheetFooter,
    onDismiss,
  } = props
  const [wished, setWished] = useOpenState(props)
  const [held, changeHold] = useHoldCount()
  // Escape and a press outside win over holds, which then end with the card.
  const [dismissed, setDismissed] = useState(false)
  if (dismissed && !held) setDismissed(false)

  const open = wished || (held && !dismissed)
  usePeekHold(open)
  if (useShowsAsSheet(open, props.presentation)) {
    function wishSheet(next: boolean) {
      setWished(next)
      if (!next) onDismiss?.()
    }
    return (
      <PeekSheet {...{ trigger, label, sheetFooter }} open={open} onOpenChange={wishSheet}>
        {children}
      </PeekSheet>
    )
  }
  function dismiss() {
    setDismissed(true)
    onDismiss?.()
  }
  return (
    <HoverCardRoot open={open} wished={wished} onWish={setWished} onDismiss={dismiss}>
      <HoverCardTrigger asChild>{trigger}</HoverCardTrigger>
      <HoverPanel {...PEEK_PANEL} {...{ side, align, container }} aria-label={label} className={MOTION_POPPER_AT_REST}>
        <PeekHoldContext value={changeHold}>{children}</PeekHoldContext>
      </HoverPanel>
    </HoverCardRoot>
  )
}
