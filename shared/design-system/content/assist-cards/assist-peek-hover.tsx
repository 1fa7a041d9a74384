import { keepFromRow } from '@quendal/design-system/peek/links'
import { PeekHoverCard, type PeekHoverCardProps } from '@quendal/design-system/peek/surfaces/hover-card'
import { Slot } from 'radix-ui'
import { type ReactNode, useState } from 'react'

export interface AssistPeekHoverProps extends Pick<PeekHoverCardProps, 'trigger' | 'label' | 'side' | 'align'> {
  presentation?: 'sheet' | 'float'
  /** Draws the card. */
  children: (close: () => void) => ReactNode
}

/** Shows a suggestion while the pointer rests on the trigger, and keeps it once the person works with it. */
export function AssistPeekHover(props: AssistPeekHoverProps) {
  const { trigger, label, side = 'top', align = 'end', presentation, children } = props
  const [state, setState] = useState<'closed' | 'hovered' | 'pinned'>('closed')
  const close = () => setState('closed')
  const pin = () => setState('pinned')
  return (
    <PeekHoverCard
      trigger={
        <Slot.Root
          onClick={(event) => {
            event.stopPropagation()
            pin()
          }}
        >
          {trigger}
        </Slot.Root>
      }
      {...{ label, side, align, presentation }}
      open={state !== 'closed'}
      // Leaving only ends a hover.
      onOpenChange={(open) => setState((now) => (now === 'pinned' ? now : open ? 'hovered' : 'closed'))}
      onDismiss={close}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it only hears that the card is used. */}
      <div className="contents" onPointerDownCapture={pin} onFocusCapture={pin} onClick={keepFromRow}>
        {children(close)}
      </div>
    </PeekHoverCard>
  )
}
